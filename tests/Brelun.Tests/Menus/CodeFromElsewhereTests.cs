using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.UI;
using Brelun.Xr;
using Cloud;
using Cloud.Script;
using Platform;
using Platform.Graphics;
using Platform.Storage;

namespace Brelun.Tests.Menus;

/// <summary>Friends have published something in their rooms, and somebody opens it at home, or the other way round.</summary>
public sealed class CodeFromElsewhereTests : CloudTest, I_ServiceFinder
{
    private const string k_friend = "192.168.7.10";

    /// <summary>What the friends' services were asked.</summary>
    private readonly CloudScript m_heard = new();

    private readonly CloudServer m_friends;
    private bool m_isOpen = true;

    public CodeFromElsewhereTests() => m_friends = CloudServer.Start(new CloudOptions { IsHosted = true, Script = m_heard });

    public string? LastCode => null;
    string? I_ServiceFinder.FindRoomCode(string email) => null;
    Task<string?> I_ServiceFinder.EnterOwn(string? email) => Task.FromResult<string?>(null);
    Task<string?> I_ServiceFinder.EnterRooms(string login) => Task.FromResult<string?>(null);

    Task<ServicePlace?> I_ServiceFinder.Find(string? roomServer, bool isAtHome) => Task.FromResult<ServicePlace?>(
        roomServer == k_friend && m_isOpen && !isAtHome
            ? new ServicePlace(m_friends.Home, "friends")
            : new ServicePlace(Server.Home, Welcome: Server.Welcome("me@this-computer")));

    public override void Dispose()
    {
        base.Dispose();
        m_friends.Dispose();
    }

    [Theory]
    [InlineData(true, false, "BRL:A:")]
    [InlineData(true, true, "http://192.168.7.10:5058/share/asset/")]
    [InlineData(false, false, "BRL:A:")]
    public void A_code_opens_where_its_thing_isnt(bool isAtHome, bool wasElsewhereSince, string link)
    {
        World friend = Start();
        CloudServer itsPlace = isAtHome ? m_friends : Server;
        friend.Web.Home = Task.FromResult<Uri?>(itsPlace.Home);
        In(friend, () => CloudManager.Instance.HandleNewRefreshToken(itsPlace.Welcome("ann@brelun.example")));
        Step(4);
        byte[] picture = PictureFile.ToPng(2, 1, [255, 0, 0, 255, 0, 0, 255, 255]);
        string address = $"/files/{ContentFiles.NameOf(picture, "png")}";
        friend.Data.Write(ContentFiles.PlaceOf(ContentFiles.NameIn(address)!), picture);
        In(friend, () => ItemManager.Instance.Spawn((int)InternalItems.ImageObject, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!
            .Get<ImageNetworkObject>()!.InitializeWith(address));
        Run(1);
        string id = Publish(friend, StageOf(friend), "Owl")[^12..];

        int heardBefore = m_heard.Received.Length;
        World me = StartAsGuest(wasElsewhereSince ? "192.168.7.11" : k_friend);
        if (!isAtHome)
        {
            EnterDen(me);
            Run(3);
        }
        Enter(me, link + id);
        QRCodeImportWindow found = Assert.Single(me.FindAll<QRCodeImportWindow>());
        In(me, found.ExpandView);
        Drive(me, "click Download\nwait 1");
        In(me, () => found.SceneObject.GetBelow<AssetBody>()!.PreviewPressed());
        Drive(me, "wait 0.2\nclick Yes\nwait 4");
        Assert.True(Assert.Single(me.FindAll<ImageNetworkObject>()).ModelIsReady);
        // The login is for the present services alone.
        Assert.DoesNotContain(m_heard.Received.Skip(heardBefore), request => isAtHome && request.Text.Contains(id) && request.Headers.ContainsKey("Authorization"));
    }

    [Theory]
    [InlineData(true, "Invalid QR Code")]
    [InlineData(false, "It isn't here, and<br>192.168.7.10 doesn't answer")]
    public void Who_may_have_it_and_doesnt_answer_is_named(bool isOpen, string told)
    {
        m_isOpen = isOpen;
        World me = StartAsGuest(k_friend);
        Enter(me, "BRL:A:abcdefghjkmn");
        Assert.Contains(me.FindAll<FloatingText>(), text => text.m_myText!.m_text == told);
    }

    private World StartAsGuest(string server)
    {
        World me = Start(prepare: created => created.SetService<I_ServiceFinder>(this));
        In(me, () => NetManager.Instance.ServerAddress = server);
        Run(1);
        return me;
    }

    private void Enter(World world, string code)
    {
        In(world, () => UIManager.Instance.GetMainMenu()!.ShowMainMenuPage(UIManager.Instance.GetMainMenu()!.m_scanPage));
        Run(1.2f);
        In(world, () => QRCodeTrackingManager.Instance.Desktop!.Enter(code));
        Run(1);
    }
}
