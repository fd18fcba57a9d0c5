/*
 * Times 20 ms of a box pile in the platform's world and, as the baseline, in a bare Jitter2 world.
 * AddFixed and AddToy put each box into both worlds, so a change to one side needs its match on
 * the other. SetUp runs both benchmark methods 300 times, so that timing starts with piles that
 * have already fallen together.
 */
using BenchmarkDotNet.Attributes;
using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Platform.Physics;
using RigidBody = Platform.Physics.RigidBody;
using Solid = Jitter2.Dynamics.RigidBody;
using World = Platform.Scene.World;

namespace Bench;

/// <summary>One engine step of 20 ms for a pile of awake 3 cm boxes, beside the bare solver with the same settings.</summary>
[MemoryDiagnoser]
public class PhysicsPile
{
    private const float k_size = 0.03f;
    /// <summary>
    /// Bare solver units for one unit of the platform's world: a box of 0.03 becomes 0.6. Sizes,
    /// places and gravity on the bare side must all carry this factor.
    /// </summary>
    private const float k_units = 20;

    private readonly List<Solid> m_solids = [];
    private World m_world = null!;
    private Jitter2.World m_bare = null!;

    [Params(200, 1000)]
    public int Toys { get; set; }

    [GlobalSetup]
    public void SetUp()
    {
        m_world = new World();
        m_world.Physics.SetLayersCollide(0, 0);
        m_world.Physics.SleepThreshold = 0;
        m_bare = new Jitter2.World { Gravity = default, SolveMode = SolveMode.Deterministic, AllowDeactivation = false };
        AddFixed(new Vector3(0, -0.5f, 0), new Vector3(4, 1, 4));
        // Each wall is 1 thick and centred 0.65 out, so its inner face stands 0.15 from the
        // middle. Toys start within 0.12 and reach 0.015 further, which clears it.
        foreach (Vector3 side in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
            AddFixed(side * 0.65f + new Vector3(0, 0.5f, 0), new Vector3(1, 2, 1));
        var random = new Random(3);
        for (int i = 0; i < Toys; i++)
            AddToy(new Vector3(random.NextSingle() * 0.24f - 0.12f, 0.03f + i * 0.004f, random.NextSingle() * 0.24f - 0.12f));
        for (int i = 0; i < 300; i++)
        {
            Layer();
            BareSolver();
        }
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        m_world.Dispose();
        m_bare.Dispose();
    }

    [Benchmark]
    public void Layer() => m_world.Step(0.02f);

    [Benchmark(Baseline = true)]
    public void BareSolver()
    {
        const float time = 0.005f;
        // Four parts of 5 ms make up the 20 ms that Layer steps.
        for (int part = 0; part < 4; part++)
        {
            foreach (Solid solid in m_solids)
            {
                ref RigidBodyData data = ref solid.Data;
                // Set before each part, as this world has no gravity of its own: 9.81 * 20 * 0.005
                // adds 0.981 units a second downwards.
                data.DeltaVelocity = new JVector(0, -9.81f * k_units * time, 0);
                // Continuous detection is on only for a toy that would cross more than 0.3 of its
                // size in one part: 0.18 units, so above 36 units a second.
                solid.EnableCcd = data.Velocity.Length() * time > 0.3f * k_size * k_units;
            }
            // The solver uses several threads only above 300 toys: not for 200, but for 1000.
            m_bare.Step(time, Toys > 300);
        }
    }

    private void AddFixed(Vector3 place, Vector3 size)
    {
        AddBox(place, size);
        Solid solid = m_bare.CreateRigidBody();
        solid.AddShape(new BoxShape(JVector.UnsafeFrom(size * k_units)));
        solid.Position = JVector.UnsafeFrom(place * k_units);
        solid.MotionType = MotionType.Static;
    }

    private void AddToy(Vector3 place)
    {
        AddBox(place, new Vector3(k_size)).Add<RigidBody>();
        Solid solid = m_bare.CreateRigidBody();
        solid.AddShape(new BoxShape(k_size * k_units));
        solid.Position = JVector.UnsafeFrom(place * k_units);
        solid.AffectedByGravity = false;
        solid.Friction = 0.6f;
        m_solids.Add(solid);
    }

    private SceneObject AddBox(Vector3 place, Vector3 size)
    {
        SceneObject box = m_world.CreateObject("box");
        box.Transform.Position = place;
        box.Add<BoxCollider>(collider => collider.Size = size);
        return box;
    }
}
