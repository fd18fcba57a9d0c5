/*
 * Lets a walled heap of toys fall, copies its bodies into a bare Jitter world and times the same
 * 20 ms step in both. Measure first records the steps of the empty world, then calls Fill, waits
 * for the heap to come down and calls Copy. After that it alternates between the full world's step
 * and the private Step, which imitates it on the copy. The copy is made once, so from then on the
 * two heaps move independently. AddWall and Kinds also serve the other scenes of this namespace.
 */
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Sharing;
using Brelun.Startup;
using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Platform.Maths;
using Platform.Physics;
using RigidBody = Platform.Physics.RigidBody;
using Solid = Jitter2.Dynamics.RigidBody;
using ThreadPool = Jitter2.Parallelization.ThreadPool;
using World = Platform.Scene.World;

namespace Bench.Busy;

/// <summary>
/// A frame of 20 ms for a heap of toys that never sleep, and the same bodies with the same settings on the bare solver.
/// The two take turns and have the same threads.
/// </summary>
internal static class HeapFigures
{
    private const float k_step = 0.02f;
    private const int k_stepsToFall = 200;
    private const int k_layers = 6;

    /// <summary>Room for the largest toy however it is turned.</summary>
    private const float k_cell = 0.32f;

    internal static ToysItems[] Kinds { get; } =
        [ToysItems.FlyingCar, ToysItems.SoccerBall, ToysItems.Horse, ToysItems.PickupTruck, ToysItems.Biplane, ToysItems.SoccerCar, ToysItems.BlueDragon];

    internal static void Measure(int toys, int rounds)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Run(100, k_step);
        // Taken before Fill, since the same world is used for the heap afterwards.
        var empty = new Figures();
        for (int i = 0; i < rounds; i++)
            empty.Add(() => world.Step(k_step));
        Fill(world, toys);
        world.Run(k_stepsToFall, k_step);
        using Jitter2.World bare = Copy(world, out List<Solid> solids);
        Figures ours = new(), theirs = new();
        for (int i = 0; i < rounds; i++)
        {
            ours.Add(() => world.Step(k_step));
            theirs.Add(() => Step(bare, solids, world.Physics.UsesThreads));
        }
        // Several wheels share the body above them, so Distinct counts a car with four wheels
        // once.
        int cars = world.FindAll<WheelCollider>().Select(wheel => wheel.SceneObject.GetAbove<RigidBody>()).Distinct().Count();
        Console.WriteLine($"| 20 ms step, {toys} awake toys in a heap ({solids.Sum(solid => solid.Shapes.Count)} shapes, {cars} on wheels) | {ours}; "
            + $"without toys {empty.Best:0.00} | bare solver {theirs} | ratio {ours.RatioTo(theirs):0.00} |");
    }

    private static void Fill(World world, int toys)
    {
        world.Physics.SleepThreshold = 0;
        world.Find<StageBoundary>()!.SceneObject.IsActive = false;
        // Cells along one edge of a square layer. 300 toys give the root of 50, rounded up to 8;
        // with 64 toys in a layer the heap then has five layers, the last one partly filled.
        int side = (int)MathF.Ceiling(MathF.Sqrt(toys / (float)k_layers));
        float half = side * k_cell / 2;
        var middle = new Vector3(0, 0, 20);
        AddWall(world, middle - new Vector3(0, 0.5f, 0), new Vector3(half * 4, 1, half * 4));
        // Each wall is 1 thick and its middle is half + 0.5 away, so its inner face lies exactly
        // at the edge of the cells. The extra 1 in its length closes the corners.
        foreach (Vector3 way in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
            AddWall(world, middle + way * (half + 0.5f) + new Vector3(0, 2, 0), new Vector3(1 + MathF.Abs(way.Z) * half * 2, 4, 1 + MathF.Abs(way.X) * half * 2));
        // A fixed seed turns the toys the same way in each run, which keeps runs comparable.
        var random = new Random(3);
        for (int i = 0; i < toys; i++)
        {
            // Column, layer and row come from one index: with a side of 8, toy 75 is in column 3,
            // layer 1 and row 1. The 0.5 puts it in the middle of its cell.
            Vector3 place = middle - new Vector3(half, 0, half) + new Vector3(i % side + 0.5f, i / (side * side) + 0.6f, i / side % side + 0.5f) * k_cell;
            Quaternion turn = Rotation.FromEuler(random.Next(360), random.Next(360), 0);
            ItemManager.Instance.Spawn((int)Kinds[i % Kinds.Length], ItemType.Toys, place, turn, 0)!.Get<Interactible>()!.SetIsLockedLocal(false);
        }
    }

    internal static void AddWall(World world, Vector3 place, Vector3 size)
    {
        SceneObject wall = world.CreateObject("Wall");
        wall.Transform.Position = place;
        wall.Layer = Layers.StaticObj;
        wall.Add<BoxCollider>(box => box.Size = size);
    }

    private static Jitter2.World Copy(World world, out List<Solid> solids)
    {
        var bare = new Jitter2.World
        {
            Gravity = default,
            SolveMode = SolveMode.Deterministic,
            AllowDeactivation = false,
            SolverIterations = world.Physics.Solver.SolverIterations,
            ThreadModel = world.Physics.Solver.ThreadModel,
        };
        solids = [];
        foreach (Solid original in world.Physics.Solver.RigidBodies)
        {
            // Bodies without shapes can't touch anything. Kinematic ones are left out too, so the
            // copy holds only static and dynamic bodies.
            if (original.Shapes.Count == 0 || original.MotionType == MotionType.Kinematic)
                continue;
            Solid copy = bare.CreateRigidBody();
            // Preserve leaves the mass alone while shapes are added; dynamic bodies get theirs
            // below, once all their shapes are there.
            foreach (SolidPart part in original.Shapes.Cast<SolidPart>())
                copy.AddShape(new TransformedShape(part.OriginalShape, part.Translation, part.Transformation), MassInertiaUpdateMode.Preserve);
            (copy.Position, copy.Orientation, copy.MotionType) = (original.Position, original.Orientation, original.MotionType);
            // Static bodies are finished here. They stay out of the list, so Step doesn't push
            // them and Measure doesn't count their shapes.
            if (original.MotionType != MotionType.Dynamic)
                continue;
            // The tag has to hold the platform's body, because the mass is read from it and not
            // from the solver.
            var body = (RigidBody)original.Tag!;
            copy.SetMassInertia(body.Mass);
            (copy.Velocity, copy.AngularVelocity, copy.Damping, copy.Friction) = (original.Velocity, original.AngularVelocity, original.Damping, 0.5f);
            // Step gives the bodies their downward push itself; gravity from the solver would come
            // on top of it.
            copy.AffectedByGravity = false;
            solids.Add(copy);
        }
        return bare;
    }

    private static void Step(Jitter2.World bare, List<Solid> solids, bool usesThreads)
    {
        const int parts = 4;
        const float time = k_step / parts;
        for (int part = 0; part < parts; part++)
        {
            // Four parts of 0.005 s make up the step. Each sets a change of speed of -9.81 * 20 *
            // 0.005 = -0.981 again before the solver runs.
            foreach (Solid solid in solids)
                solid.Data.DeltaVelocity = new JVector(0, -9.81f * 20 * time, 0);
            bare.Step(time, usesThreads);
        }
        // Idle workers would otherwise go on taking processor time during the other world's turn,
        // which is timed next.
        if (usesThreads)
            ThreadPool.Instance.PauseWorkers();
    }
}
