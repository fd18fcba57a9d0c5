/*
 * Plays out rooms with several worlds at one relay and checks what each world sees. A test lets
 * worlds enter, acts in one of them, and then calls Step so that messages travel; until then the
 * others know nothing of it. Players are numbered from 1 in the order they enter, and the expected
 * texts lean on that: "2:o" is "o" said by player 2. Where the outcome hangs on which message the
 * relay gets first, the tests raise Relay.Delay or call SendNow to settle it.
 */
using System.Numerics;
using Platform.Rooms;

namespace Platform.Tests.Rooms;

public class RoomClientTests : RoomTest
{
    [Fact]
    public void The_offline_room_answers_like_any_other()
    {
        World world = AddPeer();
        world.Room.GoOffline();
        Step();
        world.Room.Join("Offline_Room");
        Step();

        Assert.Equal(["connected", "connected", "joined"], News(world));
        Assert.True(world.Room is { IsConnected: true, IsOffline: true, IsMaster: true, LocalPlayer.Number: 1 });

        Crate crate = Make(world);
        Assert.True(crate.IsMine);
        crate.Call("Say", To.All, "all");
        crate.Call("Say", To.AllThroughServer, "through");
        crate.Call("Say", To.Others, "others");
        crate.Call("Say", world.Room.LocalPlayer, "me");
        // The number before the colon is the sender's. "others" is missing because nobody else is
        // in the room.
        Assert.Equal(["1:all", "1:through", "1:me"], crate.Heard);

        world.Room.Destroy(crate);
        Assert.Null(world.Room.FindView(crate.ViewId));
    }

    [Fact]
    public void An_object_and_its_calls_reach_the_present_and_those_who_come_later()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a, Crate.Path, "calls when made", 7);
        Step(6);

        Assert.Equal(["1:made"], Of(b, crate).Heard);
        Assert.Equal(["calls when made", 7], Of(b, crate).InstantiationData);
        Assert.Equal(new Vector3(1, 2, 3), Of(b, crate).Transform.Position);
        Assert.Equal(1, Of(b, crate).Owner!.Number);

        Of(b, crate).TakeOver();
        Crate second = Make(b);
        World c = Enter();
        Assert.Equal(2, Of(c, crate).Owner!.Number);
        Assert.True(c.FindAll<Crate>().Select(x => x.ViewId).SequenceEqual([crate.ViewId, second.ViewId]));
    }

    [Fact]
    public void Calls_reach_whom_they_are_for()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        World c = Enter();
        Step(6);

        crate.Call("SayTwice", To.All, "x");
        // To.All runs on the caller at once, before anything is sent. AllThroughServer waits for
        // the relay, which is why b has heard nothing further down.
        Assert.Equal(["x", "1:x again"], crate.Heard);
        Of(b, crate).Call("Say", To.Others, "o");
        Of(b, crate).Call("Say", To.AllThroughServer, "s");
        Of(b, crate).Call("Say", b.Room.FindPlayer(3)!, "one");
        // Only who came after it was made is told alone.
        Of(b, crate).Call("Say", b.Room.FindPlayer(1)!, "none");
        Of(c, crate).Call("Names", To.Others, new[] { "p", "q" });
        Assert.Empty(Of(b, crate).Heard);
        // a sends before b, and c is left to Step, so the order in the lists below is settled: x,
        // then b's calls, then p+q. c does not hear its own p+q, nor b its own o.
        a.Room.SendNow();
        b.Room.SendNow();
        Step(6);

        Assert.Equal(["x", "1:x again", "2:o", "2:s", "p+q"], crate.Heard);
        Assert.Equal(["x", "1:x again", "2:s", "p+q"], Of(b, crate).Heard);
        Assert.Equal(["x", "1:x again", "2:o", "2:s", "2:one"], Of(c, crate).Heard);
    }

    [Fact]
    public void Only_marked_methods_with_fitting_arguments_are_reached()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        // One line for each of the three bad calls: a method not open to calls, a number where
        // text belongs, and one that throws. None of them may keep "after" from arriving.
        Log.Expect("has no remote call Secret");
        Log.Expect("failed in Say");
        Log.Expect("boom");

        using (a.Enter())
        {
            crate.Call("Secret", To.All);
            crate.Call("Say", To.All, 5);
            crate.Call("Fail", To.All);
            crate.Call("Say", To.All, "after");
        }
        Step(6);

        Assert.Equal(["1:after"], Of(b, crate).Heard);
    }

    [Fact]
    public void The_first_to_take_an_object_keeps_it()
    {
        World a = Enter(), b = Enter(), c = Enter();
        Crate crate = Make(a);
        Step(6);
        // The delay lets b and c both take the crate before either hears of the other.
        Relay.Delay = 0.1;

        Of(b, crate).TakeOver();
        Of(c, crate).TakeOver();
        Assert.True(Of(b, crate).IsMine && Of(c, crate).IsMine);
        b.Room.SendNow();
        Step(20);

        Assert.All([a, b, c], world => Assert.Equal(2, Of(world, crate).Owner!.Number));
        // c first counts itself as owner, then gives way, because the relay got b's claim first.
        Assert.Equal(["owner: 1 to 3", "owner: 3 to 2"], News(c).Where(line => line.StartsWith("owner")));

        Of(b, crate).GiveTo(b.Room.FindPlayer(3)!);
        // Giving is not assumed ahead like taking: the giver stays owner until the relay has
        // answered.
        Assert.True(Of(b, crate).IsMine);
        Step(20);
        Assert.All([a, b, c], world => Assert.Equal(3, Of(world, crate).Owner!.Number));
    }

    [Fact]
    public void What_a_leaver_owned_stays_and_the_master_may_remove_it()
    {
        World a = Enter(), b = Enter(), c = Enter();
        Crate crate = Make(a), other = Make(a);
        Make(a, "Tests/Fixed");
        Step(6);
        a.Room.Leave();
        Step(6);

        Assert.Equal(["master: 2", "left: 1"], News(c)[^2..]);
        Assert.True(b.Room.IsMaster && !c.Room.IsMaster);
        Assert.Null(Of(c, crate).Owner);
        b.Room.Destroy(Of(b, crate));
        Step(6);
        // The Fixed object went with its owner and b destroyed crate, so one of three is left.
        Assert.Equal([other.ViewId], c.FindAll<Crate>().Select(x => x.ViewId));

        b.Room.DestroyAll();
        Step(6);
        Assert.Empty(c.FindAll<Crate>());
        Assert.Empty(Enter().FindAll<Crate>());
    }

    [Fact]
    public void Clearing_the_room_takes_what_stood_then_and_nothing_made_later()
    {
        World a = Enter(), b = Enter();
        Make(a);
        Make(b);
        Step(6);
        Relay.Delay = 0.1;

        // b's second crate reaches the relay before a's clearing and goes, though a had not heard
        // of it. next and meanwhile are sent after the clearing and stay, even though b made
        // meanwhile without knowing of it.
        Make(b);
        b.Room.SendNow();
        a.Room.DestroyAll();
        a.Room.SendNow();
        Crate next = Make(a), meanwhile = Make(b);
        a.Room.SendNow();
        b.Room.SendNow();
        Step(20);
        Relay.Delay = 0;

        int[] left = [next.ViewId, meanwhile.ViewId];
        Assert.All([a, b, Enter()], world => Assert.Equal(left.Order(), world.FindAll<Crate>().Select(crate => crate.ViewId).Order()));
    }

    [Fact]
    public void Whoever_makes_more_than_a_share_of_the_room_sees_it_vanish_and_leaves_the_others_theirs()
    {
        World a = Enter(), b = Enter();
        for (int i = 0; i < 20; i++)
            Make(a, Crate.Path, new byte[1 << 20]);
        Step(6);
        Assert.InRange(a.FindAll<Crate>().Count, 1, 5);
        for (int i = 0; i < 5100; i++)
            Make(b);
        Step(6);
        // The limit by number is 5,000, so 100 of the 5,100 vanish. Destroying ten below makes
        // room for one more.
        Assert.Equal(5000, b.FindAll<Crate>().Count(crate => crate.IsMine));
        Assert.Equal(a.FindAll<Crate>().Count, b.FindAll<Crate>().Count);
        Assert.Equal(2, a.Room.Players.Count);
        b.FindAll<Crate>().Where(crate => crate.IsMine).Take(10).ToList().ForEach(b.Room.Destroy);
        Crate fits = Make(b);
        Step(6);
        Assert.NotNull(Of(a, fits));
    }

    [Fact]
    public void What_is_not_to_be_taken_over_ends_only_with_its_owner_and_what_is_lasting_with_its_room()
    {
        World a = Enter(), b = Enter();
        Crate own = Make(a, "Tests/Fixed"), ground = Make(a, "Tests/Lasting"), second = Make(a, "Tests/Lasting"), others = Make(b, "Tests/Lasting");
        Step(6);
        // ground came first and stays; a second Lasting object does not survive, whether the same
        // player made it or another.
        Assert.False(second.IsAlive() || others.IsAlive());

        // b tries with the master's rights, and still both objects stay with player 1.
        b.Room.SetMaster(b.Room.LocalPlayer);
        Step(6);
        b.Room.DestroyAll();
        b.Room.Destroy(Of(b, own));
        b.Room.Destroy(Of(b, ground));
        Of(b, own).OrNull()?.TakeOver();
        Step(6);
        Assert.True(own.IsAlive() && ground.IsAlive());
        Assert.Equal((1, 1), (Of(b, own).Owner?.Number, Of(b, ground).Owner?.Number));

        a.Room.Disconnect();
        Step(6);
        b.Room.Destroy(Of(b, ground));
        Step(6);
        Assert.Equal(["Lasting"], Enter().FindAll<Crate>().Select(crate => crate.SceneObject.Name));
    }

    [Fact]
    public void Another_players_object_cannot_be_destroyed()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        // b is not the master, and the crate still has an owner, so the call is refused with a log
        // line and both copies stay.
        Log.Expect("belongs to somebody else");
        using (b.Enter())
            b.Room.Destroy(Of(b, crate));
        Step(6);
        Assert.True(Of(b, crate).IsAlive() && crate.IsAlive());
    }

    [Fact]
    public void Views_of_the_scene_have_no_owner_until_somebody_takes_them()
    {
        World a = Enter(), b = Enter();
        // Each world builds this object for itself, and the shared id 5 alone ties the two
        // together.
        Crate Place(World world) => world.CreateObject("Manager").Add<Crate>(view => view.SetSceneViewId(5));
        Crate onA = Place(a), onB = Place(b);
        Assert.False(onA.IsMine);

        onB.Call("Say", To.Others, "hello");
        onB.TakeOver();
        Step(6);
        Assert.Equal(["2:hello"], onA.Heard);
        Assert.Equal(2, onA.Owner!.Number);
    }

    [Fact]
    public void Every_refusal_says_why()
    {
        World a = Enter();
        // Version "2" finds the room but may not enter; a name nobody uses is unknown whatever the
        // version.
        World other = AddPeer("2");
        other.Room.Join(k_room);
        other.Room.Join("nowhere");
        Step(4);
        Assert.Equal(["connected", "join failed: VersionDiffers", "join failed: RoomUnknown"], News(other));

        World third = AddPeer();
        third.Room.Create(k_room);
        Step(4);
        Assert.Equal("create failed: RoomExists", News(third)[^1]);

        while (a.Room.Players.Count < 10)
            Enter();
        third.Room.Join(k_room);
        Step(4);
        Assert.Equal("join failed: RoomFull", News(third)[^1]);

        third.Room.Join(new string('x', 195));
        Step(4);
        Assert.Equal("join failed: RoomUnknown", News(third)[^1]);

        Relay.Cut(third.Room);
        Step(2);
        Assert.Equal("disconnected: ConnectionLost", News(third)[^1]);
        Assert.False(third.Room.IsConnected);

        // The same shutdown reads differently: who was connected has lost the connection, who
        // tries anew finds no server.
        Relay.ShutDown();
        third.Room.Connect("relay", "1");
        Step(2);
        Assert.Equal("disconnected: ServerUnreachable", News(third)[^1]);
        Assert.Equal("disconnected: ConnectionLost", News(a)[^1]);
    }

    [Fact]
    public void Who_has_another_version_keeps_nobody_out_of_a_name()
    {
        // Rooms of one name live side by side for different versions, and capitals in the name
        // make no difference, so b lands with a.
        World other = Enter(version: "made up"), a = Enter(), b = Enter(k_room.ToUpperInvariant());
        Assert.Equal((1, 2, 2), (other.Room.Players.Count, a.Room.Players.Count, b.Room.Players.Count));
        other.Room.Leave();
        Step(4);
        Assert.Equal(3, Enter().Room.Players.Count);
    }

    [Fact]
    public void No_two_share_a_seat_and_who_comes_back_finds_the_old_one_if_it_is_free()
    {
        List<World> inside = [.. Enumerable.Range(0, 10).Select(_ => Enter())];
        List<World> outside = [];
        Assert.Equal(Enumerable.Range(0, 10), Seats(inside[0]));
        var random = new Random(1);
        for (int i = 0; i < 40; i++)
        {
            World leaver = inside[random.Next(inside.Count)];
            int seat = leaver.Room.LocalPlayer.Seat;
            leaver.Room.Leave();
            Step(4);
            inside.Remove(leaver);
            outside.Add(leaver);
            // In every fourth round the leaver returns at once and must get the same seat.
            // Otherwise a new peer fills the gap, or, once three are outside, the one who has been
            // out longest, whose old seat may be taken by then.
            if (i % 4 == 0)
            {
                Return(leaver);
                Assert.Equal(seat, leaver.Room.LocalPlayer.Seat);
            }
            else
                Return(outside.Count > 2 ? outside[0] : AddPeer());
            foreach (World world in inside)
                Assert.Equal(Enumerable.Range(0, 10), Seats(world));
        }

        void Return(World world)
        {
            outside.Remove(world);
            inside.Add(world);
            world.Room.Join(k_room);
            Step(4);
        }

        static IEnumerable<int> Seats(World world) => world.Room.Players.Select(player => player.Seat).Order();
    }

    /// <summary>As master or not, and though the room is full.</summary>
    [Theory]
    [InlineData(2, 0)]
    [InlineData(10, 4)]
    public void Who_comes_back_before_the_dead_line_is_noticed_takes_the_place_of_the_former_self(int players, int crashed)
    {
        // With (2, 0) the one who crashes is the master; with (10, 4) the room is full, so he can
        // only get in by replacing himself.
        World[] worlds = [.. Enumerable.Range(0, players).Select(_ => Enter())];
        Crate crate = Make(worlds[crashed]);
        Step(6);
        Relay.Deaden(worlds[crashed].Room);
        (string Room, int Seat, int Ticket) place = worlds[crashed].Room.LastSeat!.Value;
        int formerNumber = worlds[crashed].Room.LocalPlayer.Number;

        World stranger = AddPeer();
        // Flipping one bit gives a wrong ticket for the right seat. Knowing the seat alone must
        // not be enough to take it.
        stranger.Room.LastSeat = place with { Ticket = place.Ticket ^ 1 };
        stranger.Room.Join(k_room);
        Step(6);
        Assert.NotEqual(place.Seat, stranger.Room.LocalPlayer.Seat);
        stranger.Room.Leave();

        World back = worlds[crashed] = AddPeer();
        back.Room.LastSeat = place;
        back.Room.Join(k_room);
        Step(6);
        Assert.Equal(place.Seat, back.Room.LocalPlayer.Seat);
        Assert.NotNull(Of(back, crate));
        // The others still find the returned player by his former number, which leads to the new
        // one.
        Assert.All(worlds.Except([back]), world => Assert.Equal(back.Room.LocalPlayer.Number, world.Room.FindPerson(formerNumber)?.Number));
        foreach (World world in worlds)
        {
            Assert.Equal(Enumerable.Range(0, players), world.Room.Players.Select(player => player.Seat).Order());
            Assert.Equal(worlds[0].Room.Master!.Number, world.Room.Master!.Number);
        }
    }
}
