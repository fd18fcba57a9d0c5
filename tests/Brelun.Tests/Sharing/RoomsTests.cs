using Brelun.UI;
using Platform.Maths;

namespace Brelun.Tests.Sharing;

public sealed class RoomsTests : RoomTest
{
    [Fact]
    public void A_newcomer_finds_the_same_tree_at_the_same_places_of_the_stage()
    {
        World a = StartOnline();
        Probe group = Spawn(a, new Vector3(1, 0, 0)), other = Spawn(a, new Vector3(0, 0, 2));
        Probe born = Spawn(a, new Vector3(0, 0.5f, 0), group), moved = Spawn(a, new Vector3(3, 0, 0), group);
        In(a, () =>
        {
            other.AdoptChild(moved, new Vector3(0, 1, 0), Rotation.FromEuler(0, 30, 0), Vector3.Zero);
            group.AttachComponent(NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT);
            for (int i = 0; i < 6; i++)
                group.AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.BRELUN, $"author{i}"));
        });
        group.Write("UM", 3);
        group.Write(Probe.Blob, new byte[3000]);
        Run(0.2f);

        World b = StartOnline();
        In(b, () => GameManager.Instance.m_stage!.RecenterAt(new Vector3(1, 0, 1), Rotation.FromEuler(0, 90, 0)));
        Run(0.5f);

        Probe seenGroup = SeenBy(b, group)!, seenMoved = SeenBy(b, moved)!;
        Assert.Same(StageOf(b), seenGroup.GetParent());
        Assert.Same(seenGroup, SeenBy(b, born)!.GetParent());
        Assert.Same(SeenBy(b, other), seenMoved.GetParent());
        Assert.Equal(30, seenMoved.Transform.LocalEuler.Y, 0.01);
        Assert.True(In(b, () => seenGroup.IsComponentAttached(NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT)));
        Assert.Equal(["B:author5", "B:author4", "B:author3", "B:author2", "B:author1"], seenGroup.GetAuthorsListSerialized());
        Assert.Equal((3, 3000), (seenGroup.Values["UM"], ((byte[])seenGroup.Values[Probe.Blob]!).Length));
        foreach (Probe probe in (Probe[])[group, other, born, moved])
        {
            Vector3 there = In(b, () => GameUtils.WorldToStagePoint(SeenBy(b, probe)!.Transform.Position));
            Assert.Equal(Round(In(a, () => GameUtils.WorldToStagePoint(probe.Transform.Position))), Round(there));
        }
        Assert.Equal(new Vector3(1, 0, 0), Round(seenGroup.Transform.Position));
        Assert.Equal(["Player1", "Player2"], In(b, () => PlayerManager.Instance.Players.Select(player => player.GetName()).Order()));
    }

    [Fact]
    public void The_master_removes_what_belongs_to_others_with_everything_below_it()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Probe group = Spawn(b);
        Probe child = Spawn(b, parent: group);
        Run(0.2f);

        Log.Expect("Received DestroyNetworkObject but I don't have privileges");
        In(c, () => NetManager.Instance.DestroyNetworkObject(SeenBy(c, group)!.SceneObject));
        Run(0.2f);
        Assert.All([a, b, c], world => Assert.NotNull(SeenBy(world, child)));
        Assert.Same(SeenBy(c, group), SeenBy(c, child)!.GetParent());

        In(a, () => NetManager.Instance.DestroyNetworkObject(SeenBy(a, group)!.SceneObject));
        Run(0.2f);
        Assert.All([a, b, c], world => Assert.Empty(world.FindAll<Probe>()));
    }

    [Fact]
    public void What_others_put_below_ones_own_object_ends_with_it_for_everybody()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Probe group = Spawn(b);
        Run(0.2f);
        Spawn(c, parent: group);
        Run(0.2f);
        // This one arrives when the group is gone.
        Spawn(c, parent: group);
        In(b, () => NetManager.Instance.DestroyNetworkObject(group.SceneObject));
        Run(0.2f);
        Assert.All([a, b, c, StartOnline()], world => Assert.Empty(world.FindAll<Probe>()));
    }

    [Fact]
    public void Newcomers_find_what_leavers_left_where_it_hangs()
    {
        World a = StartOnline(), b = StartOnline();
        Probe group = Spawn(a, Vector3.UnitX);
        Run(0.2f);
        Probe left = Spawn(b);
        int id = left.GetNetworkViewId();
        Run(0.2f);
        In(b, () =>
        {
            SeenBy(b, group)!.AdoptChild(left, Vector3.UnitY, Rotation.FromEuler(0, 30, 0), Vector3.Zero);
            NetManager.Instance.SendRPCsNow();
            NetManager.Instance.GoOffline();
        });
        Run(3);

        World c = StartOnline();
        Run(0.2f);
        NetworkObject seen = In(c, () => NetManager.Instance.FindNetviewById(id)!.Get<NetworkObject>()!);
        Assert.Same(SeenBy(c, group), seen.GetParent());
        Assert.Equal(Vector3.UnitY, Round(seen.Transform.LocalPosition));
        Assert.Equal(30, seen.Transform.LocalEuler.Y, 0.01);
    }

    [Fact]
    public void Only_the_master_can_order_others_to_destroy_or_clear()
    {
        World a = StartOnline(), b = StartOnline();
        Probe probe = Spawn(a);
        Run(0.2f);
        Log.Expect("may not call MasterSaysDestroy");
        Log.Expect("may not call OnClearStageRPC");
        In(b, () =>
        {
            NetManager.Instance.Get<NetView>()!.Call("MasterSaysDestroy", Platform.Rooms.To.Others, probe.GetNetworkViewId());
            StageOf(b).Get<NetView>()!.Call("OnClearStageRPC", Platform.Rooms.To.Others);
        });
        Run(0.2f);
        Assert.True(probe.IsAlive());
    }

    [Fact]
    public void No_object_hangs_below_itself()
    {
        World world = Start();
        Probe top = Spawn(world), middle = Spawn(world, parent: top), low = Spawn(world, parent: middle);
        Log.Expect("would cause a circular reference");
        In(world, () => low.AdoptChild(top, default, Quaternion.Identity, default));
        Assert.Equal(2, top.GetTotalChildCount());
        Assert.Same(StageOf(world), top.GetParent());
    }

    [Fact]
    public void Only_components_made_for_it_can_be_attached_from_outside()
    {
        World a = StartOnline(), b = StartOnline();
        Probe probe = Spawn(a);
        Run(0.2f);
        Log.Expect("Component id 4 can't be attached");
        Log.Expect("Component id 99 can't be attached");
        foreach (int id in new[] { 4, 99 })
            In(b, () => SeenBy(b, probe)!.Get<NetView>()!.Call("AttachmentsChangedRPC", Platform.Rooms.To.All, new[] { id, 5 }));
        Run(0.2f);
        Assert.True(In(a, () => probe.IsComponentAttached(NETWORK_COMPONENT_ID.PHYSIC_MATERIAL_COMPONENT)));
        Assert.Null(probe.Get<Stage>());
    }

    [Fact]
    public void A_newcomer_gets_everything_though_the_master_leaves_meanwhile()
    {
        World a = StartOnline(), b = StartOnline();
        Probe[] probes = [Spawn(b), Spawn(b), Spawn(b), Spawn(b)];
        foreach (Probe probe in probes)
            probe.Write(Probe.Blob, new byte[1 << 20]);
        Run(6);

        World c = StartOnline();
        Assert.Contains(probes, probe => SeenBy(c, probe)!.Values.Count == 0);
        GoHome(a);
        Run(8);
        Assert.All(probes, probe => Assert.Equal(1 << 20, ((byte[])SeenBy(c, probe)!.Values[Probe.Blob]!).Length));
    }

    [Fact]
    public void What_was_taken_out_of_a_group_outlives_it_for_who_comes_at_that_moment()
    {
        World a = StartOnline(), late = Start();
        Probe group = Spawn(a), thing = Spawn(a, parent: group);
        In(a, () => StageOf(a).AdoptChild(thing, Vector3.UnitX, Quaternion.Identity, Vector3.Zero));
        Relay.Delay = 0.1;
        EnterDen(late);
        for (int i = 0; i < 1000 && SeenBy(late, thing) is null; i++)
            Step();
        In(a, () => NetManager.Instance.DestroyNetworkObject(group.SceneObject));
        Run(3);
        Assert.Equal((null, Vector3.UnitX), (SeenBy(late, group), SeenBy(late, thing)?.Transform.LocalPosition));
    }

    [Fact]
    public void What_a_leaver_never_sent_whole_goes_and_others_can_save_again()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Probe whole = Spawn(c), cut = Spawn(c);
        whole.Write(Probe.Blob, new byte[3000]);
        Run(0.3f);
        // The others know that there are bytes, which are still on their way.
        In(c, () => cut.Get<NetView>()!.Call("RPCPropChanged", Platform.Rooms.To.Others, cut.GetComponentId(), new PropertyTable { [Probe.Blob] = 1234L }));
        Run(0.3f);
        Log.Expect("still loading");
        Log.Expect("Attempted save but it failed");
        Assert.False(Save());
        Run(0.5f);
        Assert.Contains(a.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("A model is still loading"));

        Relay.Cut(c.Room);
        Run(0.5f);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal(whole.GetNetworkViewId(), Assert.Single(world.FindAll<Probe>()).GetNetworkViewId());
            Assert.Contains(world.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("left while sending it"));
        }
        Assert.True(Save());

        bool Save() => In(a, () => PersistenceManager.Instance.SaveToDisk("scene", StageOf(a).SceneObject, null));
    }

    [Fact]
    public void Whose_line_breaks_while_he_changes_a_thing_leaves_it_as_it_was()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Probe old = Spawn(a), own = Spawn(c), plain = Spawn(a);
        old.Write(Probe.Blob, new byte[3000]);
        own.Write(Probe.Blob, new byte[2000]);
        Run(0.3f);
        foreach (Probe thing in (Probe[])[old, own, plain])
            In(c, () => SeenBy(c, thing)!.Get<NetView>()!
                .Call("RPCPropChanged", Platform.Rooms.To.Others, thing.GetComponentId(),
                    new PropertyTable { [Probe.Blob] = 1234L + thing.GetNetworkViewId() * 2 }));
        Run(0.3f);
        Relay.Cut(c.Room);
        Run(1);
        Assert.Contains(b.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("is as before"));
        World late = StartOnline();
        Run(1);
        foreach (World world in (World[])[a, b, late])
        {
            Assert.Equal((3000, 2000, null), (Bytes(world, old), Bytes(world, own), Bytes(world, plain)));
            Assert.True(In(world, () => PersistenceManager.Instance.SaveToDisk("scene", StageOf(world).SceneObject, null)));
        }

        static int? Bytes(World world, Probe thing) => (SeenBy(world, thing)!.Values.GetValueOrDefault(Probe.Blob) as byte[])?.Length;
    }

    /// <summary>He is master, and knows less than somebody who isn't.</summary>
    [Fact]
    public void A_newcomer_who_became_master_gets_everything_though_who_sent_it_leaves()
    {
        World a = StartOnline(), b = StartOnline();
        Probe[] probes = [Spawn(a), Spawn(a), Spawn(a), Spawn(b)];
        foreach (Probe probe in probes)
            probe.Write(Probe.Blob, new byte[1 << 20]);
        Run(6);
        World c = StartOnline();
        In(c, () => NetManager.Instance.RequestBecomeMaster());
        Run(0.2f);
        Relay.Cut(a.Room);
        Run(8);
        Assert.True(c.Room.IsMaster);
        Assert.All(probes, probe => Assert.Equal(1 << 20, ((byte[])SeenBy(c, probe)!.Values[Probe.Blob]!).Length));
    }

    /// <summary>Two people may put the same picture into a room under one id.</summary>
    [Fact]
    public void Bytes_come_to_all_who_wait_for_them()
    {
        World a = StartOnline(), b = StartOnline();
        var waiting = new Waiting();
        In(a, () => BinaryBlobExchange.Instance.PushBlob(new byte[9], waiting, ""));
        Run(0.5f);
        In(b, () =>
        {
            BinaryBlobExchange.Instance.PullBlob(waiting.BlobId, waiting, "one");
            BinaryBlobExchange.Instance.PullBlob(waiting.BlobId, waiting, "two");
        });
        Run(0.1f);
        Assert.Equal(["one", "two"], waiting.Served.Order());
    }

    private sealed class Waiting : I_BlobExchangeCallback
    {
        internal long BlobId { get; private set; }
        internal List<string> Served { get; } = [];

        public void BlobPushComplete(string callbackKey, long blobId) => BlobId = blobId;
        public void BlobPullComplete(string callbackKey, long blobId, byte[] value) => Served.Add(callbackKey);
    }

    [Fact]
    public void A_newcomer_gets_what_was_on_its_way_when_he_came()
    {
        World a = StartOnline(), b = StartOnline(), c = Start();
        Probe probe = Spawn(b);
        Run(0.2f);
        Relay.BulkDelay = 4;
        probe.Write(Probe.Blob, new byte[5000]);
        Run(0.1f);
        EnterDen(c);
        Run(12);
        Assert.All([a, b, c], world => Assert.Equal(5000, ((byte[])SeenBy(world, probe)!.Values[Probe.Blob]!).Length));
    }

    [Fact]
    public void Who_leaves_takes_the_player_along_and_leaves_the_objects()
    {
        World a = StartOnline(), b = StartOnline();
        Probe left = Spawn(b);
        Run(0.2f);
        Probe stays = SeenBy(a, left)!;
        Assert.Equal(6, a.FindAll<PlayerBodyPartModel>().Count);

        GoHome(b);
        Run(3);
        Assert.Single(a.FindAll<Player>());
        Assert.Equal(3, a.FindAll<PlayerBodyPartModel>().Count);
        In(a, () =>
        {
            stays.Get<NetView>()!.TransferOwnershipRequest(1, false);
            stays.Transform.LocalPosition = new Vector3(0, 3, 0);
            Assert.True(PersistenceManager.Instance.SaveToDisk("left", StageOf(a).SceneObject, null));
            NetManager.Instance.DestroyNetworkObject(stays.SceneObject);
        });
        Run(0.2f);
        Assert.Empty(a.FindAll<Probe>());
        In(a, () => StageOf(a).LoadStage("left"));
        Run(2);
        Assert.Equal(3, Assert.Single(a.FindAll<Probe>()).Transform.LocalPosition.Y);
        Assert.Single(b.FindAll<Stage>());
        Assert.Equal("Offline_Room", b.Room.RoomName);
    }

    [Fact]
    public void When_the_master_leaves_another_player_takes_over()
    {
        World a = StartOnline(), b = StartOnline();
        Probe left = Spawn(a);
        Run(0.2f);
        Probe stays = SeenBy(b, left)!;
        GoHome(a);
        Run(3);
        In(b, () =>
        {
            Assert.True(NetManager.Instance.IsMasterClient);
            Assert.Single(b.FindAll<Stage>());
            Assert.Single(b.FindAll<Player>());
            Assert.Equal(3, b.FindAll<PlayerBodyPartModel>().Count);
            NetManager.Instance.DestroyNetworkObject(stays.SceneObject);
        });
        Run(0.2f);
        Assert.Empty(b.FindAll<Probe>());
    }

    [Theory]
    [InlineData("Offline", false, "Offline_Room", 1)]
    [InlineData("Reconnect", false, "Den", 2)]
    [InlineData("Reconnect", true, "Offline_Room", 1)]
    public void Who_loses_the_connection_chooses_where_to_go_on(string answer, bool isServerGone, string room, int players)
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a);
        Run(0.2f);
        if (isServerGone)
            Relay.ShutDown();
        else
            Relay.Cut(b.Room);
        Run(0.5f);
        // Whoever writes just then ends that by Esc.
        Assert.Contains("The connection was lost.", Drive(b, $"wait 0.5\nkeyboard Escape\nwait 0.5\ntexts\nmouseclick {answer}"));
        Run(6);
        Assert.Equal((room, players), (b.Room.RoomName, b.FindAll<Player>().Count));
        Assert.Single(b.FindAll<Probe>());
        Assert.Single(b.FindAll<Stage>());
    }

    [Fact]
    public void A_room_whose_maker_was_gone_at_once_still_gets_a_stage()
    {
        World maker = AddWorld(), a = Start(), b = Start();
        maker.Room.Network = Relay;
        maker.Room.Connect("", AppVersion.Text);
        Run(0.1f);
        maker.Room.Create(s_den.roomId);
        Run(0.1f);
        EnterDen(a);
        EnterDen(b);
        Run(3);
        Assert.Empty(a.FindAll<Stage>());
        Relay.Cut(maker.Room);
        Run(1);
        foreach (World world in (World[])[a, b])
            Assert.Equal((1, 2), (world.FindAll<Stage>().Count, world.FindAll<Player>().Count));
    }

    [Fact]
    public void Without_a_server_the_program_returns_to_the_offline_room()
    {
        World world = Start();
        Relay.ShutDown();
        EnterDen(world);
        Run(6);
        AssertOffline(world);
    }

    [Fact]
    public void Who_finds_only_another_version_in_a_room_gets_one_of_his_own_and_reads_why()
    {
        World stranger = AddWorld();
        stranger.Room.Network = Relay;
        stranger.Room.Connect("", "made up");
        Step(2);
        stranger.Room.Create(s_den.roomId);
        World world = StartOnline();
        Run(2);
        Assert.Single(world.Room.Players);
        Assert.Contains("The others use another version.", Drive(world, "texts"));

        GoHome(world);
        Run(5);
        Assert.DoesNotContain("The others use another version.", Drive(world, "texts"));
    }

    [Fact]
    public void A_full_room_sends_the_eleventh_player_home()
    {
        for (int i = 0; i < 10; i++)
            StartOnline();
        World late = Start();
        EnterDen(late);
        Run(6);
        AssertOffline(late);
    }

    private static void AssertOffline(World world) => In(world, () =>
    {
        Assert.Equal(NetManager.NET_MANAGER_STATE.IN_ROOM, NetManager.Instance.State);
        Assert.Equal("Offline_Room", world.Room.RoomName);
        Assert.Single(world.FindAll<Stage>());
        Assert.Single(world.FindAll<Player>());
    });

    private static Vector3 Round(Vector3 v) => new(MathF.Round(v.X, 3), MathF.Round(v.Y, 3), MathF.Round(v.Z, 3));

    [Fact]
    public void Only_the_master_gives_its_place_to_somebody_else()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Run(0.5f);
        int third = c.Room.LocalPlayer.Number;
        In(b, () => b.Room.SetMaster(b.Room.FindPlayer(third)!));
        Run(0.5f);
        Assert.True(In(a, () => NetManager.Instance.IsMasterClient));
    }
}
