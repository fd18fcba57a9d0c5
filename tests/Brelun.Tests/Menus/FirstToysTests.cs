using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Rooms;
using Platform.Storage;

namespace Brelun.Tests.Menus;

/// <summary>The toys of the first scene come once, into a room whose table nobody has touched.</summary>
public sealed class FirstToysTests : RoomTest
{
    private readonly string m_shipped = Directory.CreateTempSubdirectory("brelun-shipped").FullName;

    public FirstToysTests()
    {
        World maker = Start();
        Spawn(maker, 7 * Vector3.UnitX);
        string folder = Directory.CreateDirectory(Path.Combine(m_shipped, "RuntimeAssets/dat/layouts")).FullName;
        In(maker, () =>
        {
            PersistenceManager.Instance.BuildDataSave(StageOf(maker).SceneObject, out DataSave scene);
            File.WriteAllBytes(Path.Combine(folder, "table_med.dat"), SaveFormat.Write(scene));
        });
        Asleep.Add(maker);
    }

    public enum Then
    {
        FriendComes,
        HostGoesHomeAndBack,
        ProgramEnds,
        LineBreaksAndFriendIsFirst,
        ServerFallsAndFriendIsFirst,
    }

    private World Come(DataFolder? data = null)
    {
        World world = Start(data: data, shipped: new ShippedFiles(m_shipped));
        Run(3);
        return world;
    }

    private World Restart(World world)
    {
        Asleep.Add(world);
        Relay.Cut(world.Room);
        return Come(world.Data);
    }

    private void GoOnline(World world)
    {
        EnterDen(world);
        Run(5);
    }

    private void Reconnect(World world)
    {
        Drive(world, "click Reconnect");
        Run(5);
    }

    private void RestartServer(World host, World friend)
    {
        Relay.ShutDown();
        Run(0.3f);
        host.Room.Network = friend.Room.Network = new MemoryRelay();
    }

    private void Clear(World world)
    {
        Assert.Equal([7], ProbePlaces(world));
        In(world, StageOf(world).ClearStage);
        Run(1);
    }

    /// <summary>The card is seen, though the toy wasn't.</summary>
    [Theory]
    [InlineData("keyboard LeftControl down\nkeyboard Z\nkeyboard LeftControl up\nwait 1")]
    [InlineData("mouseclick \"Bring it back\"\nwait 1")]
    public void Cleared_toys_come_back_when_asked_for(string way)
    {
        World world = Come();
        Assert.Equal([7], ProbePlaces(world));
        Drive(world, "mouse 640 200\nwait 0.5\nmouseclick Mode\nwait 0.5\nmouseclick Create\nwait 0.5\nmouseclick Scene\nwait 0.5\n"
            + "mouseclick \"Clear scene\"\nwait 0.5\nmouseclick Clear\nwait 0.5");
        Assert.Empty(ProbePlaces(world));
        Vector3 card = In(world, () => Assert.Single(world.FindAll<BringBackCard>()).Transform.Position);
        Assert.True(In(world, () => GameUtils.IsInCameraView(card, GameCamera.main, 0)));
        Drive(world, way);
        Assert.Equal([7], ProbePlaces(world));
    }

    [Theory]
    [InlineData(Then.FriendComes)]
    [InlineData(Then.HostGoesHomeAndBack)]
    [InlineData(Then.ProgramEnds)]
    [InlineData(Then.LineBreaksAndFriendIsFirst)]
    [InlineData(Then.ServerFallsAndFriendIsFirst)]
    public void A_cleared_table_stays_clear_for_everybody(Then then)
    {
        World host = Come(), friend = Come();
        GoOnline(host);
        if (then == Then.ServerFallsAndFriendIsFirst)
            GoOnline(friend);
        Clear(host);
        switch (then)
        {
            case Then.HostGoesHomeAndBack:
                GoHome(host);
                Run(5);
                Assert.Equal([7], ProbePlaces(host));
                GoOnline(host);
                break;
            case Then.ProgramEnds:
                host = Restart(host);
                GoOnline(host);
                break;
            case Then.LineBreaksAndFriendIsFirst:
                Relay.Cut(host.Room);
                Run(1);
                GoOnline(friend);
                Reconnect(host);
                break;
            case Then.ServerFallsAndFriendIsFirst:
                RestartServer(host, friend);
                Reconnect(friend);
                Reconnect(host);
                break;
        }
        if (!In(friend, () => NetManager.Instance.IsOnline))
            GoOnline(friend);
        Assert.Equal(2, host.Room.Players.Count);
        Assert.Empty(ProbePlaces(host));
        Assert.Empty(ProbePlaces(friend));
    }

    [Fact]
    public void Toys_that_a_friend_found_first_make_room_for_the_scene_that_comes_back()
    {
        World host = Come(), friend = Come();
        GoOnline(host);
        Clear(host);
        Spawn(host, Vector3.UnitX);
        Run(1);
        RestartServer(host, friend);
        GoOnline(friend);
        Assert.Equal([7], ProbePlaces(friend));
        Reconnect(host);
        Run(3);
        Assert.Equal([1], ProbePlaces(host));
        Assert.Equal([1], ProbePlaces(friend));
    }

    [Fact]
    public void Toys_beside_which_something_came_and_went_are_nothing_to_go_on_with()
    {
        World world = Come();
        NetworkObject horse = SpawnToy<NetworkObject>(world, ToysItems.Horse, Vector3.UnitY);
        // Its copy lies on the disk.
        Run(30);
        In(world, () => horse.Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        world = Restart(world);
        Assert.Null(In(world, () => KeptScenes.Instance.FindSceneToGoOnWith()));
    }

    [Fact]
    public void Who_has_cleared_the_table_at_home_opens_a_room_with_a_clear_one()
    {
        World host = Come();
        Clear(host);
        GoOnline(host);
        Assert.Empty(ProbePlaces(host));
    }

    [Fact]
    public void Where_the_program_ended_in_a_room_its_things_come_back_there_and_not_the_first_toys()
    {
        World host = Come();
        GoOnline(host);
        Spawn(host, Vector3.UnitX);
        Run(30);
        host = Restart(host);
        Assert.Equal([7], ProbePlaces(host));
        Drive(host, "click Multiplayer\nwait 0.3\nclick \"Go Online\"\nwait 0.6\nclick Yes\nwait 6");
        Assert.Equal([1, 7], ProbePlaces(host));
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_shipped, recursive: true);
    }
}
