/*
 * Compares moving bodies with results that can be worked out by hand: free fall, a settled stack,
 * bounces, and a fast ball against a thin wall. Each of these tests builds its scene from Toy,
 * Floor or the World helpers and steps at 50 steps a second. The last test instead runs the same
 * heap in two worlds of its own and demands identical positions.
 */
using System.Numerics;
using Platform.Physics;

namespace Platform.Tests.Physics;

public class FallingTests : WorldTest
{
    private const float k_step = 0.02f;

    public FallingTests() => World.Physics.SetLayersCollide(0, 0);

    private RigidBody Toy(Vector3 position, float size) => World.Box(position, new Vector3(size)).SceneObject.Add<RigidBody>();

    private void Floor() => World.Box(new Vector3(0, -0.5f, 0), new Vector3(10, 1, 10));

    [Fact]
    public void Free_fall_follows_the_formula()
    {
        RigidBody toy = Toy(new Vector3(0, 10, 0), 0.1f);
        Step(50, k_step);
        Assert.Equal(-9.81f, toy.Velocity.Y, 1e-3f);
        // After one second 5.095 is expected. Adding gravity once a step before moving would fall
        // 5.003 instead of 4.905 and miss the tolerance.
        Assert.Equal(10 - 9.81f / 2, toy.Transform.Position.Y, 0.03f);
        Assert.Equal(toy.Position, toy.Transform.Position);
    }

    [Fact]
    public void Five_small_boxes_stay_stacked_and_fall_asleep()
    {
        Floor();
        var stack = new RigidBody[5];
        // Centres are 0.031 apart for boxes of 0.03, so gaps of 1 mm have to close first. The
        // heights expected below are without them.
        for (int i = 0; i < 5; i++)
            stack[i] = Toy(new Vector3(0, 0.015f + i * 0.031f, 0), 0.03f);
        Step(200, k_step);
        for (int i = 0; i < 5; i++)
            Assert.Equal(0.015f + i * 0.03f, stack[i].Transform.Position.Y, 0.003f);
        Assert.All(stack, toy => Assert.True(toy.IsSleeping));
    }

    [Theory]
    [InlineData(CollisionQuality.Discrete)]
    [InlineData(CollisionQuality.Continuous)]
    public void A_ball_bounces_as_high_as_its_material_says(CollisionQuality quality)
    {
        Floor();
        // With the maximum the floor's own material can't lower the bounce.
        var rubber = new PhysicMaterial { Bounciness = 0.7f, BounceCombine = CombineMode.Maximum };
        SphereCollider ball = World.Ball(new Vector3(0, 0.52f, 0), 0.02f);
        ball.Material = rubber;
        RigidBody body = ball.SceneObject.Add<RigidBody>(b => (b.CollisionQuality, b.Drag) = (quality, 0));
        var tops = new List<float>();
        float before = 0;
        for (int i = 0; i < 150; i++)
        {
            Step(1, k_step);
            // The top of a bounce is where the upward speed turns to zero or below. The first fall
            // has no upward speed before it and isn't counted.
            if (before > 0 && body.Velocity.Y <= 0)
                tops.Add(body.Position.Y - 0.02f);
            before = body.Velocity.Y;
        }
        // The bottom of the ball falls 0.5. Speed is kept by 0.7, so height by 0.49: 0.245 first,
        // then 0.120.
        Assert.Equal(0.245f, tops[0], 0.02f);
        Assert.Equal(0.120f, tops[1], 0.02f);
    }

    [Fact]
    public void A_fast_small_ball_does_not_pass_a_thin_wall()
    {
        World.Box(new Vector3(0, 0, 1), new Vector3(1, 1, 0.01f));
        SphereCollider ball = World.Ball(default, 0.005f);
        // 0.4 a step is forty times the wall's thickness, so places looked at only once a step
        // would jump from 0.8 to 1.2.
        RigidBody body = ball.SceneObject.Add<RigidBody>(b => (b.UsesGravity, b.Velocity) = (false, new Vector3(0, 0, 20)));
        float farthest = 0;
        for (int i = 0; i < 50; i++)
        {
            Step(1, k_step);
            farthest = MathF.Max(farthest, body.Position.Z);
        }
        // The wall begins at 0.995, and a ball of radius 0.005 should stop with its centre near
        // 0.99.
        Assert.InRange(farthest, 0.98f, 0.996f);
    }

    /// <summary>More than the solver takes on one thread, and on a mesh, which finds its own contacts.</summary>
    [Fact]
    public void A_large_heap_falls_the_same_way_each_time() => Assert.Equal(Heap(), Heap());

    /// <summary>
    /// Uses a world of its own, disposed at the end, so that neither run can leave anything behind
    /// for the other. The positions are taken out before that.
    /// </summary>
    private static Vector3[] Heap()
    {
        using var world = new World();
        world.Physics.SetLayersCollide(0, 0);
        world.Place(default).Add<MeshCollider>(ground => ground.Mesh = Shapes.Ground(4, 60, (x, z) => 0.1f * (x * x + z * z)));
        // Layers of eight by eight, 0.12 apart: five full ones and 30 boxes on top, which slide
        // together in the bowl.
        RigidBody[] boxes = [.. Enumerable.Range(0, 350).Select(i =>
            world.Box(new Vector3(i % 8 * 0.09f, 0.1f + i / 64 * 0.12f, i / 8 % 8 * 0.09f), new Vector3(0.08f)).SceneObject.Add<RigidBody>())];
        for (int i = 0; i < 40; i++)
            world.Step(0.02f);
        return Array.ConvertAll(boxes, box => box.Position);
    }
}
