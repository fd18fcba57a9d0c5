/*
 * Feeds physics with NaN, infinity, enormous, tiny and zero values and checks that stepping goes
 * on and that other objects are undisturbed. The random test draws from one seeded Random:
 * MakeVictim uses it to build the objects and Abuse to spoil them between steps, so a seed fixes
 * the whole sequence of calls. The other tests each set up one extreme by hand: huge or flat
 * meshes, a throwing solver callback, an endless fall, places outside the world and zero scales.
 * Layer pairs are switched on before the objects that need them are added.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

/// <summary>Whatever numbers things are given, the world goes on and what stands beside them stays.</summary>
public sealed class AbuseTests : WorldTest
{
    /// <summary>
    /// A bowl as high as x² + z². The convex and the plain mesh colliders share this one mesh.
    /// </summary>
    private readonly Mesh m_bowl = Shapes.Ground(1, 6, (x, z) => x * x + z * z);

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Numbers_of_every_size_harm_nobody_else(int seed)
    {
        using World.Visit visit = World.Enter();
        // Victims live on layer 1, the witness and its floor on layer 2. Each layer is made to
        // collide with itself, and the pair 1 and 2 is not asked for.
        World.Physics.SetLayersCollide(1, 1);
        World.Physics.SetLayersCollide(2, 2);
        World.Box(new Vector3(-50, -0.5f, 0), new Vector3(4, 1, 4), 2);
        // The floor is 1 high around y = -0.5, so its top is at 0 and a 0.1 box centred at 0.05
        // starts out just resting on it. Any later movement is therefore a disturbance.
        RigidBody witness = World.Box(new Vector3(-50, 0.05f, 0), new Vector3(0.1f), 2).SceneObject.Add<RigidBody>();
        var random = new Random(seed);
        SceneObject[] victims = [.. Enumerable.Range(0, 25).Select(i => MakeVictim(i, random))];
        for (int frame = 0; frame < 60; frame++)
        {
            // Four changes a frame over 60 frames make 240, so a victim is hit about ten times and
            // broken values pile up on one another.
            for (int i = 0; i < 4; i++)
                Abuse(victims[random.Next(victims.Length)], random);
            Step();
            // The floor reaches from z = -2 to 2 and the witness only to 0.05, so a ray at z = 1
            // misses the witness and meets the floor exactly 1 below its start. The mask 1 << 2
            // keeps out victims that were flung here.
            Assert.True(World.Physics.Raycast(new Ray(new Vector3(-50, 1, 1), -Vector3.UnitY), 2, out RayHit hit, 1 << 2));
            Assert.Equal(1, hit.Distance, 1e-3f);
        }
        Assert.True(Vector3.Distance(new Vector3(-50, 0.05f, 0), witness.Transform.Position) < 0.01f, $"{witness.Transform.Position}");
        // Only some victims were given a body; the pattern passes over the rest. Whatever was
        // written to a body, what is read back must be finite.
        foreach (SceneObject victim in victims)
            if (victim.Get<RigidBody>() is { } body)
                Assert.True(body.Position.IsFinite() && body.Velocity.IsFinite(), $"{body.Position} {body.Velocity}");
    }

    /// <summary>As files from the web may hold them.</summary>
    [Theory]
    [InlineData(1e5f)]
    [InlineData(1e9f)]
    [InlineData(1e30f)]
    public void A_mesh_of_boundless_size_is_no_obstacle(float size)
    {
        World.Physics.SetLayersCollide(1, 1);
        // The slope is x / 2 high and so passes through the origin, just where the ball starts.
        // Were the mesh solid, it would be in the way of the fall.
        Mesh mesh = Shapes.Ground(size, 3, (x, _) => x / 2);
        World.Place(Vector3.Zero, 1).Add<MeshCollider>(collider => collider.Mesh = mesh);
        World.Place(Vector3.Zero, 1).Add<MeshCollider>(collider => (collider.Mesh, collider.IsConvex) = (mesh, true));
        RigidBody witness = World.Ball(Vector3.Zero, 0.1f, 1).SceneObject.Add<RigidBody>();
        Step(10, 0.02f);
        // The ray starts 1 m in front of the ball and meets its surface after 0.9 m. It must
        // report the ball, not one of the two huge meshes, and the ball must have fallen.
        Assert.True(World.Physics.Raycast(new Ray(witness.Position - Vector3.UnitZ, Vector3.UnitZ), 10, out RayHit hit));
        Assert.Same(witness.SceneObject, hit.SceneObject);
        Assert.True(witness.Position.Y < 0);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(1, 0, 0)]
    [InlineData(0, 0, 1)]
    [InlineData(1, 1, 1)]
    public void A_mesh_that_is_a_point_or_a_line_still_has_a_body(float x, float y, float z)
    {
        World.Physics.SetLayersCollide(1, 1);
        // The middle vertex lies halfway between the other two, so the triangle has no area. With
        // 0, 0, 0 all three are the same point; the other cases are lines along an axis or a
        // diagonal.
        var mesh = new Mesh("line") { Vertices = [default, new Vector3(x, y, z) / 2, new Vector3(x, y, z)], SubMeshes = [[0, 1, 2]] };
        World.Place(Vector3.Zero, 1).Add<MeshCollider>(collider => (collider.Mesh, collider.IsConvex) = (mesh, true));
        Step(3, 0.02f);
        // The buffer has room for four, so a count of 1 shows that the collider is found and is
        // not reported twice.
        Assert.Equal(1, World.Physics.OverlapSphere(new Vector3(x, y, z) / 2, 0.01f, new Collider?[4]));
        // Near 9000 neighbouring floats are about 0.001 apart, so offsets of at most 0.0001 are
        // rounded away and all three vertices become the same point, even those of the line.
        // Adding it and stepping must simply get through.
        Mesh farOff = new("far") { Vertices = Array.ConvertAll(mesh.Vertices, vertex => vertex * 1e-4f + new Vector3(9000)), SubMeshes = mesh.SubMeshes };
        World.Place(Vector3.Zero, 1).Add<MeshCollider>(collider => (collider.Mesh, collider.IsConvex) = (farOff, true));
        Step(3, 0.02f);
    }

    [Fact]
    public void A_solver_that_fails_does_not_end_the_program()
    {
        RigidBody body = World.Ball(Vector3.Zero, 0.1f, 1).SceneObject.Add<RigidBody>();
        // Kept in a variable because the same delegate has to be taken off again below.
        Jitter2.World.WorldStep fail = delegate { throw new InvalidOperationException("on purpose"); };
        World.Physics.Solver.PreStep += fail;
        Log.Expect("A physics step failed");
        Step(2, 0.02f);
        // Both frames are counted although the physics step threw in each of them.
        Assert.Equal(2, World.Clock.Frame);
        World.Physics.Solver.PreStep -= fail;
        Step(10, 0.02f);
        // With the callback gone the ball falls, so the failures have not left the solver stuck.
        Assert.True(body.Position.Y < 0);
    }

    [Fact]
    public void What_falls_for_ever_comes_to_rest_at_the_end_of_the_world()
    {
        RigidBody body = World.Ball(Vector3.Zero, 0.1f, 1).SceneObject.Add<RigidBody>();
        body.Velocity = new Vector3(0, -900, 0);
        // 600 steps are 12 s. At 900 m/s the ball covers 18 m a step and would pass -500 within 28
        // steps; unhindered it would end below -10,000.
        Step(600, 0.02f);
        Assert.InRange(body.Transform.Position.Y, -500, -450);
        Assert.True(body.IsSleeping);
    }

    [Fact]
    public void What_is_moved_about_beyond_the_world_is_told_of_once()
    {
        using World.Visit visit = World.Enter();
        BoxCollider box = World.Box(default, Vector3.One);
        for (int i = 0; i < 20; i++)
        {
            // Each frame writes a new far place, except frame 10, which writes one within the
            // world.
            box.Transform.Position = new Vector3(i == 10 ? 5 : 20_000 + i, 0, 0);
            // Up to frame 9 nothing is at x = 5. From frame 10 on the box is hit there, also after
            // its transform has left again: the collider stays at its last good place.
            Assert.Equal(i >= 10, World.Physics.Raycast(new Ray(new Vector3(5, 5, 0), -Vector3.UnitY), 9, out _));
        }
        // One line for frames 0 to 9 and one for 11 to 19. The good place in between makes the
        // next bad one worth telling again.
        Assert.Equal(2, Log.Count("broken number"));
    }

    [Fact]
    public void What_is_flattened_to_nothing_comes_back()
    {
        World.Physics.SetLayersCollide(1, 1);
        // Each thing gets its own Random(1) and so the same draws: either all five have a body or
        // none has.
        SceneObject[] things = [.. Enumerable.Range(0, 5).Select(i => MakeVictim(i, new Random(1)))];
        // No size at all, then no height only, then full size again. The steps in between let
        // physics take up each scale before the next is set.
        foreach (Vector3 flat in (Vector3[])[default, new(1, 0, 1), Vector3.One])
        {
            foreach (SceneObject thing in things)
                thing.Transform.LocalScale = flat;
            Step(3);
        }
        // The ray is set off from the middle for the bowl's sake: at x = 0.1 and height 0.1 it
        // crosses the surface near z = 0.3, as 0.01 + 0.09 = 0.1, where at height 0 it would only
        // graze the bottom.
        Assert.All(things, thing => Assert.True(World.Physics.Raycast(new Ray(thing.Transform.Position + new Vector3(0.1f, 0.1f, -5), Vector3.UnitZ), 10, out _)));
    }

    /// <summary>
    /// The index picks both the kind of collider and the column, and i / 5 the row, so 25 victims
    /// form a 5 by 5 grid with one kind to each column.
    /// </summary>
    private SceneObject MakeVictim(int i, Random random)
    {
        SceneObject thing = World.Place(new Vector3(i % 5, i / 5, 0), 1);
        switch (i % 5)
        {
            case 0: thing.Add<BoxCollider>(); break;
            case 1: thing.Add<SphereCollider>(); break;
            case 2: thing.Add<CapsuleCollider>(); break;
            case 3: thing.Add<MeshCollider>(c => (c.Mesh, c.IsConvex) = (m_bowl, true)); break;
            case 4: thing.Add<MeshCollider>(c => c.Mesh = m_bowl); break;
        }
        // Two in three get a body, and one in four of those is kinematic. The second number is
        // drawn only when a body is added, so the draws that follow depend on it.
        if (random.Next(3) > 0)
            thing.Add<RigidBody>(body => body.IsKinematic = random.Next(4) == 0);
        // The wheel sits on a child object, which is why Abuse looks for it with GetBelow.
        if (random.Next(5) == 0)
            World.CreateObject("wheel", thing).Add<WheelCollider>();
        return thing;
    }

    /// <summary>
    /// Makes one random change to a victim. A case whose guard fails, such as a box size on a
    /// sphere, does nothing. Cases 3, 4 and 16 put back sound values, so that recovery is tried as
    /// well as damage.
    /// </summary>
    private static void Abuse(SceneObject thing, Random random)
    {
        RigidBody? body = thing.Get<RigidBody>();
        switch (random.Next(18))
        {
            case 0: thing.Transform.Position = Any(); break;
            case 1: thing.Transform.LocalScale = Any(); break;
            case 2: thing.Transform.LocalRotation = new Quaternion(Any(), Number()); break;
            case 3: thing.Transform.SetPose(new Vector3(random.Next(5), random.Next(5), 0), Quaternion.Identity); break;
            case 4: thing.Transform.LocalScale = Vector3.One; break;
            case 5 when thing.Get<BoxCollider>() is { } box: (box.Size, box.Center) = (Any(), Any()); break;
            case 6 when thing.Get<SphereCollider>() is { } ball: ball.Radius = Number(); break;
            case 7 when thing.Get<CapsuleCollider>() is { } pill: (pill.Radius, pill.Height) = (Number(), Number()); break;
            // Each victim got a collider in MakeVictim and nothing here removes it, so the lookup
            // finds one.
            case 8: thing.Get<Collider>()!.Material = new PhysicMaterial { Bounciness = Number(), DynamicFriction = Number(), StaticFriction = Number() }; break;
            case 9 when body is not null: (body.Velocity, body.AngularVelocity) = (Any(), Any()); break;
            case 10 when body is not null: body.AddForceAt(Any(), Any(), (ForceMode)random.Next(4)); break;
            case 11 when body is not null: body.AddTorque(Any(), (ForceMode)random.Next(4)); break;
            case 12 when body is not null: (body.Mass, body.InertiaTensor, body.CenterOfMass) = (Number(), Any(), Any()); break;
            case 13 when body is not null: (body.Drag, body.AngularDrag, body.MaxAngularVelocity) = (Number(), Number(), Number()); break;
            case 14 when body is not null: body.MovePosition(Any()); body.MoveRotation(new Quaternion(Any(), Number())); break;
            case 15 when body is not null: body.IsKinematic = !body.IsKinematic; break;
            case 16 when body is not null: body.ResetCenterOfMass(); body.ResetInertiaTensor(); body.Mass = 1; break;
            case 17 when thing.GetBelow<WheelCollider>() is { } wheel:
                (wheel.Radius, wheel.Mass, wheel.SuspensionDistance, wheel.Spring, wheel.Damper) = (Number(), Number(), Number(), Number(), Number());
                (wheel.MotorTorque, wheel.BrakeTorque, wheel.SteerAngle, wheel.TargetPosition) = (Number(), Number(), Number(), Number());
                wheel.Center = Any();
                break;
        }

        // Three separate draws: all are finite in about 58 of 100 vectors, (10/12)³, and the
        // others mix good and broken components.
        Vector3 Any() => new(Number(), Number(), Number());

        // NaN, negative infinity, zero and the largest float come up once in twelve each. Four in
        // twelve are ordinary values from -5 to 5. The last four are plus or minus a power of ten
        // from -38 to 38, since the upper bound of Next is exclusive; 1e38 still fits a float.
        float Number() => random.Next(12) switch
        {
            0 => float.NaN,
            1 => float.NegativeInfinity,
            2 => 0,
            3 => float.MaxValue,
            < 8 => (random.NextSingle() - 0.5f) * 10,
            _ => (random.Next(2) * 2 - 1) * MathF.Pow(10, random.Next(-38, 39)),
        };
    }
}
