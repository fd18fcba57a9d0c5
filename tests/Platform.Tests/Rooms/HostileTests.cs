/*
 * Sends random and damaged messages to a relay and to a client, and checks that the other players
 * can go on and that memory doesn't grow. RecordSession plays a normal session through a Tap, and
 * Changed damages copies of what it recorded, while RandomBytes makes messages from nothing.
 * Stranger sends them to the relay and comes back after being dropped; the client gets them
 * straight into its link listener. The tests compare the memory of the whole process before and
 * after, so others running at the same time would spoil the numbers.
 */
using Platform.Rooms;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

/// <summary>
/// Whatever a stranger sends, the others play on. BRELUN_LONG_TESTS=1 runs the full counts: ten million random bytes and a
/// million changed messages in each direction.
/// </summary>
[Collection(nameof(HostileTests))]
[CollectionDefinition(nameof(HostileTests), DisableParallelization = true)]
public class HostileTests : RoomTest
{
    /// <summary>
    /// Static fields are set in the order they are written, so this has to stay above the two that
    /// divide by it; below them it would still be 0. Without the variable the counts are 200,000
    /// bytes and 20,000 messages.
    /// </summary>
    private static readonly int s_share = Environment.GetEnvironmentVariable("BRELUN_LONG_TESTS") == "1" ? 1 : 50;
    private static readonly int s_randomBytes = 10_000_000 / s_share;
    private static readonly int s_changedMessages = 1_000_000 / s_share;

    /// <summary>
    /// The fixed seed gives the same sequence of numbers in each run, so a failure can be repeated.
    /// </summary>
    private readonly Random m_random = new(7);

    [Fact]
    public void A_relay_outlives_rubbish_from_its_clients()
    {
        var tap = new Tap(Relay);
        World a = Enter(), b = Enter();
        foreach (World world in new[] { a, b })
            world.Find<Listener>()!.SceneObject.DestroyNow();
        List<(Lane Lane, byte[] Bytes)> sound = RecordSession(tap).ToRelay;
        // Taken after the recording, so that the session and its messages don't count as growth.
        long before = GC.GetTotalMemory(forceFullCollection: true);

        var stranger = new Stranger(Relay, new WireWriter().Begin(Message.Join).Text(k_room).ToArray());
        for (int sent = 0; sent < s_randomBytes;)
        {
            byte[] bytes = RandomBytes();
            stranger.Send((Lane)m_random.Next(3), bytes);
            sent += bytes.Length;
            // Lets the worlds and the relay run now and then, on average once in a hundred
            // messages, so the rubbish is mixed with normal traffic.
            if (m_random.Next(100) == 0)
                Step();
        }
        // Shows that the rubbish really led to drops and that the stranger kept coming back.
        // Without this, one connection ignored from the start would pass as well.
        Assert.True(stranger.TimesDropped > 100);
        for (int i = 0; i < s_changedMessages; i++)
        {
            (Lane lane, byte[] bytes) = sound[m_random.Next(sound.Count)];
            stranger.Send(lane, Changed(bytes));
            if (i % 100 == 0)
                Step();
        }
        stranger.Leave();
        Step(10);

        Assert.True(a.Room.IsInRoom && b.Room.IsInRoom);
        // The stranger is gone, and neither of the two players was lost or doubled.
        Assert.Equal(2, a.Room.Players.Count);
        Crate after = Make(a);
        after.Call("Say", To.All, "still here");
        Step(10);
        // Player 1 makes a new object and calls it. The other must hear just this one line, under
        // the right number.
        Assert.Equal(["1:still here"], Of(b, after).Heard);
        // Only growth is limited; using less memory than before is fine.
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true) - before, long.MinValue, 2_000_000);
    }

    [Fact]
    public void Nobodys_name_keeps_others_out()
    {
        Enter();
        var stranger = new Stranger(Relay, new WireWriter().Begin(Message.Join).Text(k_room).ToArray());
        // 0xFF occurs in no valid UTF-8 text, so the name can't be read as such.
        byte[] name = [(byte)Message.Nickname, 0xA0, 0x06, .. Enumerable.Repeat((byte)0xFF, 800)];
        stranger.Send(Lane.Ordered, name);
        // This is the check: a newcomer has to get into the room although somebody with that name
        // is in it.
        Enter();
    }

    [Fact]
    public void A_client_outlives_rubbish_from_its_relay()
    {
        var tap = new Tap(Relay);
        List<(Lane Lane, byte[] Bytes)> sound = RecordSession(tap).ToClient;
        World world = Enter();
        I_LinkListener victim = world.Room;
        long before = GC.GetTotalMemory(forceFullCollection: true);
        // The messages go straight to the room's listener, as if they came from its relay, which
        // itself takes no part in this.
        using (world.Enter())
        {
            // The two counts in this test are fixed and don't follow s_share. At about 100 bytes
            // on average, ten million bytes are some 100,000 messages.
            for (int sent = 0; sent < 10_000_000;)
            {
                byte[] bytes = RandomBytes();
                victim.OnMessage((Lane)m_random.Next(3), bytes);
                sent += bytes.Length;
            }
            for (int i = 0; i < 300_000; i++)
            {
                (Lane lane, byte[] bytes) = sound[m_random.Next(sound.Count)];
                victim.OnMessage(lane, Changed(bytes));
                if (i % 1000 == 0)
                    world.Step(1 / 72f);
            }
        }
        // Leaves behind whatever the messages made of the room. In a room of its own the client
        // must then have no crates left and be able to make one that it owns.
        world.Room.GoOffline();
        Step(2);
        world.Room.Join("alone");
        Step(2);

        Assert.Empty(world.FindAll<Crate>());
        Assert.True(Make(world).IsMine);
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true) - before, long.MinValue, 2_000_000);
        // Something has to be logged, but far less than a line per message, or the log itself
        // would fill up.
        Assert.InRange(Log.Lines.Length, 1, 2000);
    }

    /// <summary>Whoever keeps a room could take away what others make there as if they had done it themselves.</summary>
    [Fact]
    public void A_relay_neither_speaks_for_who_hears_it_nor_takes_them_elsewhere()
    {
        World world = Enter();
        Crate crate = Make(world);
        // A call that names the local player as its sender, though that player never made it. The
        // client has to drop it, so "never" must not be heard.
        WireWriter call = new WireWriter().Begin(Message.Call).Number(world.Room.LocalPlayer.Number).Number(crate.ViewId).Text("Say");
        world.Room.Values.Encode(new object?[] { "never" }, call);
        // Tells a client that is already in a room that it has joined another one, as player 5 and
        // with a ticket at the end. Accepting it would cost the client its room and its crate.
        WireWriter joined = new WireWriter().Begin(Message.Joined).Text("Elsewhere").Number(5).Number(5).Number(1).Number(5).Text("").Number(0).Number(7);
        foreach (WireWriter message in (WireWriter[])[call, joined])
        {
            using (world.Enter())
                ((I_LinkListener)world.Room).OnMessage(Lane.Ordered, message.ToArray());
        }
        Step(2);
        Assert.Empty(crate.Heard);
        Assert.True(crate.IsAlive() && crate.IsMine);
        Assert.Equal(k_room, world.Room.RoomName);
    }

    [Fact]
    public void A_real_relay_outlives_broken_packets()
    {
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { MaxSilence = 2000 });
        World[] worlds = [AddPeer(), AddPeer(), AddPeer()];
        (World a, World b, World broken) = (worlds[0], worlds[1], worlds[2]);
        foreach (World world in worlds)
        {
            world.Room.Disconnect();
            world.Room.Network = new UdpNetwork();
        }
        Step();
        // Both go directly to the relay's own port, while the third player is given relay.Address
        // further down.
        var players = new Dictionary<World, string> { [a] = $"localhost:{relay.Udp.Port}", [b] = $"localhost:{relay.Udp.Port}" };
        Assert.True(Play(relay, players, () => b.Room.Players.Count == 2));
        long before = GC.GetTotalMemory(forceFullCollection: true);

        relay.Wire.Copies = 2000;
        Crate? crate = null;
        players[broken] = relay.Address;
        // Runs until enough copies were sent. The third player is thrown out again and again
        // meanwhile, so a new crate is made whenever the old one is gone, and it moves each time
        // so that there is something to send.
        Assert.True(Play(relay, players, () =>
        {
            if (broken.Room.IsInRoom && !crate.IsAlive())
                crate = Make(broken);
            if (crate.IsAlive())
                crate.Transform.LocalPosition += System.Numerics.Vector3.One;
            return relay.Wire.CopiesSent >= s_changedMessages;
        }));
        // Has to go from the list first, or Play would connect this player again.
        players.Remove(broken);
        broken.Room.Disconnect();

        Crate? sound = null;
        // Done when a crate made by one player has reached the other and the relay counts just
        // these two clients, so it has let go of the third.
        Assert.True(Play(relay, players, () =>
        {
            if (a.Room.IsInRoom && !sound.IsAlive())
                sound = Make(a);
            return sound.IsAlive() && b.Room.FindView(sound.ViewId) is not null && relay.Udp.ClientCount == 2;
        }));
        // The wire holds a large buffer for every connection that was ever tried.
        relay.Wire.Dispose();
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true) - before, long.MinValue, 20_000_000);
    }

    /// <summary>
    /// Keeps the players in the room until something holds. A machine that stands still for some seconds costs them their
    /// connection, which is no fault of the relay.
    /// </summary>
    private bool Play(RelayFixture relay, Dictionary<World, string> players, Func<bool> isDone)
    {
        // TickCount64 counts milliseconds and doesn't jump when the clock is set.
        long end = Environment.TickCount64 + k_patience;
        while (!isDone() && Environment.TickCount64 < end)
        {
            // Takes each player who isn't in the room one stage further, depending on the last
            // news: connected leads to Join, a failed join to Create, anything else to a new
            // connection. There has to be at least one entry; the Disconnect and the Step before
            // the first use see to that.
            foreach ((World player, string address) in players)
                if (!player.Room.IsInRoom && News(player)[^1] is var last)
                {
                    // Marks the news as dealt with, so the same request isn't sent again on each
                    // round. Only newer news changes the last entry.
                    News(player).Add("waiting");
                    if (last.StartsWith("join failed"))
                        player.Room.Create(k_room);
                    else if (last == "connected")
                        player.Room.Join(k_room);
                    else if (last != "waiting")
                        player.Room.Connect(address, "1");
                }
            Step();
            relay.Step();
        }
        // Asked once more, since the last step before the time ran out may have brought what was
        // waited for. The test's function therefore has to bear being called again.
        return isDone();
    }

    /// <summary>What two players say in an ordinary session.</summary>
    private Tap RecordSession(Tap tap)
    {
        World player = AddPeer();
        // Only this player is connected through the tap, so the recording holds one client's
        // traffic in both directions.
        player.Room.Network = tap;
        player.Room.Connect("relay", "1");
        Step(2);
        player.Room.Create("Studio");
        Step(4);
        World other = Enter("Studio");
        // Maker and new owner vary with i, so that creations and takeovers are recorded both as
        // sent and as received: in round 2 the player makes the crate and the other takes it, in
        // round 3 it is the other way round.
        for (int i = 0; i < 10; i++)
        {
            Crate crate = Make(i % 2 == 0 ? player : other);
            Step(4);
            crate.Call("Say", To.All, "hello");
            Of(player, crate).Call("SayTwice", To.AllThroughServer, "hello");
            Of(player, crate).Call("Store", To.Others, new byte[50]);
            crate.Transform.LocalPosition = new(i, 2, 3);
            Of(i % 3 == 0 ? player : other, crate).TakeOver();
            Step(4);
        }
        player.Room.SetNickname("P");
        player.Room.Destroy(player.FindAll<Crate>()[0]);
        player.Room.SetMaster(other.Room.LocalPlayer);
        Step(4);
        // The other goes first, while the player is still connected and can be told about it.
        other.Room.Disconnect();
        Step(4);
        player.Room.Disconnect();
        Step(4);
        return tap;
    }

    private byte[] RandomBytes()
    {
        // Between 1 and 199 bytes, so there is always a first one to set below.
        var bytes = new byte[m_random.Next(1, 200)];
        m_random.NextBytes(bytes);
        // Mostly with a head that is known: the rest gets further.
        if (m_random.Next(4) > 0)
            bytes[0] = (byte)m_random.Next(1, 17);
        return bytes;
    }

    private byte[] Changed(byte[] sound)
    {
        // Works on a copy, because the recorded message is used again many times. One to three
        // bytes are overwritten; a new value can happen to equal the old one, and the message must
        // not be empty.
        byte[] bytes = [.. sound];
        for (int changes = m_random.Next(1, 4); changes > 0; changes--)
            bytes[m_random.Next(bytes.Length)] = (byte)m_random.Next(256);
        return bytes;
    }

    /// <summary>Enters the others' room, and comes back each time it is thrown out.</summary>
    private sealed class Stranger(MemoryRelay relay, byte[] join) : I_LinkListener
    {
        private I_RoomLink? m_link;

        public int TimesDropped { get; private set; }

        public void Send(Lane lane, byte[] bytes)
        {
            // Connects only when there is something to send, and asks for the room before anything
            // else, so the bytes come from somebody who tried to get in.
            if (m_link is null)
            {
                m_link = relay.Connect("", "1", this);
                m_link.Send(Lane.Ordered, join);
            }
            m_link.Send(lane, bytes);
            // Gives the link a chance to report that it was closed. The next Send then finds no
            // link and starts again.
            m_link.Poll(0);
        }

        public void Leave() => m_link?.Dispose();

        void I_LinkListener.OnOpened() { }
        void I_LinkListener.OnMessage(Lane lane, ReadOnlySpan<byte> message) { }

        void I_LinkListener.OnClosed(RoomFailure reason, string text)
        {
            TimesDropped++;
            // Forgetting the link is what makes the next Send connect anew.
            m_link = null;
        }
    }
}
