/*
 * Cuts programs off from a shared room, lets others join or change the scene meanwhile, and checks
 * what each sees after the return. The constructor puts two programs online, each with one
 * coloured probe, and JoinWhile brings a third while some are silent. Things turns a scene into
 * sorted text, so that scenes of different programs can be compared. A scene that had to give way
 * is looked for in the inventory, in the file layouts/A/01/01.
 */
using Brelun.UI;

namespace Brelun.Tests.Sharing;

/// <summary>Somebody joins while the others can't be heard. In the end all see one scene, and nobody's work is gone.</summary>
public sealed class BrokenLineTests : RoomTest
{
    private readonly World m_a;
    private readonly World m_b;

    public BrokenLineTests()
    {
        (m_a, m_b) = (StartOnline(), StartOnline());
        Spawn(m_a, Vector3.UnitX).Write("Colour", 5);
        Spawn(m_b, 2 * Vector3.UnitX).Write("Colour", 6);
        // Both probes must have reached both programs before a test cuts a line.
        Run(0.5f);
    }

    /// <summary>Whether the relay notices before or after the newcomer came, and how much later than A comes B back.</summary>
    [Theory]
    [InlineData(true, 0, 0)]
    [InlineData(true, 0.3f, 0.1)]
    [InlineData(true, 3, 0.1)]
    [InlineData(false, 0, 0.1)]
    [InlineData(false, 0.7f, 0)]
    public void The_scene_comes_back_to_a_room_in_which_a_newcomer_waits(bool areGoneBefore, float pause, double delay)
    {
        World c = JoinWhile(asleep: [m_a, m_b], areGoneBefore);
        // The delay is set after the newcomer has joined, so it affects the return alone.
        Relay.Delay = delay;
        Drive(m_a, "click Reconnect");
        // Drive already steps the worlds until its script is done, so the pause comes on top of
        // that time.
        Run(pause);
        Drive(m_b, "click Reconnect");
        Run(7);
        foreach (World world in (World[])[m_a, m_b, c])
        {
            Assert.Equal(["1: 5", "2: 6"], Things(world));
            Assert.Equal(3, world.Room.Players.Count);
            Assert.Equal(3, In(world, () => PlayerManager.Instance.Players.Count));
        }
        Assert.False(HasKept(m_b));
        // The first toys, which stood there until then, are nobody's loss. Of the others' things the newcomer has seen a part if they were there.
        Assert.Equal(!areGoneBefore, HasKept(c));

        // The inventory starts empty here, so a scene that is put away shows up in this first
        // place.
        static bool HasKept(World world) => In(world, () => PersistenceManager.Instance.DataFileExists("layouts/A/01/01"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_the_newcomer_has_made_stays_and_the_old_scene_goes_into_the_inventory(bool areGoneBefore)
    {
        World c = JoinWhile(asleep: [m_a, m_b], areGoneBefore);
        Assert.Equal(!areGoneBefore, c.FindAll<FloatingText>().Exists(text => text.m_myText!.GetTextString().Contains("may lack things")));
        Spawn(c, 3 * Vector3.UnitX).Write("Colour", 7);
        Drive(m_a, "click Reconnect");
        Run(6);
        Assert.Equal(Things(c), Things(m_a));
        // The whole list is not fixed, because the newcomer may also hold part of the old scene.
        Assert.Contains("3: 7", Things(c));
        In(c, () => GameManager.Instance.GetStage()!.ClearStage());
        In(m_a, () => NetManager.Instance.RequestBecomeMaster());
        Run(0.5f);
        // The old scene is loaded by A but looked for at C, which shows both that A had kept it
        // and that it is shared again.
        In(m_a, () => StageOf(m_a).LoadStage("layouts/A/01/01"));
        Run(2);
        Assert.Equal(["1: 5", "2: 6"], Things(c));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void A_line_that_breaks_on_the_way_into_a_room_is_tried_once_more(int breaks, bool arrives)
    {
        World world = Start();
        // With a delay the way into the room takes several frames, so the loop below can catch the
        // program between connecting and arriving.
        Relay.Delay = 0.1;
        EnterDen(world);
        for (int i = 0; i < breaks; i++)
        {
            for (int frame = 0; frame < 500 && !IsOnTheWay(); frame++)
                Step();
            Assert.True(IsOnTheWay());
            Relay.Cut(world.Room);
            Run(0.5f);
        }
        Run(6);
        // After two breaks the program is no longer online, yet it must be in a room: its offline
        // one.
        Assert.Equal((arrives, true), In(world, () => (NetManager.Instance.IsOnline, world.Room.IsInRoom)));

        bool IsOnTheWay() => world.Room is { IsConnected: true, IsOffline: false, IsInRoom: false };
    }

    [Fact]
    public void Without_room_in_the_inventory_the_old_scene_goes_on_waiting()
    {
        World c = JoinWhile(asleep: [m_a, m_b], areGoneBefore: true);
        Spawn(c, 3 * Vector3.UnitX);
        In(m_a, () =>
        {
            var scenes = new InventoryStorage(InventoryManager.m_scenesIdKey);
            // The pattern does not match null, so the loop ends when no slot is free. Saving takes
            // up the slot just found; without it the loop would find the same one for ever.
            while (scenes.FindFreeSlot() is var (box, slot))
                PersistenceManager.Instance.SaveOnDisk(scenes.GetContentFilename(box, slot)!, new DataSave(), null, null);
        });
        Drive(m_a, "click Reconnect");
        Run(6);
        Assert.Equal(["3: "], Things(m_a));
        GoHome(m_a);
        Run(4);
        // Nothing is loaded from the inventory here: the scene that waited comes back by itself in
        // the offline room.
        Assert.Equal(["1: 5", "2: 6"], Things(m_a));
    }

    [Fact]
    public void A_newcomer_hears_all_of_somebody_who_was_silent_and_never_came_back()
    {
        World c = JoinWhile(asleep: [m_a], areGoneBefore: false);
        Assert.Equal(["1: 5", "2: 6"], Things(c));
    }

    [Fact]
    public void A_scene_that_somebody_clears_while_another_is_away_stays_cleared_and_lies_in_the_inventory_of_the_other()
    {
        // A is cut off but not put to sleep, so it runs on alone while B clears the table.
        Relay.Cut(m_a.Room);
        Run(0.3f);
        In(m_b, StageOf(m_b).ClearStage);
        Spawn(m_b, 3 * Vector3.UnitX);
        Drive(m_a, "click Reconnect");
        Run(6);
        Assert.Equal(["3: "], Things(m_a));
        GoHome(m_a);
        Run(3);
        In(m_a, () => StageOf(m_a).LoadStage("layouts/A/01/01"));
        Run(3);
        Assert.Equal(["1: 5", "2: 6"], Things(m_a));
    }

    /// <summary>His program has ended meanwhile and knows the scene from the disk only.</summary>
    [Fact]
    public void What_somebody_else_has_put_back_after_a_new_start_does_not_come_twice()
    {
        // The new program gets nothing but the data of A, so the scene must have reached the disk
        // before the lines are cut.
        Run(30);
        Cut([m_a, m_b]);
        Asleep.Add(m_a);
        World a = Start("Den", data: m_a.Data);
        Run(5);
        Assert.Equal(["1: 5", "2: 6"], Things(a));
        Drive(m_b, "click Reconnect");
        Run(6);
        // Things does not merge equal entries, so a probe that came twice would show as "1: 5"
        // twice.
        Assert.Equal(["1: 5", "2: 6"], Things(m_b));
        Assert.Equal(["1: 5", "2: 6"], Things(a));
    }

    /// <summary>
    /// Joins a newcomer while the given programs sleep. Their lines are cut either before he comes,
    /// or after four seconds in which he shares the room with silent members. They wake only after
    /// that, so they can't tell him anything in between; reconnecting is left to the test.
    /// </summary>
    private World JoinWhile(World[] asleep, bool areGoneBefore)
    {
        Asleep.UnionWith(asleep);
        if (areGoneBefore)
            Cut(asleep);
        World c = Start();
        EnterDen(c);
        Run(4);
        if (!areGoneBefore)
            Cut(asleep);
        Run(1);
        Asleep.Clear();
        Run(0.3f);
        return c;
    }

    private void Cut(World[] worlds)
    {
        foreach (World world in worlds)
            Relay.Cut(world.Room);
    }

    /// <summary>
    /// A probe without a colour leaves nothing after the colon, as in "3: ". Sorting makes the
    /// order of spawning irrelevant.
    /// </summary>
    private static string[] Things(World world) =>
        [.. world.FindAll<Probe>().Select(probe => $"{probe.Transform.LocalPosition.X}: {probe.Values.GetValueOrDefault("Colour")}").Order()];
}
