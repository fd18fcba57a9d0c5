namespace Brelun.Tests.Sharing;

public sealed class PropertySetTests : RoomTest
{
    [Fact]
    public void Changes_of_a_frame_leave_together_and_reach_the_writer_first()
    {
        World a = StartOnline(), b = StartOnline();
        Probe mine = Spawn(a);
        Run(0.2f);
        Probe theirs = SeenBy(b, mine)!;
        bool writerHeardFirst = false;
        mine.WhenChanged = _ => writerHeardFirst = theirs.Heard.Count == 0;

        mine.Write("UM", 1);
        mine.Write("UM", 2);
        mine.Write("D", 0.5f);
        Run(0.2f);

        Assert.Equal(["D=0.5, UM=2"], mine.Heard);
        Assert.Equal(["D=0.5, UM=2"], theirs.Heard);
        Assert.True(writerHeardFirst);

        mine.Write("UM", 2);
        Run(0.2f);
        Assert.Single(theirs.Heard);

        mine.Write("UM", null);
        Run(0.2f);
        Assert.Equal("UM=null", theirs.Heard[^1]);
        Assert.Equal(["D"], theirs.Values.Keys);
    }

    [Fact]
    public void What_a_handler_writes_follows_in_the_next_frame()
    {
        World a = StartOnline(), b = StartOnline();
        Probe mine = Spawn(a);
        Run(0.2f);
        mine.WhenChanged = changed =>
        {
            if (changed.ContainsKey("First"))
                mine.Write("Second", 2);
        };

        mine.Write("First", 1);
        a.Step(1 / 72f);
        Assert.Equal(["First=1"], mine.Heard);
        a.Step(1 / 72f);
        Assert.Equal(["First=1", "Second=2"], mine.Heard);

        Run(0.2f);
        Assert.Equal(["First=1", "Second=2"], SeenBy(b, mine)!.Heard);
    }

    [Fact]
    public void The_last_write_of_a_frame_wins_also_when_it_takes_back_the_others()
    {
        Probe mine = Spawn(Start());
        mine.Write("UM", 1);
        Run(0.1f);
        mine.Write("UM", 2);
        mine.Write("UM", 1);
        Run(0.1f);
        Assert.Equal(1, mine.Values["UM"]);
    }

    [Fact]
    public void What_changed_in_this_frame_is_saved_too()
    {
        World world = Start();
        Probe mine = Spawn(world);
        mine.Write("UM", 1);
        mine.Write("D", 1);
        Run(0.1f);
        mine.Write("UM", 2);
        mine.Write("D", null);
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(mine.SceneObject, out DataSave built) ? built : null)!;
        Assert.Equal(new PropertyTable { ["UM"] = 2 }, save.persistentData.data!["PC_77"]);
    }

    [Fact]
    public void Large_byte_arrays_arrive_on_every_peer_and_at_newcomers()
    {
        World a = StartOnline(), b = StartOnline();
        Probe mine = Spawn(a);
        mine.Write(Probe.Blob, new byte[3000]);
        Run(0.5f);
        Assert.Equal(["Blob=3000 bytes"], mine.Heard);
        Assert.Equal(["Blob=3000 bytes"], SeenBy(b, mine)!.Heard);

        World c = StartOnline();
        Run(2);
        Assert.Equal(3000, ((byte[])SeenBy(c, mine)!.Values[Probe.Blob]!).Length);

        mine.Write(Probe.Blob, null);
        Run(0.5f);
        Assert.Equal("Blob=null", SeenBy(c, mine)!.Heard[^1]);
        Assert.Empty(SeenBy(b, mine)!.Values);
    }

    [Fact]
    public void Two_large_values_in_quick_succession_leave_only_the_second()
    {
        World a = StartOnline(), b = StartOnline();
        Probe mine = Spawn(a);
        mine.Write(Probe.Blob, new byte[1000]);
        a.Step(1 / 72f);
        mine.Write(Probe.Blob, new byte[2000]);
        Run(1);
        Assert.Equal(2000, ((byte[])SeenBy(b, mine)!.Values[Probe.Blob]!).Length);
        Assert.All([a, b], world => Assert.Equal(1, CountBlobs(world)));
    }

    [Fact]
    public void Large_values_of_removed_objects_are_forgotten()
    {
        World a = StartOnline(), b = StartOnline();
        Probe sent = Spawn(a), waiting = Spawn(a);
        sent.Write(Probe.Blob, new byte[1000]);
        Run(0.2f);
        waiting.Write(Probe.Blob, new byte[1000]);
        a.Step(1 / 72f);
        In(a, () =>
        {
            NetManager.Instance.DestroyNetworkObject(sent.SceneObject);
            NetManager.Instance.DestroyNetworkObject(waiting.SceneObject);
        });
        Run(0.5f);
        Assert.All([a, b], world => Assert.Equal(0, CountBlobs(world)));
    }

    private static int CountBlobs(World world) => world.Find<BinaryBlobExchangeRealtimeNetwork>()!.BlobCount;
}
