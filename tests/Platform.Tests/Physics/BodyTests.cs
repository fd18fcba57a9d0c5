/*
 * Checks how a rigid body answers to forces, drag, leading, throwing, sleep, interpolation and
 * broken values, against numbers worked out by hand. Most tests make their bodies with Toy, a box
 * without gravity or angular drag, so that only what the test does moves it. They then advance the
 * world with Step and compare with a tolerance, through Near for vectors. Order matters
 * throughout: a push or a move is asked for first and shows its effect in the step that follows.
 */
using System.Numerics;
using Platform.Physics;

namespace Platform.Tests.Physics;

public class BodyTests : WorldTest
{
    /// <summary>
    /// 50 of these make a second and 25 half a second, which the expected values below rely on.
    /// </summary>
    private const float k_step = 0.02f;

    public BodyTests() => World.Physics.SetLayersCollide(0, 0);

    /// <summary>
    /// The caller's settings come after the defaults and so can switch gravity back on.
    /// </summary>
    private RigidBody Toy(Vector3 position, float size = 0.1f, Action<RigidBody>? configure = null) =>
        World.Box(position, new Vector3(size)).SceneObject.Add<RigidBody>(body =>
        {
            (body.UsesGravity, body.AngularDrag) = (false, 0);
            configure?.Invoke(body);
        });

    /// <summary>What is asked of a resting 2 kg cube of 10 cm each step for half a second, and how it then moves.</summary>
    public static TheoryData<string, Action<RigidBody>, Vector3, Vector3> Pushes => new()
    {
        { "force", b => b.AddForce(new Vector3(4, 0, 0)), new Vector3(1, 0, 0), default },
        { "acceleration", b => b.AddForce(new Vector3(4, 0, 0), ForceMode.Acceleration), new Vector3(2, 0, 0), default },
        { "impulse", b => b.AddForce(new Vector3(0, 0.08f, 0), ForceMode.Impulse), new Vector3(0, 1, 0), default },
        { "velocity change", b => b.AddForce(new Vector3(0, 0.04f, 0), ForceMode.VelocityChange), new Vector3(0, 1, 0), default },
        { "two forces", b => { b.AddForce(Vector3.UnitX); b.AddForce(Vector3.UnitX * 3); }, new Vector3(1, 0, 0), default },
        { "torque", b => b.AddTorque(new Vector3(0, 0.02f / 3, 0)), default, new Vector3(0, 1, 0) },
        { "turning acceleration", b => b.AddLocalTorque(new Vector3(0, 2, 0), ForceMode.Acceleration), default, new Vector3(0, 1, 0) },
        { "force beside the middle", b => b.AddForceAt(new Vector3(0, 0, 0.2f), b.WorldCenterOfMass - new Vector3(1 / 30f, 0, 0)),
            new Vector3(0, 0, 0.05f), new Vector3(0, 1, 0) },
        {
            "pinned axes", b =>
            {
                // Only the push along Y is left: 4 N / 2 kg for 0.5 s gives 1 m/s. The push along
                // X and the turn about Y are held back.
                b.Constraints = BodyConstraints.PositionX | BodyConstraints.RotationY;
                b.AddForce(new Vector3(4, 4, 0));
                b.AddTorque(new Vector3(0, 1, 0));
            }, new Vector3(0, 1, 0), default
        },
    };

    /// <summary>
    /// Runs each row for 25 steps. A force of 4 N on 2 kg for 0.5 s gives 1 m/s; an impulse of 0.08
    /// gives 25 * 0.08 / 2 = 1. The torque 0.02 / 3 on an inertia of 0.01 / 3 gives 2 rad/s² and so
    /// 1 rad/s, and 0.2 N at 1/30 m from the middle is the same torque.
    /// </summary>
    [Theory]
    [MemberData(nameof(Pushes))]
    public void Forces_move_as_the_formulas_say(string push, Action<RigidBody> act, Vector3 velocity, Vector3 spin)
    {
        RigidBody toy = Toy(default, configure: body => body.Mass = 2);
        // A cube's inertia is mass * side² / 6 about each axis, here 2 * 0.01 / 6.
        Near(new Vector3(2 * 0.01f / 6), toy.InertiaTensor, 1e-5f);
        for (int i = 0; i < 25; i++)
        {
            Vector3 before = toy.Velocity;
            act(toy);
            // Pushes are gathered until the next step; even an impulse or a velocity change does
            // not show at once.
            Assert.Equal(before, toy.Velocity);
            Step(1, k_step);
        }
        Near(velocity, toy.Velocity, 2e-3f, push);
        Near(spin, toy.AngularVelocity, 5e-3f, push);
    }

    [Fact]
    public void Led_it_passes_others_and_let_go_it_flies_on_and_hits_them()
    {
        // Led from -0.3 to 0.3, the first toy goes right through the second at 0. The third, at 1,
        // is there to be hit after the release.
        RigidBody led = Toy(new Vector3(-0.3f, 0, 0)), other = Toy(default), last = Toy(new Vector3(1, 0, 0));
        led.IsKinematic = true;
        for (int i = 1; i <= 30; i++)
        {
            // 2 cm a step is 1 m/s, the speed it must keep when let go. The transform is at the
            // new place even before the step.
            led.LeadTo(new Vector3(-0.3f + 0.02f * i, 0, 0), Quaternion.Identity, mayFly: true);
            Assert.Equal(-0.3f + 0.02f * i, led.Transform.Position.X, 1e-5f);
            Step(1, k_step);
        }
        Near(default, other.Transform.Position, 1e-5f);
        led.IsKinematic = false;
        Assert.Equal(1, led.Velocity.X, 0.05f);
        // The faces are 0.6 m apart at the release, so at 1 m/s they meet after about 0.6 s, and
        // the rest of the second moves the last toy.
        Step(50, k_step);
        Assert.True(last.Transform.Position.X > 1.05f);
    }

    [Fact]
    public void Drag_takes_its_share_each_second_and_turning_has_a_limit()
    {
        RigidBody toy = Toy(default, configure: body => (body.Drag, body.AngularDrag) = (1, 0));
        toy.Velocity = new Vector3(1, 0, 0);
        toy.AngularVelocity = new Vector3(0, 50, 0);
        Step(50, k_step);
        // Drag 1 takes 2 % in each step of 0.02 s, so 0.98^50 = 0.364 is left. The tolerance is
        // narrow enough to tell this from e^-1 = 0.368.
        Assert.Equal(MathF.Pow(0.98f, 50), toy.Velocity.X, 2e-3f);
        // 50 rad/s was asked for; 7 is the limit of a body on which none has been set.
        Assert.Equal(7, toy.AngularVelocity.Y, 0.01f);
    }

    [Fact]
    public void The_centre_of_mass_follows_the_colliders_or_the_will_and_never_moves_the_object()
    {
        RigidBody toy = Toy(default);
        // An equal box 0.3 m away draws the centre of mass to the middle between the two, at 0.15.
        World.Box(new Vector3(0.3f, 0, 0), new Vector3(0.1f), parent: toy.SceneObject);
        Near(new Vector3(0.15f, 0, 0), toy.CenterOfMass);
        Near(default, toy.Transform.Position);
        toy.AngularVelocity = new Vector3(0, MathF.PI, 0);
        // π rad/s for one second is half a turn. It goes about the centre of mass, so the object's
        // origin swings from 0 to 0.3 while the centre stays at 0.15.
        Step(50, k_step);
        Near(new Vector3(0.3f, 0, 0), toy.Transform.Position, 5e-3f);
        Near(new Vector3(0.15f, 0, 0), toy.WorldCenterOfMass, 2e-3f);
        // Given in the body's own frame: the origin is at x = 0.3 by now, and half a turn about Y
        // leaves the height as it is.
        toy.CenterOfMass = new Vector3(0, 0.1f, 0);
        Near(new Vector3(0.3f, 0.1f, 0), toy.WorldCenterOfMass, 5e-3f);
        toy.ResetCenterOfMass();
        Near(new Vector3(0.15f, 0, 0), toy.WorldCenterOfMass, 5e-3f);
        // A centre that is not set by hand is worked out anew when a collider goes.
        toy.SceneObject.Children[0].DestroyNow();
        Near(default, toy.CenterOfMass);
    }

    /// <summary>
    /// The hand's target moves once a frame while the body is moved in the physics step. The speed
    /// at release must come out the same however the two rhythms meet.
    /// </summary>
    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    [InlineData(240)]
    public void A_thrown_thing_keeps_the_speed_of_the_hand(int framesPerSecond)
    {
        RigidBody toy = Toy(default, configure: body => body.IsKinematic = true);
        Hand hand = toy.SceneObject.Add<Hand>();
        float frame = 1f / framesPerSecond;
        for (int i = 0; i < framesPerSecond / 2; i++)
        {
            hand.Position += new Vector3(2 * frame, 0, 0);
            Step(1, frame);
        }
        // The hand goes first, or it would go on moving the body after the release.
        hand.DestroyNow();
        toy.IsKinematic = false;
        Near(new Vector3(2, 0, 0), toy.Velocity, 0.2f);
        Vector3 start = toy.Position;
        Step(framesPerSecond / 2, frame);
        // 2 m/s for half a second is 1 m.
        Assert.Equal(1, toy.Position.X - start.X, 0.12f);
    }

    [Fact]
    public void A_moved_kinematic_body_pushes_and_lifts_a_written_one_jumps()
    {
        // The tray is 1 m high, so its top is at 0.5 and the 10 cm toy rests at 0.55.
        RigidBody tray = Toy(default, 1, body => body.IsKinematic = true);
        RigidBody toy = Toy(new Vector3(0, 0.55f, 0), configure: body => body.UsesGravity = true);
        Step(20, k_step);
        for (int i = 1; i <= 50; i++)
        {
            // 1 cm a step is 0.5 m/s. After 50 steps the tray has risen 0.5 m and the toy with it,
            // to 1.05.
            tray.MovePosition(new Vector3(0, i * 0.01f, 0));
            Step(1, k_step);
        }
        Near(new Vector3(0, 0.5f, 0), tray.Transform.Position);
        Assert.Equal(1.05f, toy.Position.Y, 0.005f);
        Assert.Equal(0.5f, tray.Velocity.Y, 0.01f);
        // With no new target the tray must stop, not drift on at its last speed.
        Step(5, k_step);
        Near(default, tray.Velocity);

        toy.Velocity = new Vector3(0, 0, 1);
        // Writing the transform is a jump that keeps the velocity: one step at 1 m/s adds 0.02 to
        // Z. Gravity takes about 4 mm in that step, within the tolerance.
        toy.Transform.Position = new Vector3(5, 5, 5);
        Step(1, k_step);
        Near(new Vector3(5, 5, 5.02f), toy.Position, 0.005f);
        // The toy is not kinematic, and for it MovePosition is a jump too: it does not gain the
        // speed of the distance covered.
        toy.MovePosition(new Vector3(0, 9, 0));
        Step(1, k_step);
        Near(new Vector3(0, 9, 0.02f), toy.Position, 0.01f);
        Assert.Equal(1, toy.Velocity.Z, 0.01f);
    }

    [Fact]
    public void A_child_collider_that_moves_by_itself_moves_on_its_body()
    {
        RigidBody toy = Toy(default);
        BoxCollider arm = World.Box(new Vector3(0, 0, 1), new Vector3(0.1f), parent: toy.SceneObject);
        RigidBody other = Toy(new Vector3(0, 1, 1), configure: body => body.Velocity = new Vector3(0, -1, 0));
        Step(3, k_step);
        // The arm leaves the path of the falling toy, which passes y = 0 during the next two
        // seconds. An unchanged speed shows that nothing was left behind at the old place.
        arm.Transform.LocalPosition = new Vector3(0, 0, -1);
        Step(100, k_step);
        Assert.Equal(-1, other.Velocity.Y, 1e-3f);
        arm.Transform.LocalPosition = new Vector3(0, 0, 1);
        // Back at its start and still at 1 m/s, the toy now meets the arm after about 0.9 s.
        other.Transform.Position = new Vector3(0, 1, 1);
        Step(100, k_step);
        Assert.True(other.Velocity.Y > -0.9f, "it was in the way again");
    }

    [Fact]
    public void Sleep_is_at_once_and_ends_with_a_push_a_hit_or_a_velocity()
    {
        RigidBody toy = Toy(default, configure: body => body.UsesGravity = true);
        // Four ways to wake, one for each round. The last throws a second toy from behind: the gap
        // is 5 cm and it covers 20 cm a step, so it hits within the two steps allowed.
        foreach (Action wake in (Action[])[() => toy.AddForce(Vector3.UnitX), () => toy.Velocity = Vector3.UnitX, toy.WakeUp,
            () => Toy(toy.Position + new Vector3(0, 0, -0.15f), configure: body => body.Velocity = new Vector3(0, 0, 10))])
        {
            // A speed to lose, so that Sleep is seen to clear it.
            toy.Velocity = Vector3.One;
            toy.Sleep();
            Assert.True(toy.IsSleeping);
            Near(default, toy.Velocity);
            Vector3 place = toy.Position;
            // With wakes: false the push must neither wake the body nor move it.
            toy.AddForce(-Vector3.UnitY, wakes: false);
            Step(10, k_step);
            Near(place, toy.Position, 1e-6f);
            wake();
            Step(2, k_step);
            Assert.False(toy.IsSleeping);
            Assert.NotEqual(place, toy.Position);
        }
    }

    [Fact]
    public void An_interpolated_body_is_shown_between_two_steps_and_can_still_be_set()
    {
        RigidBody toy = Toy(default, configure: body => (body.IsInterpolated, body.Velocity) = (true, new Vector3(1, 0, 0)));
        var shown = new List<float>();
        for (int i = 0; i < 40; i++)
        {
            // A frame is a quarter of the 0.02 s step used elsewhere here. Without interpolation
            // the toy would stand still in most frames and then leap.
            Step(1, 0.005f);
            shown.Add(toy.Transform.Position.X);
        }
        // The first frames are left out, as there are not yet two steps to go between. After them
        // each frame shows 1 m/s * 0.005 s.
        for (int i = 8; i < 40; i++)
            Assert.Equal(0.005f, shown[i] - shown[i - 1], 1e-4f);
        toy.Transform.Position = new Vector3(9, 0, 0);
        Step(8, 0.005f);
        // Eight frames take it at most 0.04 m past 9, so it was neither drawn back to the old
        // place nor slowed.
        Assert.Equal(9, toy.Transform.Position.X, 0.05f);
        Assert.Equal(1, toy.Velocity.X, 1e-3f);
    }

    [Fact]
    public void Broken_numbers_are_refused_with_a_line_in_the_log()
    {
        using World.Visit visit = World.Enter();
        RigidBody toy = Toy(default);
        Vector3 broken = new(float.NaN, 0, 0);
        // The chain hands the same broken value to all four setters, which makes four lines in the
        // log. Mass, drag, force, torque and the two moves add six, and the pose two: 12.
        toy.Velocity = toy.AngularVelocity = toy.CenterOfMass = toy.InertiaTensor = broken;
        toy.Mass = float.PositiveInfinity;
        toy.Drag = float.NaN;
        toy.AddForce(broken);
        toy.AddTorque(broken);
        toy.MovePosition(broken);
        toy.MoveRotation(new Quaternion(broken, 0));
        Step(1, k_step);
        toy.Transform.Position = broken;
        Step(1, k_step);
        // The transform took the broken place, and the step has put it back to the last good one.
        Near(default, toy.Transform.Position);
        Assert.Equal(1, toy.Mass);
        // The pose twice: the collider refuses it too.
        Assert.Equal(12, Log.Count("broken number"));
    }

    [Fact]
    public void A_body_without_colliders_has_its_mass_and_tensor()
    {
        RigidBody body = World.CreateObject("ghost").Add<RigidBody>(b => (b.Mass, b.InertiaTensor, b.UsesGravity, b.AngularDrag) = (2, new Vector3(4), false, 0));
        // An impulse of 8 on an inertia of 4 gives 2 rad/s. There is no collider to work the
        // tensor out from, so the one given must count.
        body.AddTorque(new Vector3(0, 8, 0), ForceMode.Impulse);
        Step(1, k_step);
        Assert.Equal(2, body.AngularVelocity.Y, 1e-3f);
    }

    [Fact]
    public void What_was_off_while_the_layers_changed_is_solid_when_it_comes_back()
    {
        BoxCollider floor = World.Box(new Vector3(0, -0.5f, 0), Vector3.One, 20);
        floor.SceneObject.SetActive(false);
        // Switched on while the floor is inactive. The floor has to follow the new rule once it is
        // back, or the box would fall through it.
        World.Physics.SetLayersCollide(20, 20);
        floor.SceneObject.SetActive(true);
        RigidBody box = World.Box(new Vector3(0, 0.1f, 0), new Vector3(0.1f), 20).SceneObject.Add<RigidBody>();
        Step(50, k_step);
        Assert.Equal(0.05f, box.Position.Y, 2e-3f);
    }

    /// <summary>
    /// Compares the distance between the points, not each component. NaN fails, because no
    /// comparison with it is true.
    /// </summary>
    private static void Near(Vector3 expected, Vector3 actual, float tolerance = 1e-3f, string what = "") =>
        Assert.True(Vector3.Distance(expected, actual) <= tolerance, $"{what} {actual} instead of {expected}");

    /// <summary>
    /// Asks for its place anew in each physics step. It needs a RigidBody on the same object.
    /// </summary>
    private sealed class Hand : Component
    {
        internal Vector3 Position;

        protected override void OnPhysicsStep() => Get<RigidBody>()!.MovePosition(Position);
    }
}
