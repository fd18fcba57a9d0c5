using Brelun.Menus;
using Brelun.UI;
using Platform.Rooms;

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
}
