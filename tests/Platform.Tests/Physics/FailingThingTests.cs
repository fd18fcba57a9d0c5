/*
 * Makes single colliders fail or puts them at an extreme in the middle of a simulation, and checks
 * that the other bodies still fall and land. FaultyCollider hands the solver a FaultyShape that
 * looks back at it, so setting Fails on the collider makes the shape throw during the next steps.
 * The world has to take such a thing out and log it once, and witnesses elsewhere show that
 * stepping went on.
 */
using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>One thing that can't be worked out never stops all the others.</summary>
public sealed class FailingThingTests : WorldTest
{
    public FailingThingTests() => World.Physics.SetLayersCollide(1, 1);

    /// <summary>Many are worked out by several threads.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(700, false)]
    [InlineData(1, true)]
    [InlineData(700, true)]
    public void What_makes_a_step_fail_is_left_out_and_everything_else_goes_on(int others, bool meetsBall)
    {
        // A long strip that carries the row of balls, which reaches up to x = 699 in the larger
        // cases. Its top is at height 0.
        World.Box(new Vector3(350, -0.5f, 3), new Vector3(1000, 1, 1), 1);
        FaultyCollider faulty = World.Place(default, 1).Add<FaultyCollider>();
        // A ball or a box inside the faulty shape, so that the failure is met with either kind of
        // partner.
        if (meetsBall)
            World.Ball(new Vector3(0, 0.5f, 0), 0.1f, 1).SceneObject.Add<RigidBody>();
        else
            World.Box(new Vector3(0, 0.5f, 0), new Vector3(0.1f), 1).SceneObject.Add<RigidBody>();
        RigidBody[] bodies = [.. Enumerable.Range(0, others).Select(i => World.Ball(new Vector3(i, 2, 3), 0.1f, 1).SceneObject.Add<RigidBody>())];
        // Two steps with a working shape come first, so that the failure strikes a pair already
        // known to the solver.
        Step(2, 0.02f);
        faulty.Fails = true;
        Step(100, 0.02f);
        Log.Expect("is left out of physics");
        // One entry in a hundred steps: after the first failure the thing must not be asked again.
        Assert.Equal(1, Log.Count("is left out of physics"));
        // Resting balls have their centres at 0.1. Some of them start inside the faulty shape and
        // must still reach the floor once it is out.
        Assert.All(bodies, body => Assert.InRange(body.Transform.Position.Y, 0.05f, 0.15f));
    }

    [Fact]
    public void No_mesh_is_too_deep_to_fall_on_or_to_look_at()
    {
        MeshCollider model = World.Place(default, 1).Add<MeshCollider>(collider => collider.Mesh = DeepMesh.Make());
        for (int i = 0; i < 20; i++)
            World.Ball(new Vector3(i * 0.05f - 0.9f, 1.2f, 0.5f), 0.1f, 1).SceneObject.Add<RigidBody>();
        // Stands apart from the mesh with nothing below it. Two seconds of free fall take it far
        // under -5, unless the steps stop.
        RigidBody witness = World.Ball(new Vector3(5, 1, 5), 0.1f, 1).SceneObject.Add<RigidBody>();
        Step(100, 0.02f);
        Assert.True(witness.Transform.Position.Y < -5);
        // Tried from both sides, as a triangle is hit only from its front and either side may be
        // the one that faces the ray.
        Assert.True(model.Raycast(new Ray(new Vector3(1, 0.5f, 0.5f), -Vector3.UnitX), 9, out _)
            || model.Raycast(new Ray(new Vector3(-2, 0.5f, 0.5f), Vector3.UnitX), 9, out _));
        Assert.InRange(model.ClosestPoint(new Vector3(0, 0.5f, 0.5f)).X, -1e-3f, 0);
    }

    private sealed class FaultyCollider : Collider
    {
        internal bool Fails { get; set; }

        private protected override RigidBodyShape MakeShape(Vector3 scale) => new FaultyShape(this);
    }

    /// <summary>
    /// Acts as a cube from -5 to 5 until its collider is told to fail.
    /// </summary>
    private sealed class FaultyShape(FaultyCollider collider) : RigidBodyShape
    {
        public override void SupportMap(in JVector direction, out JVector result)
        {
            // Read anew at each call, so the failure comes out of the middle of the solver's work
            // and not while the shape is made.
            if (collider.Fails)
                throw new InvalidOperationException("on purpose");
            result = new JVector(direction.X > 0 ? 5 : -5, direction.Y > 0 ? 5 : -5, direction.Z > 0 ? 5 : -5);
        }

        public override void GetCenter(out JVector point) => point = default;
    }
}
