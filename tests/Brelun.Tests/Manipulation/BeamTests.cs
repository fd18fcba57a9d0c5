using Brelun.Manipulation;

namespace Brelun.Tests.Manipulation;

public sealed class BeamTests : HandTest
{
    [Fact]
    public void It_joins_hand_and_thing_in_every_frame_and_others_see_it_as_long()
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Transform thing = In(a, () => Brick.Spawn(new Vector3(0, 1, 1.2f))).Transform;
        Run(0.5f);
        Aim(a, thing.Position);
        Run(0.3f);
        a.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);

        TractorBeam beam = BeamIn(a);
        Transform hand = In(a, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPartCursor(BPNode.RightHand)!.Transform);
        Vector3 contact = End(beam) - thing.Position;
        for (int i = 0; i < 40; i++)
        {
            Carry(a, new Vector3(0.004f, 0.004f, -0.008f), 1 / 72f);
            Assert.True(Vector3.Distance(hand.Position, beam.Transform.Position) < 0.001f);
            Assert.True(Vector3.Distance(contact, End(beam) - thing.Position) < 0.001f);
        }

        Run(0.5f);
        TractorBeam copy = BeamIn(b);
        Assert.Equal(Length(beam), Length(copy), 0.03f);
        Assert.True(Vector3.Distance(End(copy), copy.Transform.Position + copy.Transform.Forward * Length(copy)) < 0.001f);
        a.Xr.Rig.Right.PullTrigger(0);
        Run(0.3f);
        Assert.False(beam.IsOperating() || copy.IsOperating());
    }

    private static TractorBeam BeamIn(World world) => world.FindAll<TractorBeam>().Single(beam => beam.IsOperating());
    private static Vector3 End(TractorBeam beam) => beam.SceneObject.FindChild("End")!.Transform.Position;
    private static float Length(TractorBeam beam) => Vector3.Distance(beam.Transform.Position, End(beam));
}
