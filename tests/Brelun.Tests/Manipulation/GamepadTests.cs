using Brelun.Manipulation;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Manipulation;

/// <summary>Hands down: the gaze points, and a game controller moves what is looked at.</summary>
public sealed class GamepadTests : HandTest
{
    private readonly World m_world;
    private readonly Interactible m_cube;

    public GamepadTests()
    {
        m_world = StartWithThings();
        m_cube = In(m_world, () => Cube.Spawn(new Vector3(0, 1.6f, 1.5f)));
        m_world.Xr.Rig.Right.IsRaised = m_world.Xr.Rig.Left.IsRaised = false;
        m_world.Xr.Rig.Head = new Pose(new Vector3(0, 1.6f, 0), Quaternion.Identity);
        Step(5);
    }

    private SimulatedGamepad Pad => m_world.Xr.Rig.Gamepad;

    private void Hold(GamepadButtons buttons, Vector2 stick, float seconds)
    {
        (Pad.Buttons, Pad.LeftStick) = (buttons, stick);
        Run(seconds);
    }

    [Fact]
    public void Moves_follow_the_view_and_settle_on_a_fine_grid()
    {
        m_world.Xr.Rig.Head = new Pose(m_world.Xr.Rig.Head.Position, Rotation.FromEuler(0, 3, 0));
        Hold(GamepadButtons.Y, new Vector2(1, 0), 0.5f);
        Vector3 first = m_cube.Transform.Position;
        Assert.Equal(0.19f, first.X, 0.03f);
        Assert.True(first.Z < 1.5f);

        m_world.Xr.Rig.Head = new Pose(m_world.Xr.Rig.Head.Position, Rotation.LookRotation(first - m_world.Xr.Rig.Head.Position));
        Run(0.3f);
        Vector3 way = m_cube.Transform.Position - first;
        Assert.Equal(3, MathF.Atan2(-way.Z, way.X) * Scalar.k_radToDeg, 0.5f);

        Hold(GamepadButtons.Y, default, 1.5f);
        Vector3 grid = m_cube.Transform.LocalPosition / 0.005f;
        Assert.True(Vector3.Distance(grid, new Vector3(MathF.Round(grid.X), MathF.Round(grid.Y), MathF.Round(grid.Z))) < 0.02f);
    }

    [Fact]
    public void Marks_of_a_turn_lie_along_the_axes_of_the_thing()
    {
        Hold(GamepadButtons.X, new Vector2(0.8f, 0), 0.4f);
        ManipulatorIcon marks = Assert.Single(m_world.FindAll<ManipulatorIcon>());
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(m_cube.Transform.Rotation, marks.Transform.Rotation)), 0.001f);
    }

    [Fact]
    public void A_thing_that_stands_a_little_aslant_shows_no_whole_turn()
    {
        m_cube.Transform.LocalEuler = new Vector3(0, 0, 359.97f);
        Hold(GamepadButtons.X, default, 0.1f);
        ManipulatorIcon marks = Assert.Single(ShownIcons);
        Assert.Equal("0", marks.m_zAxis.m_myLabel.GetTextString());
    }

    [Fact]
    public void Turns_settle_on_steps_and_can_be_kept_to_one_axis()
    {
        Hold(GamepadButtons.X | GamepadButtons.LeftStick, default, 0.1f);
        Hold(GamepadButtons.X, default, 0.1f);
        Hold(GamepadButtons.X | GamepadButtons.LeftStick, default, 0.1f);
        Hold(GamepadButtons.X, new Vector2(0.8f, 0.8f), 0.4f);
        Vector3 turned = m_cube.Transform.LocalEuler;
        Assert.True(turned.Y is > 5 and < 355);
        Assert.Equal(0, turned.X, 0.01f);

        Hold(GamepadButtons.X, default, 2);
        float steps = m_cube.Transform.LocalEuler.Y / 5;
        Assert.Equal(MathF.Round(steps), steps, 0.02f);
    }

    [Fact]
    public void The_scale_button_scales()
    {
        Hold(GamepadButtons.B, new Vector2(0, 1), 0.5f);
        Assert.Equal(1.65f, m_cube.m_currentScale, 0.05f);
        Hold(GamepadButtons.None, default, 0.3f);
        Assert.True(TrackerOf(m_world, BPNode.CenterEye).IsInteractingWithBeacon());
        Run(0.4f);
        Assert.False(TrackerOf(m_world, BPNode.CenterEye).IsInteractingWithBeacon());
    }

    [Fact]
    public void What_was_moved_and_then_turned_is_not_thrown()
    {
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(true));
        Hold(GamepadButtons.Y, new Vector2(1, 0), 0.3f);
        Hold(GamepadButtons.X, new Vector2(0.8f, 0), 0.5f);
        Hold(GamepadButtons.None, default, 0.1f);
        // A throw ends the edit at once.
        Assert.True(TrackerOf(m_world, BPNode.CenterEye).IsInteractingWithBeacon());
    }

    [Fact]
    public void The_thing_shows_one_icon_for_what_is_changed_and_none_afterwards()
    {
        Hold(GamepadButtons.Y, default, 0.1f);
        ManipulatorIcon moving = Assert.Single(ShownIcons);
        Hold(GamepadButtons.X, default, 0.1f);
        Assert.NotSame(moving, Assert.Single(ShownIcons));
        Hold(GamepadButtons.Y, default, 0.1f);
        Assert.Same(moving, Assert.Single(ShownIcons));
        Hold(GamepadButtons.None, default, 1);
        Assert.Empty(ShownIcons);
    }

    private List<ManipulatorIcon> ShownIcons => m_world.FindAll<ManipulatorIcon>();
}
