using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Rooms;
using Platform.Rooms.Udp;

namespace Brelun.Tests.Menus;

public sealed class MultiplayerPageTests : RoomTest
{
    private static MainMenuMultiplayerPage PageOf(World world) => UIManager.Instance.GetMainMenu()!.m_multiplayerPage;

    /// <summary>Two people who type the same name, and what each of them reads.</summary>
    private void GoOnline(World world, string name)
    {
        Drive(world, "click Multiplayer\nwait 0.3");
        In(world, () => PageOf(world).m_roomField.SetTextString(name));
        Drive(world, "click \"Go Online\"\nwait 0.3\nclick Yes\nwait 4");
    }

    private string StatusOf(World world) => In(world, () => PageOf(world).m_statusText.GetTextString());

    [Fact]
    public void Who_types_the_same_name_meets_and_finds_the_own_scene_at_home_again()
    {
        World a = Start(), b = Start();
        Spawn(a, Vector3.UnitX);
        GoOnline(a, "Garden ");
        GoOnline(b, "garden");
        Assert.Equal((2, 2), (a.Room.Players.Count, b.Room.Players.Count));
        Assert.Equal("Status: Online", StatusOf(a));
        Assert.Empty(a.FindAll<Probe>());

        Drive(a, "click \"Go Offline\"\nwait 0.3\nclick Yes\nwait 4");
        Assert.Equal("Status: Offline", StatusOf(a));
        Assert.Single(a.FindAll<Probe>());
        Assert.Single(b.Room.Players);
    }

    [Fact]
    public void Nobody_leaves_home_for_a_server_that_does_not_answer()
    {
        World world = Start();
        Probe probe = Spawn(world);
        Relay.ShutDown();
        GoOnline(world, "garden");
        Assert.True(probe.IsAlive());
        Assert.Equal("Status: Offline", StatusOf(world));
        Assert.StartsWith("Nobody answers at this computer.", In(world, () => PageOf(world).m_errorText.GetTextString()));

        world.Room.Network = new MemoryRelay();
        GoOnline(world, "garden");
        Assert.Equal("Status: Online", StatusOf(world));
    }

    /// <summary>Whatever page was open before, and though the own scene is loaded meanwhile.</summary>
    [Fact]
    public void Who_reconnects_in_vain_reads_at_home_why_and_can_try_again()
    {
        World world = Start();
        Spawn(world);
        GoOnline(world, "garden");
        Drive(world, "click Tutorials");
        Relay.ShutDown();
        Run(0.5f);
        Drive(world, "click Reconnect\nwait 6\nuntil 0 \"Go Online\"");
        Assert.Single(world.FindAll<Probe>());
        Assert.True(In(world, () => PageOf(world).m_errorPlate.IsActiveInHierarchy));

        world.Room.Network = new MemoryRelay();
        Drive(world, "click \"Go Online\"\nwait 0.3\nclick Yes\nwait 4");
        Assert.Equal("garden", world.Room.RoomName);
        Assert.False(In(world, () => PageOf(world).m_errorPlate.IsActiveInHierarchy));
    }

    [Fact]
    public void No_is_no_and_a_room_needs_a_name()
    {
        World world = Start();
        Drive(world, "click Multiplayer\nwait 0.3\nclick \"Go Online\"\nwait 0.3");
        Assert.Contains(world.FindAll<FloatingText>(), text => text.m_myText!.GetTextString() == "Type a name");
        In(world, () => PageOf(world).m_roomField.SetTextString("garden"));
        Drive(world, "click \"Go Online\"\nwait 0.3\nclick No\nwait 1");
        Assert.Equal("Status: Offline", StatusOf(world));
        Assert.True(world.Room.IsOffline);
    }

    /// <summary>However it comes, and whichever page is open.</summary>
    [Theory]
    [InlineData("mouseclick Multiplayer\nwait 0.3\nmouseclick Paste")]
    [InlineData("mouseclick Multiplayer\nwait 0.3\nkeyboard LeftControl down\nkeyboard V\nkeyboard LeftControl up")]
    [InlineData("mouseclick Import\nwait 0.3\nmouseclick \"Enter a code\"\nwait 0.3\nmouseclick Paste")]
    public void A_copied_invitation_leads_a_friend_into_the_room(string paste)
    {
        World host = Start(), friend = Start();
        In(host, () => NetManager.Instance.ServerAddress = "[2001:db8::7]:6000");
        GoOnline(host, "our: 50% garden/2");
        Drive(host, "click Copy");
        friend.Text.Clipboard.Text = $"Come and build with me:\n{host.Text.Clipboard.Text}.\n";
        Drive(friend, $"mouse 640 600\nwait 0.5\n{paste}\nwait 0.5\nuntil 3 Yes\nwait 0.5\nmouseclick Yes\nwait 4");
        Assert.Equal("our: 50% garden/2", friend.Room.RoomName);
        Assert.Equal("[2001:db8::7]:6000", In(friend, () => NetManager.Instance.ServerAddress));
        Assert.Contains("Here: you and 1 other", Drive(host, "texts"));
    }

    /// <summary>Right after a crash one still sits there oneself.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_restart_the_room_of_friends_is_one_press_away_and_the_old_seat_is_free(bool afterCrash)
    {
        World host = Start(), friend = Start();
        GoOnline(host, "garden");
        GoOnline(friend, "garden");
        int seat = friend.Room.LocalPlayer.Seat;
        if (!afterCrash)
            Relay.Cut(friend.Room);
        Asleep.Add(friend);
        World next = Start(data: friend.Data);
        Run(4);
        Drive(next, "click Multiplayer\nwait 0.3\nclick \"Go Online\"\nwait 0.3\nclick Yes\nwait 4");
        Assert.Equal(("garden", seat), (next.Room.RoomName, next.Room.LocalPlayer.Seat));
        Assert.Equal((2, 2), (host.Room.Players.Count, host.FindAll<Player>().Count()));
    }

    [Fact]
    public void Who_declines_an_invitation_keeps_the_own_server()
    {
        World world = Start();
        In(world, () => NetManager.Instance.ServerAddress = "club.example");
        world.Text.Clipboard.Text = new Invitation(new RelayAddress("10.0.0.1"), "garden").Code;
        Drive(world, "click Multiplayer\nwait 0.3\nclick Paste\nuntil 3 No\nwait 0.5\nclick No\nwait 0.5");
        Assert.Equal("club.example", In(world, () => PageOf(world).m_serverField.GetTextString()));
        Assert.Equal("club.example", In(world, () => NetManager.Instance.ServerAddress));
    }

    /// <summary>Though the server of the last invitation is still chosen.</summary>
    [Fact]
    public void Who_was_a_guest_becomes_the_host_with_one_press()
    {
        World world = Start();
        In(world, () => NetManager.Instance.ServerAddress = "10.0.0.1");
        Drive(world, "click Multiplayer\nwait 0.3\nclick \"Be the host\"\nwait 0.3");
        Assert.Equal("", In(world, () => PageOf(world).m_serverField.GetTextString()));
        GoOnline(world, "garden");
        Assert.Equal(NetManager.k_thisComputer, In(world, () => NetManager.Instance.ServerAddress));
    }

    /// <summary>As it stands on a friend's screen.</summary>
    [Fact]
    public void A_picture_of_an_invitation_is_one_where_it_is_dropped_on_the_page_and_else_a_picture()
    {
        World world = Start();
        Texture code = ScanCode.Draw(new Invitation(new RelayAddress("10.0.0.1"), "garden").Code, new Colour32(20, 0, 60), new Colour32(255, 240, 200), 5);
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, PictureFile.ToPng(code.Width, code.Height, code.Pixels));
        Drive(world, "head 0 1.6 0 0 20\nclick Multiplayer\nwait 0.5");
        Drop(new Vector2(0.9f, 0.8f));
        Assert.Equal(1, In(world, () => StageOf(world).GetItemCount()));
        Drive(world, "mouse \"Go Online\"");
        Drop(world.Desk.Position);
        Assert.Contains("at 10.0.0.1", Drive(world, "texts"));
        Assert.Equal(1, In(world, () => StageOf(world).GetItemCount()));
        File.Delete(file);

        void Drop(Vector2 place)
        {
            In(world, () => world.DropFile(file, place));
            Run(0.5f);
        }
    }
}
