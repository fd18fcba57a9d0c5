using System.Numerics;
using Desktop.Input;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Scene;
using Platform.Xr;
using SDL;

namespace Desktop.Tests.Input;

/// <summary>Mouse and keyboard as events, hands as the result.</summary>
[Collection(WindowCollection.k_name)]
public sealed class ControlsTests : WorldTest
{
    private const int k_things = 10;
    private const int k_widgets = 5;

    private static readonly int s_select = NamedInputs.FindButton("MO_CO_SELECT_RIGHT");
    private static readonly int s_trigger = NamedInputs.FindAxis("CONTROLLER_RIGHT_TRIGGER");

    private readonly Host m_host = new();
    private readonly Desk m_desk;

    public ControlsTests() => m_desk = new Desk(World, m_host);

    private SimulatedHand Hand => World.Xr.Rig.Right;

    private Pose Pointer => Hand.Pose.ToWorld(Hand.Pointer);

    [Theory]
    [InlineData(k_things)]
    [InlineData(k_widgets)]
    public void A_click_right_after_a_fast_move_hits_what_was_under_the_mouse(int layer)
    {
        var random = new Random(7);
        for (int i = 0; i < 50; i++)
        {
            SceneObject ball = AddBall(layer, new Vector3(random.NextSingle() * 1.2f - 0.6f, 0.7f + random.NextSingle() * 0.7f, 1.5f + random.NextSingle()), 0.01f);
            Vector2 there = m_desk.ToWindow(ball.Transform.Position);
            m_desk.Move(there);
            m_desk.Button(1, true);
            m_desk.Button(1, false);
            m_desk.Move(there + new Vector2(300, -100));

            Assert.True(StepUntil(() => World.Input.WentDown(s_select), 20), $"no press in round {i}");
            Assert.True(World.Input.Axis(s_trigger) > 0.1f);
            Assert.True(World.Physics.Raycast(new Ray(Pointer.Position, Pointer.Forward), 10, out RayHit hit) && hit.SceneObject == ball, $"missed in round {i}");
            Assert.True(StepUntil(() => World.Input.WentUp(s_select), 3), $"no release in round {i}");
            ball.DestroyNow();
            Step(20);
        }
    }

    [Fact]
    public void A_thing_that_is_held_stays_under_the_mouse()
    {
        SceneObject ball = AddBall(k_things, new Vector3(0, 1, 2), 0.03f);
        m_desk.Move(m_desk.ToWindow(ball.Transform.Position));
        m_desk.Button(1, true);
        Assert.True(StepUntil(() => World.Input.WentDown(s_select), 20));
        float distance = Vector3.Distance(Hand.Pose.Position, ball.Transform.Position);
        Assert.InRange(distance, 0.1f, 0.16f);

        // As it is dragged, the point before the hand follows the mouse.
        ball.DestroyNow();
        Vector2 there = m_desk.Mouse + new Vector2(200, 50);
        m_desk.Move(there);
        Step(20);
        Assert.True(Vector2.Distance(m_desk.ToWindow(Hand.Pose.Position + Hand.Pose.Forward * distance), there) < 12);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void In_every_frame_the_pointer_hits_what_is_under_the_mouse(bool isReaching)
    {
        // The eyes look over and past much that the hand does not.
        SceneObject table = World.CreateObject("Table");
        table.Transform.Position = new Vector3(0, 0.9f, 1.6f);
        table.Add<BoxCollider>(box => box.Size = new Vector3(2, 0.04f, 0.7f));
        SceneObject wall = World.CreateObject("Wall");
        wall.Transform.Position = new Vector3(0, 1, 4);
        wall.Add<BoxCollider>(box => box.Size = new Vector3(12, 12, 0.1f));
        var random = new Random(5);
        for (int i = 0; i < 12; i++)
            AddBall(i % 2 == 0 ? k_things : k_widgets, new Vector3(random.NextSingle() - 0.5f, 0.9f + random.NextSingle() * 0.7f, 1.3f + random.NextSingle()), 0.06f);

        m_desk.Key(SDL_Scancode.SDL_SCANCODE_W, true);
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_D, true);
        if (isReaching)
            m_desk.Key(SDL_Scancode.SDL_SCANCODE_V, true);
        // The hand glides to its place.
        Step(20);
        for (int frame = 0; frame < 60; frame++)
        {
            m_desk.Move(new Vector2(random.Next(1280), random.Next(720)));
            Step();
            Assert.True(Vector2.Distance(FindPointedAt(), m_desk.Mouse) < 1, $"frame {frame}: {FindPointedAt()} for {m_desk.Mouse}");
            if (isReaching)
                Assert.True(Vector2.Distance(m_desk.ToWindow(Hand.Pose.Position), m_desk.Mouse) < 1, $"frame {frame}: the finger is not at the mouse");
        }
    }

    [Fact]
    public void The_mouse_becomes_the_thumb_while_the_hand_goes_on_pointing()
    {
        m_desk.Move(m_desk.ToWindow(new Vector3(0.2f, 1, 2)));
        Step(10);
        Pose pointing = Hand.Pose;
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_LALT, true);
        Step(2);
        m_desk.Move(m_desk.Mouse + new Vector2(0, -400));
        Step(2);
        Assert.Equal(new Vector2(0, 1), Hand.Thumb);
        Assert.Equal(pointing, Hand.Pose);
    }

    [Fact]
    public void Looking_around_begins_with_the_press_and_leaves_the_mouse_where_it_was()
    {
        m_desk.Move(new Vector2(300, 200));
        m_desk.Button(3, true);
        m_desk.Move(new Vector2(700, 200));
        Step(3);
        // Its way before that turned nothing.
        Assert.Equal(61, World.Xr.Rig.Head.Rotation.ToEuler().Y, 1f);
        AddBall(k_things, World.Xr.Rig.Head.Position + World.Xr.Rig.Head.Forward * 5, 3);
        m_desk.Button(3, false);
        Step(20);
        Assert.True(Vector2.Distance(new Vector2(300, 200), FindPointedAt()) < 1, $"the hand points at {FindPointedAt()}");
    }

    [Fact]
    public void Nothing_stays_pressed_when_the_window_loses_the_keyboard()
    {
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_W, true);
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_G, true);
        m_desk.LoseFocus();
        Step(20);
        Vector3 place = World.Xr.Rig.Head.Position;
        Step(5);
        Assert.Equal(place, World.Xr.Rig.Head.Position);
        Assert.Equal(HandButtons.None, Hand.Buttons);
    }

    [Fact]
    public void A_hand_that_is_no_longer_driven_lets_go_of_its_buttons()
    {
        m_desk.Button(1, true);
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_RETURN, true);
        Step(20);
        Assert.Equal(HandButtons.Select | HandButtons.TouchpadPress, Hand.Buttons);
        // Pressing there took the wheel of a toy.
        m_host.WantsGamepad = true;
        Step();
        Assert.Equal(HandButtons.Select, Hand.Buttons);
        m_host.WantsGamepad = false;
        Step();
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_1, true);
        Step(2);
        Assert.Equal(HandButtons.None, Hand.Buttons);
        Assert.Equal(0, World.Input.Axis(s_trigger));
    }

    [Fact]
    public void A_latched_hand_holds_on_while_the_other_one_is_driven()
    {
        m_desk.Button(1, true);
        Step(20);
        Press(SDL_Scancode.SDL_SCANCODE_L);
        Press(SDL_Scancode.SDL_SCANCODE_1);
        m_desk.Button(1, false);
        m_desk.Move(new Vector2(100, 100));
        Vector3 place = Hand.Pose.Position;
        Step(20);
        Assert.Equal((true, HandButtons.Select), (Hand.IsRaised, Hand.Buttons));
        Assert.True(Vector3.Distance(place, Hand.Pose.Position) < 1e-5f);
        Assert.Equal((true, HandButtons.None), (World.Xr.Rig.Left.IsRaised, World.Xr.Rig.Left.Buttons));

        Press(SDL_Scancode.SDL_SCANCODE_2);
        Step(5);
        Assert.Equal(HandButtons.None, Hand.Buttons);
        Assert.False(World.Xr.Rig.Left.IsRaised);
    }

    [Fact]
    public void Letters_are_text_while_a_field_takes_them()
    {
        var field = new Field();
        World.Text.Receiver = field;
        Step();
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_1, true);
        m_desk.Type("1é");
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_1, false);
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_RETURN, true);
        Step(5);
        Assert.True(Hand.IsRaised);
        Assert.Equal(["1é", "Enter"], field.Taken);

        World.Text.Receiver = null;
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_1, true);
        Step(2);
        Assert.False(Hand.IsRaised);
        Assert.True(World.Xr.Rig.Left.IsRaised);
    }

    [Fact]
    public void Keys_stand_for_a_gamepad_while_a_toy_is_driven()
    {
        int stick = NamedInputs.FindAxis("CONTROLLER_LEFT_STICK_VERTICAL");
        m_host.WantsGamepad = true;
        Step();
        Vector3 before = World.Xr.Rig.Head.Position;
        m_desk.Key(SDL_Scancode.SDL_SCANCODE_W, true);
        Step(3);
        Assert.Equal(-1, World.Input.Axis(stick));
        Assert.Equal(before, World.Xr.Rig.Head.Position);

        m_host.WantsGamepad = false;
        Step(2);
        Assert.Equal(0, World.Input.Axis(stick));
        Assert.True(World.Xr.Rig.Head.Position.Z > before.Z);
    }

    public override void Dispose()
    {
        m_desk.Dispose();
        base.Dispose();
    }

    private SceneObject AddBall(int layer, Vector3 position, float radius)
    {
        SceneObject ball = World.CreateObject("Ball");
        ball.Layer = layer;
        ball.Transform.Position = position;
        ball.Add<SphereCollider>(sphere => sphere.Radius = radius);
        return ball;
    }

    private void Press(SDL_Scancode key)
    {
        m_desk.Key(key, true);
        Step();
        m_desk.Key(key, false);
        Step();
    }

    /// <summary>Where in the window the point is seen that the hand points at.</summary>
    private Vector2 FindPointedAt()
    {
        Assert.True(World.Physics.Raycast(new Ray(Pointer.Position, Pointer.Forward), 10, out RayHit hit));
        return m_desk.ToWindow(hit.Point);
    }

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

    internal sealed class Host : I_ControlHost
    {
        public int PointerMask => -1;
        public Predicate<Collider> CanPointAt { get; } = _ => true;
        public int InterfaceMask => 1 << k_widgets;
        public (SceneObject Slider, Vector3 Point)? LeadSlider(bool isLeft, in Ray ray) => null;
        public void LeaveWidget(bool isLeft) { }
        public bool CanTake(SceneObject sceneObject) => sceneObject.Layer == k_things;
        public bool WantsGamepad { get; set; }
        public bool HasFound(bool isLeft, SceneObject part) => true;
        public bool HoldsThing(bool isLeft) => false;
        public HeldThing? FindHeldThing(bool isLeft) => null;
        public void TurnHeldThing(bool isLeft, Quaternion turn) { }
        public SceneObject? FindThing(SceneObject part) => null;
        public void PassThings(bool isLeft) { }
        public void ToggleHandTracking() { }
        public void PressMenu(bool isLeft) { }
    }

    private sealed class Field : I_TextReceiver
    {
        public List<string> Taken { get; } = [];
        public void OnTextTyped(string text) => Taken.Add(text);
        public void OnTextKey(TextKey key) => Taken.Add($"{key}");
    }
}
