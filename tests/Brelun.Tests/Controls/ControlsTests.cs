/*
 * Sends raw window events through Desk and checks what the controls make of them: the pose,
 * buttons and thumb of the simulated hands, named inputs, the way of the head, text and key uses.
 * The constructor starts a world, dismisses the menu and destroys the home room, so that the
 * tests' rays meet what they put there themselves. Where a test asks what the hand points at, it
 * casts a ray from Pointer and compares the hit with the mouse, in pixels or by object. Events are
 * sent first and judged after Step, and several sent without a step between them reach the
 * controls together.
 */
using Brelun.Manipulation;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Controls;

/// <summary>Mouse and keyboard as events, hands as the result.</summary>
public sealed class ControlsTests : RoomTest
{
    private static readonly int s_select = NamedInputs.FindButton("MO_CO_SELECT_RIGHT");
    private static readonly int s_trigger = NamedInputs.FindAxis("CONTROLLER_RIGHT_TRIGGER");

    /// <summary>The mouse is on nothing but the room.</summary>
    private const int k_aboveCards = 660;

    private readonly World m_world;
    private readonly Desk m_desk;

    /// <summary>Before nothing but what a test puts there.</summary>
    public ControlsTests()
    {
        m_world = Start();
        In(m_world, () => MainMenuManager.Instance.DismissMainMenu());
        m_world.Find<HomeRoom>()!.SceneObject.DestroyNow();
        m_desk = new Desk(m_world);
    }

    /// <summary>
    /// The hand that the mouse drives until a key such as D1 hands it over to the left one.
    /// </summary>
    private SimulatedHand Hand => m_world.Xr.Rig.Right;

    /// <summary>
    /// Hand.Pointer is relative to the hand. Where there is none, the ray starts at the hand's own
    /// pose. It is worked out anew at each read, so a test that wants the former pose has to keep
    /// it.
    /// </summary>
    private Pose Pointer => Hand.Pose.ToWorld(Hand.Pointer ?? Pose.Identity);

    [Theory]
    [InlineData(Layers.DynamicObj)]
    [InlineData(Layers.UI)]
    public void A_click_right_after_a_fast_move_hits_what_was_under_the_mouse(int layer)
    {
        var random = new Random(7);
        for (int i = 0; i < 50; i++)
        {
            // Lies within 0.6 to either side, 0.7 to 1.4 high and 1.5 to 2.5 ahead. A radius of
            // 0.01 leaves little room for a pointer that lags.
            SceneObject ball = AddBall(layer, new Vector3(random.NextSingle() * 1.2f - 0.6f, 0.7f + random.NextSingle() * 0.7f, 1.5f + random.NextSingle()), 0.01f);
            Vector2 there = m_desk.ToWindow(ball.Transform.Position);
            m_desk.Move(there);
            m_desk.Press(Key.MouseLeft);
            m_desk.Release(Key.MouseLeft);
            // The mouse is already elsewhere before the first frame runs. The press must still be
            // played out where it was made.
            m_desk.Move(there + new Vector2(300, -100));

            // StepUntil stops in the very frame of the press, so the axis and the ray below are
            // those that a toy or widget would see with it.
            Assert.True(StepUntil(() => m_world.Input.WentDown(s_select), 20), $"no press in round {i}");
            Assert.True(m_world.Input.Axis(s_trigger) > 0.1f);
            Assert.True(m_world.Physics.Raycast(new Ray(Pointer.Position, Pointer.Forward), 10, out RayHit hit) && hit.SceneObject == ball, $"missed in round {i}");
            Assert.True(StepUntil(() => m_world.Input.WentUp(s_select), 3), $"no release in round {i}");
            // Gone at once, so that it cannot stand in the way of the next round's ray.
            ball.DestroyNow();
            Step(20);
        }
    }

    [Fact]
    public void Before_the_sky_the_mark_is_seen_under_the_mouse()
    {
        m_desk.Move(new Vector2(200, 100));
        Step(20);
        Vector3 mark = In(m_world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPartCursor(BPNode.RightHand)!.GetCursorPosition());
        // Nothing lies under the mouse to put the mark on, so its place in the world is projected
        // back into the window and may be off by less than 3 pixels.
        Assert.True(Vector2.Distance(m_desk.Mouse, m_desk.ToWindow(mark)) < 3, $"seen at {m_desk.ToWindow(mark)}");
    }

    [Fact]
    public void The_hand_stays_above_a_table_close_below_the_eyes()
    {
        const float top = 1.35f;
        SceneObject table = m_world.CreateObject("Table");
        table.Layer = Layers.Floor;
        // The box is 0.2 thick, so its centre lies 0.1 below the surface. It reaches from 0.1 to
        // 1.9 ahead, right under the place of the hand.
        table.Transform.Position = new Vector3(0, top - 0.1f, 1);
        table.Add<BoxCollider>(box => box.Size = new Vector3(2, 0.2f, 1.8f));
        m_desk.Move(new Vector2(400, 100));
        Step(30);
        Assert.True(Hand.Pose.Position.Y > top, $"it is at {Hand.Pose.Position}");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void In_every_frame_the_pointer_hits_what_is_under_the_mouse(bool isReaching)
    {
        // The eyes look over and past much that the hand does not.
        SceneObject table = m_world.CreateObject("Table");
        table.Layer = Layers.Floor;
        table.Transform.Position = new Vector3(0, 0.9f, 1.6f);
        table.Add<BoxCollider>(box => box.Size = new Vector3(2, 0.04f, 0.7f));
        SceneObject wall = m_world.CreateObject("Wall");
        wall.Layer = Layers.Floor;
        // The wall catches the rays that pass the table and the balls. Without it FindPointedAt
        // would fail for want of a hit.
        wall.Transform.Position = new Vector3(0, 1, 4);
        wall.Add<BoxCollider>(box => box.Size = new Vector3(12, 12, 0.1f));
        var random = new Random(5);
        for (int i = 0; i < 12; i++)
            AddBall(i % 2 == 0 ? Layers.DynamicObj : Layers.UI,
                new Vector3(random.NextSingle() - 0.5f, 0.9f + random.NextSingle() * 0.7f, 1.3f + random.NextSingle()), 0.06f);

        // Both keys stay down, so the head walks in each frame and the hand has to make up for
        // that as well as for the mouse.
        m_desk.Press(Key.W);
        m_desk.Press(Key.D);
        if (isReaching)
            m_desk.Press(Key.V);
        // The hand glides to its place.
        Step(20);
        for (int frame = 0; frame < 60; frame++)
        {
            // Leaves out the lowest 60 of the 720 rows. Each frame jumps to a new pixel, so a
            // pointer that is one frame late shows up at once.
            m_desk.Move(new Vector2(random.Next(1280), random.Next(k_aboveCards)));
            Step();
            Assert.True(Vector2.Distance(FindPointedAt(), m_desk.Mouse) < 1, $"frame {frame}: {FindPointedAt()} for {m_desk.Mouse}");
            // When it reaches, the hand itself must be seen at the mouse, not just the point that
            // its ray hits.
            if (isReaching)
                Assert.True(Vector2.Distance(m_desk.ToWindow(Hand.Pose.Position), m_desk.Mouse) < 1, $"frame {frame}: the finger is not at the mouse");
        }
    }

    [Fact]
    public void The_mouse_becomes_the_thumb_while_the_hand_goes_on_pointing()
    {
        AddBall(Layers.DynamicObj, new Vector3(0.2f, 1, 2), 0.1f);
        m_desk.Move(m_desk.ToWindow(new Vector3(0.2f, 1, 2)));
        Step(10);
        Vector2 pointedAt = m_desk.Mouse;
        m_desk.Press(Key.LeftAlt);
        Step(2);
        // Up in the window is a smaller Y but a larger Y of the thumb. These 400 pixels go far
        // beyond the rim, where the thumb stops at 1.
        m_desk.Move(m_desk.Mouse + new Vector2(0, -400));
        Step(2);
        Assert.Equal(new Vector2(0, 1), Hand.Thumb);
        Assert.True(Vector2.Distance(pointedAt, FindPointedAt()) < 1);
    }

    [Fact]
    public void Looking_around_begins_with_the_press_and_leaves_the_mouse_where_it_was()
    {
        m_desk.Move(new Vector2(300, 200));
        m_desk.Press(Key.MouseRight);
        // The mouse goes 400 of 720 pixels, 0.56 of the picture's height. The 61 degrees expected
        // for it amount to about 110 for a whole height.
        m_desk.Move(new Vector2(700, 200));
        Step(3);
        // Its way before that turned nothing.
        Assert.Equal(61, m_world.Xr.Rig.Head.Rotation.ToEuler().Y, 1f);
        // Seen from the head this ball covers about 37 degrees around the middle, and the pixel
        // looked for lies about 26 degrees off, so the ray has something to hit.
        AddBall(Layers.DynamicObj, m_world.Xr.Rig.Head.Position + m_world.Xr.Rig.Head.Forward * 5, 3);
        m_desk.Release(Key.MouseRight);
        Step(20);
        // The desk's own Mouse says 700 by now. The hand has to point where the mouse was when the
        // looking began.
        Assert.True(Vector2.Distance(new Vector2(300, 200), FindPointedAt()) < 1, $"the hand points at {FindPointedAt()}");
    }

    [Fact]
    public void Nothing_stays_pressed_when_the_window_loses_the_keyboard()
    {
        m_desk.Press(Key.W);
        m_desk.Press(Key.G);
        // No release is sent for either key. Losing the focus alone has to let go of them.
        m_desk.LoseFocus();
        // The head may take some frames to come to rest, so its place is noted only after these.
        Step(20);
        Vector3 place = m_world.Xr.Rig.Head.Position;
        Step(5);
        Assert.Equal(place, m_world.Xr.Rig.Head.Position);
        Assert.Equal(HandButtons.None, Hand.Buttons);
    }

    [Fact]
    public void A_hand_that_is_no_longer_driven_lets_go_of_its_buttons()
    {
        m_desk.Press(Key.MouseLeft);
        m_desk.Press(Key.LeftAlt);
        m_desk.Press(Key.Enter);
        Step(20);
        Assert.Equal(HandButtons.Select | HandButtons.TouchpadPress, Hand.Buttons);
        // Pressing there took the wheel of a toy. Only a press that begins later does nothing to the hand.
        DriveToy(true);
        Step();
        Assert.Equal(HandButtons.Select, Hand.Buttons);
        // The toy is gone again before D1 is pressed, so the next check is about changing hands
        // alone. The mouse button is down all the while, and still the right hand must drop it.
        DriveToy(false);
        Step();
        m_desk.Press(Key.D1);
        Step(2);
        Assert.Equal(HandButtons.None, Hand.Buttons);
        Assert.Equal(0, m_world.Input.Axis(s_trigger));
    }

    [Fact]
    public void A_latched_hand_holds_on_while_the_other_one_is_driven()
    {
        m_desk.Press(Key.MouseLeft);
        Step(20);
        // L latches the right hand as it is, then D1 gives the mouse to the left one. The mouse
        // button is let go only after that, so its release must not reach the latched hand.
        Press(Key.L);
        Press(Key.D1);
        m_desk.Release(Key.MouseLeft);
        m_desk.Move(new Vector2(100, 100));
        Vector3 place = Hand.Pose.Position;
        Step(20);
        Assert.Equal((true, HandButtons.Select), (Hand.IsRaised, Hand.Buttons));
        Assert.True(Vector3.Distance(place, Hand.Pose.Position) < 1e-5f);
        Assert.Equal((true, HandButtons.None), (m_world.Xr.Rig.Left.IsRaised, m_world.Xr.Rig.Left.Buttons));

        // D2 takes the right hand back. The mouse button is up by now, so the hand lets go, and
        // the left one is lowered.
        Press(Key.D2);
        Step(5);
        Assert.Equal(HandButtons.None, Hand.Buttons);
        Assert.False(m_world.Xr.Rig.Left.IsRaised);
    }

    [Fact]
    public void Letters_are_text_while_a_field_takes_them()
    {
        var field = new Field();
        m_world.Text.Receiver = field;
        Step();
        // The key and its text are separate events. The key would change hands if no field took
        // letters, which the second half of the test shows.
        m_desk.Press(Key.D1);
        m_desk.Type("1é");
        m_desk.Release(Key.D1);
        m_desk.Press(Key.Enter);
        Step(5);
        Assert.True(Hand.IsRaised);
        Assert.Equal(["1é", "Enter"], field.Taken);

        m_world.Text.Receiver = null;
        // The same key now raises the left hand and lowers the right one.
        m_desk.Press(Key.D1);
        Step(2);
        Assert.False(Hand.IsRaised);
        Assert.True(m_world.Xr.Rig.Left.IsRaised);
    }

    [Fact]
    public void Keys_stand_for_a_gamepad_while_a_toy_is_driven()
    {
        int stick = NamedInputs.FindAxis("CONTROLLER_LEFT_STICK_VERTICAL");
        DriveToy(true);
        Step();
        Vector3 before = m_world.Xr.Rig.Head.Position;
        m_desk.Press(Key.W);
        Step(3);
        // Forwards is the negative end of this stick's vertical axis.
        Assert.Equal(-1, m_world.Input.Axis(stick));
        Assert.Equal(before, m_world.Xr.Rig.Head.Position);

        DriveToy(false);
        Step(2);
        Assert.Equal(0, m_world.Input.Axis(stick));
        // W was never released. Once the toy is gone the same press walks the head forwards.
        Assert.True(m_world.Xr.Rig.Head.Position.Z > before.Z);
    }
    [Fact]
    public void What_one_edits_takes_its_keys_and_the_wheel_and_leaves_the_rest()
    {
        var size = new KeyUse(DeskState.Drawing, "Smaller, larger", Key.A, Key.D);
        var depth = new KeyUse(DeskState.Drawing, "Nearer, farther", Key.Wheel);
        var group = new KeyGroup("Draw", size, depth);
        DeskKeys keys = m_world.Service<DeskKeys>();
        keys.Add(group);
        // D belongs to the group as well as to walking, W to walking alone. While the group is
        // there, D must move only its axis, and the head goes straight ahead with X unchanged.
        m_desk.Press(Key.D);
        m_desk.Press(Key.W);
        m_desk.Wheel(2);
        Vector3 before = m_world.Xr.Rig.Head.Position;
        Step();
        Assert.Equal((1, true), (size.Axis, size.WentDown));
        Step(5);
        // IsHeld aside, WentDown is true for the first frame only, while the axis stays at 1, the
        // side of the second key.
        Assert.Equal((1, false), (size.Axis, size.WentDown));
        Vector3 way = m_world.Xr.Rig.Head.Position - before;
        Assert.True(way is { X: 0, Z: > 0 });

        m_desk.Wheel(2);
        Step();
        // Four notches have been turned in all, but the use reports those of this frame.
        Assert.Equal(2, depth.Notches);
        keys.Remove(group);
        Step(5);
        Assert.Equal((0, 0), (size.Axis, depth.Notches));
        // D is still held and moves the head sideways as soon as the group is removed.
        Assert.True(m_world.Xr.Rig.Head.Position.X > before.X);
    }

    [Fact]
    public void Undo_is_where_its_letter_is_printed()
    {
        var undo = new KeyUse(DeskState.Drawing, "Undo", Key.Z) { WithCtrl = true };
        var redo = new KeyUse(DeskState.Drawing, "Redo", Key.Z) { WithCtrl = true, WithShift = true };
        m_world.Service<DeskKeys>().Add(new KeyGroup("Draw", undo, redo));
        m_desk.Press(Key.LeftControl);
        // The key where Z lies on an English keyboard, here printed with Y, must not undo.
        m_desk.Press(Key.Z, letter: Key.Y);
        Step(2);
        Assert.False(undo.WentDown);
        // As on a German keyboard.
        m_desk.Press(Key.Y, letter: Key.Z);
        Step();
        Assert.Equal((true, false), (undo.WentDown, redo.WentDown));
        m_desk.Press(Key.LeftShift);
        m_desk.Press(Key.Y, letter: Key.Z);
        Step(2);
        // Both uses have Ctrl and Z. Shift alone decides, so undo must keep still when redo
        // answers.
        Assert.Equal((false, true), (undo.WentDown, redo.WentDown));
    }

    [Fact]
    public void With_Ctrl_a_letter_does_only_what_Ctrl_has_a_part_in()
    {
        KeyUse plain = new(DeskState.Drawing, "", Key.V), grab = new(DeskState.Drawing, "", Key.B) { AllowsCtrl = true };
        m_world.Service<DeskKeys>().Add(new KeyGroup("Draw", plain, grab));
        m_desk.Press(Key.LeftControl);
        m_desk.Press(Key.V);
        m_desk.Press(Key.B);
        Step(3);
        Assert.Equal((false, true), (plain.IsHeld, grab.IsHeld));
        // Ctrl is let go first, then V is pressed anew, so this press has no Ctrl to keep it from
        // the plain use.
        m_desk.Release(Key.LeftControl);
        m_desk.Release(Key.V);
        m_desk.Press(Key.V);
        Step(3);
        Assert.True(plain.IsHeld);
    }

    [Fact]
    public void Escape_ends_one_thing_at_a_time()
    {
        InputSocket horse = SpawnToy<InputSocket>(m_world, ToysItems.Horse, new Vector3(2, 1, 2));
        Step(2);
        Board(m_world, horse);
        bool hasBegun = true;
        // Returns true once and clears the flag with it: true gives true and leaves false, and
        // from then on the answer is false, so the next Escape goes on to the toy.
        m_world.Service<DeskKeys>().Add(new KeyGroup("Draw") { GiveUp = () => hasBegun && !(hasBegun = false) });
        var field = new Field();
        m_world.Text.Receiver = field;
        // The first Escape is spent on what F1 brought, the second goes to the field, the third to
        // GiveUp and the fourth leaves the toy.
        Press(Key.F1);
        Press(Key.Escape);
        Assert.Empty(field.Taken);
        Press(Key.Escape);
        Assert.Equal(["Escape"], field.Taken);
        m_world.Text.Receiver = null;
        Assert.True(hasBegun);
        Press(Key.Escape);
        Assert.False(hasBegun);
        Assert.True(In(m_world, () => GameManager.Instance.m_localConnectedToy.IsAlive()));
        Press(Key.Escape);
        Assert.False(In(m_world, () => GameManager.Instance.m_localConnectedToy.IsAlive()));
    }

    /// <summary>One of these keys is soon pressed by accident.</summary>
    [Theory]
    [InlineData(Key.D0)]
    [InlineData(Key.D3)]
    [InlineData(Key.V)]
    public void Escape_brings_the_pointing_hand_back(Key key)
    {
        m_desk.Move(new Vector2(500, 300));
        Step(30);
        // Keeps the pose from before the key, as Pointer itself follows the hand.
        Pose pointer = Pointer;
        Press(key);
        Step(30);
        Assert.False(IsAsBefore());
        Press(Key.Escape);
        Step(60);
        Assert.True(IsAsBefore());

        bool IsAsBefore() => Hand.IsRaised && !m_world.Xr.Rig.Left.IsRaised && Vector3.Distance(pointer.Position, Pointer.Position) < 0.01f;
    }

    /// <summary>On a machine that stalls, a key is down for one frame only, and not in each of them do toys move.</summary>
    [Fact]
    public void However_short_a_tap_is_the_toy_jumps()
    {
        InputSocket horse = SpawnToy<InputSocket>(m_world, ToysItems.Horse, new Vector3(0, 0.1f, 2));
        Step(30);
        Board(m_world, horse);
        Step(30);
        for (int i = 0; i < 5; i++)
        {
            // Measured anew for each jump, as the horse need not land at the same height.
            float ground = horse.Transform.Position.Y;
            m_desk.Press(Key.Space);
            m_desk.Release(Key.Space);
            Step(12);
            Assert.True(horse.Transform.Position.Y > ground + 0.02f);
            // The wait grows by a frame in each round, so the five taps fall differently against
            // the frames in which toys move.
            Step(120 + i);
        }
    }

    /// <summary>
    /// The ball is a mere collider without a picture. Rays find it by its layer, and it stays until
    /// the caller destroys it.
    /// </summary>
    private SceneObject AddBall(int layer, Vector3 position, float radius)
    {
        SceneObject ball = m_world.CreateObject("Ball");
        ball.Layer = layer;
        ball.Transform.Position = position;
        ball.Add<SphereCollider>(sphere => sphere.Radius = radius);
        return ball;
    }

    /// <summary>
    /// Sets the connected toy directly to an empty object, without boarding anything, so only the
    /// controls' reaction to it is tested.
    /// </summary>
    private void DriveToy(bool isDriven)
    {
        In(m_world, () => GameManager.Instance.m_localConnectedToy = isDriven ? m_world.CreateObject("Toy") : null);
    }

    /// <summary>
    /// A whole tap over two frames. Desk.Press sends just the way down and leaves the key held
    /// until a test releases it.
    /// </summary>
    private void Press(Key key)
    {
        m_desk.Press(key);
        Step();
        m_desk.Release(key);
        Step();
    }

    /// <summary>Where in the window the point is seen that the hand points at.</summary>
    private Vector2 FindPointedAt()
    {
        // Fails right here when the ray meets nothing pointable within 10, so a test needs
        // something behind each place it points at.
        Assert.True(m_world.Physics.Raycast(new Ray(Pointer.Position, Pointer.Forward), 10, out RayHit hit, Layers.k_pointable));
        return m_desk.ToWindow(hit.Point);
    }

    /// <summary>
    /// Steps before it asks, so a condition that holds already is seen one frame later. On success
    /// the world stands in the frame that met it.
    /// </summary>
    private bool StepUntil(Func<bool> condition, int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            Step();
            if (condition())
                return true;
        }
        return false;
    }

    /// <summary>
    /// Keeps text and keys in one list in the order they came, keys by their name, such as "Enter".
    /// </summary>
    private sealed class Field : I_TextReceiver
    {
        public List<string> Taken { get; } = [];
        public void OnTextTyped(string text) => Taken.Add(text);
        public void OnTextKey(TextKey key) => Taken.Add($"{key}");
    }
}
