/*
 * Benchmarks the scene without any picture, each case on its own world so that the objects of one
 * don't weigh on another. The worlds are filled once in the setup; the case that makes and
 * destroys objects works in the empty one and leaves it empty again. Idle components against those
 * with a frame hook show what the hook costs.
 */
using BenchmarkDotNet.Attributes;

namespace Bench;

/// <summary>What the scene itself costs: components that do nothing, hooks, new objects and moved ones.</summary>
[MemoryDiagnoser, MinColumn, MedianColumn]
public class KernelBenchmarks
{
    private const float k_frame = 1 / 72f;

    private sealed class Idle : Component;

    private sealed class Counter : Component
    {
        private int m_frames;

        protected override void OnFrame() => m_frames++;
    }

    private readonly World m_empty = new();
    private readonly World m_idle = new();
    private readonly World m_busy = new();
    private readonly World m_moving = new();
    private readonly List<SceneObject> m_made = [];
    private readonly SceneObject[] m_moved = new SceneObject[5000];
    /// <summary>
    /// The root and 99 children make 100 objects. Each tenth child becomes the parent of the next
    /// ten, so the tree is ten levels deep below its root.
    /// </summary>
    private readonly Template m_tree = new("Tree", scope =>
    {
        SceneObject parent = scope.Root;
        for (int i = 1; i < 100; i++)
        {
            SceneObject child = scope.Child("Child", Vector3.UnitX, Quaternion.Identity, parent);
            child.Add<Counter>();
            if (i % 10 == 0)
                parent = child;
        }
    });

    [GlobalSetup]
    public void SetUp()
    {
        for (int i = 0; i < 10_000; i++)
        {
            m_idle.CreateObject("Idle").Add<Idle>();
            m_busy.CreateObject("Busy").Add<Counter>();
        }
        SceneObject root = m_moving.CreateObject("Root");
        // 500 chains of ten under one root: object 10 hangs on the root, 11 on 10, and so on to
        // 19.
        for (int i = 0; i < m_moved.Length; i++)
            m_moved[i] = m_moving.CreateObject("Moved", i % 10 == 0 ? root : m_moved[i - 1]);
    }

    [Benchmark]
    public void EmptyFrame() => m_empty.Step(k_frame);

    [Benchmark]
    public void Frame_10000_idle_components() => m_idle.Step(k_frame);

    [Benchmark]
    public void Frame_10000_frame_hooks() => m_busy.Step(k_frame);

    /// <summary>
    /// Divides the time by fifty, so the figure is for one tree of 100 objects, with a fiftieth of
    /// the step at the end.
    /// </summary>
    [Benchmark(OperationsPerInvoke = 50)]
    public void Instantiate_and_destroy_100_objects()
    {
        for (int i = 0; i < 50; i++)
            m_made.Add(m_empty.Instantiate(m_tree));
        foreach (SceneObject made in m_made)
            made.DestroyNow();
        // The list is used again in the next call, which must not meet destroyed objects.
        m_made.Clear();
        m_empty.Step(k_frame);
    }

    [Benchmark]
    public Vector3 Move_5000_objects_and_read_them()
    {
        Vector3 sum = default;
        // All moves come before the first read, so each position depends on ancestors that have
        // moved, too.
        foreach (SceneObject moved in m_moved)
            moved.Transform.LocalPosition += Vector3.UnitY;
        foreach (SceneObject moved in m_moved)
            sum += moved.Transform.Position;
        // Returned so that the reads can't be optimised away.
        return sum;
    }
}
