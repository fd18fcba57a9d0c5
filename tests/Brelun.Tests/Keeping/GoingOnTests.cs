using Brelun.UI;
using Platform.Storage;

namespace Brelun.Tests.Keeping;

/// <summary>What was cleared, replaced or open at the end, and "Go on with your scene".</summary>
public sealed class GoingOnTests : RoomTest
{
    private static string? Offer(World world) => In(world, () => KeptScenes.Instance.FindSceneToGoOnWith());

    private void GoOn(World world)
    {
        bool hasWork = In(world, () => StageOf(world).State.HasUnsavedWork);
        In(world, () => KeptScenes.Instance.GoOn());
        Run(0.6f);
        // What nobody has touched goes without a question.
        Assert.Equal(hasWork, world.FindAll<UIText3D>().Exists(text => text.GetTextString().StartsWith("Are you sure", StringComparison.Ordinal)));
        if (hasWork)
            Assert.Contains("What stood here waits", Drive(world, "click Yes\nwait 0.3\ntexts"));
        Run(3);
    }

    private World Close(World world)
    {
        In(world, () => KeptScenes.Instance.KeepForNextTime());
        return StartAfterKill(world);
    }

    private World StartAfterKill(World world)
    {
        Asleep.Add(world);
        return Start(data: world.Data);
    }

    /// <summary>The window can't rest before it does.</summary>
    [Fact]
    public void The_figure_of_the_scene_turns_for_a_moment_each_time_it_is_shown()
    {
        World world = Start();
        Run(4);
        for (int i = 0; i < 2; i++)
        {
            Drive(world, "spawn Horse 0 1 1\nwait 0.5\nclear\nwait 0.7");
            UICase place = world.FindAll<UIPictureTile>().Select(tile => tile.m_case).Single(place => place.Thing is not null);
            Quaternion first = place.m_pivot.Transform.LocalRotation;
            Run(4);
            Quaternion last = place.m_pivot.Transform.LocalRotation;
            Run(1);
            Assert.Equal(last, place.m_pivot.Transform.LocalRotation);
            Assert.InRange(MathF.Abs(Quaternion.Dot(first, last)), 0.7f, 0.95f);
        }
    }

    [Fact]
    public void What_was_cleared_comes_back_and_what_stood_there_takes_its_place()
    {
        World a = Start();
        Run(4);
        In(a, StageOf(a).ClearStage);
        Assert.Null(Offer(a));
        Spawn(a, Vector3.UnitX);
        In(a, StageOf(a).ClearStage);
        Spawn(a, 2 * Vector3.UnitX);
        GoOn(a);
        Assert.Equal([1], ProbePlaces(a));
        GoOn(a);
        Assert.Equal([2], ProbePlaces(a));
        World next = Close(a);
        GoOn(next);
        Assert.Equal([2], ProbePlaces(next));
        // The other one has gone where it stays.
        Assert.Equal("layouts/A/01/01", Offer(next));
    }

    [Fact]
    public void What_was_begun_a_moment_before_the_program_died_is_the_scene_to_go_on_with()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        In(a, StageOf(a).ClearStage);
        Spawn(a, 2 * Vector3.UnitX);
        Run(5);
        a = StartAfterKill(a);
        GoOn(a);
        Assert.Equal([2], ProbePlaces(a));
    }

    [Fact]
    public void What_is_cleared_takes_few_places_of_the_inventory_and_none_of_it_is_lost()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        Drive(a, "save layouts/C/01/01");
        Run(1);
        for (int i = 2; i <= 12; i++)
        {
            In(a, StageOf(a).ClearStage);
            Run(0.2f);
            if (i == 6)
            {
                // What he has loaded is his own from now on.
                In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
                Run(3);
                Assert.Equal([2], ProbePlaces(a));
                In(a, StageOf(a).ClearStage);
            }
            Spawn(a, i * Vector3.UnitX);
            Run(0.2f);
        }
        Assert.Equal([[1], [2], [3, 4, 5, 6], [7], [8], [9], [10]], ScenesInInventory(a).OrderBy(scene => scene[0]));
        Assert.Equal("kept/latest/scene", Offer(a));
    }

    [Fact]
    public void A_scene_that_nobody_has_worked_on_takes_no_place()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        World next = Close(a);
        // The ball of the first scene may be thrown.
        next = Close(next);
        In(next, () => StageOf(next).LoadStage(Offer(next)!));
        Run(3);
        next = Close(next);
        GoOn(next);
        Assert.Equal([1], ProbePlaces(next));
    }

    [Fact]
    public void The_scene_at_home_goes_into_an_empty_room_and_is_still_at_home()
    {
        World a = Start(), b = Start();
        Spawn(a, Vector3.UnitX);
        EnterDen(a);
        Run(3);
        EnterDen(b);
        Run(3);
        Assert.Null(Offer(b));
        GoOn(a);
        Assert.Equal([1], ProbePlaces(b));
        GoHome(a);
        Run(3);
        Assert.Equal([1], ProbePlaces(a));
    }

    /// <summary>Before he goes online he reads that his scene waits for him at home.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_closes_the_program_in_a_room_goes_on_with_his_own_scene_and_that_of_the_room_waits_for_it(bool isSaved)
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        if (isSaved)
            Drive(a, "save layouts/C/01/01\nwait 1");
        EnterDen(a);
        Run(3);
        Spawn(a, 2 * Vector3.UnitX);
        for (int evening = 0; evening < 2; evening++)
        {
            a = CloseInRoom(a);
            Assert.Contains([2], ScenesInInventory(a));
            EnterDen(a);
            Run(5);
            Assert.Equal([2], ProbePlaces(a));
            Assert.DoesNotContain([2], ScenesInInventory(a));
        }
        a = CloseInRoom(a);
        GoOn(a);
        Assert.Equal([1], ProbePlaces(a));
        GoOn(a);
        Assert.Equal([2], ProbePlaces(a));
    }

    [Fact]
    public void Who_begins_in_a_room_and_goes_home_goes_on_with_his_own_scene_first()
    {
        World a = Start(), b = StartOnline();
        Spawn(b, 3 * Vector3.UnitX);
        Spawn(a, Vector3.UnitX);
        Run(1);
        In(a, () => KeptScenes.Instance.KeepForNextTime());
        Asleep.Add(a);
        a = Start("Den", data: a.Data);
        Run(5);
        Spawn(a, 2 * Vector3.UnitX);
        Run(1);
        GoHome(a);
        Run(5);
        GoOn(a);
        Assert.Equal([1], ProbePlaces(a));
    }

    /// <summary>Others have been written later.</summary>
    [Fact]
    public void What_stood_at_home_last_is_the_scene_to_go_on_with()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        EnterDen(a);
        Run(3);
        Spawn(a, 2 * Vector3.UnitX);
        Run(25);
        GoHome(a);
        Run(5);
        a = StartAfterKill(a);
        GoOn(a);
        Assert.Equal([1], ProbePlaces(a));
        In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
        Run(3);
        a = Close(a);
        GoOn(a);
        Assert.Equal([2], ProbePlaces(a));
    }

    private World CloseInRoom(World world)
    {
        World next = Close(world);
        Relay.Cut(world.Room);
        Run(5);
        return next;
    }

    [Fact]
    public void The_work_of_others_is_kept_by_the_master_who_clears_it()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(b, Vector3.UnitX);
        Drive(b, "save layouts/A/01/01");
        Run(1);
        In(a, StageOf(a).ClearStage);
        Run(1);
        GoOn(a);
        Assert.Equal([1], ProbePlaces(b));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_cleared_comes_back_though_a_friend_is_master_now(bool clearsEmptyTable)
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        In(a, () => GameSettings.Instance.SetEnablePlayMode(false));
        BecomeMaster(a);
        Drive(a, "click Scene\nclick \"Clear scene\"\nclick Clear\nwait 1");
        BecomeMaster(b);
        if (clearsEmptyTable)
            ClearTable(b);
        Run(1);
        Assert.NotNull(Offer(a));
        In(a, () => a.Service<RemovedThings>().BringBackLatest());
        Run(3);
        Assert.Equal([1], ProbePlaces(b));
    }

    /// <summary>They hear of it a little later, and until then move what has gone.</summary>
    [Fact]
    public void Whoever_clears_while_others_work_brings_the_scene_back_without_a_question()
    {
        World a = StartOnline(), b = StartOnline();
        Probe probe = Spawn(a, Vector3.UnitX);
        Drive(a, "save layouts/A/01/01");
        Run(1);
        Probe moved = SeenBy(b, probe)!;
        Relay.Delay = 0.1;
        In(a, StageOf(a).ClearStage);
        In(b, () => b.Service<Handiwork>().Note(Handiwork.DEED.MOVED, moved.Get<NetView>()));
        Run(1);
        In(a, () => KeptScenes.Instance.GoOn());
        Run(3);
        Assert.Equal([1], ProbePlaces(b));
    }

    [Fact]
    public void A_saved_scene_is_the_one_to_go_on_with_until_another_is_left_unsaved()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        Drive(a, "save layouts/B/03/03");
        Run(1);
        World next = Close(a);
        Assert.Equal("layouts/B/03/03", Offer(next));
        GoOn(next);
        Assert.Equal([1], ProbePlaces(next));
        Spawn(next, 2 * Vector3.UnitX);
        next = Close(next);
        GoOn(next);
        Assert.Equal([1, 2], ProbePlaces(next));
        // An earlier state of it is no other scene.
        Assert.Null(Offer(next));
        In(next, StageOf(next).ClearStage);
        GoOn(next);
        Assert.Null(Offer(next));
        Drive(next, "save layouts/B/04/04");
        Run(1);
        Assert.Equal("layouts/B/04/04", Offer(Close(next)));
    }

    [Fact]
    public void The_menu_offers_no_scene_that_stands_there_already()
    {
        const string offer = "Go on with your scene";
        World a = Start();
        Spawn(a, Vector3.UnitX);
        Drive(a, "save layouts/B/03/03\nwait 1\nclear\nwait 1");
        Assert.Contains(offer, Drive(a, "texts"));
        Drive(a, "load layouts/B/03/03\nwait 3");
        Assert.DoesNotContain(offer, Drive(a, "texts"));
    }
}
