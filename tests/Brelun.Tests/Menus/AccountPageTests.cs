using Brelun.Content.Cloud;
using Brelun.UI;
using Platform.Input;
using Platform.Storage;
using Platform.Web;

namespace Brelun.Tests.Menus;

public sealed class AccountPageTests : CloudTest
{
    private const string k_email = "ada@example.org";

    private BrelunAccountPage m_page = null!;

    private World OpenPage(DataFolder? data = null)
    {
        World world = StartWithCloud(data);
        In(world, () =>
        {
            MainMenuWindow menu = UIManager.Instance.GetMainMenu()!;
            menu.SceneObject.SetActive(true);
            menu.ShowMainMenuPage(menu.m_accountPage);
            m_page = menu.m_accountPage.m_brelunPage;
        });
        Step(3);
        return world;
    }

    private string Shown => $"{(m_page.m_loginPage.IsActive ? "login " : "")}{(m_page.m_verifyPage.IsActive ? "verify " : "")}"
        + $"{(m_page.m_logoutPage.IsActive ? "logout " : "")}{(m_page.m_errorPlate.IsActive ? m_page.m_errorText.GetTextString() : "")}";

    private void Do(World world, Action action)
    {
        In(world, action);
        Step(6);
    }

    private void AskForCode(World world) => Do(world, () =>
    {
        m_page.m_loginInputField.SetTextString(k_email);
        m_page.LoginPressed();
    });

    [Fact]
    public void A_login_goes_from_address_to_code_to_user()
    {
        World world = OpenPage();
        Assert.Equal("login ", Shown);
        Do(world, () =>
        {
            m_page.m_loginInputField.SetTextString("nobody");
            m_page.LoginPressed();
        });
        Assert.Equal("login ", Shown);
        Assert.Empty(Codes);

        AskForCode(world);
        Assert.Equal("verify ", Shown);
        Do(world, () =>
        {
            m_page.m_accessCodeInputField.SetTextString("WRONG");
            m_page.VerifyPressed();
        });
        Assert.Equal("verify Invalid code", Shown);

        // The wrong one makes room. Pasted in two parts, in small letters, and finished with Enter.
        In(world, () => UIManager.Instance.ConnectKeyboardTo(m_page.m_accessCodeInputField));
        Step(2);
        Do(world, () =>
        {
            world.Text.Type(Codes[k_email].ToLowerInvariant().Insert(4, " "));
            world.Text.Press(TextKey.Enter);
        });
        Assert.Equal("logout ", Shown);
        Assert.Equal(k_email, m_page.m_userText.GetTextString());
        Assert.False(world.Data.Preferences.Has("BAP_EM"));

        Do(world, m_page.LogoutPressed);
        Assert.Equal("login ", Shown);
        Assert.Empty(m_page.m_loginInputField.GetTextString());
    }

    /// <summary>No field is pressed on the way.</summary>
    [Fact]
    public void The_only_field_of_the_page_takes_what_is_typed()
    {
        World world = OpenPage();
        Do(world, m_page.LoginPressed);
        Do(world, () => world.Text.Type(k_email));
        Do(world, m_page.LoginPressed);
        Assert.Equal("verify ", Shown);
        Do(world, () => world.Text.Type("WRONG"));
        Do(world, m_page.VerifyPressed);
        Assert.Equal("verify Invalid code", Shown);
        Do(world, () => world.Text.Type(Codes[k_email]));
        Do(world, m_page.VerifyPressed);
        Assert.Equal("logout ", Shown);
    }

    /// <summary>The example stays in its field until then, and who is logged in walks by the same keys.</summary>
    [Fact]
    public void Keys_are_for_the_field_while_the_mouse_is_on_the_page()
    {
        World world = OpenPage();
        Drive(world, "mouse 640 300\nwait 0.6\nmouse \"Send me a code\"\nwait 0.5");
        Assert.Null(world.Text.Receiver);
        Drive(world, "keyboard A\nwait 0.2\ntype \"@example.org\"");
        Assert.EndsWith("@example.org", m_page.m_loginInputField.GetTextString());
        In(world, () => CloudManager.Instance.HandleNewRefreshToken(Server.Welcome(k_email)));
        Drive(world, "wait 0.5\nkeyboard A\nwait 0.2");
        Assert.Null(world.Text.Receiver);
    }

    /// <summary>A minute may end while the test runs.</summary>
    [Theory]
    [InlineData(4, "verify ", true)]
    [InlineData(6, "login ", false)]
    public void A_code_on_its_way_is_remembered_for_five_minutes(int minutes, string shown, bool isKept)
    {
        World world = OpenPage();
        AskForCode(world);
        float time = world.Data.Preferences.Get("BAP_TI", 0f);
        world.Data.Preferences.Set("BAP_TI", time - minutes);

        World next = OpenPage(world.Data);
        Assert.Equal(shown, Shown);
        Assert.Equal(isKept, next.Data.Preferences.Has("BAP_EM") && next.Data.Preferences.Has("BAP_TI"));
    }

    private sealed class NoNetwork : I_NetworkProbe
    {
        public bool IsReachable => false;
    }

    [Fact]
    public void Without_a_network_and_services_nothing_is_asked()
    {
        World world = OpenPage();
        world.Web.Home = Task.FromResult<Uri?>(null);
        world.Web.Probe = new NoNetwork();
        In(world, () => world.NotifyAll("OnServicesChanged"));
        Assert.Equal("No internet", Shown);
    }

    [Fact]
    public void Without_an_answer_it_says_so_and_keeps_what_was_typed()
    {
        World world = OpenPage();
        Script.Answer("POST /cloud/v1/login", 500);
        AskForCode(world);
        Assert.Equal("login Failed to login<br>No internet?", Shown);
        Assert.Equal(k_email, m_page.m_loginInputField.GetTextString());
    }
}
