using Brelun.Content;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Rooms;

namespace Brelun.Tests.Keeping;

public sealed class KeptScenesTests : VoxelTest
{
    public enum Absence { IsKilled, IsKilledAndBeginsThere, GoesHome }

    /// <summary>What others do meanwhile is their own work.</summary>
    [Theory]
    [InlineData(Absence.IsKilled)]
    [InlineData(Absence.IsKilledAndBeginsThere)]
    [InlineData(Absence.GoesHome)]
    public void Who_comes_back_into_a_room_finds_no_copy_of_what_stands_there(Absence absence)
    {
        World ann = Start(), bob = StartOnline();
        Spawn(ann, 3 * Vector3.UnitX);
        EnterDen(ann);
        Run(4);
        Probe ofBob = Spawn(bob, 2 * Vector3.UnitX);
        Spawn(ann, Vector3.UnitX);
        VoxelVolumeController figure = SpawnModel(ann);
        In(ann, figure.StartedEditing);
        In(ann, () => Edit(figure, queue => queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(3, 4, 5))));
        Run(0.2f);
        In(ann, figure.FinishedEditing);
        Run(30);
        // The figure comes last.
        Relay.BulkDelay = 4;
        for (int i = 0; i < 2; i++)
        {
            if (absence == Absence.GoesHome)
            {
                GoHome(ann);
            }
            else
            {
                Asleep.Add(ann);
                Relay.Cut(ann.Room);
            }
            Run(1);
            ofBob.Write("Colour", 5 + i);
            if (absence != Absence.GoesHome)
                ann = Start(absence == Absence.IsKilledAndBeginsThere ? "Den" : "", data: ann.Data);
            if (absence != Absence.IsKilledAndBeginsThere)
            {
                Run(5);
                EnterDen(ann);
            }
            Run(12);
            Assert.Equal([1, 2], ProbePlaces(ann));
            Assert.Empty(ScenesInInventory(ann));
        }
        // The scene from home waits there, or to be gone on with.
        string home = absence == Absence.IsKilled ? "kept/latest/scene" : "kept/own/scene";
        Assert.Equal(3, In(ann, () => PersistenceManager.Instance.LoadDataFromDisk(home))!.persistentData.childPersistentData!.Single().localPosition.X);
    }

    private void GoOnline(World world)
    {
        EnterDen(world);
        Run(3);
    }

    private void GoOffline(World world)
    {
        GoHome(world);
        Run(3);
    }

    [Fact]
    public void Ones_own_scene_waits_while_one_is_online()
    {
        World a = Start(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        Spawn(b, 2 * Vector3.UnitX);
        GoOnline(a);
        Assert.Equal([2], ProbePlaces(a));
        GoOffline(a);
        Assert.Equal([1], ProbePlaces(a));
        Assert.Equal([2], ProbePlaces(b));
        Assert.False(a.Data.Files.FolderExists(a.Data.PathOf("layouts")));
    }

    [Fact]
    public void When_all_close_and_come_back_their_scene_is_on_the_table_and_in_no_inventory()
    {
        World[] friends = [StartOnline(), StartOnline()];
        Spawn(friends[0], Vector3.UnitX);
        SpawnItem<TextNetworkObject>(friends[0], InternalItems.TextLabel, -Vector3.UnitX).SetText("Evening");
        SpawnToy<CarToy>(friends[1], ToysItems.SoccerCar, Vector3.UnitZ);
        Run(30);
        foreach (World friend in friends)
        {
            In(friend, () => KeptScenes.Instance.KeepForNextTime());
            Asleep.Add(friend);
            Relay.Cut(friend.Room);
            Run(1);
        }
        World[] back = [.. friends.Select(friend => Start(data: friend.Data))];
        Array.ForEach(back, EnterDen);
        Run(15);
        Assert.All(back, friend =>
        {
            Assert.Equal((1, 1, 1), (friend.FindAll<Probe>().Count, friend.FindAll<TextNetworkObject>().Count, friend.FindAll<CarToy>().Count));
            Assert.Empty(ScenesInInventory(friend));
            Assert.True(friend.Data.Files.FolderExists(friend.Data.PathOf("kept/now")));
        });
    }

    /// <summary>He could only bring what stood there as he left: she has gone on, saved all of it in her inventory, or cleared the table.</summary>
    [Theory]
    [InlineData(true, "goes on")]
    [InlineData(false, "goes on")]
    [InlineData(true, "saves")]
    [InlineData(false, "saves")]
    [InlineData(true, "clears")]
    public void Who_has_only_looked_on_brings_nothing_back_and_the_others_bring_what_they_had_last(bool areClosed, string last)
    {
        World ann = Start(), bob = StartOnline();
        Spawn(ann, 9 * Vector3.UnitX);
        GoOnline(ann);
        Spawn(ann, Vector3.UnitX);
        Run(30);
        bob = Leave(bob);
        Spawn(ann, 2 * Vector3.UnitX);
        Run(1);
        if (last == "saves")
            Drive(ann, "save layouts/A/01/01");
        else if (last == "clears")
            ClearTable(ann);
        Run(1);
        ann = Leave(ann);
        Run(5);
        EnterDen(bob);
        Run(5);
        Assert.Empty(ProbePlaces(bob));
        EnterDen(ann);
        Run(10);
        foreach (World world in (World[])[ann, bob])
            Assert.Equal(last == "clears" ? [] : [1, 2], ProbePlaces(world));
        Assert.Empty(ScenesInInventory(bob));
        Assert.Equal(last == "goes on" ? 0 : 1, ScenesInInventory(ann).Length);

        World Leave(World world)
        {
            if (!areClosed)
            {
                GoHome(world);
                Run(3);
                return world;
            }
            In(world, () => KeptScenes.Instance.KeepForNextTime());
            Asleep.Add(world);
            Relay.Cut(world.Room);
            Run(1);
            return Start(data: world.Data);
        }
    }

    [Fact]
    public void A_scene_comes_back_into_its_own_room_and_into_none_of_that_name_on_another_server()
    {
        World a = Start();
        Spawn(a, 9 * Vector3.UnitX);
        GoOnline(a);
        Spawn(a, Vector3.UnitX);
        Run(30);
        string server = In(a, () => NetManager.Instance.ServerAddress);
        Assert.Empty(Visit("elsewhere"));
        Assert.Equal([1], Visit(server));

        float[] Visit(string address)
        {
            GoHome(a);
            Run(5);
            In(a, () => NetManager.Instance.ServerAddress = address);
            EnterDen(a);
            Run(5);
            return [.. ProbePlaces(a)];
        }
    }

    [Fact]
    public void Whoever_has_only_looked_on_as_the_program_ended_goes_on_with_the_own_scene()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        GoOnline(a);
        World next = Start(data: a.Data);
        Run(5);
        In(next, () => KeptScenes.Instance.GoOn());
        Run(2);
        Assert.Equal([1], ProbePlaces(next));
        Assert.False(next.Data.Files.FolderExists(next.Data.PathOf("kept/own")));
    }

    [Fact]
    public void The_scenes_of_home_and_of_a_fallen_room_both_outlast_the_end_of_the_program()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        GoOnline(a);
        Spawn(a, 2 * Vector3.UnitX);
        Relay.ShutDown();
        Run(0.3f);
        Drive(a, "click Reconnect");
        Run(1);
        World next = Start(data: a.Data);
        Run(5);
        Assert.Contains(next.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("A - 01"));
        In(next, () => StageOf(next).LoadStage("layouts/A/01/01"));
        Run(2);
        Assert.Equal([2], ProbePlaces(next));
        In(next, () => KeptScenes.Instance.GoOn());
        Run(2);
        Assert.Equal([1], ProbePlaces(next));
    }

    [Fact]
    public void Whoever_leaves_a_room_last_finds_its_scene_in_the_inventory()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        GoOnline(a);
        Spawn(a, 2 * Vector3.UnitX);
        GoHome(a);
        Run(1);
        Assert.Equal([1], ProbePlaces(a));
        bool isTold = false;
        for (int i = 0; i < 15 && !isTold; i++)
        {
            Run(0.2f);
            isTold = a.FindAll<FloatingText>().Exists(text => text.m_myText!.GetTextString().Contains("Inventory, Scenes: A - 01"));
        }
        Assert.True(isTold);
        Assert.NotNull(In(a, () => PersistenceManager.Instance.LoadPreviewFromDisk("layouts/A/01/01")));
        In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
        Run(2);
        Assert.Equal([2], ProbePlaces(a));
    }

    [Fact]
    public void When_the_host_leaves_the_guests_have_the_scene_of_the_room_at_home_and_read_why()
    {
        World host = StartOnline(), guest = Start();
        Spawn(guest, Vector3.UnitX);
        GoOnline(guest);
        Spawn(host, 2 * Vector3.UnitX);
        Spawn(guest, 3 * Vector3.UnitX);
        Run(0.3f);
        Relay.ShutDown(RoomFailure.HostLeft);
        Run(6);
        Assert.Equal([2, 3], ProbePlaces(guest));
        Assert.Contains("The host has closed the room.<br>Nothing that was in it is lost.", guest.FindAll<UIText3D>().Select(text => text.m_text));
        In(guest, () => StageOf(guest).LoadStage("layouts/A/01/01"));
        Run(2);
        Assert.Equal([1], ProbePlaces(guest));
    }

    [Fact]
    public void The_scene_of_a_server_that_fell_and_stands_again_is_put_back_once()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        Run(0.3f);
        Relay.ShutDown();
        Run(0.3f);
        var next = new MemoryRelay();
        (a.Room.Network, b.Room.Network) = (next, next);
        Drive(a, "click Reconnect");
        Drive(b, "click Reconnect");
        Run(5);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal(("Den", 2), (world.Room.RoomName, world.Room.Players.Count));
            Assert.Equal([1], ProbePlaces(world));
        }
    }

    [Theory]
    [InlineData(0.5f)]
    [InlineData(1.25f)]
    public void A_scene_that_is_being_loaded_outlasts_a_broken_line_and_so_does_the_question_what_to_do(float begun)
    {
        World a = StartOnline();
        for (int i = 0; i < 200; i++)
            Spawn(a, Vector3.UnitX);
        In(a, () =>
        {
            PersistenceManager.Instance.BuildDataSave(StageOf(a).SceneObject, out DataSave save);
            StageOf(a).LoadStageFromDataSave(save, loadFast: false);
        });
        Run(begun);
        Relay.Cut(a.Room);
        Run(4);
        Drive(a, "click Reconnect");
        Run(6);
        Assert.True(In(a, () => NetManager.Instance.IsOnline));
        Assert.Equal(200, ProbePlaces(a).Length);
    }

    [Fact]
    public void A_scene_that_is_still_being_read_does_not_hide_the_question_what_to_do()
    {
        World a = StartOnline();
        Spawn(a, Vector3.UnitX);
        Drive(a, "save layouts/A/01/01");
        Run(1);
        In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
        Relay.Cut(a.Room);
        Run(4);
        Drive(a, "click Reconnect");
        Run(6);
        Assert.Equal([1], ProbePlaces(a));
    }

    /// <summary>However somebody comes home from a room whose server has died.</summary>
    [Theory]
    [InlineData("Offline", false)]
    [InlineData("Reconnect", false)]
    [InlineData("Reconnect", true)]
    public void Nothing_is_lost_when_the_server_dies(string answer, bool standsAgain)
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        GoOnline(a);
        Spawn(a, 2 * Vector3.UnitX);
        Run(0.3f);
        Relay.ShutDown();
        Run(0.3f);
        if (standsAgain)
            a.Room.Network = new MemoryRelay();
        Drive(a, $"click {answer}");
        Run(6);
        if (standsAgain)
        {
            Assert.Equal([2], ProbePlaces(a));
            GoOffline(a);
        }
        Assert.Equal([1], ProbePlaces(a));
        In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
        Run(2);
        Assert.Equal([2], ProbePlaces(a));
    }
}
