using Brelun.Manipulation;
using Brelun.UI;
using Platform.Maths;

namespace Brelun.Tests.Manipulation;

public sealed class WindowBarTests : HandTest
{
    private static readonly Template s_notes = Ui.Window<UIWindow3D>("Notes", 0, (_, ui) =>
    {
        ui.Frame("Notes", 0.2f, () => { });
        ui.Button("Nothing", () => { });
    });

    private readonly World m_world;
    private readonly SceneObject m_window;
    private readonly InteractibleWindowDragHandle m_handle;

    public WindowBarTests()
    {
        m_world = StartWithThings();
        m_window = In(m_world, () => m_world.Instantiate(s_notes));
        m_window.Transform.Position = new Vector3(0, 1.3f, 0.8f);
        m_handle = m_window.Get<InteractibleWindowDragHandle>()!;
        Step(2);
    }

    private Vector3 Bar => m_handle.m_dragHandle.Transform.Position;

    [Fact]
    public void Only_its_bar_moves_a_window()
    {
        Aim(m_world, m_window.Transform.Position);
        Run(0.3f);
        Assert.False(m_handle.GetBeacon()!.SceneObject.IsActive);
        Press(m_world, 0.6f);
        Assert.Null(TrackerOf(m_world).GetTrackedBeacon());

        Aim(m_world, Bar);
        Run(0.3f);
        Assert.True(m_handle.GetBeacon()!.SceneObject.IsActive);
        m_world.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);
        Vector3 before = m_window.Transform.Position;
        Carry(m_world, new Vector3(0.1f, 0.1f, 0), 0.5f);
        Run(0.3f);
        Assert.True(Vector3.Distance(before + new Vector3(0.1f, 0.1f, 0), m_window.Transform.Position) < 0.005f);
        m_world.Xr.Rig.Right.PullTrigger(0);
        Run(0.2f);
        Assert.False(m_handle.IsBeingInteractedWith());
    }

    [Fact]
    public void A_press_on_a_window_takes_nothing_that_lies_behind_it()
    {
        Vector3 button = m_window.GetBelow<UIButton3D>()!.Transform.Position, hand = m_world.Xr.Rig.Right.Pose.Position;
        Interactible cube = In(m_world, () => Cube.Spawn(hand + (button - hand) * 1.5f));
        Aim(m_world, button);
        Run(0.3f);
        Press(m_world, 0.1f);
        Assert.False(Holds(m_world, cube));

        m_window.SetActive(false);
        Run(0.5f);
        Press(m_world, 0.1f);
        Assert.True(Holds(m_world, cube));
    }

    [Theory]
    [InlineData(0.01f)]
    [InlineData(0.2f)]
    public void A_short_press_on_the_bar_lets_go_of_the_window_too(float seconds)
    {
        Aim(m_world, Bar);
        Run(0.3f);
        Press(m_world, seconds);
        Run(0.2f);
        Assert.False(m_handle.IsBeingInteractedWith());
        Vector3 before = m_window.Transform.Position;
        Carry(m_world, new Vector3(0.2f, 0, 0), 0.3f);
        Assert.Equal(before, m_window.Transform.Position);
    }

    [Fact]
    public void It_follows_an_even_hand_evenly_and_rests_with_it()
    {
        Aim(m_world, Bar);
        Run(0.3f);
        m_world.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);
        var way = new Vector3(0.004f, 0.002f, 0);
        Vector3 before = m_window.Transform.Position;
        for (int i = 0; i < 60; i++)
        {
            Carry(m_world, way, 1 / 72f);
            Vector3 step = m_window.Transform.Position - before;
            before = m_window.Transform.Position;
            // Half a second to catch up with the hand.
            if (i > 36)
                Assert.True(Vector3.Distance(way, step) < 0.0002f, $"{i}: {step}");
        }
        Run(0.5f);
        before = m_window.Transform.Position;
        Run(0.2f);
        Assert.True(Vector3.Distance(before, m_window.Transform.Position) < 1e-5f);
    }

    [Fact]
    public void A_window_left_below_the_floor_comes_up_again()
    {
        Aim(m_world, Bar);
        Run(0.3f);
        m_world.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);
        Carry(m_world, new Vector3(0, -1.6f, 0), 1);
        Run(0.3f);
        Vector3 below = m_window.Transform.Position;
        Assert.True(below.Y < 0);
        m_world.Xr.Rig.Right.PullTrigger(0);
        Run(0.2f);
        Assert.True(Vector3.Distance(below with { Y = 0.1f }, m_window.Transform.Position) < 0.01f);
    }

    [Theory]
    [InlineData(30, 30)]
    [InlineData(70, 0)]
    public void A_levelled_window_tilts_towards_the_view_but_never_lies_down(float pitch, float expected)
    {
        m_world.Xr.Rig.Head = new Pose(m_world.Xr.Rig.Head.Position, Rotation.FromEuler(pitch, 0, 0));
        Run(3);
        float tilt = m_window.Transform.Up.AngleTo(Vector3.UnitY);
        Assert.InRange(tilt, expected - 1, 45);
    }

    [Fact]
    public void What_is_attached_to_something_turns_with_it_and_tilts_by_itself()
    {
        SceneObject followed = m_world.CreateObject("Followed");
        m_window.Add<UIAttachment>().SetAttachmentTransform(followed.Transform);
        followed.Transform.SetPose(Vector3.UnitY, Rotation.FromEuler(0, 40, 0));
        m_world.Xr.Rig.Head = new Pose(m_world.Xr.Rig.Head.Position, Rotation.FromEuler(30, 40, 0));
        Run(3);
        Assert.Equal(0, m_window.Transform.Rotation.AngleTo(Rotation.FromEuler(30, 40, 0)), 1.0);
    }
}
