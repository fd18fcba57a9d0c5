/*
 * Plays rooms with several worlds over a simulated relay or a real UDP one, and checks both the
 * shared scene and how the relay holds its limits. Join brings a world into the room through a
 * RelayFixture, and Until and Advance then run the worlds' frame and the relay's step in turn,
 * since neither moves without the other. Players are numbered in the order they join, which is why
 * texts such as "2:from b" name the sender. Tests about limits pass their own RelayLimits, chosen
 * so that the limit in question is reached quickly, and read the outcome from the last line of
 * News.
 */
using System.Numerics;
using Platform.Rooms;
using Platform.Rooms.Udp;

namespace Platform.Tests.Rooms;

/// <summary>One story of several players, told over every kind of relay: all must end up seeing the same.</summary>
public class SharedSceneTests : RoomTest
{
    [Theory]
    [InlineData(false, 0)]
    [InlineData(false, 0.1)]
    [InlineData(true, 0)]
    [InlineData(true, 0.1)]
    public void All_players_end_up_with_the_same_scene(bool isReal, double loss)
    {
        using var relay = new RelayFixture(isReal, loss);
        World a = Join(relay), b = Join(relay), c = Join(relay);

        // Even crates are made by a and odd ones by b, so both have things of their own to move.
        Crate[] crates = [.. Enumerable.Range(0, 20).Select(i => Make(i % 2 == 0 ? a : b))];
        // The story starts once c sees all 20 crates and a knows player 3, who is made master
        // further down.
        Until(relay, () => crates.All(crate => c.Room.FindView(crate.ViewId) is not null) && a.Room.FindPlayer(3) is not null);

        // Crate 0 was a's and crate 1 was b's, so c takes one from each. The loop below leaves
        // these two out, as their makers no longer steer them.
        Of(c, crates[0]).TakeOver();
        Of(c, crates[1]).TakeOver();
        // After 60 rounds crate k rests at (k, 60, 0) and crate 0, moved by c, at (-60, 0, 0). The
        // end of the test checks this for crates 3 and 0.
        for (int i = 1; i <= 60; i++)
        {
            for (int k = 2; k < crates.Length; k++)
                crates[k].Transform.LocalPosition = new Vector3(k, i, 0);
            Of(c, crates[0]).Transform.LocalPosition = new Vector3(-i, 0, 0);
            Advance(relay);
        }
        Of(b, crates[2]).Call("Say", To.All, "from b");
        Of(c, crates[2]).Call("Say", To.All, "from c");
        crates[4].Call("Store", To.All, new byte[300_000]);
        a.Room.Destroy(crates[6]);
        a.Room.SetMaster(a.Room.FindPlayer(3)!);
        // The large call must have reached c and the new master must be known to all three before
        // a goes, so that the next steps start from a settled scene.
        Until(relay, () => new[] { a, b, c }.All(world => world.Room.Master!.Number == 3) && Of(c, crates[4]).Heard.Count == 1);

        a.Room.Disconnect();
        Until(relay, () => c.Room.Players.Count == 2 && b.Room.Players.Count == 2);
        c.Room.Disconnect();
        // With a and c gone, b is alone and must have become master. That matters for the next
        // lines, where b takes over and destroys crates that a had made.
        Until(relay, () => b.Room is { IsMaster: true, Players.Count: 1 });
        Of(b, crates[8]).TakeOver();
        Of(b, crates[8]).Transform.LocalPosition = new Vector3(0, 0, 77);
        b.Room.Destroy(Of(b, crates[10]));

        World late = Join(relay);
        // Ends after 1000 rounds instead of waiting out the patience, so that a difference shows
        // up in the assertion below with both scenes in full.
        for (int i = 0; i < 1000 && Describe(late) != Describe(b); i++)
            Advance(relay);
        Assert.Equal(Describe(b), Describe(late));
        // Twenty were made; a destroyed crate 6 and b crate 10, which leaves 18 although two of
        // the three players have gone.
        Assert.Equal(18, late.FindAll<Crate>().Count);
        Assert.Equal(new Vector3(-60, 0, 0), Of(late, crates[0]).Transform.LocalPosition);
        Assert.Equal(new Vector3(3, 60, 0), Of(late, crates[3]).Transform.LocalPosition);
        // Sorted, because the words of b and c were sent from different worlds and may arrive in
        // either order.
        Assert.Equal(["2:from b", "3:from c"], Of(b, crates[2]).Heard.Order());
    }

    [Fact]
    public void What_somebody_sent_arrives_though_he_leaves_at_once()
    {
        using var relay = new RelayFixture(isReal: true, loss: 0);
        World a = Join(relay), b = Join(relay);
        Crate crate = Make(a);
        Until(relay, () => b.Room.FindView(crate.ViewId) is not null);
        // Three million bytes cannot have left by the time of the next line, so Disconnect has to
        // see them through. The crate must outlive its maker too, as b looks it up after a has
        // gone.
        crate.Call("Store", To.Others, new byte[3_000_000]);
        a.Room.Disconnect();
        Until(relay, () => b.Room.Players.Count == 1 && Of(b, crate).Heard is ["3000000 bytes"]);
    }

    [Fact]
    public async Task A_relay_serves_by_itself_until_it_is_told_to_end()
    {
        // Port 0 lets the system pick a free port, which relay.Port then tells.
        using var relay = new UdpRelay(0);
        using var end = new CancellationTokenSource();
        Task run = Task.Run(() => relay.Run(end.Token));
        World world = AddPeer();
        // AddPeer has joined the world to the in-memory relay, so that connection is ended before
        // the network is exchanged.
        world.Room.Disconnect();
        world.Room.Network = new UdpNetwork();
        world.Room.Connect($"localhost:{relay.Port}", "1");
        Until(() => world.Room.IsConnected);
        world.Room.Create(k_room);
        Until(() => world.Room.IsInRoom);
        await end.CancelAsync();
        // Throws if the relay has not ended within 30 seconds, and passes on what Run itself may
        // have thrown.
        await run.WaitAsync(TimeSpan.FromSeconds(30));
    }

    [Fact]
    public void Every_end_of_a_real_connection_says_why()
    {
        using var relay = new RelayFixture(isReal: true, loss: 0);
        World world = Join(relay);
        World nobody = AddPeer();
        nobody.Room.Network = world.Room.Network;
        // One world loses a relay that it had and the other calls a port where no relay answers,
        // so the two reasons must differ.
        nobody.Room.Connect("localhost:1", "1");
        relay.StopServer();
        Until(() => !world.Room.IsConnected && News(nobody)[^1].StartsWith("disconnected"));

        Assert.Equal("disconnected: ConnectionLost", News(world)[^1]);
        Assert.Equal("disconnected: ServerUnreachable", News(nobody)[^1]);
    }

    [Theory]
    [InlineData("words", 2000)]
    [InlineData("masters", 10)]
    [InlineData("arrivals", 200)]
    public void Who_floods_the_room_is_put_out(string with, int count)
    {
        // A thousand messages at once and one more per second: 2000 words go over this. With no
        // arrivals refilled, coming back again and again uses up what there is.
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { MessagesPerSecond = 1, MessagesAtOnce = 1000, ArrivalsPerSecond = 0 });
        World a = Join(relay), b = Join(relay), flood = Join(relay);
        Crate crate = Make(a);
        Until(relay, () => flood.Room.FindView(crate.ViewId) is not null);
        RoomClient room = flood.Room;
        Crate seen = Of(flood, crate);
        for (int i = 0; i < count; i++)
            switch (with)
            {
                case "words":
                    seen.Call("Say", To.Others, "!");
                    break;
                case "masters":
                    // Alternates between the flooder and a, so that each request names another
                    // master than the one before.
                    room.SetMaster(i % 2 == 0 ? room.LocalPlayer : a.Room.LocalPlayer);
                    break;
                default:
                    room.Leave();
                    room.Join(k_room);
                    // The relay may put the flooder out in the middle of the loop, and waiting for
                    // the room alone would then last until patience ends.
                    Until(relay, () => room.IsInRoom || !room.IsConnected);
                    break;
            }
        Until(relay, () => !flood.Room.IsConnected);

        Assert.Equal("disconnected: Refused", News(flood)[^1]);
        // The others must be unharmed: a's next word reaches b, and a counts two players.
        crate.Call("Say", To.Others, "quiet again");
        Until(relay, () => Of(b, crate).Heard.Contains("1:quiet again") && a.Room.Players.Count == 2);
    }

    /// <summary>
    /// More of everything than the relay takes at once. States go on meanwhile. The line is held up, and then all that was on its way comes
    /// together: up to 9000 of such short words and all the names, for which these limits leave room as the usual ones do.
    /// </summary>
    [Fact]
    public void Who_has_much_to_say_waits_and_stays()
    {
        // Both limits are passed: 60,000 words against 40,000 messages at once, and 40 pictures of
        // 100,000 bytes, 4,000,000 in all, against 2,097,152 bytes at once.
        const int words = 60_000, pictures = 40;
        var limits = new RelayLimits { MessagesPerSecond = 40_000, MessagesAtOnce = 40_000, BytesPerSecond = 2 << 20, BytesAtOnce = 2 << 20 };
        using var relay = new RelayFixture(isReal: true, loss: 0, limits);
        World a = Join(relay), b = Join(relay);
        a.Room.Disconnect();
        // The client gets the same limits as the relay, so it can hold back by itself. Since a
        // comes back as a new player, its words start with "3:", while b keeps the room open
        // meanwhile.
        a.Room.Network = new UdpNetwork(limits: limits);
        Until(relay, () => b.Room.Players.Count == 1);
        relay.Connect(a);
        Until(relay, () => a.Room.IsConnected);
        a.Room.Join(k_room);
        Until(relay, () => a.Room.IsInRoom);
        Crate crate = Make(a);
        Until(relay, () => b.Room.FindView(crate.ViewId) is not null);
        for (int i = 0; i < words; i++)
            crate.Call("Say", To.Others, i.ToString());
        for (int i = 0; i < 12; i++)
            a.Room.SetNickname($"{i}");
        for (int i = 0; i < pictures; i++)
            crate.Call("Store", To.Others, new byte[100_000]);
        float x = 1;
        bool hasMoved = false;
        relay.Wire.HeldUntil = Environment.TickCount64 + 700;
        // This condition also does work in each frame. It checks that a is still connected, moves
        // the crate, and notes whether a state got through before the calls were done.
        Until(relay, () =>
        {
            Assert.True(a.Room.IsConnected, News(a)[^1]);
            crate.Transform.LocalPosition = new Vector3(++x, 0, 0);
            // Make puts the crate at X = 1, so a larger X at b comes from a state sent since.
            hasMoved |= Of(b, crate).Transform.LocalPosition.X > 1 && Of(b, crate).Heard.Count < words;
            return Of(b, crate).Heard.Count == words + pictures && b.Room.Players[^1].Nickname == "11";
        });
        // Words must come complete and in order. Pictures are heard as a count of bytes, which
        // does not start with "3:", so the filter drops them.
        Assert.Equal(Enumerable.Range(0, words).Select(i => $"3:{i}"), Of(b, crate).Heard.Where(word => word.StartsWith("3:")));
        Assert.True(hasMoved);
    }

    /// <summary>The relay's time stands still, in which nothing is forgotten.</summary>
    [Fact]
    public void Who_floods_the_room_waits_for_those_with_a_slow_line_and_nothing_is_lost()
    {
        const int words = 150, length = 100_000;
        using var relay = new RelayFixture(isReal: true, loss: 0, clock: new StillClock());
        string direct = $"localhost:{relay.Udp.Port}";
        // The flooder and near go straight to the relay's port, while slow goes through the
        // fixture's Wire. Slowing the Wire therefore touches one player alone.
        World flood = Join(relay, direct), near = Join(relay, direct), slow = Join(relay);
        Crate crate = Make(flood);
        Until(relay, () => near.FindAll<Crate>().Count + slow.FindAll<Crate>().Count == 2);
        relay.Wire.IsSlow = true;
        for (int i = 0; i < words; i++)
            crate.Call("Say", To.Others, new string('x', length));
        Until(relay, () => Of(slow, crate).Heard.Count > 10);
        // By the time slow has heard more than 10 words, near has heard at least 20 but not all
        // 150. So the flooder is held back, yet near gets more than the slow line would allow.
        Assert.InRange(Of(near, crate).Heard.Count, 20, 90);

        // A word from somebody who does not flood must overtake the flood: slow hears it with at
        // most 100 messages in all, well before the 150th word.
        Of(near, crate).Call("Say", To.Others, "small");
        Until(relay, () => Of(slow, crate).Heard.Contains("2:small"));
        Assert.InRange(Of(slow, crate).Heard.Count, 20, 100);
        relay.Wire.IsSlow = false;
        // Slow hears the 150 words and near's "small", which makes 151. Near hears 150, as its own
        // word went to the others.
        Until(relay, () => Of(slow, crate).Heard.Count == words + 1 && Of(near, crate).Heard.Count == words);
    }

    [Fact]
    public void What_somebody_leaves_unread_does_not_fill_the_relay()
    {
        // Thirty stores of 100,000 bytes make 3,000,000, more than the 2,097,152 allowed. The long
        // MaxSilence keeps the relay from dropping the deaf player for being silent first, so what
        // puts it out is the unread data.
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { MaxQueuedMemoryOfOrigin = 2 << 20, MaxSilence = 100_000 });
        World a = Join(relay, $"localhost:{relay.Udp.Port}"), deaf = Join(relay);
        Crate crate = Make(a);
        Until(relay, () => deaf.Room.FindView(crate.ViewId) is not null);
        // Everything on the Wire is lost from here on. The sender a is not touched, having joined
        // by the relay's own port.
        relay.Wire.Loss = 1;
        for (int i = 0; i < 30; i++)
            crate.Call("Store", To.Others, new byte[100_000]);
        Until(relay, () => a.Room.Players.Count == 1);
    }

    [Fact]
    public void Who_asks_for_all_of_the_room_again_and_again_is_put_out()
    {
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { MaxQueuedBytes = 2_000_000 });
        World a = Join(relay), guest = Join(relay);
        // The crate carries a million bytes, so each arrival asks the relay for about that much
        // again, and two answers waiting together reach MaxQueuedBytes.
        a.Room.Instantiate(Crate.Path, default, System.Numerics.Quaternion.Identity, new byte[1_000_000]);
        Until(relay, () => guest.FindAll<Crate>().Count == 1);
        long before = GC.GetTotalAllocatedBytes();
        // No frame runs between these requests, so 300 of them are asked for before the relay can
        // answer one.
        for (int i = 0; i < 300; i++)
        {
            guest.Room.Leave();
            guest.Room.Join(k_room);
        }
        Until(relay, () => !guest.Room.IsConnected);

        Assert.Equal("disconnected: Refused", News(guest)[^1]);
        // Answering all 300 would take some 300,000,000 bytes. Staying below a third of that shows
        // that the relay stops early. The count covers the whole process.
        Assert.InRange(GC.GetTotalAllocatedBytes() - before, 0, 100_000_000);
        Assert.True(a.Room.IsConnected);
    }

    [Fact]
    public void However_much_others_ask_for_frames_go_on()
    {
        const int calls = 500;
        using var relay = new RelayFixture(isReal: true, loss: 0);
        World a = Join(relay), guest = Join(relay);
        Crate crate = Make(a);
        Until(relay, () => guest.FindAll<Crate>().Count == 1);
        for (int i = 0; i < calls; i++)
            Of(guest, crate).Call("Work", To.Others, 2);
        int frames = 0;
        Until(relay, () =>
        {
            // Counts frames from the first call heard. If all 500 ran in one frame this would come
            // to 2, because Until asks once more at the end; 10 or more means that the work was
            // spread.
            frames += crate.Heard.Count > 0 ? 1 : 0;
            return crate.Heard.Count == calls;
        });
        Assert.InRange(frames, 10, calls);
    }

    [Fact]
    public void Neither_forged_senders_nor_idle_ones_take_the_place_of_players()
    {
        var clock = new LateClock();
        // Two places, and five forgers asking for them before anybody real does. If a greeting
        // alone took a place, the idle worlds and the player would find none.
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { MaxClients = 2, MaxTimeOutside = 3600 }, clock);
        // They never see the answers that went to somebody else.
        LiteNetLib.NetManager[] forgers = [.. Enumerable.Range(0, 5).Select(_ => new LiteNetLib.NetManager(new LiteNetLib.EventBasedNetListener()))];
        foreach (LiteNetLib.NetManager forger in forgers)
        {
            forger.Start();
            forger.Connect("localhost", relay.Udp.Port, LiteNetLib.Utils.NetDataWriter.FromBytes(Greeting.Hello("1", []), copy: false));
        }
        World[] idle = [Idle(), Idle()];
        World player = Join(relay);
        // Both places are held by worlds outside of any room, so the player's arrival pushes out
        // the one that came first and spares the other.
        Until(relay, () => !idle[0].Room.IsConnected);
        Assert.True(idle[1].Room.IsConnected);
        // One second past MaxTimeOutside. The second idle world must go, while the player, who is
        // in a room, stays and leaves space for one more.
        clock.Late = TimeSpan.FromSeconds(3601);
        Until(relay, () => !idle[1].Room.IsConnected);
        Assert.Equal("disconnected: Refused", News(idle[1])[^1]);
        Assert.True(player.Room.IsConnected && Join(relay).Room.Players.Count == 2);
        foreach (LiteNetLib.NetManager forger in forgers)
            forger.Stop();

        // Like Join, but stops at the connection, so the world holds a place without being in a
        // room.
        World Idle()
        {
            World world = AddWorld(new WorldOptions { Templates = Crate.Templates });
            world.CreateObject("Listener").Add<Listener>();
            relay.Connect(world);
            Until(relay, () => world.Room.IsConnected);
            return world;
        }
    }

    /// <summary>Nobody is there who would have to tell them anything.</summary>
    [Fact]
    public void Rooms_of_ones_own_can_be_opened_again_and_again()
    {
        // One arrival in all, with nothing refilled. If opening an empty room counted as one, the
        // five rounds below would get the pupil put out.
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { ArrivalsPerSecond = 0, ArrivalsAtOnce = 1 });
        World pupil = Join(relay);
        for (int i = 0; i < 5; i++)
        {
            pupil.Room.Leave();
            pupil.Room.Create($"Table {i}");
            Until(relay, () => pupil.Room.IsInRoom || !pupil.Room.IsConnected);
            Assert.True(pupil.Room.IsConnected);
        }
    }

    [Fact]
    public void One_address_gets_some_of_the_places()
    {
        using var relay = new RelayFixture(isReal: true, loss: 0, new RelayLimits { MaxClientsOfOrigin = 2 });
        Join(relay);
        World second = Join(relay);
        // Built by hand, because Join would wait for a connection that the relay refuses.
        World third = AddWorld(new WorldOptions { Templates = Crate.Templates });
        third.CreateObject("Listener").Add<Listener>();
        relay.Connect(third);
        Until(relay, () => News(third).Count > 0);
        Assert.Equal(["disconnected: Refused"], News(third));

        second.Room.Disconnect();
        // The relay learns of the leaving a little later, so the place has to be free before the
        // next one asks for it.
        Until(relay, () => relay.Udp.ClientCount == 1);
        Assert.Equal(2, Join(relay).Room.Players.Count);
    }

    [Fact]
    public void A_large_call_lets_small_ones_pass()
    {
        using var relay = new RelayFixture(isReal: true, loss: 0);
        World a = Join(relay), b = Join(relay);
        Crate crate = Make(a);
        Until(relay, () => b.Room.FindView(crate.ViewId) is not null);

        crate.Call("Store", To.Others, new byte[5_000_000]);
        a.Room.SendNow();
        // Some may be on their way already.
        Assert.InRange(a.Room.QueuedCommands, 4800, 5100);
        crate.Call("Say", To.Others, "small");
        Until(relay, () => Of(b, crate).Heard.Count == 2);
        Assert.Equal(["1:small", "5000000 bytes"], Of(b, crate).Heard);
    }

    /// <summary>
    /// Waits for conditions rather than a number of frames, since a real relay takes real time. The
    /// second line of news is the answer to the join; if it was a failure, there is no room yet and
    /// this world creates it. An address given by the caller bypasses relay.Connect.
    /// </summary>
    private World Join(RelayFixture relay, string? address = null)
    {
        World world = AddWorld(new WorldOptions { Templates = Crate.Templates });
        world.CreateObject("Listener").Add<Listener>();
        if (address is null)
            relay.Connect(world);
        else
            world.Room.Connect(address, "1");
        Until(relay, () => world.Room.IsConnected);
        world.Room.Join(k_room);
        Until(relay, () => News(world).Count > 1);
        if (!world.Room.IsInRoom)
            world.Room.Create(k_room);
        Until(relay, () => world.Room.IsInRoom);
        return world;
    }

    private void Until(RelayFixture relay, Func<bool> isSo) => Until(isSo, relay.Step);

    /// <summary>With no relay, or one that serves by itself.</summary>
    private void Until(Func<bool> isSo) => Until(isSo, () => Thread.Sleep(2));

    /// <summary>
    /// Worlds first, then the relay, so that what a frame sends can be served in the same round.
    /// </summary>
    private void Advance(RelayFixture relay)
    {
        Step();
        relay.Step();
    }

    /// <summary>
    /// Unlike the scene text of the random test, this holds the full position and leaves out master
    /// and players, which differ in number along the story.
    /// </summary>
    private static string Describe(World world) => string.Join("\n", world.FindAll<Crate>()
        .OrderBy(crate => crate.ViewId)
        .Select(crate => $"{crate.ViewId} of {crate.Owner?.Number} at {crate.Transform.LocalPosition}"));

    /// <summary>
    /// Two readings are equal, so the time elapsed between them comes out as zero.
    /// </summary>
    private sealed class StillClock : TimeProvider
    {
        public override long GetTimestamp() => 0;
    }

    /// <summary>
    /// Runs with the system's clock, moved ahead by Late. Seconds are turned into timestamp units:
    /// at 10,000,000 units a second, 3601 seconds add 36,010,000,000. Setting Late in mid-test
    /// makes the time jump.
    /// </summary>
    private sealed class LateClock : TimeProvider
    {
        internal TimeSpan Late { get; set; }
        public override long GetTimestamp() => base.GetTimestamp() + (long)(Late.TotalSeconds * TimestampFrequency);
    }
}
