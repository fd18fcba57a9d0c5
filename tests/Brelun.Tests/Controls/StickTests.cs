using Platform.Maths;

namespace Brelun.Tests.Controls;

/// <summary>How the sticks of a game controller move the user.</summary>
public sealed class StickTests : RoomTest
{
    /// <summary>In parts of what a full push does: small ones aim at small buttons.</summary>
    [Theory]
    [InlineData(0.14f, 0, 0)]
    [InlineData(0.2f, 0.005f, 0.03f)]
    [InlineData(0.3f, 0.1f, 0.2f)]
    [InlineData(0.5f, 0.49f, 0.51f)]
    public void The_view_turns_slowly_near_the_middle_of_the_stick(float push, float least, float most)
    {
        World world = Start();
        Drive(world, "mouse 640 300\nwait 0.2\npad RightStick\nwait 0.3");
        float full = TurnBy(1);
        Assert.InRange(full, 45, 55);
        Assert.InRange(TurnBy(push) / full, least, most);

        float TurnBy(float stick)
        {
            float before = world.Xr.Rig.Head.Rotation.ToEuler().Y;
            Drive(world, FormattableString.Invariant($"stick right {stick} 0\nwait 0.5\nstick right 0 0\nwait 0.1"));
            return Scalar.Repeat(world.Xr.Rig.Head.Rotation.ToEuler().Y - before, 360);
        }
    }
}
