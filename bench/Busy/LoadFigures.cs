using System.Diagnostics;
using Brelun.Core;
using Brelun.Startup;
using Brelun.Xr;
using Platform.Physics;
using Platform.Scene;

namespace Bench.Busy;

/// <summary>What loading a scene of resting toys over another one costs, in frames as a window has them.</summary>
internal static class LoadFigures
{
    private const float k_frame = 1 / 72f;
    private const float k_cell = 0.35f;
    private const int k_framesToSettle = 300;
    private const int k_framesAfter = 30;
    private const int k_rounds = 18;

    internal static void Measure(int toys)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Run(world, 144);
        Stage stage = GameManager.Instance.GetStage()!;
        // Walls would push the toys.
        stage.SetBoundarySize(Vector3.Zero);
        HeapFigures.AddWall(world, new Vector3(0, -0.5f, 0), new Vector3(100, 1, 100));
        int side = (int)MathF.Ceiling(MathF.Sqrt(toys));
        for (int i = 0; i < toys; i++)
            ItemManager.Instance.Spawn((int)HeapFigures.Kinds[i % HeapFigures.Kinds.Length], ItemType.Toys,
                new Vector3(i % side + 5, 0.01f, i / side) * k_cell, Quaternion.Identity, 0);
        Run(world, k_framesToSettle);
        PersistenceManager.Instance.SaveToDisk("scene", stage.SceneObject, null);
        Run(world, 1);

        List<double> longest = [], whole = [];
        for (int round = 0; round < k_rounds; round++)
        {
            stage.LoadStage("scene");
            long start = Stopwatch.GetTimestamp();
            var frames = new List<double>();
            while (!stage.AwaitsChildren)
                frames.Add(Time(() => world.Step(k_frame)));
            while (stage.AwaitsChildren)
                frames.Add(Time(() => world.Step(k_frame)));
            whole.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            for (int i = 0; i < k_framesAfter; i++)
                frames.Add(Time(() => world.Step(k_frame)));
            longest.Add(frames.Max());
        }
        int awake = world.FindAll<RigidBody>().Count(body => !body.IsSleeping);
        Console.WriteLine($"| load a scene of {toys} toys | longest frame {Show(longest)} | stands after {Show(whole)} | {awake} bodies still awake |");
    }

    private static string Show(List<double> times) => $"best {times.Min():0.0} ms, median {times.Order().ElementAt(times.Count / 2):0.0}";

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
