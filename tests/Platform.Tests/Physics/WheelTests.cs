/*
 * Drives a small cart on four wheel colliders and compares its motion with simple mechanics. The
 * constructor builds the floor, the body and the wheels as its children, then lets two seconds
 * pass, so the tests begin with a cart that has settled on its springs. Drive sets the torque of
 * the rear pair and the steering of the front pair, and both stay set until they are changed
 * again. Speed is signed: it is negative when the cart rolls backwards.
 */
using System.Numerics;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

public class WheelTests : WorldTest
{
    private const float k_step = 0.02f;

    private readonly RigidBody m_cart;
    private readonly WheelCollider[] m_wheels = new WheelCollider[4];

    public WheelTests()
    {
        World.Physics.SetLayersCollide(0, 0);
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(100, 1, 100));
        m_cart = World.Box(new Vector3(0, 0.08f, 0), new Vector3(0.1f, 0.03f, 0.2f)).SceneObject.Add<RigidBody>();
        for (int i = 0; i < 4; i++)
        {
            // The lowest bit of i picks the side and i / 2 the axle: wheels 0 and 1 are at z =
            // -0.07, wheels 2 and 3 at +0.07. Drive and the tests rely on this order, and the
            // distance of 0.14 between the axles comes back in the steering test.
            SceneObject wheel = World.Place(new Vector3(i % 2 * 0.1f - 0.05f, 0.07f, i / 2 * 0.14f - 0.07f), parent: m_cart.SceneObject);
            m_wheels[i] = wheel.Add<WheelCollider>(w =>
            {
                (w.Radius, w.Mass, w.SuspensionDistance) = (0.025f, 0.02f, 0.03f);
                (w.Spring, w.Damper, w.ForceApplicationPointDistance) = (100, 6, 0.04f);
            });
        }
        Step(100, k_step);
    }

    private float Speed => Vector3.Dot(m_cart.Velocity, m_cart.Transform.Forward);

    /// <summary>
    /// The first two wheels are the rear ones and get the motor, the last two are the front ones
    /// and steer, with the angle in degrees. Leaving steer out sets the wheels straight again.
    /// </summary>
    private void Drive(float torque, float steer = 0)
    {
        foreach (WheelCollider wheel in m_wheels.Take(2))
            wheel.MotorTorque = torque;
        foreach (WheelCollider wheel in m_wheels.Skip(2))
            wheel.SteerAngle = steer;
    }

    [Fact]
    public void A_cart_rests_on_its_springs_where_its_weight_presses_them()
    {
        Assert.All(m_wheels, wheel => Assert.Equal(0.25f, wheel.SprungMass, 1e-3f));
        Assert.All(m_wheels, wheel => Assert.True(wheel.IsGrounded));
        foreach (WheelCollider wheel in m_wheels)
        {
            wheel.GetWorldPose(out Vector3 position, out _);
            // The hub stands one radius above the floor, and the wheel's object 0.015 higher,
            // which is half the suspension distance of 0.03.
            Assert.Equal(0.025f, position.Y, 1e-3f);
            Assert.Equal(0.015f, wheel.Transform.Position.Y - position.Y, 1e-3f);
        }
        Assert.True(m_cart.IsSleeping);
    }

    [Fact]
    public void It_drives_as_its_torque_says_steers_and_brakes()
    {
        Drive(0.01f);
        // 50 steps last one second, so the acceleration worked out below is also the speed to
        // expect: 0.8 / 1.04, about 0.77.
        Step(50, k_step);
        // Two wheels push with torque / radius; four wheels of 20 g weigh half as much again when they are spun up.
        float expected = 2 * 0.01f / 0.025f / (1 + 4 * 0.02f / 2);
        Assert.Equal(expected, Speed, expected * 0.08f);
        // Rolling without slip, the wheel turns by speed / radius radians per second; at 0.77 that
        // is about 31, or 294 turns a minute.
        Assert.Equal(Speed / 0.025f * 60 / MathF.Tau, m_wheels[0].Rpm, 15f);
        Assert.Equal(0, m_cart.Position.X, 0.01f);

        // The motor is off and the cart coasts. The first 20 steps let it settle into the turn,
        // and only the next 10, 0.2 seconds, are measured.
        Drive(0, 20);
        Step(20, k_step);
        Vector3 before = m_cart.Transform.Forward;
        Step(10, k_step);
        float yaw = before.AngleTo(m_cart.Transform.Forward) * Scalar.k_degToRad / 0.2f;
        // A cart whose front wheels are turned by an angle yaws at speed * tan(angle) / axle
        // distance. At a speed of 0.77 that is about 2 radians per second. The wide tolerance
        // leaves room for slip and for speed lost in the turn.
        Assert.Equal(Speed * MathF.Tan(20 * Scalar.k_degToRad) / 0.14f, yaw, yaw * 0.25f);
        Assert.True(m_cart.Transform.Forward.X > 0.1f, "to the right");
        Assert.True(m_cart.Transform.Up.Y > 0.98f);

        foreach (WheelCollider wheel in m_wheels)
            wheel.BrakeTorque = 0.05f;
        Step(40, k_step);
        Assert.Equal(0, m_cart.Velocity.Length(), 0.01f);
        // A low speed alone could hide a slow creep, so the place is compared again after two more
        // seconds.
        Vector3 parked = m_cart.Position;
        Step(100, k_step);
        Assert.True(Vector3.Distance(parked, m_cart.Position) < 0.002f);
    }

    [Fact]
    public void It_keeps_to_its_way_while_nobody_steers()
    {
        // Four wheels with 0.004 push with 0.64 in all, which moves the cart about 1.2 forward in
        // two seconds. The check on x allows 5 mm sideways for each metre.
        foreach (WheelCollider wheel in m_wheels)
            wheel.MotorTorque = 0.004f;
        Step(100, k_step);
        Assert.True(m_cart.Position.Z > 1);
        Assert.Equal(0, m_cart.Position.X / m_cart.Position.Z, 0.005f);
    }

    [Fact]
    public void Each_wheel_carries_its_share_also_while_the_cart_is_drawn_between_two_steps()
    {
        m_cart.IsInterpolated = true;
        Drive(0.01f);
        for (int i = 0; i < 60; i++)
        {
            // The frames of 0.013 are shorter than the steps used elsewhere and don't divide them
            // evenly. 60 of them make 0.78 seconds, enough for a speed of about 0.6.
            Step(1, 0.013f);
            Assert.All(m_wheels, wheel => Assert.Equal(0.25f, wheel.SprungMass, 1e-3f));
        }
        Assert.True(Speed > 0.5f);
    }

    /// <summary>Also in the very step in which it would have fallen asleep.</summary>
    [Fact]
    public void It_starts_whenever_its_motor_does()
    {
        // Each round waits one step longer after waking before the motor starts, so the start
        // falls on many different moments on the way to sleep.
        for (int rest = 0; rest < 30; rest++)
        {
            m_cart.WakeUp();
            Step(rest, k_step);
            Drive(0.01f);
            // Ten steps at 0.77 per second give about 0.15, so 0.1 is reached only if the cart
            // starts almost at once.
            Step(10, k_step);
            Assert.True(Speed > 0.1f, $"{rest} steps after it stood still");
            Drive(0);
            // Stops the cart by hand and lets it fall asleep again, so that the next round starts
            // from the same state.
            m_cart.Velocity = default;
            Step(100, k_step);
            Assert.True(m_cart.IsSleeping);
        }
    }

    [Fact]
    public void A_wheel_turned_by_its_object_steers_too_and_brakes_hold_on_a_slope()
    {
        // The steering angle stays 0 here; only the objects of the front wheels are turned, and
        // the minus sign means left.
        foreach (WheelCollider wheel in m_wheels.Skip(2))
            wheel.Transform.LocalRotation = Rotation.FromEuler(0, -20, 0);
        Drive(0.01f);
        Step(50, k_step);
        Assert.True(m_cart.Transform.Forward.X < -0.1f, "to the left");

        Drive(0);
        foreach (WheelCollider wheel in m_wheels)
            wheel.BrakeTorque = 1;
        Step(50, k_step);
        // Tilting gravity by 15 degrees stands in for a slope, so the floor and the parked cart
        // can stay as they are.
        World.Physics.Gravity = Rotation.FromEuler(0, 0, 15).Rotate(World.Physics.Gravity);
        // A cart that went on sleeping would stay in place whatever the brakes do.
        m_cart.WakeUp();
        Vector3 parked = m_cart.Position;
        Step(100, k_step);
        Assert.True(Vector3.Distance(parked, m_cart.Position) < 0.01f);
    }

    /// <summary>The wheels don't touch it.</summary>
    [Fact]
    public void A_parked_cart_falls_when_what_it_stands_on_is_taken_away()
    {
        SceneObject table = World.Box(new Vector3(0, 0.5f, 0), new Vector3(1, 0.2f, 1)).SceneObject;
        // The table's top is at 0.6, and the cart starts 0.08 above it, just as it starts above
        // the floor in the constructor.
        m_cart.Transform.Position = new Vector3(0, 0.68f, 0);
        Step(400, k_step);
        Assert.True(m_cart.IsSleeping);
        float height = m_cart.Transform.Position.Y;
        Assert.InRange(height, 0.6f, 0.7f);
        table.Transform.Position += new Vector3(5, 0, 0);
        Step(100, k_step);
        // The floor is 0.6 lower than the table's top, so the cart should come to rest lower by
        // just that.
        Assert.Equal(height - 0.6f, m_cart.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void Wheels_switched_off_let_it_fall_and_take_no_speed_when_switched_on()
    {
        foreach (WheelCollider wheel in m_wheels)
            wheel.IsEnabled = false;
        m_cart.Velocity = new Vector3(0, 2, 1);
        Step(2, k_step);
        Vector3 velocity = m_cart.Velocity;
        foreach (WheelCollider wheel in m_wheels)
            wheel.IsEnabled = true;
        // No step lies between switching on and this check, so the two velocities must be equal to
        // the last digit.
        Assert.Equal(velocity, m_cart.Velocity);
        Step(150, k_step);
        Assert.All(m_wheels, wheel => Assert.True(wheel.IsGrounded));
        Assert.True(m_cart.Transform.Up.Y > 0.99f);
        // The wheels sit at a local height of 0.07 - 0.08 = -0.01, so this accepts a cart whose
        // centre is between 0.035 and 0.055 above the floor.
        Assert.Equal(0.055f, m_cart.Position.Y - m_wheels[0].Transform.LocalPosition.Y, 0.01f);
    }
}
