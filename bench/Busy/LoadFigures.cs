/*
 * Saves a settled scene of toys once and then loads it over itself again and again, timing each
 * frame. Measure follows a load through the stage's AwaitsChildren, which first has to become true
 * and then false again. For each round it keeps the longest frame and the time until the stage
 * stood. The bodies still awake are counted once, after the last round.
 */
using System.Diagnostics;
using Brelun.Sharing;
using Brelun.Startup;
using Platform.Physics;

namespace Bench.Busy;

/// <summary>What loading a scene of resting toys over another one costs, in frames as a window has them.</summary>
internal static class LoadFigures
{
    private const float k_frame = 1 / 72f;
    private const int k_framesToSettle = 300;
    private const int k_framesAfter = 30;
    private const int k_rounds = 18;

    internal static void Measure(int toys)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Run(144);
        BusyScene.SpreadToys(world, toys);
        world.Run(k_framesToSettle);
        Stage stage = GameManager.Instance.GetStage()!;
        PersistenceManager.Instance.SaveToDisk("scene", stage.SceneObject, null);
        world.Run(1);

        List<double> longest = [], whole = [];
        for (int round = 0; round < k_rounds; round++)
        {
            stage.LoadStage("scene");
            long start = Stopwatch.GetTimestamp();
            var frames = new List<double>();
            // The load doesn't have to begin within LoadStage. Without this first loop the next
            // one could end at once and the round would measure nothing.
            while (!stage.AwaitsChildren)
                frames.Add(Time(() => world.Step(k_frame)));
            while (stage.AwaitsChildren)
                frames.Add(Time(() => world.Step(k_frame)));
            whole.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // These frames can still raise the longest one, as work may follow the load, but the
            // whole time was taken before them.
            for (int i = 0; i < k_framesAfter; i++)
                frames.Add(Time(() => world.Step(k_frame)));
            longest.Add(frames.Max());
        }
        int awake = world.FindAll<RigidBody>().Count(body => !body.IsSleeping);
        Console.WriteLine(
            $"| load a scene of {toys} toys | longest frame {BusyScene.Show(longest)} "
            + $"| stands after {BusyScene.Show(whole)} | {awake} bodies still awake |");
    }

    private static double Time(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
