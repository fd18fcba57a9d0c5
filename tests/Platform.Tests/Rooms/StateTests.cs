/*
 * Checks how the state of a crate, such as its position, travels from its owner to other worlds
 * over the in-memory relay. Tests make a crate in one world, change it, advance frames and look at
 * its counterpart, with loss, disorder or a late newcomer in between. Two small streams, Stumbling
 * and Slots, are put into Observed on both sides to try a failing writer and data that is read in
 * parts.
 */
using System.Numerics;
using Platform.Rooms;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

public class StateTests : RoomTest
{
    [Fact]
    public void Movement_arrives_and_rest_is_silent()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(10);
        crate.Transform.LocalPosition = new Vector3(5, 0, 0);
        Step(10);
        Assert.Equal(new Vector3(5, 0, 0), Of(b, crate).Transform.LocalPosition);

        int reads = Of(b, crate).Reads;
        long sent = a.Room.Traffic.MessagesOut;
        // A hundred frames without a change must add neither a read at b nor a message from a, so
        // idle crates cost nothing.
        Step(100);
        Assert.Equal(reads, Of(b, crate).Reads);
        Assert.Equal(sent, a.Room.Traffic.MessagesOut);
    }

    [Fact]
    public void The_last_state_wins_over_loss_and_disorder()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        (Relay.Loss, Relay.Reordering, Relay.Delay) = (0.5, 0.5, 0.03);
        float last = 0;
        for (int i = 1; i <= 200; i++)
        {
            crate.Transform.LocalPosition = new Vector3(i, 0, 0);
            Step();
            float seen = Of(b, crate).Transform.LocalPosition.X;
            // A state that was overtaken must be dropped, so the position does not go back. While
            // last is 1, the place Make gives, the check lets any value pass.
            Assert.True(seen >= last || last == 1);
            last = seen;
        }
        // The line still loses half of what is sent, so the final state has to get through without
        // a perfect relay to help it.
        Step(20);
        Assert.Equal(200, Of(b, crate).Transform.LocalPosition.X);
    }

    [Fact]
    public void A_newcomer_sees_objects_where_they_rest()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        crate.Transform.LocalPosition = new Vector3(5, 0, 0);
        Step(10);
        // The owner is gone before the newcomer enters, so the position 5 must come from what the
        // room kept.
        a.Room.Leave();
        Step(2);
        Assert.Equal(5, Of(Enter(), Of(b, crate)).Transform.LocalPosition.X);
    }

    [Fact]
    public void A_newcomer_sees_the_last_state_also_when_an_older_one_came_later()
    {
        World a = Enter(), b = Enter();
        var tap = new Tap(Relay);
        World c = AddPeer();
        // AddPeer has connected straight to the relay. Connecting again through the tap makes it
        // record the link that c uses from now on.
        c.Room.Network = tap;
        c.Room.Connect("relay", "1");
        Step(2);
        c.Room.Join(k_room);
        Step(4);
        Crate crate = Make(c);
        for (int i = 1; i < 20; i++)
        {
            crate.Transform.LocalPosition = new Vector3(i, 0, 0);
            Step();
        }
        Step(10);
        // The first state recorded holds an early position. Sent again over c's own link after 19
        // has arrived, it must change neither a's view nor what the relay hands to a newcomer.
        byte[] old = tap.ToRelay.First(message => message.Lane == Lane.State).Bytes;
        tap.Last!.Send(Lane.State, old);
        Step(4);
        Assert.Equal(19, Of(a, crate).Transform.LocalPosition.X);
        Assert.Equal(19, Of(Enter(), crate).Transform.LocalPosition.X);
    }

    [Fact]
    public void Parts_are_read_on_their_own()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        // Slots 0 and 2 are written, but the reader takes slot 2 alone, so "2: 20 21" is expected.
        // It comes once in ten frames, as the values do not change.
        var writes = new Slots { Ready = 0b101 };
        var reads = new Slots { CanRead = 0b100 };
        // Index 0 on both sides keeps the streams in matching order. The transform comes after the
        // slots, so it is read rightly only if the part left unread was skipped in full.
        crate.Observed.Insert(0, writes);
        Of(b, crate).Observed.Insert(0, reads);
        Step(10);
        Assert.Equal(["2: 20 21"], reads.Got);
        Assert.Equal(crate.Transform.LocalPosition, Of(b, crate).Transform.LocalPosition);
    }

    [Fact]
    public void A_stream_that_fails_spoils_no_other()
    {
        World a = Enter(), b = Enter();
        Crate crate = Make(a);
        Step(6);
        // Stands ahead of the transform, so its half-written number would shift what follows if it
        // were sent.
        crate.Observed.Insert(0, new Stumbling());
        Of(b, crate).Observed.Insert(0, new Stumbling());
        crate.Transform.LocalPosition = new Vector3(7, 0, 0);
        Log.Expect("failed to write its state");
        Step(10);
        Assert.Equal(7, Of(b, crate).Transform.LocalPosition.X);
        Assert.False(Log.Has("Dropped a message"));
    }

    private sealed class Stumbling : I_StateStream
    {
        public void Write(StateWriter writer)
        {
            // One number goes out before the failure, so there is something to take back. Read
            // fails the test if that half reaches the other side.
            writer.Write(1f);
            throw new InvalidOperationException("boom");
        }

        public void Read(StateReader reader) => Assert.Fail("Half a state came");
    }

    /// <summary>A mask, then a part of two numbers for each slot in it.</summary>
    private sealed class Slots : I_StateStream
    {
        public int Ready { get; init; }
        public int CanRead { get; init; }
        public List<string> Got { get; } = [];

        public void Write(StateWriter writer)
        {
            // The mask goes first, as the reader must know which parts follow. The shift binds
            // tighter than the &, so the test below is Ready & (1 << slot).
            writer.Write((byte)Ready);
            for (int slot = 0; slot < 8; slot++)
            {
                if ((Ready & 1 << slot) == 0)
                    continue;
                writer.BeginPart(slot);
                writer.Write(slot * 10);
                writer.Write(slot * 10 + 1);
                writer.EndPart();
            }
        }

        public void Read(StateReader reader)
        {
            int ready = reader.ReadByte();
            for (int slot = 0; slot < 8; slot++)
            {
                if ((ready & 1 << slot) == 0)
                    continue;
                // BeginPart comes before the CanRead check and EndPart follows in both cases, so a
                // part that is not wanted is still opened and closed, and the next one starts at
                // the right place.
                if (reader.BeginPart(slot) && (CanRead & 1 << slot) != 0)
                    Got.Add($"{slot}: {reader.ReadInt()} {reader.ReadInt()}");
                reader.EndPart();
            }
        }
    }
}
