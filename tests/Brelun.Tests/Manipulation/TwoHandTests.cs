using Brelun.Manipulation;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Manipulation;

public sealed class TwoHandTests : HandTest
{
    private readonly World m_world;
    private readonly Interactible m_cube;

    public TwoHandTests()
    {
        m_world = StartWithThings();
        m_cube = In(m_world, () => Cube.Spawn(new Vector3(0, 1.4f, 1)));
    }

    private void TakeWithBoth()
    {
        In(m_world, () => GameSettings.Instance.SetEnableSelectGrabToggle(false));
        Aim(m_world, m_cube.Transform.Position, isLeft: true);
        Aim(m_world, m_cube.Transform.Position);
        Step(4);
        m_world.Xr.Rig.Right.PullTrigger(1);
        Run(0.2f);
        m_world.Xr.Rig.Left.PullTrigger(1);
        Run(0.2f);
        Assert.NotNull(TrackerOf(m_world).GetCollaborator());
        Assert.NotNull(TrackerOf(m_world, BPNode.LeftHand).GetCollaborator());
    }

    private Vector3 Line => Vector3.Normalize(m_world.Xr.Rig.Right.Pose.Position - m_world.Xr.Rig.Left.Pose.Position);

    private void Roll(bool isLeft, float degrees)
    {
        SimulatedHand hand = m_world.Xr.Rig.Hand(isLeft);
        hand.Pose = hand.Pose with { Rotation = Rotation.AngleAxis(degrees, Line) * hand.Pose.Rotation };
    }

    [Theory]
    [InlineData(30, 30, 30)]
    [InlineData(30, -30, 0)]
    public void Both_wrists_roll_a_thing_when_they_agree(float right, float left, float expected)
    {
        TakeWithBoth();
        Quaternion before = m_cube.Transform.Rotation;
        for (int i = 0; i < 30; i++)
        {
            Roll(false, right / 30);
            Roll(true, left / 30);
            Step();
        }
        Run(0.5f);
        Assert.Equal(expected, before.AngleTo(m_cube.Transform.Rotation), 2f);
    }

    [Fact]
    public void A_thing_turns_with_the_line_between_the_hands_and_never_grows()
    {
        TakeWithBoth();
        (Vector3 line, Quaternion rotation) = (Line, m_cube.Transform.Rotation);
        Carry(m_world, new Vector3(0.1f, 0.05f, 0.2f), 0.5f);
        Run(0.5f);
        Quaternion turn = m_cube.Transform.Rotation * rotation.Inverse();
        Assert.True(line.AngleTo(Line) > 20);
        Assert.Equal(0, turn.Rotate(line).AngleTo(Line), 2f);
        Assert.Equal(1, m_cube.m_currentScale);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_other_hand_goes_on_without_a_jump(bool isLeftFirst)
    {
        TakeWithBoth();
        Carry(m_world, new Vector3(0.1f, 0, 0), 0.3f);
        Run(0.3f);
        Vector3 before = m_cube.Transform.Position;
        m_world.Xr.Rig.Hand(isLeftFirst).PullTrigger(0);
        Run(0.5f);
        Assert.True(Vector3.Distance(before, m_cube.Transform.Position) < 0.005f);
        Assert.True(Holds(m_world, m_cube, isLeftFirst ? BPNode.RightHand : BPNode.LeftHand));

        Carry(m_world, new Vector3(0, 0.1f, 0), 0.3f, isLeft: !isLeftFirst);
        Run(0.5f);
        Assert.Equal(before.Y + 0.1f, m_cube.Transform.Position.Y, 0.005f);
        m_world.Xr.Rig.Hand(!isLeftFirst).PullTrigger(0);
        Run(0.1f);
        Assert.False(TrackerOf(m_world).IsInteractingWithBeacon() || TrackerOf(m_world, BPNode.LeftHand).IsInteractingWithBeacon());
    }

    [Fact]
    public void With_toggles_the_second_hand_takes_it_over()
    {
        Aim(m_world, m_cube.Transform.Position, isLeft: true);
        Aim(m_world, m_cube.Transform.Position);
        Step(4);
        Press(m_world, 0.1f);
        Assert.True(Holds(m_world, m_cube));
        Press(m_world, 0.1f, isLeft: true);
        Assert.False(Holds(m_world, m_cube));
        Assert.True(Holds(m_world, m_cube, BPNode.LeftHand));
    }
}
