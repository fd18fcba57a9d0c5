/*
 * Two or three worlds share a room over a simulated relay, whose lines a test deadens and revives.
 * The usual path is to set the scene, deaden a line, change things on one or both sides, run until
 * the break is noticed, reconnect, and compare what each world then shows. Where both sides
 * touched the same thing, the outcome depends on who came later, on which property was touched,
 * and on whether the old room still lives; what loses may go to the loser's inventory, which
 * HasKept looks for. The last test plays random sessions and looks for made things that are
 * nowhere.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

/// <summary>
/// Lines are dead for a while, and people go on working on them. In the end whatever anybody made is in the room or in his
/// inventory. BRELUN_SESSIONS says how many random sessions are played.
/// </summary>
public sealed class DeadLineTests : VoxelTest
{
    /// <summary>
    /// Simulated seconds for Run. The first is how long the tests wait for a dead line to be
    /// noticed, the second how long until changes have also reached the copies that later
    /// comparisons rest on. Too short a wait would test another situation, not merely a quicker
    /// one.
    /// </summary>
    private const float k_untilNoticed = 11, k_untilCopied = 25;

    /// <summary>
    /// The seeds run from the first session up to first plus count, so BRELUN_FIRST_SESSION=17 with
    /// BRELUN_SESSIONS=1 plays session 17 alone again. Without the variables seeds 0 to 3 are
    /// played; text that is no number makes the parsing throw.
    /// </summary>
    private static readonly int s_sessions = int.Parse(Environment.GetEnvironmentVariable("BRELUN_SESSIONS") ?? "4");
    private static readonly int s_first = int.Parse(Environment.GetEnvironmentVariable("BRELUN_FIRST_SESSION") ?? "0");

    /// <summary>
    /// The folder's mere existence counts, not what is in it. So false says that nothing went into
    /// this world's inventory, and true doesn't say what did.
    /// </summary>
    private static bool HasKept(World world) => world.Data.Files.FolderExists(world.Data.PathOf("layouts"));

    /// <summary>
    /// The order of the arguments matters: the lines are revived first, then the worlds click one
    /// after another, a second apart, so the first is back before the second asks. For two worlds
    /// this takes 1 + 1 + 6 = 8 seconds.
    /// </summary>
    private void Reconnect(params World[] worlds)
    {
        foreach (World world in worlds)
            Relay.Revive(world.Room);
        foreach (World world in worlds)
        {
            Drive(world, "click Reconnect");
            Run(1);
        }
        Run(6);
    }

    [Fact]
    public void What_was_made_on_a_dead_line_comes_back_into_the_room()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        Run(2);
        Relay.Deaden(b.Room);
        Spawn(b, 2 * Vector3.UnitX);
        Run(k_untilNoticed);
        // Made by the other side after the break, so b has to learn of 3 while a learns of 2.
        Spawn(a, 3 * Vector3.UnitX);
        Reconnect(b);
        Assert.Equal([1, 2, 3], ProbePlaces(a));
        Assert.Equal([1, 2, 3], ProbePlaces(b));
        Assert.False(HasKept(b));
    }

    /// <summary>After the relay has restarted, somebody else may have put the scene back.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_changed_on_a_dead_line_is_changed_for_all(bool isNewRoom)
    {
        // With a new room a is dead too and reconnects first, bringing the scene as it was before
        // b's changes. These must then win over what a has put there, not merely be added to a
        // room that lived on.
        World a = StartOnline(), b = StartOnline();
        ClearTable(a);
        Drive(a, "spawn Horse 0.4 0.95 1\nspawn SoccerCar -0.4 0.95 1\nspawn Drone 0 0.95 1");
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon"));
        Run(3);
        Relay.Deaden(b.Room);
        if (isNewRoom)
            Relay.Deaden(a.Room);
        // Two writings a second apart, both on the dead line: the last must arrive, not the first
        // or the one from before the break.
        In(b, () => text.SetText("Once upon a"));
        Run(1);
        In(b, () => text.SetText("Once upon a time"));
        Interactible car = Find(b, "SoccerCar");
        Vector3 place = car.Transform.LocalPosition + new Vector3(0, 0, -0.2f);
        In(b, () =>
        {
            Move(car, place);
            // Also what he has just moved.
            Interactible horse = Find(b, "Horse");
            Move(horse, horse.Transform.LocalPosition + new Vector3(0, 0.5f, 0));
            Assert.True(horse.DespawnRequest());
        });
        Run(k_untilNoticed);
        // Read again, since the car may have come to rest elsewhere than where it was let go. The
        // comparison below is with where b really saw it stand.
        place = car.Transform.LocalPosition;
        Reconnect(isNewRoom ? [a, b] : [b]);
        Run(3);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal("Once upon a time", world.FindAll<TextNetworkObject>().Single().GetText());
            Assert.True(Vector3.Distance(place, Find(world, "SoccerCar").Transform.LocalPosition) < 0.02f, $"{place} {Find(world, "SoccerCar").Transform.LocalPosition}");
            // The drone is the counterpart of the horse: nobody touched it, so its absence would
            // show that more was removed than b removed.
            Assert.True(In(world, () => world.FindObject("/Stage/Horse") is null && world.FindObject("/Stage/Drone") is not null));
        }
        Assert.False(HasKept(b));
    }

    /// <summary>In a figure that stood there before. If somebody else has drawn in it, too, his is the one that stands there.</summary>
    [Theory]
    [InlineData(false, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, false, false)]
    [InlineData(true, true, false)]
    [InlineData(false, true, true)]
    [InlineData(true, true, true)]
    public void What_was_drawn_on_a_dead_line_is_there_for_all(bool isNewRoom, bool isEditorOpen, bool hasOtherDrawn)
    {
        // Each drawing has its own height: 4 before the break, 5 by a on the dead line, 6 by b.
        // The voxels therefore tell whose work stands in the figure.
        World a = StartOnline(), b = StartOnline();
        ClearTable(a);
        SpawnModel(a);
        Draw(a, height: 4);
        Run(5);
        Relay.Deaden(a.Room);
        if (isNewRoom)
            Relay.Deaden(b.Room);
        Draw(a, height: 5, isEditorOpen);
        if (hasOtherDrawn)
            Draw(b, height: 6);
        Run(k_untilNoticed);
        // Taken before reconnecting, while the two figures still differ. Afterwards both have to
        // equal this one, so a mixture of the rows at 5 and 6 would fail.
        Voxel[] expected = VoxelsOf(FigureOf(hasOtherDrawn ? b : a));
        // In a new room b goes first, so a comes back to a figure that is already there.
        Reconnect(isNewRoom ? [b, a] : [a]);
        Run(k_untilCopied);
        Assert.Equal(expected, VoxelsOf(FigureOf(a)));
        Assert.Equal(expected, VoxelsOf(FigureOf(b)));
        // Only a can lose a drawing, and only if b has drawn too: then a has row 5 in his
        // inventory. In the other cases neither has anything kept.
        Assert.Equal((hasOtherDrawn, false), (HasKept(a), HasKept(b)));

        // Opens the figure in the editor, sets seven voxels in a row, x from 2 to 8, and leaves
        // the editor unless it is to stay open. The short runs give the editor time to start and
        // the queued edits time to be carried out.
        void Draw(World world, int height, bool staysOpen = false)
        {
            VoxelVolumeController model = FigureOf(world);
            In(world, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
            Run(1);
            In(world, () => Edit(model, queue =>
            {
                for (int i = 2; i < 9; i++)
                    queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(i, height, 5));
            }));
            Run(0.2f);
            if (!staysOpen)
                In(world, () => ServiceManager.Instance.DisconnectFromAllServices());
        }

        // Single also guards against doubles: if reconnecting had put a second figure beside the
        // first, this would throw.
        static VoxelVolumeController FigureOf(World world) => StageOf(world).GetChildren().OfType<VoxelVolumeController>().Single();
    }

    /// <summary>Of a figure in which nothing is left, and of the only thing on the table, there is nothing to keep.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(true, true)]
    public void A_figure_that_was_erased_on_a_dead_line_has_gone_for_all(bool isAlone, bool isEditorOpen)
    {
        World a = StartOnline(), b = StartOnline();
        ClearTable(a);
        VoxelVolumeController model = SpawnModel(a);
        In(a, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
        Run(1);
        // The figure has to hold something that both have seen before the break, or emptying it
        // would be no change.
        In(a, () => Edit(model, queue => queue.SetAddBox(new VoxelPoint(2, 2, 2), new VoxelPoint(8, 8, 8), new Colour(1, 0, 0))));
        Run(0.2f);
        In(a, () => ServiceManager.Instance.DisconnectFromAllServices());
        if (!isAlone)
            Spawn(a, Vector3.UnitX);
        Run(5);
        Relay.Deaden(b.Room);
        // The model found by a belongs to a's world; b has to edit his own counterpart of it.
        VoxelVolumeController seen = On(b, model);
        In(b, () => ServiceManager.Instance.StartEditingItem(seen.SceneObject, isNewItem: false, 1));
        Run(1);
        // From 0 to 11 this box encloses the one from 2 to 8 that was added above, so nothing is
        // left of the figure.
        In(b, () => Edit(seen, queue => queue.SetRemoveBox(new VoxelPoint(0, 0, 0), new VoxelPoint(11, 11, 11))));
        Run(0.2f);
        if (!isEditorOpen)
            In(b, () => ServiceManager.Instance.DisconnectFromAllServices());
        Run(k_untilNoticed);
        Reconnect(b);
        Run(3);
        // The figure must be gone for both, and the probe is there only if one was spawned. When
        // the figure was alone the table ends up empty, and even that must not make b keep a
        // scene.
        foreach (World world in (World[])[a, b])
            Assert.Equal((0, isAlone ? 0 : 1), (world.FindAll<VoxelVolumeController>().Count, world.FindAll<Probe>().Count));
        Assert.False(HasKept(b));
    }

    /// <summary>
    /// Gravity belongs to the room and not to a thing in it, so b's 0.5 is given up rather than
    /// carried over. The second change, to 0.3 by a, shows that b follows the room again after
    /// coming back.
    /// </summary>
    [Fact]
    public void Who_changed_the_gravity_on_a_dead_line_has_that_of_the_others_afterwards()
    {
        World a = StartOnline(), b = StartOnline();
        Relay.Deaden(b.Room);
        SetGravity(b, 0.5f);
        Run(k_untilNoticed);
        Reconnect(b);
        Assert.Equal(GravityOf(a), GravityOf(b));
        SetGravity(a, 0.3f);
        Run(1);
        Assert.Equal(GravityOf(a), GravityOf(b));

        static void SetGravity(World world, float times) => In(world, () => world.Find<PhysicsManager>()!.SetGravityMagnitude(times));
        static float GravityOf(World world) => In(world, () => world.Find<PhysicsManager>()!.GetGravityMagnitude());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Of_two_who_move_a_thing_while_one_is_cut_off_the_later_has_it_where_he_put_it(bool isCutOffLater)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon"));
        Run(3);
        Relay.Deaden(b.Room);
        // Whoever comes first puts the text at 1 and the later one at 0.2, whichever of them is
        // cut off. So one check, X near 0.2, serves both cases, and the two seconds between them
        // make clear who was later.
        foreach ((World world, float x) in isCutOffLater ? new[] { (a, 1), (b, 0.2f) } : [(b, 1), (a, 0.2f)])
        {
            In(world, () => Move(SeenBy(world, text)!.Get<Interactible>()!, new Vector3(x, 1.4f, 1)));
            Run(2);
        }
        Run(k_untilNoticed);
        Reconnect(b);
        foreach (World world in (World[])[a, b])
            Assert.InRange(world.FindAll<TextNetworkObject>().Single().Transform.LocalPosition.X, 0.19f, 0.21f);
        Assert.False(HasKept(b));
    }

    /// <summary>
    /// What one player does to the horse in the test below; None leaves it alone, so that the
    /// other's deed has no rival.
    /// </summary>
    public enum Deed { None, Moved, Ridden, Removed }

    [Theory]
    [InlineData(Deed.Removed, Deed.Moved)]
    [InlineData(Deed.Removed, Deed.Ridden)]
    [InlineData(Deed.Moved, Deed.Ridden)]
    [InlineData(Deed.Ridden, Deed.None)]
    [InlineData(Deed.Ridden, Deed.Moved)]
    public void A_toy_stands_where_somebody_last_put_it_or_rode_it_while_one_was_cut_off(Deed ofCutOff, Deed later)
    {
        World a = StartOnline(), b = StartOnline();
        ClearTable(a);
        Drive(a, "spawn Horse 0 0.95 1\nspawn Drone 0.8 0.95 1");
        Run(3);
        Vector3 before = Find(a, "Horse").Transform.LocalPosition;
        Relay.Deaden(b.Room);
        // The one who is cut off acts first and towards +0.3, the other a second later towards
        // -0.3, so the side on which the horse ends up tells whose deed has won.
        Do(b, ofCutOff, 0.3f);
        Run(1);
        Do(a, later, -0.3f);
        Run(k_untilNoticed);
        // The last to act has the right place: a, or b if a did nothing. It is read after the
        // wait, when a ridden horse has come to a stand.
        Vector3 place = Find(later == Deed.None ? b : a, "Horse").Transform.LocalPosition;
        // Without this a deed that had no effect would pass unnoticed, since the horse would stand
        // at the same place in both worlds anyway.
        Assert.True(Vector3.Distance(before, place) > 0.1f, $"It still stands at {place}");
        Reconnect(b);
        Run(3);
        foreach (World world in (World[])[a, b])
            Assert.True(Vector3.Distance(place, Find(world, "Horse").Transform.LocalPosition) < 0.05f, $"{place} {Find(world, "Horse").Transform.LocalPosition}");
        Assert.False(HasKept(b));
        // What still stands would come twice.
        Assert.Null(b.Service<RemovedThings>().Latest);

        // Does the deed in the given world and lets time pass where it needs it. For riding only
        // the sign of x counts, as the direction of the stick; for moving x is the place itself.
        void Do(World world, Deed deed, float x)
        {
            if (deed == Deed.Ridden)
                Drive(world, $"ride /Stage/Horse\nstick left {(x > 0 ? "0.5" : "-0.5")} 1\nwait 1.5\nstick left 0 0\nwait 0.5\nride off");
            else if (deed == Deed.Moved)
            {
                In(world, () => Find(world, "Horse").LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false));
                Run(0.3f);
                In(world, () => Find(world, "Horse").LocalTranslateTo(new Vector3(x, 0.95f, 1)));
                Run(0.5f);
                In(world, () => Find(world, "Horse").LocalInteractionEnd(BPNode.RightHand));
            }
            else if (deed == Deed.Removed)
            {
                // The horse is described before it is despawned, as there is nothing to describe
                // afterwards. This entry is the one that must be gone from b's list at the end if
                // the horse stands again.
                In(world, () => world.Service<RemovedThings>().Add(RemovedThings.Describe(Find(world, "Horse").SceneObject)!));
                Assert.True(In(world, Find(world, "Horse").DespawnRequest));
            }
        }
    }

    /// <summary>The others still believe it in his hand, until they notice that he is gone.</summary>
    [Fact]
    public void What_somebody_had_in_hand_when_his_line_died_and_then_removed_is_gone_for_all()
    {
        World a = StartOnline(), b = StartOnline();
        ClearTable(a);
        Drive(a, "spawn Horse 0 0.95 1\nspawn Drone 0.8 0.95 1");
        Run(3);
        In(b, () => Find(b, "Horse").LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false));
        // Time for a to hear that b holds the horse, before the line dies. Letting go and removing
        // both happen after that, so a hears of neither until b is back.
        Run(1);
        Relay.Deaden(b.Room);
        Run(1);
        In(b, () =>
        {
            Find(b, "Horse").LocalInteractionEnd(BPNode.RightHand);
            Assert.True(Find(b, "Horse").DespawnRequest());
        });
        Run(k_untilNoticed);
        Reconnect(b);
        Assert.True(In(a, () => a.FindObject("/Stage/Horse") is null));
    }

    /// <summary>
    /// Text on one side, place and scale on the other: the changes don't touch the same property,
    /// so both survive and nobody needs a copy in the inventory.
    /// </summary>
    [Fact]
    public void What_is_written_on_a_dead_line_and_what_others_do_to_the_thing_meanwhile_are_both_so_for_all()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon"));
        Run(3);
        Relay.Deaden(b.Room);
        In(b, () => text.SetText("Once upon a time"));
        In(a, () =>
        {
            Interactible seen = SeenBy(a, text)!.Get<Interactible>()!;
            Move(seen, new Vector3(1, 1.4f, 1));
            seen.LocalScaleTo(2);
        });
        Run(k_untilNoticed);
        Reconnect(b);
        foreach (World world in (World[])[a, b])
        {
            // From here the variable stands for the text of the world being checked, found anew,
            // as b's object from before the break need not be the one that is there now.
            text = world.FindAll<TextNetworkObject>().Single();
            Assert.Equal(("Once upon a time", 2), (text.GetText(), text.Get<Interactible>()!.m_currentScale));
            Assert.InRange(text.Transform.LocalPosition.X, 0.8f, 1.2f);
        }
        Assert.False(HasKept(b));
    }

    /// <summary>
    /// Here b moved the text and a rewrote it. Place and words are merged, giving "Good night" at
    /// 0.5, but b's world had last shown "Once upon a time", and that is what makes it keep a copy.
    /// </summary>
    [Fact]
    public void A_word_that_somebody_has_moved_on_a_dead_line_while_others_wrote_another_stands_there_with_theirs_and_is_kept()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon a time"));
        // The long wait lets the first text be copied before the break, so that what follows is
        // judged against a settled state.
        Run(k_untilCopied);
        Relay.Deaden(b.Room);
        In(b, () => Move(text.Get<Interactible>()!, new Vector3(0.5f, 1.4f, 1)));
        In(a, () => SeenBy(a, text)!.SetText("Good night"));
        Run(k_untilNoticed);
        Reconnect(b);
        Run(k_untilCopied);
        foreach (World world in (World[])[a, b])
        {
            text = world.FindAll<TextNetworkObject>().Single();
            Assert.Equal(("Good night", 0.5f), (text.GetText(), text.Transform.LocalPosition.X));
        }
        Assert.True(HasKept(b));
    }

    /// <summary>The others have told him of everything anew, and know him by another number.</summary>
    [Fact]
    public void Who_writes_something_else_after_a_dead_line_has_lost_nothing_to_others_nor_they_to_him()
    {
        // Nothing is changed during the break itself. The writing comes five seconds after the
        // return and must count as an ordinary change: a sees it, and neither world takes the
        // replaced text for lost work.
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon a time"));
        Run(k_untilCopied);
        Relay.Deaden(b.Room);
        Run(k_untilNoticed);
        Reconnect(b);
        Run(5);
        In(b, () => b.FindAll<TextNetworkObject>().Single().SetText("Good night"));
        Run(k_untilCopied);
        Assert.Equal("Good night", a.FindAll<TextNetworkObject>().Single().GetText());
        Assert.False(HasKept(a) || HasKept(b));
    }

    /// <summary>
    /// Taking a thing in hand to scale it could also count as putting it somewhere. The later move
    /// by a must win for the place alone, leaving b's scale of 2, so both worlds end at scale 2 and
    /// X 0.5.
    /// </summary>
    [Fact]
    public void Who_scales_a_thing_on_a_dead_line_has_done_so_for_all_though_others_have_moved_it_since()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon a time"));
        Run(3);
        Relay.Deaden(b.Room);
        In(b, () =>
        {
            Interactible thing = text.Get<Interactible>()!;
            thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false);
            thing.LocalScaleTo(2);
            thing.LocalInteractionEnd(BPNode.RightHand);
        });
        // Puts a second between the two deeds, so that a's move is clearly the later one.
        Run(1);
        In(a, () => Move(SeenBy(a, text)!.Get<Interactible>()!, new Vector3(0.5f, 1.4f, 1)));
        Run(k_untilNoticed);
        Reconnect(b);
        foreach (World world in (World[])[a, b])
        {
            text = world.FindAll<TextNetworkObject>().Single();
            Assert.Equal((2, 0.5f), (text.Get<Interactible>()!.m_currentScale, text.Transform.LocalPosition.X));
        }
    }

    [Fact]
    public void What_somebody_cleared_and_brought_back_on_a_dead_line_is_back_for_all()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        // The scene has to be copied before it is cleared, or there would be no latest scene for b
        // to go on with.
        Run(k_untilCopied);
        ClearTable(b);
        Run(3);
        Assert.Empty(ProbePlaces(a));
        Relay.Deaden(b.Room);
        // The clearing reached the room but the bringing back did not. On return b's probe must
        // count as newly there, and not as something the room has already done away with.
        In(b, () => KeptScenes.Instance.GoOnWith(KeptFolders.NameIn(KeptFolders.k_latest)));
        Run(k_untilNoticed);
        Reconnect(b);
        foreach (World world in (World[])[a, b])
            Assert.Equal([1], ProbePlaces(world));
        Assert.False(HasKept(b));
    }

    /// <summary>
    /// Takes, moves and lets go at once, without time passing in between. It does not enter a world
    /// itself, so callers wrap it in In for the world the thing belongs to.
    /// </summary>
    private static void Move(Interactible thing, Vector3 place)
    {
        thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false);
        thing.LocalTranslateTo(place);
        thing.LocalInteractionEnd(BPNode.RightHand);
    }

    /// <summary>
    /// The order carries meaning: the test takes Broken and whatever stands after it for cases in
    /// which the group is broken up, by comparing with &gt;=.
    /// </summary>
    public enum Grouping { OfOldThings, OfOldAndNew, NewIntoOldGroup, Broken, JustMadeAndBroken }

    [Theory]
    [InlineData(Grouping.OfOldThings)]
    [InlineData(Grouping.OfOldAndNew)]
    [InlineData(Grouping.NewIntoOldGroup)]
    [InlineData(Grouping.Broken)]
    [InlineData(Grouping.JustMadeAndBroken)]
    public void What_was_done_to_a_group_on_a_dead_line_is_so_for_all(Grouping deed)
    {
        // A new car is spawned by b only after the break; otherwise it stands on the table from
        // the start, like the horse and the drone.
        bool isCarNew = deed is Grouping.OfOldAndNew or Grouping.NewIntoOldGroup, isBroken = deed >= Grouping.Broken;
        World a = StartOnline(), b = StartOnline();
        ClearTable(a);
        Drive(a, "spawn Horse 0.4 0.95 1\nspawn Drone 0 0.95 1");
        if (!isCarNew)
            Drive(a, "spawn SoccerCar -0.4 0.95 1");
        Run(3);
        // These three cases need a group that exists before the break. For NewIntoOldGroup it
        // holds two toys, and the car joins them on the dead line.
        if (deed is Grouping.NewIntoOldGroup or Grouping.Broken or Grouping.JustMadeAndBroken)
            Group(isBroken ? ["Horse", "Drone", "SoccerCar"] : ["Horse", "Drone"]);
        // The others have heard of it, which nobody has told any more.
        Run(deed == Grouping.JustMadeAndBroken ? 0 : k_untilCopied);
        Relay.Deaden(b.Room);
        if (isCarNew)
            Drive(b, "spawn SoccerCar -0.4 0.95 1");
        Run(1);
        if (isBroken)
            Break();
        else
            Group(deed == Grouping.NewIntoOldGroup ? ["SoccerCar"] : ["Horse", "Drone", "SoccerCar"]);
        Run(k_untilNoticed);
        Reconnect(b);
        Run(k_untilCopied);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal(isBroken ? 0 : 1, world.FindAll<GroupController>().Count);
            // The path tells whether a toy hangs in the group or on the stage, and its place in
            // the world must be the same within 0.1 either way: grouping and breaking may not
            // shift anything.
            foreach ((string toy, float x) in new[] { ("Horse", 0.4f), ("Drone", 0), ("SoccerCar", -0.4f) })
                Assert.InRange(In(world, () => world.FindObject($"/Stage/{(isBroken ? "" : "EmptyGroup/")}{toy}")!.Transform.Position.X), x - 0.1f, x + 0.1f);
            // A group that has grown weighs something else, and so counts as changed by others, too.
            Assert.False(HasKept(world) && deed != Grouping.NewIntoOldGroup);
        }

        // Uses the group that b already has and makes one only if there is none, so a second call
        // adds to the first group. Toys are hung in between the start and the finish of editing.
        void Group(string[] toys)
        {
            GroupController group = b.Find<GroupController>() ?? SpawnItem<GroupController>(b, InternalItems.EmptyGroup, new Vector3(0, 1, 1));
            In(b, () =>
            {
                group.EditingStarted();
                foreach (string toy in toys)
                    Hang(Find(b, toy).Get<NetworkObject>()!, group);
                group.EditingFinished();
            });
        }

        // The members are hung on the stage first and the group is despawned last, so that it goes
        // alone and the toys stay.
        void Break() => In(b, () =>
        {
            GroupController group = b.Find<GroupController>()!;
            group.EditingStarted();
            foreach (NetworkObject member in group.GetChildren())
                Hang(member, StageOf(b));
            Assert.True(group.Get<Interactible>()!.DespawnRequest());
        });

        // Takes the thing over before changing its parent, and gives it the local place and turn
        // that leave it where it stands. If parent and thing are both turned by 90 degrees about
        // the same axis, the local turn is none.
        static void Hang(NetworkObject thing, NetworkObject parent)
        {
            thing.Get<NetView>()!.TryTakeOver();
            parent.AdoptChild(thing, parent.Transform.ToLocalPoint(thing.Transform.Position),
                Quaternion.Inverse(parent.Transform.Rotation) * thing.Transform.Rotation, Vector3.Zero);
        }
    }

    /// <summary>
    /// Looks directly under the stage. A toy in a group has the path /Stage/EmptyGroup/Horse and is
    /// not found here by its plain name.
    /// </summary>
    private static Interactible Find(World world, string thing) => In(world, () => world.FindObject($"/Stage/{thing}")!.Get<Interactible>()!);

    /// <summary>
    /// Both wrote the same property, so they can't be merged: the room has the later 6, and b's 5
    /// is in the scene that was put into his inventory. He goes home before loading it, so the room
    /// is not changed by the check.
    /// </summary>
    [Fact]
    public void Who_changed_something_on_a_dead_line_that_others_have_changed_since_finds_it_in_the_inventory()
    {
        World a = StartOnline(), b = StartOnline();
        Probe old = Spawn(b, Vector3.UnitX);
        Run(2);
        Relay.Deaden(b.Room);
        old.Write("Colour", 5);
        Run(k_untilNoticed);
        a.FindAll<Probe>().Single().Write("Colour", 6);
        Reconnect(b);
        Assert.Equal(6, a.FindAll<Probe>().Single().Values["Colour"]);
        GoHome(b);
        Run(3);
        In(b, () => StageOf(b).LoadStage("layouts/A/01/01"));
        Run(3);
        Assert.Equal(5, b.FindAll<Probe>().Single().Values["Colour"]);
    }

    /// <summary>
    /// The same probe, but different properties: b's Colour 5 and a's Size 6 are merged to (5, 6),
    /// unlike two values for one property, of which one has to give way.
    /// </summary>
    [Fact]
    public void Of_two_who_change_different_things_about_one_while_one_is_cut_off_both_have_done_so_for_all()
    {
        World a = StartOnline(), b = StartOnline();
        Probe old = Spawn(b, Vector3.UnitX);
        old.Write("Colour", 1);
        old.Write("Size", 1);
        Run(2);
        Relay.Deaden(b.Room);
        old.Write("Colour", 5);
        SeenBy(a, old)!.Write("Size", 6);
        Run(k_untilNoticed);
        Reconnect(b);
        foreach (World world in (World[])[a, b])
        {
            PropertyTable values = world.FindAll<Probe>().Single().Values;
            Assert.Equal((5, 6), (values["Colour"], values["Size"]));
        }
        Assert.False(HasKept(b));
    }

    /// <summary>
    /// Both lines die and a returns first, so a's text is what the new room begins with. One letter
    /// changed out of twenty is not worth a copy of b's scene; a wholly different text is.
    /// </summary>
    [Theory]
    [InlineData("What she has written", false)]
    [InlineData("What she had written", false)]
    [InlineData("Nothing of it", true)]
    public void What_others_change_before_they_put_the_scene_into_a_new_room_is_kept_if_little_of_it_is_left(string after, bool isKept)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("What she has written"));
        Run(2);
        Relay.Deaden(a.Room);
        Relay.Deaden(b.Room);
        In(a, () => SeenBy(a, text)!.SetText(after));
        Run(k_untilNoticed);
        Reconnect(a, b);
        Run(20);
        Assert.Equal(after, b.FindAll<TextNetworkObject>().Single().GetText());
        Assert.Equal(isKept, HasKept(b));
    }

    /// <summary>They may clear before anybody has noticed that the line is dead, and after an earlier break.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Who_is_away_while_others_clear_finds_all_in_the_inventory_and_reads_so(bool isNoticed, bool isSecondBreak)
    {
        // The probe at 5 is made by the one who will clear, the others by the one who is away, so
        // the inventory must be shown to hold the whole scene and not just its owner's work.
        World a = StartOnline(), b = StartOnline();
        Spawn(b, 5 * Vector3.UnitX);
        Spawn(a, Vector3.UnitX);
        Run(2);
        // An earlier break with its own return, during which 2 is made. What was remembered for
        // that one must not spoil the second.
        if (isSecondBreak)
        {
            Relay.Deaden(a.Room);
            Spawn(a, 2 * Vector3.UnitX);
            Run(k_untilNoticed);
            Reconnect(a);
        }
        Spawn(a, 3 * Vector3.UnitX);
        Run(2);
        Relay.Deaden(a.Room);
        // After one second a still believes himself online when b clears; after eleven he knows
        // that he is cut off.
        Run(isNoticed ? k_untilNoticed : 1);
        ClearTable(b);
        Spawn(b, 9 * Vector3.UnitX);
        Run(k_untilNoticed);
        // Done here by hand instead of with Reconnect, so that the message is looked for four
        // seconds after the click.
        Relay.Revive(a.Room);
        Drive(a, "click Reconnect");
        Run(4);
        Assert.Equal([9], ProbePlaces(b));
        Assert.Equal([9], ProbePlaces(a));
        Assert.Contains(a.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("Inventory, Scenes: A - 01"));
        GoHome(a);
        Run(3);
        In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
        Run(3);
        // The scene is the one a last saw, so it has b's 5 and, after an earlier break, the 2. The
        // 9 is missing because it was made after the clearing.
        Assert.Equal(isSecondBreak ? [1, 2, 3, 5] : [1, 3, 5], ProbePlaces(a));
    }

    /// <summary>
    /// Each world makes its probe after its own line has died, so none of 1, 2 and 3 has been seen
    /// by the others. Probe 0 was known to the three beforehand, and must come back once though
    /// each of them brings it along.
    /// </summary>
    [Fact]
    public void After_a_router_restart_the_work_of_all_is_there()
    {
        World[] worlds = [StartOnline(), StartOnline(), StartOnline()];
        Spawn(worlds[0], Vector3.Zero);
        Run(2);
        for (int i = 0; i < 3; i++)
        {
            Relay.Deaden(worlds[i].Room);
            Spawn(worlds[i], (i + 1) * Vector3.UnitX);
            // Lines don't all die at once.
            Run(3);
        }
        Run(k_untilNoticed);
        Reconnect(worlds);
        foreach (World world in worlds)
            Assert.Equal([0, 1, 2, 3], ProbePlaces(world));
    }

    /// <summary>
    /// Four seconds are fewer than the tests allow for noticing, so b goes home from a room he may
    /// still believe to be alive. His probe has to go with him, while a, whom it never reached,
    /// sees nothing.
    /// </summary>
    [Fact]
    public void Who_goes_home_on_a_dead_line_takes_the_work_along()
    {
        World a = StartOnline(), b = StartOnline();
        Run(2);
        Relay.Deaden(b.Room);
        Run(4);
        Spawn(b, Vector3.UnitX);
        GoHome(b);
        Run(6);
        Assert.Equal([1], ProbePlaces(b));
        Assert.Empty(ProbePlaces(a));
    }

    [Fact]
    public void Whatever_anybody_made_is_in_the_room_or_in_his_inventory()
    {
        // Losses are gathered over the sessions and reported together at the end, each with its
        // seed, so that one bad session doesn't hide the next.
        var lost = new List<string>();
        for (int seed = s_first; seed < s_first + s_sessions; seed++)
        {
            World[] worlds = [StartOnline(), StartOnline(), StartOnline()];
            Dictionary<float, World> made = Play(worlds, new Random(seed));
            // A place is missing only if it is neither in the first world nor in the world of its
            // maker, who may have gone home, nor in a scene of his inventory.
            float[] missing = [.. made.Keys.Except(ProbePlaces(worlds[0]))
                .Where(place => !ProbePlaces(made[place]).Contains(place) && !HasInInventory(made[place], place))];
            if (missing.Length > 0)
                lost.Add($"session {seed}: {string.Join(", ", missing.Select(place => $"{place} of {Array.IndexOf(worlds, made[place])}"))}");
            // The next session starts three worlds of its own, so those of this one are cut off
            // and put to sleep first.
            foreach (World world in worlds)
            {
                Relay.Cut(world.Room);
                Asleep.Add(world);
            }
        }
        Assert.True(lost.Count == 0, string.Join("\n", lost));
    }

    /// <summary>Answers with what was made, by its place, and who made it.</summary>
    private Dictionary<float, World> Play(World[] worlds, Random random)
    {
        const float frame = 0.1f;
        var made = new Dictionary<float, World>();
        // Each line dies at a half second between 0 and 19.5. The random numbers are drawn in a
        // fixed order, so an added or moved draw makes another session of the same seed.
        float[] deaths = [.. worlds.Select(_ => random.Next(40) / 2f)];
        // A break lasts from 5 to just under 120 seconds, with short ones as likely as long ones
        // on a scale of ratios: a draw of 0.5 gives 5 times the root of 24, about 24.5. Breaks on
        // both sides of the time for noticing occur.
        float[] ends = [.. deaths.Select(death => death + 5 * MathF.Pow(24, random.NextSingle()))];
        for (float time = 0; time < ends.Max() + 1; time += frame)
        {
            for (int i = 0; i < worlds.Length; i++)
            {
                World world = worlds[i];
                // The state of the line is set on each step from the time alone, so no step has to
                // remember whether the change has been made.
                if (time >= ends[i])
                    Relay.Revive(world.Room);
                else if (time >= deaths[i])
                    Relay.Deaden(world.Room);
                // Some don't wait until the line lives again, and find themselves at home.
                if (IsAsked(world) && (time > ends[i] || random.Next(300) == 0))
                    Drive(world, "click Reconnect");
                // The last draw happens only for a world that is online in a room. One step in
                // twenty goes on, which at ten steps a second is a deed about every two seconds.
                if (!world.Room.IsInRoom || !In(world, () => NetManager.Instance.IsOnline) || random.Next(20) > 0)
                    continue;
                // Numbers go up over the three worlds together, so a place stands for one probe
                // and one maker.
                float place = made.Count + 1;
                // Two deeds in three make a probe. The others, and those without a stage, recolour
                // the last probe this world has, or do nothing if it has none. Recolouring makes
                // conflicts but isn't itself checked for loss.
                if (random.Next(3) > 0 && GetStage(world) is not null)
                    made[Spawn(world, place * Vector3.UnitX).Transform.LocalPosition.X] = world;
                else if (world.FindAll<Probe>() is [.., var last])
                    last.Write("Colour", random.Next(9));
            }
            Step(1, frame);
        }
        // The loop ends a second after the last line lives again, which leaves steps for the last
        // click. This gives the returns time to finish before anything is counted.
        Run(8);
        return made;
    }

    /// <summary>
    /// True while the connection is gone but the manager still counts itself in the room, which is
    /// when Play may click Reconnect.
    /// </summary>
    private static bool IsAsked(World world) =>
        In(world, () => NetManager.Instance is { IsConnected: false, State: NetManager.NET_MANAGER_STATE.IN_ROOM });

    private static Stage? GetStage(World world) => In(world, () => GameManager.Instance.GetStage());

    private static bool HasInInventory(World world, float place) => ScenesInInventory(world).Any(scene => scene.Contains(place));
}
