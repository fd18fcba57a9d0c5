using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Manipulation;

public sealed class HandMenuTests : HandTest
{
    [Fact]
    public void The_thumb_pushes_turns_and_scales_the_held_thing()
    {
        World world = StartWithThings();
        Interactible cube = TakeCube(world);
        Assert.IsType<HandUIPageGrabbingTouchpad>(PageOf(world));
        Vector3 hand = world.Xr.Rig.Right.Pose.Position;
        float distance = Vector3.Distance(hand, cube.Transform.Position);

        Slide(world, new Vector2(0, 0.8f), 0.5f);
        Assert.True(Vector3.Distance(hand, cube.Transform.Position) > distance + 0.1f);
        Assert.Equal(1, cube.m_currentScale);

        Quaternion rotation = cube.Transform.Rotation;
        Slide(world, new Vector2(0.8f, 0), 0.5f);
        Assert.True(MathF.Abs(Quaternion.Dot(rotation, cube.Transform.Rotation)) < 0.98f);

        PressTouchpad(world);
        PressTouchpad(world);
        Slide(world, new Vector2(0, 0.8f), 0.5f);
        Assert.True(cube.m_currentScale > 1.1f);

        float scale = cube.m_currentScale;
        Run(0.5f);
        Assert.Equal(scale, cube.m_currentScale);
        Press(world, 0.1f);
        Assert.IsType<HandUIPageSelecting>(PageOf(world));
    }

    /// <summary>On devices without a stick a touch of the disc presses the button there.</summary>
    [Fact]
    public void Buttons_on_the_disc_move_and_scale_the_held_thing()
    {
        World world = StartWithThings();
        In(world, () =>
        {
            var menu = (EditModeHandUIWindow)PlayerManager.Instance.GetLocalPlayer()!.GetBodyPartCHUI(BPNode.RightHand)!;
            menu.m_grabbingPagePrefabs = new EditModeHandUIWindow.EditModeHandUIPagePrefabs(HandUIPageGrabbing.Template);
            menu.InitializePagesForInputType(BPInputType.Hand);
            menu.SetControllingBodyPart(BPNode.RightHand);
        });
        Interactible cube = TakeCube(world);
        var page = Assert.IsType<HandUIPageGrabbing>(PageOf(world));
        Vector3 hand = world.Xr.Rig.Right.Pose.Position;
        float distance = Vector3.Distance(hand, cube.Transform.Position);
        int clicks = 0;
        world.Xr.ImpulseSent += _ => clicks++;

        Slide(world, new Vector2(0.4f, 0.4f), 1);
        Assert.Equal(1, clicks);
        Assert.True(Vector3.Distance(hand, cube.Transform.Position) > distance + 0.1f);
        In(world, page.SwitchToScalePress);
        Slide(world, new Vector2(0.6f, -0.2f), 0.5f);
        Assert.Equal(0.78f, cube.m_currentScale, 0.05f);
        distance = cube.m_currentScale;
        Run(0.5f);
        Assert.Equal(distance, cube.m_currentScale);

        // Where the disc can be pressed, a thumb that lies on it does nothing.
        page.m_useTouchpadForPressDetection = false;
        Slide(world, new Vector2(0.6f, -0.2f), 0.5f);
        Assert.Equal(distance, cube.m_currentScale);
    }

    [Fact]
    public void The_second_button_opens_the_menu_of_the_thing_that_is_pointed_at()
    {
        World world = StartWithThings();
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Aim(world, cube.Transform.Position);
        Run(0.3f);
        PressSecond(world);
        Run(0.3f);
        Assert.Single(world.FindAll<EditModeContextMenu>());
        Drive(world, "click Remove\nwait 0.3");
        Assert.False(cube.IsAlive());
        Assert.Empty(world.FindAll<EditModeContextMenu>());

        PressSecond(world);
        Assert.Empty(world.FindAll<EditModeContextMenu>());
    }

    [Theory]
    [InlineData(-0.35f)]
    [InlineData(0)]
    [InlineData(0.45f)]
    public void The_menu_of_a_thing_stands_beside_it(float x)
    {
        World world = StartWithThings();
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(x, 1.5f, 1)));
        Run(0.2f);
        Aim(world, cube.Transform.Position);
        Run(0.3f);
        PressSecond(world);
        In(world, () =>
        {
            EditModeContextMenu menu = Assert.Single(world.FindAll<EditModeContextMenu>());
            Vector3 place = GameCamera.main.Transform.ToLocalPoint(menu.Transform.Position);
            (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(cube.GetBeacon()!.WorldBounds, place.Z);
            Rect room = ((I_BesideThing)menu).Room;
            Assert.True(place.X + room.X > most.X || place.X + room.MaxX < least.X, $"{place} {least} {most}");
            Assert.InRange(place.X, -GameCamera.main.HalfHeight * GameCamera.main.Aspect * place.Z - room.X,
                GameCamera.main.HalfHeight * GameCamera.main.Aspect * place.Z - room.MaxX);
        });
    }

    [Theory]
    [InlineData(BPNode.RightHand, -45, 51.24f, 6)]
    [InlineData(BPNode.LeftHand, 45, 51.24f, 6)]
    [InlineData(BPNode.CenterEye, 0, 37.85f, 8)]
    public void Petals_lie_around_the_disc(BPNode node, float first, float step, int last)
    {
        World world = StartWithThings();
        using World.Visit visit = world.Enter();
        HandUIPage page = world.CreateObject("Page").Add<HandUIPage>();
        page.SetBodyPart(node);
        Assert.Equal(last, page.GetMaximumPetalIndex());
        Assert.Equal(first, AngleOf(page.AddPetalButton("A", null, 0, -1)), 0.01f);
        Assert.Equal(step, MathF.Abs(AngleOf(page.AddPetalToggle("B", null, 0, -1)) - first), 0.01f);

        static float AngleOf(Component petal) => MathF.Atan2(petal.Transform.LocalPosition.X, petal.Transform.LocalPosition.Z) * 180 / MathF.PI;
    }

    [Fact]
    public void The_joystick_follows_a_thumb_that_goes_too_far()
    {
        var stick = new FloatingVirtualGamepad(1);
        stick.TouchBegin(Vector2.Zero);
        foreach ((float touch, float axis) in ((float, float)[])[(0.5f, 0.5f), (1.6f, 1), (1, 0.4f)])
        {
            stick.TouchUpdate(new Vector2(touch, 0));
            Assert.Equal(axis, stick.GetVirtualAxis().X, 0.001f);
        }
    }

    [Fact]
    public void Hand_menus_outlive_a_change_of_room()
    {
        World world = StartWithThings(online: true);
        TakeCube(world);
        Assert.IsType<HandUIPageGrabbingTouchpad>(PageOf(world));
    }

    private Interactible TakeCube(World world)
    {
        Interactible cube = In(world, () => Cube.Spawn(new Vector3(0.2f, 1.4f, 1.5f)));
        Take(world, cube);
        return cube;
    }

    private void Slide(World world, Vector2 way, float seconds)
    {
        SimulatedHand hand = world.Xr.Rig.Right;
        hand.Thumb = Vector2.Zero;
        Step();
        hand.Thumb = way;
        Run(seconds);
        hand.Thumb = null;
        Step(2);
    }

    private void PressTouchpad(World world)
    {
        SimulatedHand hand = world.Xr.Rig.Right;
        hand.Thumb = Vector2.Zero;
        Run(0.1f);
        hand.Set(HandButtons.TouchpadPress, true);
        Run(0.05f);
        hand.Set(HandButtons.TouchpadPress, false);
        Run(0.05f);
    }
}
