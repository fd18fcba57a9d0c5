using Brelun.Content.Cloud;
using Brelun.UI;
using Cloud;
using Platform.Web;

namespace Brelun.Tests.Content;

/// <summary>The program finds other services in other rooms.</summary>
public sealed class ServicePlaceTests : CloudTest, I_ServiceFinder, I_LoginCallback
{
    private const string k_nobody = "me@this-computer";

    private readonly CloudServer m_club = CloudServer.Start(new CloudOptions { CodePlace = CodePlace.Terminal });
    private bool m_isClubOpen, m_isClubHosted;

    /// <summary>The room server whose services were last looked for.</summary>
    private string? m_asked;

    public string? LastCode => null;

    string? I_ServiceFinder.FindRoomCode(string email) => m_club.LastCode;

    Task<string?> I_ServiceFinder.EnterOwn(string? email) => Task.FromResult<string?>(Server.Welcome(email ?? k_nobody));

    Task<string?> I_ServiceFinder.EnterRooms(string login) =>
        Task.FromResult(Server.FindAddress(login) is { } email ? m_club.Welcome(email) : null);

    void I_LoginCallback.LoginResult(bool didLogin, int resultCode) => Assert.True(didLogin);

    public override void Dispose()
    {
        base.Dispose();
        m_club.Dispose();
    }

    Task<ServicePlace?> I_ServiceFinder.Find(string? roomServer, bool isAtHome)
    {
        m_asked = roomServer;
        return Task.FromResult<ServicePlace?>(m_isClubOpen
            ? new ServicePlace(m_club.Home, "club:5055", IsHosted: m_isClubHosted)
            : new ServicePlace(Server.Home, Welcome: Server.Welcome(k_nobody)));
    }

    private void GoTo(World world, bool club)
    {
        m_isClubOpen = club;
        if (club)
            EnterDen(world);
        else
            GoHome(world);
        Run(3);
    }

    /// <summary>Without an address for the room's guests.</summary>
    private static string? UserOf(World world) => In(world, () => CloudManager.Instance.IsAuthenticated() ? CloudManager.Instance.GetEmail() : null);

    [Fact]
    public void A_login_belongs_to_its_place_and_waits_there()
    {
        World world = Start(prepare: created => created.SetService<I_ServiceFinder>(this));
        Assert.Equal(k_nobody, UserOf(world));

        GoTo(world, club: true);
        Assert.Equal("", UserOf(world));
        string guest = In(world, () => CloudManager.Instance.GetUserID())!;
        In(world, () => CloudManager.Instance.HandleNewRefreshToken(m_club.Welcome("ann@club.example")));
        Step(4);
        Assert.Equal("ann@club.example", UserOf(world));

        GoTo(world, club: false);
        Assert.Equal(k_nobody, UserOf(world));
        In(world, () => CloudManager.Instance.Logout());
        GoTo(world, club: true);
        Assert.Equal("ann@club.example", UserOf(world));
        GoTo(world, club: false);
        Assert.Null(UserOf(world));
        Assert.DoesNotContain(Script.Received, request => request.Text.Contains(world.Data.Secrets.Get("CloudRT club:5055")!));

        GoTo(world, club: true);
        In(world, () => CloudManager.Instance.Logout());
        Step(6);
        Assert.Equal("", UserOf(world));
        Assert.NotEqual(guest, In(world, () => CloudManager.Instance.GetUserID()));
    }

    /// <summary>A host's rooms are closed after the next start, a club's are somebody else's.</summary>
    [Theory]
    [InlineData(true, "ann@club.example")]
    [InlineData(false, k_nobody)]
    public void A_login_in_the_users_own_rooms_holds_at_home_until_its_end(bool isHost, string atHome)
    {
        m_isClubHosted = isHost;
        World world = Start(prepare: created => created.SetService<I_ServiceFinder>(this));
        GoTo(world, club: true);
        BrelunAccountPage page = In(world, () =>
        {
            MainMenuWindow menu = UIManager.Instance.GetMainMenu()!;
            menu.SceneObject.SetActive(true);
            menu.ShowMainMenuPage(menu.m_accountPage);
            return menu.m_accountPage.m_brelunPage;
        });
        Step(3);
        Do(page.LogoutPressed);
        Do(() =>
        {
            page.m_loginInputField.SetTextString("ann@club.example");
            page.LoginPressed();
        });
        Assert.Equal(isHost, page.m_code.GetTextString().Contains(m_club.LastCode!));
        Assert.Equal(!isHost, page.m_smallPrint.GetTextString().Contains("terminal"));
        Do(() => CloudManager.Instance.Login("ann@club.example", m_club.LastCode, this));
        Assert.Equal("ann@club.example", UserOf(world));

        GoTo(world, club: false);
        Assert.Equal(atHome, UserOf(world));
        GoTo(world, club: true);
        Do(static () => CloudManager.Instance.Logout());
        GoTo(world, club: false);
        Assert.Equal(k_nobody, UserOf(world));

        void Do(Action action)
        {
            In(world, action);
            Step(6);
        }
    }

    [Theory]
    [InlineData(true, "ann@club.example")]
    [InlineData(false, "")]
    public void Who_is_logged_in_at_home_is_so_in_their_own_rooms(bool isHost, string inRooms)
    {
        m_isClubHosted = isHost;
        World world = Start(prepare: created => created.SetService<I_ServiceFinder>(this));
        In(world, () => CloudManager.Instance.HandleNewRefreshToken(Server.Welcome("ann@club.example")));
        Step(4);
        GoTo(world, club: true);
        Assert.Equal(inRooms, UserOf(world));
        GoTo(world, club: false);
        In(world, static () => CloudManager.Instance.Logout());
        GoTo(world, club: true);
        Assert.Equal("", UserOf(world));
    }

    /// <summary>Guests find only there what the host puts into the room.</summary>
    [Theory]
    [InlineData("", null)]
    [InlineData("Den", "localhost")]
    public void Who_begins_in_a_room_looks_for_the_services_of_its_server(string room, string? server)
    {
        World world = Start(room, prepare: created => created.SetService<I_ServiceFinder>(this));
        Run(3);
        Assert.Equal(room.Length > 0, In(world, () => NetManager.Instance.IsOnline));
        Assert.Equal(server, m_asked);
    }

    /// <summary>What the program's own services know is no secret of another cloud's, and the other way round.</summary>
    [Fact]
    public void Another_cloud_hears_of_no_login_but_its_own()
    {
        World world = Start(prepare: created =>
        {
            created.SetService(new ServiceAddresses { Cloud = $"{m_club.Home}cloud" });
            created.SetService<I_ServiceFinder>(this);
            created.Web.Know($"{m_club.Home}");
        });
        Step(6);
        Assert.Null(UserOf(world));
        Assert.Null(world.Data.Secrets.Get($"CloudRT {m_club.Home}cloud/v1"));
        In(world, () => CloudManager.Instance.HandleNewRefreshToken(m_club.Welcome("ann@club.example")));
        Step(4);
        GoTo(world, club: true);
        Assert.Equal("ann@club.example", UserOf(world));
        Assert.DoesNotContain(Script.Received, request => request.Path.StartsWith("/cloud/v1"));
    }

    [Fact]
    public void When_the_rooms_server_is_gone_the_second_try_finds_others()
    {
        m_isClubOpen = true;
        World world = Start(prepare: created => created.SetService<I_ServiceFinder>(this));
        m_club.Dispose();
        m_isClubOpen = false;
        Assert.Equal(0, Ask());
        Assert.Equal(200, Ask());

        int Ask()
        {
            WebTransfer answer = world.Web.Get(this, "/cloud");
            Step(4);
            return answer.Code;
        }
    }
}
