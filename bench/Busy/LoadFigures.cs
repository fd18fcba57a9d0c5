using System.Diagnostics;
using Brelun.Core;
using Brelun.Startup;
using Brelun.Xr;
using Platform.Scene;

namespace Bench.Busy;

/// <summary>What loading a scene of toys costs: all of it, and the longest frame while it goes on.</summary>
internal static class LoadFigures
{
    private const float k_frame = 1 / 72f;
    private const float k_cell = 0.35f;
    private const int k_rounds = 6;

    internal static void Measure(int toys)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Run(world, 144);
        world.Find<StageBoundary>()!.SceneObject.IsActive = false;
        HeapFigures.AddWall(world, new Vector3(0, -0.5f, 0), new Vector3(100, 1, 100));
        Stage stage = GameManager.Instance.GetStage()!;
        int side = (int)MathF.Ceiling(MathF.Sqrt(toys));
        for (int i = 0; i < toys; i++)
            ItemManager.Instance.Spawn((int)HeapFigures.Kinds[i % HeapFigures.Kinds.Length], ItemType.Toys, new Vector3(i % side + 5, 0.01f, i / side) * k_cell, Quaternion.Identity, 0);
        Run(world, 4);
        PersistenceManager.Instance.SaveToDisk("scene", stage.SceneObject, null);
        for (int round = 0; round < k_rounds; round++)
        {
            stage.LoadStage("scene");
            var frames = new List<double>();
            for (int i = 0; i < 100; i++)
                frames.Add(Time(() => world.Step(k_frame)));
            Console.WriteLine($"longest frame {frames.Max():0.0} ms, longer than 16 ms together {frames.Where(time => time > 16).Sum():0} ms");
        }
    }

    private static double Time(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private static void Run(World world, int frames)
    {
        for (int i = 0; i < frames; i++)
            world.Step(k_frame);
    }
}
