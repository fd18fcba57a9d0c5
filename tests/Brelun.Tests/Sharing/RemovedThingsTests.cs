using Brelun.Manipulation;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

public sealed class RemovedThingsTests : RoomTest
{
    private const string k_bringBack = "keyboard LeftControl down\nkeyboard Z\nkeyboard LeftControl up\nwait 1";

    [Fact]
    public void What_was_removed_comes_back_to_its_place_for_all_the_latest_first()
    {
        World first = StartOnline(), second = StartOnline();
        Drive(first, "mouse 640 200\nwait 0.2\nspawn Horse 0.2 0.95 1\nspawn SoccerCar -0.2 0.95 1\nwait 1");
        Pose horse = PoseOf(first, "Horse");
        Remove(first, "Horse");
        Remove(first, "SoccerCar");
        Assert.False(IsThere(second, "Horse") || IsThere(second, "SoccerCar"));

        Drive(first, "mouseclick \"Bring it back\"\nwait 1");
        Assert.True(IsThere(second, "SoccerCar") && !IsThere(second, "Horse"));
        Drive(first, k_bringBack);
        Assert.True(Vector3.Distance(horse.Position, PoseOf(second, "Horse").Position) < 0.01f);
    }

    [Fact]
    public void What_comes_back_stands_beside_what_took_its_place()
    {
        World world = Start();
        Drive(world, "mouse 640 200\nwait 0.2\nspawn Horse 0 0.95 1\nwait 1");
        Pose horse = PoseOf(world, "Horse");
        Remove(world, "Horse");
        Drive(world, "spawn SoccerCar 0 0.95 1\nwait 1");
        Pose car = PoseOf(world, "SoccerCar");
        Drive(world, k_bringBack);
        Assert.True(Vector3.Distance(car.Position, PoseOf(world, "SoccerCar").Position) < 0.005f);
        Assert.InRange(Vector3.Distance(horse.Position, PoseOf(world, "Horse").Position), 0.05f, 0.4f);
    }

    [Fact]
    public void Nothing_comes_back_into_another_scene()
    {
        World world = Start();
        Drive(world, "mouse 640 200\nwait 0.2\nspawn Horse 0 0.95 1\nwait 0.5");
        Remove(world, "Horse");
        Drive(world, $"clear\nwait 0.5\n{k_bringBack}");
        Assert.False(IsThere(world, "Horse"));
    }

    [Fact]
    public void Nothing_offers_to_come_back_while_one_goes_online()
    {
        World world = Start();
        Drive(world, "mouse 640 200\nwait 0.2\nspawn Horse 0 0.95 1\nwait 0.5");
        Remove(world, "Horse");
        Assert.Single(world.FindAll<BringBackCard>());
        EnterDen(world);
        Run(0.1f);
        Assert.Null(In(world, () => GameManager.Instance.GetStage()));
        Assert.Empty(world.FindAll<BringBackCard>());
        Assert.False(In(world, () => world.Service<RemovedThings>().IsLeftToKeys));
    }

    /// <summary>Also after something else was removed there.</summary>
    [Fact]
    public void A_cleared_scene_comes_back_once_nothing_else_does()
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, "mouse 640 200\nwait 0.2\nclear\nwait 1\nspawn Horse 0 0.95 1\nwait 0.5");
        Drive(world, "mouseclick Scene\nwait 0.3\nmouseclick \"Clear scene\"\nwait 0.5\nmouseclick Clear\nwait 1");
        Assert.False(IsThere(world, "Horse"));
        Drive(world, "spawn SoccerCar 0 0.95 1\nwait 0.5");
        Remove(world, "SoccerCar");
        Drive(world, k_bringBack);
        Assert.True(IsThere(world, "SoccerCar") && !IsThere(world, "Horse"));
        Drive(world, $"{k_bringBack}\nmouseclick Yes\nwait 2");
        Assert.True(IsThere(world, "Horse") && !IsThere(world, "SoccerCar"));
    }

    [Fact]
    public void What_was_removed_before_the_scene_was_cleared_comes_back_after_it()
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, "mouse 640 200\nwait 0.2\nclear\nwait 1\nspawn Horse 0.2 0.95 1\nspawn SoccerCar -0.2 0.95 1\nwait 0.5");
        Remove(world, "Horse");
        Drive(world, "mouseclick Scene\nwait 0.3\nmouseclick \"Clear scene\"\nwait 0.5\nmouseclick Clear\nwait 1");
        Drive(world, $"{k_bringBack}\nwait 2");
        Assert.True(IsThere(world, "SoccerCar") && !IsThere(world, "Horse"));
        Drive(world, k_bringBack);
        Assert.True(IsThere(world, "Horse"));
    }

    [Fact]
    public void What_a_friend_has_loaded_comes_back_after_one_has_cleared_it()
    {
        World ann = StartOnline(), bob = StartOnline();
        In(bob, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(ann, "clear\nwait 1\nspawn Horse 0 0.95 1\nwait 1\nsave layouts/B/01/01\nload layouts/B/01/01\nwait 4");
        BecomeMaster(bob);
        Drive(bob, "mouse 640 200\nwait 0.2\nmouseclick Scene\nwait 0.3\nmouseclick \"Clear scene\"\nwait 0.5\nmouseclick Clear\nwait 1");
        Assert.False(IsThere(ann, "Horse") || IsThere(bob, "Horse"));
        Drive(bob, $"{k_bringBack}\nwait 2");
        Assert.True(IsThere(ann, "Horse") && IsThere(bob, "Horse"));
    }

    public enum Between { FriendClearsAndGoesBack, FriendLoads, LineBreaks, GoesHome, RelayRestarts, HostLeaves }

    [Theory]
    [InlineData(Between.FriendClearsAndGoesBack)]
    [InlineData(Between.FriendLoads)]
    [InlineData(Between.LineBreaks)]
    [InlineData(Between.GoesHome)]
    [InlineData(Between.RelayRestarts)]
    [InlineData(Between.HostLeaves)]
    public void What_was_removed_comes_back_whatever_has_come_between(Between between)
    {
        World ann = StartOnline(), bob = StartOnline();
        Drive(ann, "mouse 640 200\nwait 0.2\nspawn Horse 0.2 0.95 1\nspawn SoccerCar -0.2 0.95 1\nwait 1");
        Remove(ann, "Horse");
        switch (between)
        {
            case Between.FriendClearsAndGoesBack:
                ClearTable(bob);
                Run(1);
                In(bob, () => KeptScenes.Instance.GoOn());
                break;
            case Between.FriendLoads:
                BecomeMaster(bob);
                Drive(bob, "save layouts/B/01/01\nload layouts/B/01/01");
                break;
            case Between.LineBreaks:
                Relay.Cut(ann.Room);
                Drive(ann, "wait 1\nmouseclick Reconnect");
                break;
            case Between.GoesHome:
                GoHome(ann);
                Run(3);
                Drive(ann, k_bringBack);
                Assert.False(IsThere(ann, "Horse"));
                EnterDen(ann);
                break;
            case Between.RelayRestarts:
                Relay.Cut(bob.Room);
                Relay.Cut(ann.Room);
                Drive(bob, "wait 1\nclick Reconnect\nwait 5");
                Drive(ann, "mouseclick Reconnect");
                break;
            case Between.HostLeaves:
                Relay.ShutDown(Platform.Rooms.RoomFailure.HostLeft);
                break;
        }
        Run(8);
        Drive(ann, $"mouse 640 200\nwait 0.2\n{k_bringBack}");
        Assert.True(IsThere(ann, "Horse") && IsThere(ann, "SoccerCar"));
    }

    private void Remove(World world, string thing) =>
        Drive(world, $"mouse /Stage/{thing}\nwait 0.7\nkeyboard F\nuntil 1 Remove\nwait 0.3\nmouseclick Remove\nwait 0.5");

    private static bool IsThere(World world, string thing) => In(world, () => world.FindObject($"/Stage/{thing}") is not null);

    private static Pose PoseOf(World world, string thing) =>
        In(world, () => world.FindObject($"/Stage/{thing}")!.Transform is var place ? new Pose(place.Position, place.Rotation) : default);
}
