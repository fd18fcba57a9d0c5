using Brelun.UI;

namespace Brelun.Tests.Sharing;

public sealed class GameManagerTests : RoomTest
{
    [Theory]
    [InlineData(0.5f, 0.375f)]
    [InlineData(-0.6f, -0.5f)]
    [InlineData(-0.1f, 0)]
    [InlineData(1, 1)]
    public void A_stick_rests_within_its_dead_zone(float input, float expected) =>
        Assert.Equal(expected, GameManager.ApplyDeadzone(input, 0.2f), 0.0001f);

    [Fact]
    public void A_round_dead_zone_looks_at_both_axes_together()
    {
        Assert.Equal(new Vector3(0, 5, 0), GameManager.ApplyDeadzoneToInput(new Vector3(0.1f, 5, 0.1f), 0.2f, useAxialDeadzone: false, applyToY: false));
        Vector3 moved = GameManager.ApplyDeadzoneToInput(new Vector3(0.6f, 5, 0.8f), 0.2f, useAxialDeadzone: false, applyToY: false);
        Assert.Equal(0.6f, moved.X, 0.0001f);
        Assert.Equal(0.8f, moved.Z, 0.0001f);
    }

    [Fact]
    public void The_left_stick_of_the_local_player_moves_toys()
    {
        World world = Start();
        world.Xr.Rig.Gamepad.LeftStick = new Vector2(0, 1);
        Step();
        Vector3 motion = In(world, () =>
        {
            GameManager.Instance.GetLocalInputMotionVector(0.1f, useAxialDeadzone: true);
            return GameManager.Instance.GetLocalInputMotionVector(0.1f, useAxialDeadzone: true);
        });
        Assert.Equal(new Vector3(0, 0, 1), motion);
    }

    [Fact]
    public void Every_warning_of_low_memory_is_shown()
    {
        World world = Start();
        Log.Expect("Low memory");
        for (int i = 0; i < 2; i++)
        {
            In(world, () => world.NotifyAll("OnLowMemory"));
            Assert.Contains(world.FindAll<UIText3D>(), text => text.m_text.Contains("LOW MEMORY"));
            Run(4);
            Assert.DoesNotContain(world.FindAll<UIText3D>(), text => text.m_text.Contains("LOW MEMORY"));
        }
    }
}
