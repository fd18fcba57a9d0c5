using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Maths;
using Platform.Rooms;
using Platform.Rooms.Wire;

namespace Brelun.Tests.Sharing;

/// <summary>A member with a changed client, who sends whatever messages he likes. Memory is measured, so nothing else may run.</summary>
[Collection(nameof(HostileMemberTests))]
[CollectionDefinition(nameof(HostileMemberTests), DisableParallelization = true)]
public sealed class HostileMemberTests : VoxelTest
{
    private readonly World m_a, m_b, m_evil;
    private readonly OpenNetwork m_network;
    private readonly Probe[] m_things;

    public HostileMemberTests()
    {
        (m_a, m_b) = (StartOnline(), StartOnline());
        m_evil = Start();
        m_evil.Room.Network = m_network = new OpenNetwork(Relay, listens: true);
        EnterDen(m_evil);
        Run(3);
        m_things = [.. Enumerable.Range(0, 4).Select(i => Spawn(i < 2 ? m_a : m_b, new Vector3(i, 0, 0)))];
        Run(0.5f);
    }

    [Fact]
    public void Stage_and_players_outlive_every_order_to_remove_or_replace_them()
    {
        int stage = StageOf(m_a).GetNetworkViewId();
        int[] players = [.. m_a.FindAll<Player>().Where(player => player.m_playerId != m_evil.Room.LocalPlayer.Number).Select(player => player.GetNetworkViewId())];
        Probe own = Spawn(m_evil);
        Run(0.2f);
        foreach (int view in players)
            Call(view, "OnNewParent", own.GetNetworkViewId(), Vector3.Zero, Quaternion.Identity, Vector3.One);
        Send(new WireWriter().Begin(Message.Destroy).Number(own.GetNetworkViewId()).Number(stage).Number(players[0]).Number(players[1]));
        Make("Items/Stage", ViewKind.Lasting, InternalItems.Stage);
        Make("Items/Stage", ViewKind.Free, InternalItems.Stage);
        for (int i = 0; i < 5; i++)
            Make("Items/Playerprefab", ViewKind.Fixed, InternalItems.Playerprefab);
        foreach (int view in players)
            Call(view, "OnPrepareForStageRPC");
        Run(1);
        AssertSound();
        Assert.Equal(3, m_a.FindAll<Player>().Count);
        Assert.Equal([stage], m_b.FindAll<Stage>().Select(seen => seen.GetNetworkViewId()));
    }

    [Fact]
    public void Not_even_the_master_removes_people_or_lets_the_stage_fall()
    {
        const int netManager = 1;
        In(m_a, () => m_a.Room.SetMaster(m_a.Room.FindPlayer(m_evil.Room.LocalPlayer.Number)!));
        Run(0.5f);
        Assert.True(m_evil.Room.IsMaster);
        foreach (Player player in m_a.FindAll<Player>())
            Call(netManager, "MasterSaysDestroy", player.GetNetworkViewId());
        PlayerBodyPartModel hand = m_a.FindAll<PlayerBodyPartModel>().First(part => part.IsNetworkViewMine);
        Call(hand.GetNetworkViewId(), "RPCPropChanged", hand.GetComponentId(), new PropertyTable { ["PBP_A"] = false, ["PBP_MPOFF"] = new Vector3(9) });
        Log.Expect("Component id 0 can't be attached to Stage");
        Vector3 place = StageOf(m_a).Transform.Position;
        Call(StageOf(m_a).GetNetworkViewId(), "AttachmentsChangedRPC", new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT });
        Run(0.5f);
        Assert.Equal(place, StageOf(m_a).Transform.Position);
        Assert.All([m_a, m_b], world => Assert.NotEqual(new Vector3(9), SeenBy(world, hand)!.Get<PropertyClass>()!.GetProperties(hand)!["PBP_MPOFF"]));
        Assert.Equal(3, m_a.FindAll<Player>().Count);
        Assert.Equal(3, m_b.FindAll<Player>().Count);
    }

    [Fact]
    public void Nobody_can_spoil_the_saving_of_what_others_made()
    {
        m_things[0].Write(Probe.Blob, new byte[100_000]);
        m_things[0].Write("UM", 7);
        Run(2);
        int view = m_things[0].GetNetworkViewId();
        PropertyTable deep = [];
        for (int i = 0; i < 190; i++)
            deep = new PropertyTable { ["d"] = deep };
        foreach (object? value in new object?[] { new SpawnData { itemId = 1 }, deep, new object?[] { new SpawnData() } })
            Call(view, "RPCPropChanged", 77, new PropertyTable { ["x"] = value });
        Probe[] chain = new Probe[60];
        for (int i = 0; i < chain.Length; i++)
            chain[i] = Spawn(m_evil, parent: i == 0 ? null : chain[i - 1]);
        Run(1);
        AssertSound();

        // Bytes that never come.
        Call(view, "RPCPropChanged", 77, new PropertyTable { [Probe.Blob] = 123456L });
        Run(135);
        AssertSound();
        Assert.Equal(100_000, ((byte[])SeenBy(m_b, m_things[0])!.Values[Probe.Blob]!).Length);
        Call(view, "RPCPropChanged", 77, new PropertyTable { [Probe.Blob] = 654321L });
        Run(0.5f);
        AssertSound();
        Log.Expect("too deep");
    }

    public static TheoryData<bool, string, object?, int> Spoilers => new()
    {
        { true, "unknown", new string('x', 1 << 20), 14 },
        { true, "unknown", 1, 30_000 },
        { true, "VOX_FI-", new string('x', 1 << 20), 7 },
        { true, "VOX_SH", "dark", 1 },
        { true, "VOX_S", -1f, 1 },
        { true, "VOX_VOL_S", new Vector3(1e9f), 1 },
        { true, "VOX_VOL_S", null, 1 },
        { true, "VOX_N_F", 5000, 1 },
        { true, "VOX_F-0", null, 1 },
        { false, "unknown", new string('x', 1 << 20), 14 },
        { false, "TL_T", 5, 1 },
        { false, "TL_T", null, 1 },
        { false, "TL_T", new string('x', 3 << 20), 1 },
        { false, "TL_S", float.NaN, 1 },
    };

    [Theory]
    [MemberData(nameof(Spoilers))]
    public void Whatever_is_written_into_a_thing_who_comes_late_sees_it(bool isFigure, string key, object? value, int times)
    {
        Log.Expect("Refused");
        NetworkObject thing = isFigure
            ? SpawnModel(m_a, setUp: volume => volume.SetVoxelAtArrayPosition(1, 1, 1, Voxel.Solid(Colour32.White)))
            : SpawnItem<TextNetworkObject>(m_a, InternalItems.TextLabel, Vector3.Zero);
        Run(1);
        In(m_a, () => (thing as TextNetworkObject)?.SetText("I"));
        Run(1);
        float before = See(m_a);
        Assert.True(before > 0);
        int component = ((I_PropertyClassComponent)thing).GetComponentId();
        for (int i = 0; i < times;)
        {
            PropertyTable table = [];
            for (int count = value is string ? 1 : 5000; count > 0 && i < times; count--, i++)
                table[times == 1 ? key : key + i] = value;
            Call(thing.GetNetworkViewId(), "RPCPropChanged", component, table);
        }
        Run(1);
        World late = StartOnline();
        Run(2);
        Assert.Equal(before, See(m_b));
        Assert.Equal(before, See(late));

        float See(World world) =>
            SeenBy(world, thing) switch { TextNetworkObject text => text.GetTextBounds().Size.X, { } figure => figure.GetTriangleCount(), null => 0 };
    }

    /// <summary>Newer builds of the program share more.</summary>
    [Fact]
    public void A_few_small_values_that_nobody_here_knows_reach_who_comes_late()
    {
        VoxelVolumeController figure = SpawnModel(m_a, setUp: volume => volume.SetVoxelAtArrayPosition(1, 1, 1, Voxel.Solid(Colour32.White)));
        Run(1);
        string[] known = [.. ValuesAt(m_a).Keys];
        PropertyTable sent = new() { ["VOX_NEW"] = 1.5f, ["VOX_OLD"] = 1, ["VOX_LONG"] = new string('x', 1000), ["VOX_BYTES"] = 5L, ["VOX_FI-x"] = "y" };
        for (int i = 0; i < 1000; i++)
            sent[$"more {i}"] = i;
        Call(figure.GetNetworkViewId(), "RPCPropChanged", figure.GetComponentId(), sent);
        Call(figure.GetNetworkViewId(), "RPCPropChanged", figure.GetComponentId(), new PropertyTable { ["VOX_NEW"] = 2.5f, ["VOX_OLD"] = null });
        Run(1);
        PropertyTable told = ValuesAt(StartOnline());
        Assert.Equal(2.5f, told["VOX_NEW"]);
        Assert.Equal(7, told.Keys.Except(known).Count());
        Log.Expect("Refused what is not for");

        PropertyTable ValuesAt(World world) => SeenBy(world, figure)!.Get<PropertyClass>()!.GetProperties(figure)!;
    }

    [Fact]
    public void However_often_a_thing_is_changed_in_a_frame_it_follows_twice()
    {
        Probe seen = SeenBy(m_b, m_things[0])!;
        int component = seen.GetComponentId(), before = seen.Heard.Count;
        for (int i = 0; i < 100; i++)
            Call(seen.GetNetworkViewId(), "RPCPropChanged", component, new PropertyTable { ["UM"] = i, [$"D{i % 2}"] = i < 98 ? i : null });
        m_b.Step(1 / 72f);
        Assert.Equal(["D0=0, UM=0", "D0=null, D1=null, UM=99"], seen.Heard[before..]);
    }

    /// <summary>Each goes with what the figure has, but not with the other.</summary>
    [Fact]
    public void Changes_of_one_frame_are_refused_if_they_make_no_sense_together()
    {
        Log.Expect("Refused");
        VoxelVolumeController figure = SpawnModel(m_a, maxChunk: 12, setUp: volume => volume.SetVoxelAtArrayPosition(1, 1, 1, Voxel.Solid(Colour32.White)));
        Run(1);
        int before = SeenBy(m_b, figure)!.GetTriangleCount();
        foreach ((string key, object value) in new (string, object)[] { ("VOX_SH", 0.1f), ("VOX_VOL_S", new Vector3(120)), ("VOX_N_F", 60) })
            Call(figure.GetNetworkViewId(), "RPCPropChanged", figure.GetComponentId(), new PropertyTable { [key] = value });
        Run(1);
        World late = StartOnline();
        Run(2);
        Assert.Equal(before, SeenBy(late, figure)!.GetTriangleCount());
        Assert.Equal(1, SeenBy(late, figure)!.GetVoxelVolume().NumFrames);
    }

    [Fact]
    public void What_others_have_said_counts_for_nobody_else_who_says_it_again()
    {
        List<(Lane Lane, byte[] Bytes)> said = m_network.Heard = [];
        InputSocket horse = SpawnToy<InputSocket>(m_a, ToysItems.Horse, Vector3.UnitZ);
        Probe removed = Spawn(m_a);
        int view = removed.GetNetworkViewId();
        Run(0.5f);
        Board(m_a, horse);
        Run(0.5f);
        In(m_a, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(0.5f);
        Board(m_b, In(m_b, () => m_b.Room.FindView(horse.Get<NetView>()!.ViewId)!.Get<InputSocket>()!));
        In(m_a, () => NetManager.Instance.DestroyNetworkObject(removed.SceneObject));
        Run(2);
        string before = Describe();
        foreach ((Lane lane, byte[] bytes) in said.Where(heard => heard.Bytes[0] == (byte)Message.Call).ToArray())
        {
            var reader = new WireReader(bytes.AsSpan(1));
            // Who said it.
            _ = reader.Number();
            Send(new WireWriter().Begin(Message.Call).Number(reader.Number()).Byte((byte)CallTarget.Others).Bytes(reader.Rest), lane);
        }
        Run(1);
        Assert.Equal(before, Describe());
        // Things of others, by their own names.
        foreach ((Lane lane, byte[] bytes) in said.Where(heard => heard.Bytes[0] == (byte)Message.Instantiate).ToArray())
            Send(new WireWriter().Begin(Message.Instantiate).Bytes(bytes.AsSpan(1)), lane);
        Run(1);
        Assert.Null(m_b.Room.FindView(view));
        Assert.False(m_evil.Room.IsInRoom);

        string Describe() => string.Join("\n", new[] { m_a, m_b }.Select(world => In(world, () => string.Join(", ",
            world.FindAll<NetworkObject>().Select(thing => $"{thing.SceneObject.Name} {thing.GetNetworkViewId()} {thing.Get<NetView>()?.Owner?.Number}").Order()
                .Append(world.Find<InputSocket>()?.IsConnected().ToString())))));
    }

    [Fact]
    public void Bytes_that_others_use_can_be_neither_removed_nor_replaced()
    {
        m_things[0].Write(Probe.Blob, new byte[] { 1, 2, 3 });
        Run(1);
        const int exchange = 2;
        long[] blobs = [.. m_b.FindAll<PropertyClass>().SelectMany(properties => properties.UsedBlobs)];
        foreach (long blob in blobs)
        {
            CallOn(Lane.Bulk, exchange, "RPCRemoveBlob", blob);
            CallOn(Lane.Bulk, exchange, "RPCPushBlob", blob, new byte[] { 6, 6, 6 });
        }
        Run(2);
        World late = StartOnline();
        Run(3);
        Assert.Equal([1, 2, 3], (byte[])SeenBy(late, m_things[0])!.Values[Probe.Blob]!);
    }

    /// <summary>Those who come get all bytes from the master, who also has new ones for everybody.</summary>
    [Fact]
    public void Who_comes_and_goes_all_the_time_keeps_nothing_new_from_others()
    {
        for (int i = 0; i < 15; i++)
        {
            m_evil.Room.Leave();
            m_evil.Room.Join(s_den.roomId);
            Run(0.9f);
            if (i == 2)
                m_things[0].Write(Probe.Blob, new byte[] { 1, 2, 3 });
        }
        Assert.Equal([1, 2, 3], (byte[]?)SeenBy(m_b, m_things[0])!.Values.GetValueOrDefault(Probe.Blob));
    }

    [Fact]
    public void Whoever_makes_his_player_again_and_again_is_told_of_the_scene_once()
    {
        TextNetworkObject[] texts = MakeTexts();
        int body = m_evil.FindAll<Player>().Single(player => player.IsLocal()).GetNetworkViewId();
        long before = m_a.Room.Traffic.MessagesOut;
        for (int i = 0; i < 50; i++)
        {
            body = m_network.RemakePlayer(m_evil, body);
            Run(0.1f);
            Assert.NotNull(m_a.Room.FindView(body));
        }
        Assert.InRange(m_a.Room.Traffic.MessagesOut - before, 0, 10 * texts.Length);
        // A friend still hears of everything.
        World late = StartOnline();
        Run(2);
        Assert.All(texts, text => Assert.Equal("I", ((TextNetworkObject)SeenBy(late, text)!).GetText()));
    }

    [Fact]
    public void Long_lists_of_numbers_neither_fill_logs_nor_are_kept_for_newcomers()
    {
        const string refused = "can't be attached";
        Log.Expect(refused);
        int[] invented = [.. Enumerable.Range(1000, 300_000)];
        Call(m_things[0].GetNetworkViewId(), "AttachmentsChangedRPC", invented);
        Run(0.5f);
        Assert.Equal(2, Log.Count(refused));

        In(m_a, () => m_a.Room.SetMaster(m_a.Room.FindPlayer(m_evil.Room.LocalPlayer.Number)!));
        Run(0.5f);
        Call(StageOf(m_a).GetNetworkViewId(), "OnSceneIds", invented, invented);
        Run(0.5f);
        Assert.Equal((100, 10_000), (StageOf(m_a).SceneIds.Length, StageOf(m_a).FormerViews.Length));
    }

    /// <summary>It is saved so, and published under "Adult content".</summary>
    [Fact]
    public void Nobody_says_of_what_others_have_made_that_it_is_not_for_everybody()
    {
        int view = m_things[0].GetNetworkViewId();
        Send(new WireWriter().Begin(Message.Owner).Number(view).Number(m_a.Room.LocalPlayer.Number).Number(m_evil.Room.LocalPlayer.Number));
        Run(0.5f);
        Call(view, "TakeRestriction", true);
        World late = StartOnline();
        m_network.Whisper(m_evil, late, view, "TakeRestriction", true);
        Run(0.5f);
        Assert.All((World[])[m_a, m_b, late], world => Assert.False(SeenBy(world, m_things[0])!.GetIsRestricted()));
        In(m_a, () => m_things[0].Get<NetView>()!.TryTakeOver());
        In(m_a, () => m_things[0].SetIsRestricted(true));
        Run(0.5f);
        Assert.All((World[])[m_a, m_b, late], world => Assert.True(SeenBy(world, m_things[0])!.GetIsRestricted()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Nobody_says_of_a_scene_that_somebody_has_arranged_that_it_came_with_the_program(bool isSaidBefore)
    {
        In(m_a, () => m_a.Room.SetMaster(m_a.Room.FindPlayer(m_evil.Room.LocalPlayer.Number)!));
        In(m_a, StageOf(m_a).BeginSaving("arranged"));
        Run(0.5f);
        if (isSaidBefore)
            Call(StageOf(m_a).GetNetworkViewId(), "OnFirstScene");
        Run(0.5f);
        In(m_a, () => m_a.Service<Handiwork>().Note(Handiwork.DEED.MOVED, m_things[0].Get<NetView>()));
        Run(0.5f);
        Call(StageOf(m_a).GetNetworkViewId(), "OnFirstScene");
        Run(0.5f);
        Assert.Equal(Stage.WORK.MOVED, StageOf(m_a).State.Unsaved);
        Assert.True(StageOf(m_a).State.HasUnsavedWork);
    }

    /// <summary>By hand nobody edits two things, or has two in one hand.</summary>
    [Fact]
    public void No_messages_keep_all_things_from_others()
    {
        TextNetworkObject[] texts = MakeTexts();
        int number = m_evil.Room.LocalPlayer.Number;
        for (int second = 0; second < 30; second++)
        {
            foreach (TextNetworkObject text in texts)
            {
                Call(text.GetNetworkViewId(), "SetEditor", true);
                for (int part = -1; part < 20; part++)
                    Call(text.GetNetworkViewId(), "InteractionBegin", number, part, part % 2 == 0);
            }
            Run(1);
            foreach (World world in second is > 6 and < 20 ? new[] { m_a, m_b } : [])
                Assert.InRange(texts.Count(text => SeenBy(world, text)!.Get<Interactible>()!.GetBeacon()!.IsLocked()), 1, 7);
        }
        m_evil.Room.Leave();
        Run(1);
        Assert.DoesNotContain(texts, text => text.Get<Interactible>()!.GetBeacon()!.IsLocked());
    }

    [Fact]
    public void Nobody_pins_more_than_by_hand_or_again_what_somebody_has_unpinned()
    {
        TextNetworkObject[] texts = MakeTexts();
        TextNetworkObject text = texts[^1];
        int number = m_evil.Room.LocalPlayer.Number;
        // Those who have been here for a while.
        Run(60);
        for (int i = 0; i < 10; i++)
        {
            foreach (int view in texts.Select(thing => thing.GetNetworkViewId()))
            {
                Call(view, "SyncValues", Vector3.Zero, Quaternion.Identity, 1f, true);
                Call(view, "TransfLock", true);
                if (i > 5)
                    Call(view, "InteractionBegin", number, (int)BPNode.RightHand, false);
                Call(view, "TransfLock", true);
            }
            Run(0.3f);
            Assert.InRange(CountPinned(m_a), i > 5 ? 5 : 0, i > 5 ? 12 : 0);
            Assert.Equal(CountPinned(m_a), CountPinned(m_b));
        }
        // By hand.
        Pin(m_b, true);
        Pin(m_a, false);
        Call(text.GetNetworkViewId(), "TransfLock", true);
        Run(0.3f);
        Assert.False(IsPinned(m_a, text) || IsPinned(m_b, text));
        Pin(m_b, true);
        Assert.True(IsPinned(m_a, text) && IsPinned(m_b, text));

        int CountPinned(World world) => texts.Count(thing => IsPinned(world, thing));

        static bool IsPinned(World world, TextNetworkObject thing) => SeenBy(world, thing)!.Get<Interactible>()!.IsLockedForTransform();

        void Pin(World world, bool isPinned)
        {
            Call(text.GetNetworkViewId(), "InteractionEnd", number, (int)BPNode.RightHand);
            Run(0.3f);
            In(world, () =>
            {
                Interactible seen = SeenBy(world, text)!.Get<Interactible>()!;
                seen.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true);
                seen.SetIsLockedLocal(isPinned);
                seen.LocalInteractionEnd(BPNode.RightHand);
            });
            Run(0.3f);
        }
    }

    [Fact]
    public void What_somebody_has_in_hand_nobody_takes_out_of_it()
    {
        TextNetworkObject thing = MakeTexts()[0];
        Interactible text = thing.Get<Interactible>()!;
        In(m_a, () => text.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false));
        Run(0.3f);
        int number = m_evil.Room.LocalPlayer.Number, view = thing.GetNetworkViewId();
        for (int i = 1; i <= 20; i++)
        {
            Call(view, "InteractionBegin", number, (int)BPNode.LeftHand, false);
            Send(new WireWriter().Begin(Message.Owner).Number(view).Number(m_a.Room.LocalPlayer.Number).Number(number));
            In(m_a, () => text.LocalTranslateTo(new Vector3(i, 1, 0)));
            Run(0.2f);
            Assert.True(In(m_a, () => text.IsInHand && !text.IsHeldBySomebodyElse));
        }
        In(m_a, () => text.LocalInteractionEnd(BPNode.RightHand));
        Run(2);
        Assert.Equal(20, SeenBy(m_b, thing)!.Transform.LocalPosition.X, 0.01f);
    }

    /// <summary>While somebody holds a thing, all go by what he does with it, whoever owns it at the moment.</summary>
    [Fact]
    public void Two_who_pass_a_thing_to_each_other_all_the_time_keep_it_from_nobody()
    {
        World friend = Start();
        var friendsNetwork = new OpenNetwork(Relay, listens: true);
        friend.Room.Network = friendsNetwork;
        EnterDen(friend);
        Run(3);
        TextNetworkObject thing = MakeTexts()[0];
        int view = thing.GetNetworkViewId(), player = m_a.Room.LocalPlayer.Number;
        int[] pair = [m_evil.Room.LocalPlayer.Number, friend.Room.LocalPlayer.Number];
        var random = new Random(5);
        Pass(times: 20);
        In(m_a, () => thing.Get<Interactible>()!.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false));
        Pass(times: 20);
        for (int i = 1; i <= 100; i++)
        {
            var place = new Vector3(i * 0.01f, 1, 0);
            In(m_a, () => thing.Get<Interactible>()!.LocalTranslateTo(place));
            Pass(times: 5);
            Assert.InRange(Vector3.Distance(thing.Transform.LocalPosition, place), 0, 0.001f);
            // He has it from where they had put it.
            if (i > 10)
                Assert.InRange(Vector3.Distance(SeenBy(m_b, thing)!.Transform.LocalPosition, place), 0, 0.1f);
        }
        In(m_a, () => thing.Get<Interactible>()!.LocalInteractionEnd(BPNode.RightHand));

        void Pass(int times)
        {
            for (int i = 0; i < times; i++)
            {
                for (int word = random.Next(10, 20); word > 0; word--)
                    foreach (int owner in pair)
                        (word % 2 == 0 ? friendsNetwork : m_network).Send(new WireWriter().Begin(Message.Owner).Number(view)
                            .Number(random.Next(3) == 0 ? player : owner).Number(pair[random.Next(2)]));
                foreach (World world in new[] { m_evil, friend })
                    In(world, () => SeenBy(world, thing)!.Get<Interactible>()!.LocalTranslateTo(new Vector3(9, random.Next(9), 9)));
                Step();
            }
        }
    }

    [Fact]
    public void What_somebody_writes_nobody_else_changes_or_hangs_elsewhere()
    {
        TextNetworkObject text = MakeTexts()[0];
        int view = text.GetNetworkViewId(), component = text.GetComponentId(), own = Spawn(m_evil).GetNetworkViewId();
        // Those who have been here for a while.
        Run(60);
        In(m_a, text.Get<EditLock>()!.Take);
        Run(0.3f);
        for (int i = 0; i < 10; i++)
        {
            In(m_a, () => text.SetText($"Hello {i}"));
            Call(view, "RPCPropChanged", component, new PropertyTable { ["TL_T"] = "No", ["TL_S"] = 1f });
            Call(view, "OnNewParent", own, Vector3.One, Quaternion.Identity, Vector3.One);
            Run(0.1f);
            Call(view, "RPCPropChanged", component, new PropertyTable { ["TL_T"] = "No" });
            Run(0.1f);
            Assert.Equal($"Hello {i}", text.GetText());
        }
        In(m_a, text.Get<EditLock>()!.Release);
        Run(1);
        Assert.All([m_a, m_b, StartOnline()], world =>
        {
            TextNetworkObject seen = SeenBy(world, text)!;
            Assert.Equal(("Hello 9", 0.0125f), (seen.GetText(), seen.GetSize()));
            Assert.IsType<Stage>(seen.GetParent());
        });
        // Then everybody may.
        In(m_b, () => SeenBy(m_b, text)!.SetText("Thanks"));
        Run(0.5f);
        Assert.Equal("Thanks", text.GetText());
    }

    /// <summary>Who takes a group has all that it holds: others get it from him after a while.</summary>
    [Fact]
    public void Whoever_holds_everything_in_one_group_keeps_it_for_a_short_time()
    {
        GroupController group = SpawnItem<GroupController>(m_evil, InternalItems.EmptyGroup, Vector3.Zero);
        int number = m_evil.Room.LocalPlayer.Number, view = group.GetNetworkViewId();
        foreach (TextNetworkObject text in MakeTexts())
            Call(text.GetNetworkViewId(), "OnNewParent", view, Vector3.One, Quaternion.Identity, Vector3.One);
        Run(1);
        Assert.Equal(30, SeenBy(m_a, group)!.GetChildrenCount());
        int free = 0;
        for (int second = 0; second < 90; second++)
        {
            foreach (BPNode hand in new[] { BPNode.LeftHand, BPNode.RightHand, BPNode.CenterEye })
                Call(view, "InteractionBegin", number, (int)hand, true);
            Run(1);
            free += SeenBy(m_a, group)!.Get<Interactible>()!.GetBeacon()!.IsLocked() ? 0 : 1;
        }
        Assert.InRange(free, 45, 75);
        Interactible taken = SeenBy(m_a, group)!.Get<Interactible>()!;
        In(m_a, () => taken.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false));
        Run(0.3f);
        Call(view, "InteractionBegin", number, (int)BPNode.RightHand, true);
        In(m_a, () => taken.LocalTranslateTo(Vector3.UnitY));
        Run(1);
        Assert.True(In(m_a, () => taken.IsInOwnHand));
        Assert.Equal(1, SeenBy(m_b, group)!.Transform.LocalPosition.Y, 0.01f);
    }

    /// <param name="isField">The value is one of a thing of his own, which draws others to itself.</param>
    [Theory]
    [InlineData(false, "GI", 1e6f)]
    [InlineData(false, "GI", -1e6f)]
    [InlineData(true, "GS", 1e6f)]
    [InlineData(true, "GVD", 1e6f)]
    [InlineData(true, "GAD", 1e6f)]
    public void No_gravity_of_a_thing_takes_toys_from_the_table(bool isField, string key, float value)
    {
        NetView ball = SpawnToy<NetView>(m_a, ToysItems.SoccerBall, Vector3.UnitZ), own = SpawnToy<NetView>(m_evil, ToysItems.Horse, new Vector3(0.3f, 0, 1));
        Run(4);
        Vector3 place = ball.Transform.Position;
        PropertyTable table = isField ? new() { ["GF"] = (byte)ForceField_Type.SPHERE, ["GR"] = 4f } : new() { ["SG"] = false };
        table[key] = value;
        Call((isField ? own : ball).ViewId, "RPCPropChanged", (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT, table);
        Run(0.3f);
        // What rests feels nothing.
        In(m_a, () => ball.Get<Interactible>()!.LocalTranslateTo(new Vector3(0, isField ? 1.5f : 0.3f, 1)));
        Run(3);
        Assert.InRange(Vector3.Distance(ball.Transform.Position, place), 0, 1);
    }

    /// <summary>What may hang nowhere below a person stays where it is, and nobody believes that it went there.</summary>
    [Fact]
    public void Whoever_says_of_his_things_what_cannot_be_changes_nothing_for_long()
    {
        Probe inner = Spawn(m_evil), outer = Spawn(m_evil);
        int player = m_a.FindAll<Player>().First(player => player.m_playerId == m_evil.Room.LocalPlayer.Number).GetNetworkViewId();
        Run(0.2f);
        Log.Expect("Attempted to hang");
        Hang(inner, outer.GetNetworkViewId());
        Hang(inner, player);
        for (int i = 0; i < 100; i++)
            Hang(outer, inner.GetNetworkViewId());
        Run(0.2f);
        Assert.All([m_a, m_b], world =>
        {
            Assert.Equal(SeenBy(world, inner), SeenBy(world, outer)!.GetParent());
            Assert.Equal(0, Holdings.Of(world).Counts.GetValueOrDefault("Moving.Things"));
        });

        void Hang(Probe thing, int parent) => Call(thing.GetNetworkViewId(), "OnNewParent", parent, Vector3.One, Quaternion.Identity, Vector3.One);
    }

    [Fact]
    public void However_often_a_thing_gets_physics_and_loses_them_it_has_them_in_the_end()
    {
        TextNetworkObject text = MakeTexts()[0];
        int view = text.GetNetworkViewId();
        for (int i = 0; i < 100; i++)
        {
            Call(view, "AttachmentsChangedRPC", Array.Empty<int>());
            Call(view, "AttachmentsChangedRPC", new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT });
        }
        Run(0.2f);
        Assert.Empty(Holdings.Of(m_a).Forgotten);
        PhysicsComponent physics = Assert.Single(text.SceneObject.GetAll<PhysicsComponent>());
        Vector3 place = text.Transform.Position;
        Call(view, "RPCPropChanged", (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT, new PropertyTable { ["UM"] = 7f });
        Run(1);
        Assert.Equal(7, physics.GetMassAtFullScale());
        Assert.True(text.Transform.Position.Y < place.Y - 0.2f);
    }

    [Fact]
    public void Whatever_somebody_says_thousands_of_times_leaves_nothing_in_the_programs_of_others()
    {
        Probe[] own = [Spawn(m_evil), Spawn(m_evil)];
        NetView dragon = SpawnToy<NetView>(m_evil, ToysItems.BlueDragon, Vector3.UnitZ);
        Run(1);
        int number = m_evil.Room.LocalPlayer.Number, before = CountTimers();
        for (int i = 0; i < 3000; i++)
        {
            Call(own[i % 2].GetNetworkViewId(), "InteractionBegin", number, (int)BPNode.CenterEye, false);
            Call(own[0].GetNetworkViewId(), "RPCPropChanged", own[0].GetComponentId(), new PropertyTable { [Probe.Blob] = (i + 1L) << 20 });
            Call(dragon.ViewId, "OnAttack", Vector3.UnitX);
            Send(new WireWriter().Begin(Message.Master).Number(i % 2 == 0 ? number : m_a.Room.LocalPlayer.Number));
        }
        Run(0.1f);
        Assert.InRange(CountTimers(), 0, before + 2500);
        Run(12);
        Assert.InRange(CountTimers(), 0, before + 100);
        Assert.InRange(Holdings.Of(m_a).Counts.GetValueOrDefault("BinaryBlobExchangeRealtimeNetwork.m_pendingPullCallbacks"), 0, 10);

        int CountTimers() => Holdings.Of(m_a).Counts["Timers.m_queue"];
    }

    [Fact]
    public void Nobody_stops_the_toy_that_somebody_drives()
    {
        InputSocket horse = SpawnToy<InputSocket>(m_a, ToysItems.Horse, Vector3.UnitZ);
        Run(0.5f);
        Board(m_a, horse);
        Run(4);
        Vector3 start = horse.Transform.Position;
        m_a.Xr.Rig.Gamepad.LeftStick = Vector2.UnitY;
        int number = m_evil.Room.LocalPlayer.Number, view = horse.Get<NetView>()!.ViewId, own = Spawn(m_evil).GetNetworkViewId();
        for (int i = 0; i < 10; i++)
        {
            Call(view, "OnNewParent", own, Vector3.One, Quaternion.Identity, Vector3.One);
            Send(new WireWriter().Begin(Message.Owner).Number(view).Number(m_a.Room.LocalPlayer.Number).Number(number));
            Call(view, "OnRemoteConnect", $"Player{number}");
            Call(view, "InteractionBegin", number, (int)BPNode.RightHand, false);
            Call(view, "PutDownRPC", Vector3.One, Quaternion.Identity);
            Call(view, "TempSleepRPC", 10f);
            Call(view, "AttachmentsChangedRPC", new[] { (int)NETWORK_COMPONENT_ID.PHYSICS_COMPONENT });
            Run(0.2f);
            Assert.True(horse.IsConnected() && horse.Get<NetView>()!.IsMine);
        }
        Assert.InRange(Vector3.Distance(start, horse.Transform.Position), 0.2f, 3);
        Assert.Single(horse.SceneObject.GetAll<PhysicsComponent>());
        Assert.All([m_a, m_b, StartOnline()], world => Assert.IsType<Stage>(world.Room.FindView(view)!.Get<NetworkObject>()!.GetParent()));
        Assert.True(In(m_b, () => m_b.Room.FindView(view)!.Get<InputSocket>()!.m_myBeacon!.IsLocked()));
    }

    [Fact]
    public void Whoever_says_again_and_again_that_he_clears_and_removes_nothing_takes_no_toy_away()
    {
        InputSocket horse = SpawnToy<InputSocket>(m_a, ToysItems.Horse, Vector3.UnitZ);
        In(m_a, () => m_a.Room.SetMaster(m_a.Room.FindPlayer(m_evil.Room.LocalPlayer.Number)!));
        Run(0.5f);
        Call(StageOf(m_a).GetNetworkViewId(), "OnClearStageRPC");
        Run(0.5f);
        Board(m_a, horse);
        for (int i = 0; i < 5; i++)
        {
            Run(0.5f);
            Assert.True(horse.IsConnected());
            Call(StageOf(m_a).GetNetworkViewId(), "OnClearStageRPC");
        }
        ClearTable(m_b);
        Run(1);
        Assert.False(In(m_a, () => GameManager.Instance.m_localConnectedToy.IsHeld()));
    }

    [Theory]
    [InlineData(1e-6f)]
    [InlineData(1e5f)]
    public void Whoever_hangs_a_thing_elsewhere_changes_nothing_of_its_size(float scale)
    {
        TextNetworkObject text = MakeTexts()[0];
        foreach (int parent in new[] { 0, Spawn(m_evil).GetNetworkViewId(), 0 })
        {
            Call(text.GetNetworkViewId(), "OnNewParent", parent, Vector3.One, Quaternion.Identity, new Vector3(scale));
            Run(0.5f);
            TextNetworkObject[] seen = [text, SeenBy(m_b, text)!];
            Assert.All(seen, text => Assert.Equal((1, 1), (text.Transform.WorldScale.X, text.Get<Interactible>()!.m_currentScale)));
        }
    }

    /// <summary>Only the owner tells them by himself.</summary>
    [Fact]
    public void Who_comes_late_hears_from_others_what_an_owner_keeps_from_him()
    {
        TextNetworkObject[] texts = MakeTexts();
        In(m_a, () => texts[0].Get<Interactible>()!.LocalScaleTo(3));
        m_things[0].Write(Probe.Blob, new byte[] { 1, 2, 3 });
        Run(2);
        // The bytes come from the master.
        In(m_a, () => m_a.Room.SetMaster(m_a.Room.FindPlayer(m_evil.Room.LocalPlayer.Number)!));
        foreach (TextNetworkObject text in texts)
            Send(new WireWriter().Begin(Message.Owner).Number(text.GetNetworkViewId()).Number(m_a.Room.LocalPlayer.Number).Number(m_evil.Room.LocalPlayer.Number));
        Run(0.5f);
        Asleep.Add(m_evil);
        World late = StartOnline();
        long before = m_a.Room.Traffic.MessagesOut;
        Run(30);
        Assert.All(texts, text => Assert.Equal("I", SeenBy(late, text)!.GetText()));
        Assert.Equal(3, SeenBy(late, texts[0])!.Get<Interactible>()!.m_currentScale);
        Assert.Equal([1, 2, 3], (byte[]?)SeenBy(late, m_things[0])!.Values.GetValueOrDefault(Probe.Blob));
        Assert.InRange(m_a.Room.Traffic.MessagesOut - before, 0, 10 * texts.Length);
    }

    [Fact]
    public void However_much_somebody_changes_newcomers_hear_of_it_now_and_then_and_for_a_short_time()
    {
        int view = m_things[0].GetNetworkViewId(), component = m_things[0].GetComponentId(), value = 0;
        m_things[0].Write("UM", value);
        World late = Start();
        EnterDen(late);
        while (m_a.FindAll<Player>().Count < 4)
            Step();
        Assert.InRange(Flood(), 1, 500);
        Run(1);
        Assert.Equal(value, SeenBy(late, m_things[0])!.Values["UM"]);
        for (int i = 0; i < 4; i++)
            Flood();
        long before = m_a.Room.Traffic.MessagesOut;
        Run(2);
        long atRest = m_a.Room.Traffic.MessagesOut - before;
        Assert.InRange(Flood(), 0, atRest + 10);

        long Flood()
        {
            long before = m_a.Room.Traffic.MessagesOut;
            for (int i = 0; i < 20; i++)
            {
                for (int times = 0; times < 100; times++)
                    Call(view, "RPCPropChanged", component, new PropertyTable { ["UM"] = ++value });
                Run(0.1f);
            }
            return m_a.Room.Traffic.MessagesOut - before;
        }
    }

    private TextNetworkObject[] MakeTexts()
    {
        TextNetworkObject[] texts = [.. Enumerable.Range(0, 30).Select(i => SpawnItem<TextNetworkObject>(m_a, InternalItems.TextLabel, new Vector3(i, 1, 0)))];
        Run(1);
        foreach (TextNetworkObject text in texts)
            In(m_a, () => text.SetText("I"));
        Run(1);
        return texts;
    }

    /// <summary>
    /// Left out is what anybody may do by hand: become master, clear, take things and remove them. BRELUN_LONG_TESTS=1 sends
    /// ten times as much.
    /// </summary>
    [Fact]
    public void Whatever_one_member_sends_the_others_keep_their_scene_and_can_save_it()
    {
        int messages = Environment.GetEnvironmentVariable("BRELUN_LONG_TESTS") == "1" ? 100_000 : 10_000;
        // Whatever is refused is told in the log.
        Log.Expect("");
        var nonsense = new Nonsense(m_evil, new Random(11));
        int[] players = [.. m_a.FindAll<Player>().Where(player => player.m_playerId < 3).Select(player => player.GetNetworkViewId())];
        long before = GC.GetTotalMemory(forceFullCollection: true);
        for (int i = 0; i < messages; i++)
        {
            (Lane lane, WireWriter message) = nonsense.Next();
            Send(message, lane);
            if (i % 100 != 0)
                continue;
            m_a.Step(1 / 72f);
            m_b.Step(1 / 72f);
            // He hears of what he could use, and does nothing himself.
            m_evil.Step(1 / 72f);
        }
        Run(150);
        long grown = (GC.GetTotalMemory(forceFullCollection: true) - before) / 3;
        Assert.Subset(m_b.FindAll<Player>().Select(player => player.GetNetworkViewId()).ToHashSet(), players.ToHashSet());
        AssertSound();
        Assert.InRange(grown, long.MinValue, 100_000_000);
    }

    private void AssertSound()
    {
        foreach (World world in new[] { m_a, m_b })
            In(world, () =>
            {
                Player player = PlayerManager.Instance.GetLocalPlayer()!;
                Assert.True(player.SceneObject.IsActiveInHierarchy && !player.IsShowingModalDialog());
                Assert.All(m_things, thing => Assert.NotNull(SeenBy(world, thing)));
                Assert.True(PersistenceManager.Instance.SaveToDisk("sound", GameManager.Instance.GetStage()!.SceneObject, null));
                PersistentData saved = PersistenceManager.Instance.LoadDataFromDisk("sound")!.persistentData;
                Assert.Equal(GameManager.Instance.GetStage()!.GetItemCount(), saved.childPersistentData!.Count);
            });
    }

    private int Make(string path, ViewKind kind, InternalItems item) => m_network.Make(m_evil, path, kind, item);

    private void Call(int view, string method, params object?[] arguments) => CallOn(Lane.Ordered, view, method, arguments);

    private void CallOn(Lane lane, int view, string method, params object?[] arguments) => m_network.CallOn(lane, m_evil, view, method, arguments);

    private void Send(WireWriter message, Lane lane = Lane.Ordered) => m_network.Send(message, lane);
}
