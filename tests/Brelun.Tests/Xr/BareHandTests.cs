using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Xr;

/// <summary>Tracked hands without controllers take, press and push.</summary>
public sealed class BareHandTests : HandTest
{
    private World StartWithBareHands(bool isPlaying = false)
    {
        World world = StartWithThings();
        In(world, () =>
        {
            GameSettings.Instance.SetEnablePlayMode(isPlaying);
            BodyPartManager.Instance.SetHandTrackingEnabled(true);
        });
        Run(0.7f);
        return world;
    }

    [Fact]
    public void A_pinch_takes_a_thing_and_lets_it_go_where_the_hand_has_carried_it()
    {
        World world = StartWithBareHands();
        Interactible brick = In(world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.1f, 0.05f, 0)).Get<Interactible>()!);
        Run(0.3f);
        Vector3 before = brick.Transform.Position;
        Grab(world, brick);
        Carry(world, new Vector3(0, 0.2f, 0), 0.5f);
        world.Xr.Rig.Right.PullTrigger(0);
        Run(0.5f);
        Assert.False(Holds(world, brick));
        Assert.True(brick.Transform.Position.Y > before.Y + 0.1f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Its_pointer_goes_where_the_hand_is_wanted(bool isLeft)
    {
        World world = StartWithBareHands();
        SimulatedHand hand = world.Xr.Rig.Hand(isLeft);
        hand.IsRaised = true;
        hand.Pose = new Pose(new Vector3(0.1f, 1.3f, 0.4f), Rotation.FromEuler(25, -10, 4));
        foreach (float pinch in (ReadOnlySpan<float>)[0, 1])
        {
            hand.PullTrigger(pinch);
            Step(3);
            BodyPartCursor cursor = In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(isLeft ? BPNode.LeftHand : BPNode.RightHand)!.GetCursor());
            Assert.True(Vector3.Distance(hand.Pose.Position, cursor.GetCursorOrigin()) < 0.001f);
            Assert.True(hand.Pose.Forward.AngleTo(cursor.GetCursorDirection()) < 0.1f);
        }
    }

    [Fact]
    public void The_flat_hand_pushes_a_thing_over_the_table_and_never_throws_it()
    {
        World world = StartWithBareHands(isPlaying: true);
        Interactible brick = In(world, () => Brick.Spawn(HomeRoom.TableTop + new Vector3(0.1f, 0.05f, 0)).Get<Interactible>()!);
        SimulatedHand hand = world.Xr.Rig.Right;
        Vector3 place = brick.Transform.Position;
        hand.Pose = new Pose(place + new Vector3(-0.2f, 0.02f, -0.05f), Quaternion.Identity);
        Run(0.5f);
        float fastest = 0;
        for (int i = 0; i < 100; i++)
        {
            hand.Pose = hand.Pose with { Position = hand.Pose.Position + new Vector3(0.003f, 0, 0) };
            Step();
            fastest = MathF.Max(fastest, brick.Get<RigidBody>()!.Velocity.Length());
        }
        Run(0.5f);
        Assert.True(brick.Transform.Position.X > place.X + 0.05f, $"{place} to {brick.Transform.Position}");
        Assert.True(fastest < 1, $"{fastest}");
    }

    [Fact]
    public void Swept_sideways_its_ray_collapses_and_grows_back()
    {
        World world = StartWithBareHands();
        SimulatedHand hand = world.Xr.Rig.Right;
        hand.Pose = new Pose(new Vector3(-0.2f, 1.6f, 0.3f), Quaternion.Identity);
        Run(1);
        BodyPartCursor cursor = In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!.GetCursor());
        Carry(world, new Vector3(0.4f, 0, 0), 0.4f);
        Assert.True(cursor.GetMaxRayDistance() < 0.2f, $"{cursor.GetMaxRayDistance()}");
        Run(1);
        Assert.True(cursor.GetMaxRayDistance() > 3, $"{cursor.GetMaxRayDistance()}");
    }

    [Fact]
    public void After_the_switch_observers_hear_what_holds_the_world_before_what_has_changed_with_it()
    {
        World world = StartWithThings();
        var observer = new Listener();
        In(world, () =>
        {
            BodyPartManager.Instance.AddBodyPartConfigChangeObserver(observer);
            BodyPartManager.Instance.SetHandTrackingEnabled(true);
        });
        Run(0.2f);
        Assert.Equal(["LeftHand is Hand", "RightHand is Hand", "LeftHand", "RightHand"], observer.Heard.Take(4));
    }

    private sealed class Listener : I_BodyPartConfigChangedObserver
    {
        public List<string> Heard { get; } = [];

        public void BodyPartConfigChanged(BPNode node) => Heard.Add($"{node}");
        public void BodyPartInputTypeChanged(BPNode node) => Heard.Add($"{node} is {BodyPartManager.Instance.GetBodyPartInputType(node)}");
    }

    [Fact]
    public void Random_touches_and_grips_leave_nothing_flying()
    {
        World world = StartWithBareHands(isPlaying: true);
        Interactible[] bricks = In(world, () => Enumerable.Range(0, 6)
            .Select(i => Brick.Spawn(HomeRoom.TableTop + new Vector3(i * 0.15f - 0.4f, 0.05f, 0.1f)).Get<Interactible>()!).ToArray());
        SimulatedHand hand = world.Xr.Rig.Right;
        var random = new Random(1);
        Run(0.5f);
        for (int i = 0; i < 200; i++)
        {
            Vector3 goal = bricks[random.Next(bricks.Length)].Transform.Position
                + 0.1f * new Vector3(random.NextSingle() - 0.5f, random.NextSingle(), random.NextSingle() - 1);
            Vector3 way = goal - hand.Pose.Position;
            bool isGrip = random.Next(2) == 0;
            Carry(world, way, MathF.Max(way.Length() / 0.8f, 0.1f));
            hand.PullTrigger(isGrip ? 1 : 0);
            Run(0.15f);
            hand.PullTrigger(0);
            Run(0.1f);
            // One that fell off the table is as fast by itself.
            float fastest = bricks.Max(brick => (brick.Get<RigidBody>()!.Velocity with { Y = 0 }).Length());
            Assert.True(fastest < 3, $"{fastest} after {i}");
        }
    }

    [Theory]
    [InlineData(0.009f, true)]
    [InlineData(0.011f, false)]
    public void A_fingertip_presses_what_it_touches(float distance, bool isPressed)
    {
        World world = StartWithBareHands();
        int clicks = 0;
        UIButton3D button = In(world, () =>
        {
            SceneObject made = world.Instantiate(Ui.RingButtonTemplate, UIManager.Instance.SceneObject);
            made.Transform.SetPose(new Vector3(0.2f, 1.4f, 0.5f), Quaternion.Identity);
            var button = made.Get<UIButton3D>()!;
            button.AddOnPointerDownListener(() => clicks++);
            return button;
        });
        Collider face = button.SceneObject.GetAllBelow<Collider>(inactiveToo: false).First();
        TouchWith(world, face.WorldBounds.Center - new Vector3(0, 0, 0.06f));
        Run(0.5f);
        TouchWith(world, face.WorldBounds.Center - new Vector3(0, 0, face.WorldBounds.Size.Z / 2 + distance));
        Run(0.3f);
        Assert.Equal(isPressed, clicks == 1);
        Run(1);
        Assert.Equal(isPressed ? 1 : 0, clicks);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Held_across_the_view_only_a_hand_led_by_a_mouse_points(bool isLedByMouse)
    {
        World world = StartWithBareHands();
        SimulatedHand hand = world.Xr.Rig.Right;
        hand.IsLedByMouse = isLedByMouse;
        hand.Pose = hand.Pose with { Rotation = Rotation.FromEuler(0, -80, 0) };
        Run(1);
        Assert.Equal(isLedByMouse, In(world, () => BodyPartManager.Instance.IsInPointingState(BPNode.RightHand)));
    }

    [Fact]
    public void The_button_at_the_wrist_is_one_press_of_the_menu_key()
    {
        World world = StartWithBareHands();
        BodyPart hand = In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPart(BPNode.RightHand)!);
        UIButton3D button = world.FindAll<UIButton3D>().Last(each => each.SceneObject.Parent!.Name == "Hand menu button");
        In(world, () => button.OnPointerDown(null!));
        string seen = "";
        for (int i = 0; i < 5; i++)
        {
            Step();
            seen += In(world, () => hand.GetActionStart(BPAction.Menu) ? 's' : hand.GetActionEnd(BPAction.Menu) ? 'e' : hand.GetActionActive(BPAction.Menu) ? 'h' : '.');
        }
        Assert.Equal("she..", seen);
    }

    /// <summary>Moves the hand so that its index fingertip is there.</summary>
    private void TouchWith(World world, Vector3 place)
    {
        SimulatedHand hand = world.Xr.Rig.Right;
        hand.Pose = new Pose(place, Quaternion.Identity);
        Step();
        Vector3 tip = In(world, () =>
        {
            Assert.True(BodyPartManager.Instance.GetIndexFingerPosition(BPNode.RightHand, out Vector3 tip));
            return tip;
        });
        hand.Pose = hand.Pose with { Position = 2 * place - tip };
    }
}
