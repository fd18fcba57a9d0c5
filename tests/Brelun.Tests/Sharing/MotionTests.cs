using Brelun.Content;
using Brelun.Manipulation;
using Brelun.UI;

namespace Brelun.Tests.Sharing;

public sealed class MotionTests : RoomTest
{
    [Theory]
    [InlineData(0.39f, false)]
    [InlineData(0.41f, true)]
    public void A_copy_eases_to_its_place_and_jumps_when_it_is_far_off(float distance, bool jumps)
    {
        World a = StartOnline(), b = StartOnline();
        Probe mine = Spawn(a);
        Run(0.2f);
        Probe copy = SeenBy(b, mine)!;

        mine.Transform.LocalPosition = new Vector3(distance, 0, 0);
        Run(0.1f);
        Assert.Equal(jumps, copy.Transform.LocalPosition.X >= distance);
        Run(3);
        Assert.Equal(distance, copy.Transform.LocalPosition.X, 0.001);
    }

    [Fact]
    public void What_changes_hands_holds_still_until_its_new_owner_moves_it()
    {
        World a = StartOnline(), b = StartOnline();
        Probe first = Spawn(a);
        Run(0.2f);
        Probe second = SeenBy(b, first)!;
        In(b, () => second.Get<NetView>()!.TransferOwnershipRequest(2, transferAllChildren: false));
        Run(0.5f);
        Assert.False(first.IsNetworkViewMine);
        Assert.Equal(Vector3.Zero, first.Transform.LocalPosition);

        second.Transform.LocalPosition = new Vector3(0, 1, 0);
        Run(0.2f);
        Assert.Equal(1, first.Transform.LocalPosition.Y, 0.001);
    }

    [Fact]
    public void Who_takes_a_thing_after_another_hand_reads_why_it_stays_there_also_right_after_another_text()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject word = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitY);
        In(a, () => word.SetText("A"));
        Run(1);
        In(a, () => word.Get<Interactible>()!.LocalInteractionBegin(BPNode.RightHand, true));
        Run(1);
        In(b, () => SeenBy(b, word)!.Get<Interactible>()!.LocalInteractionBegin(BPNode.RightHand, true));
        In(b, () => FloatingTextManager.Instance.Display("Joined"));
        Run(0.3f);
        Assert.Contains("Somebody else holds it", In(b, () => b.FindAll<FloatingText>().Select(text => text.m_myText.GetTextString()).ToArray()));
    }

    /// <summary>The new owner tells the others where it is while its own picture of the last move still goes on.</summary>
    [Fact]
    public void What_a_leaver_moved_last_stands_at_the_same_place_for_all()
    {
        World host = StartOnline(), guest = StartOnline(), leaver = StartOnline();
        Relay.Delay = 0.08;
        TextNetworkObject word = SpawnItem<TextNetworkObject>(host, InternalItems.TextLabel, Vector3.UnitY);
        In(host, () => word.SetText("A"));
        Run(2);
        In(host, () => word.Get<Interactible>()!.LocalScaleTo(2));
        Run(0.72f);
        Interactible seen = SeenBy(leaver, word)!.Get<Interactible>()!;
        In(leaver, () => seen.Get<NetView>()!.TryTakeOver());
        In(leaver, () => seen.LocalTranslateTo(new Vector3(1, 1, 0)));
        Step(2);
        GoHome(leaver);
        Run(3);
        Assert.All([word, SeenBy(guest, word)!], thing => Assert.Equal(1, thing.Transform.LocalPosition.X, 0.001));
    }

    [Fact]
    public void Toys_that_were_put_into_each_other_come_apart_into_the_same_heap_for_all()
    {
        World a = StartOnline(), b = StartOnline();
        NetworkObject[] toys =
        [
            .. Enumerable.Range(0, 40).Select(i =>
                SpawnToy<NetworkObject>(i % 3 == 0 ? b : a, i % 2 == 0 ? ToysItems.SoccerBall : ToysItems.FlyingCar, new Vector3(0, 0.1f, 0))),
        ];
        Run(12);
        for (int i = 0; i < toys.Length; i++)
        {
            NetworkObject copy = SeenBy(i % 3 == 0 ? a : b, toys[i])!;
            // Within a heap, copies never lie quite as their originals.
            Assert.InRange(Vector3.Distance(copy.Transform.LocalPosition, toys[i].Transform.LocalPosition), 0, 0.2f);
            // A ball may lie under a car, between the wheels.
            Assert.All(toys.Take(i), other => Assert.True(Vector3.Distance(other.Transform.LocalPosition, toys[i].Transform.LocalPosition) > 0.01f));
        }
    }
}
