/*
 * Checks friction and smooth contact against numbers worked out by hand. Each test builds its own
 * ground, lets the bodies settle for some steps, gives them a velocity and compares what is left
 * of it after a known time. The materials combine by minimum, so the lower friction of the two
 * touching surfaces counts and a slippery body stays slippery on any ground.
 */
using System.Numerics;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

public class SurfaceTests : WorldTest
{
    private const float k_step = 0.02f;

    public SurfaceTests() => World.Physics.SetLayersCollide(0, 0);

    [Fact]
    public void A_box_slides_as_far_as_its_friction_lets_it_and_feels_a_change_at_once()
    {
        World.Box(new Vector3(0, -0.5f, 0), new Vector3(50, 1, 50));
        var ice = new PhysicMaterial { DynamicFriction = 0.1f, StaticFriction = 0.1f, FrictionCombine = CombineMode.Minimum };
        BoxCollider box = World.Box(new Vector3(0, 0.05f, 0), new Vector3(0.1f));
        box.Material = ice;
        RigidBody body = box.SceneObject.Add<RigidBody>();
        Step(5, k_step);
        body.Velocity = new Vector3(1, 0, 0);
        Step(25, k_step);
        // Friction takes 0.1 * 9.81 from the speed per second, and 25 steps last half a second: 1
        // - 0.49 leaves about 0.51.
        Assert.Equal(1 - 0.1f * 9.81f * 0.5f, body.Velocity.X, 0.05f);
        // The material is changed while the box slides on it, so the contact that already exists
        // has to take up the new value. One step is allowed for that before the speed is read.
        ice.DynamicFriction = 0;
        Step(1, k_step);
        float speed = body.Velocity.X;
        Step(25, k_step);
        Assert.Equal(speed, body.Velocity.X, 0.01f);
        // At a friction of 0.5 the remaining 0.51 is gone after about 0.1 seconds, well within the
        // 25 steps.
        ice.DynamicFriction = ice.StaticFriction = 0.5f;
        Step(25, k_step);
        Assert.Equal(0, body.Velocity.X, 0.01f);
    }

    [Fact]
    public void On_a_slope_it_holds_by_one_friction_and_slides_by_the_other()
    {
        SceneObject slope = World.Box(default, new Vector3(20, 0.1f, 4)).SceneObject;
        // The slope falls towards its own right. The tangent of 20 degrees is 0.36, which lies
        // between the two frictions of the wood: 0.5 holds the box at rest, 0.2 can't stop it once
        // it moves.
        slope.Transform.Rotation = Rotation.FromEuler(0, 0, -20);
        var wood = new PhysicMaterial { StaticFriction = 0.5f, DynamicFriction = 0.2f, FrictionCombine = CombineMode.Minimum };
        // 0.1 above the middle of the slope is half its thickness plus half the box, 0.05 each, so
        // the box starts just touching.
        BoxCollider box = World.Box(slope.Transform.ToWorldPoint(new Vector3(0, 0.1f, 0)), new Vector3(0.1f));
        box.Transform.Rotation = slope.Transform.Rotation;
        box.Material = wood;
        RigidBody body = box.SceneObject.Add<RigidBody>();
        Step(50, k_step);
        Assert.Equal(0, body.Velocity.Length(), 0.02f);
        body.Velocity = slope.Transform.Right * 0.3f;
        Step(50, k_step);
        // Downhill pull less sliding friction: 9.81 * (0.342 - 0.188) is about 1.51 per second.
        // After one second the speed should be near 1.81.
        float slide = 9.81f * (MathF.Sin(20 * Scalar.k_degToRad) - 0.2f * MathF.Cos(20 * Scalar.k_degToRad));
        Assert.Equal(0.3f + slide, body.Velocity.Length(), 0.15f);
    }

    /// <summary>
    /// With 4 cells a triangle is much larger than the sled, with 300 a cell measures 0.013 and the
    /// sled of 0.04 lies across several seams at once.
    /// </summary>
    [Theory]
    [InlineData(4)]
    [InlineData(300)]
    public void Things_roll_and_slide_over_the_seams_of_a_flat_mesh(int cells)
    {
        World.Place(default).Add<MeshCollider>(c => c.Mesh = Shapes.Ground(4, cells));
        var smooth = new PhysicMaterial { DynamicFriction = 0, StaticFriction = 0, FrictionCombine = CombineMode.Minimum };
        BoxCollider sled = World.Box(new Vector3(-1, 0.02f, 0.1f), new Vector3(0.04f));
        sled.Material = smooth;
        RigidBody box = sled.SceneObject.Add<RigidBody>();
        // Without drag the spin isn't slowed, and the raised limit leaves room for the 25 radians
        // per second set below.
        RigidBody ball = World.Ball(new Vector3(-1, 0.02f, -0.5f), 0.02f).SceneObject.Add<RigidBody>(b => (b.AngularDrag, b.MaxAngularVelocity) = (0, 100));
        Step(10, k_step);
        box.Velocity = ball.Velocity = new Vector3(0.5f, 0, 0.05f);
        // 25 * 0.02 = 0.5, the speed along x, so the ball rolls that way from the start instead of
        // slipping. In two seconds it gets from x = -1 to about 0 and stays on the mesh.
        ball.AngularVelocity = new Vector3(0, 0, -25);
        Step(100, k_step);
        Assert.Equal(0.5f, box.Velocity.X, 0.02f);
        Assert.Equal(0, box.Velocity.Y, 0.01f);
        Assert.Equal(0.5f, ball.Velocity.X, 0.03f);
        Assert.Equal(0.02f, ball.Position.Y, 0.001f);
    }
}
