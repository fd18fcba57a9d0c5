/*
 * Times a frame of physics queries, without a world step, against ten panels of 100 box colliders
 * each. SetUp keeps the transforms of the first three panels as hands. Frame shifts those, then
 * alternates 25 rays from one eye point with 25 sphere overlaps at the hands. It returns the
 * number of hits, so that the work has a result that is used.
 */
using BenchmarkDotNet.Attributes;
using Platform.Maths;
using Platform.Physics;

namespace Bench;

/// <summary>A frame of the interface: 1,000 colliders that are only looked for, 300 of them on the move, 50 questions.</summary>
[MemoryDiagnoser]
public class PhysicsQueries
{
    private readonly List<Transform> m_hands = [];
    /// <summary>
    /// Reused by each overlap query, so the benchmark itself allocates no result array.
    /// </summary>
    private readonly Collider?[] m_found = new Collider?[64];
    private World m_world = null!;
    private int m_frame;

    [GlobalSetup]
    public void SetUp()
    {
        m_world = new World();
        var random = new Random(5);
        for (int hand = 0; hand < 3; hand++)
            m_hands.Add(AddPanel(new Vector3(hand - 1, 1, 0.5f)));
        for (int panel = 0; panel < 7; panel++)
            AddPanel(new Vector3(random.NextSingle() * 3 - 1.5f, 1 + random.NextSingle(), 1 + random.NextSingle() * 2));
    }

    [GlobalCleanup]
    public void CleanUp() => m_world.Dispose();

    [Benchmark]
    public int Frame()
    {
        int hits = 0;
        // The sway is added, not set. Over about 63 frames the sine sums to nearly zero, so a hand
        // swings out by about 0.2 and comes back.
        float sway = 0.01f * MathF.Sin(m_frame++ * 0.1f);
        foreach (Transform hand in m_hands)
            hand.LocalPosition += new Vector3(sway, 0, sway);
        for (int i = 0; i < 25; i++)
        {
            Vector3 eye = new(0, 1.5f, -0.3f), target = new(i * 0.1f - 1.2f, 1.2f, 1);
            if (m_world.Physics.Raycast(new Ray(eye, Vector3.Normalize(target - eye)), 5, out _))
                hits++;
            hits += m_world.Physics.OverlapSphere(m_hands[i % 3].Position, 0.02f, m_found);
        }
        return hits;
    }

    private Transform AddPanel(Vector3 place)
    {
        SceneObject panel = m_world.CreateObject("panel");
        panel.Transform.Position = place;
        for (int i = 0; i < 100; i++)
        {
            SceneObject button = m_world.CreateObject("button", panel);
            // Ten buttons a row at a pitch of 0.025; each is 0.02 wide, which leaves gaps of
            // 0.005.
            button.Transform.LocalPosition = new Vector3(i % 10 * 0.025f, i / 10 * 0.025f, 0);
            button.Layer = 5;
            button.Add<BoxCollider>(box => box.Size = new Vector3(0.02f, 0.02f, 0.002f));
        }
        return panel.Transform;
    }
}
