/*
 * Measures pages in two ways. First a page is made, drawn twice and destroyed, round after round;
 * the difference between its first and second frame is what its appearance costs. Then the scene
 * step alone is timed before and after a number of inactive pages are added, without drawing. Both
 * use medians, so single slow frames hardly count.
 */
using System.Diagnostics;
using Brelun.Startup;
using Desktop.Graphics;
using Desktop.Window;

namespace Bench.Drawing;

/// <summary>How much longer the frame takes in which a full page appears, and all frames while pages are hidden.</summary>
internal static class PageFigures
{
    private const int k_rounds = 40, k_hiddenPages = 20, k_frames = 500;

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates() });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        using var view = new GameView(new WindowOptions { IsHeadless = true });
        // A hundred frames go by untimed, so that work of the start doesn't fall into the first
        // round.
        for (int i = 0; i < 100; i++)
            Frame();

        List<double> making = [], frames = [], nextFrames = [];
        for (int i = 0; i < k_rounds; i++)
        {
            SceneObject page = null!;
            making.Add(Time(() => page = Open()));
            frames.Add(Time(Frame));
            // The page still stands there in this frame, so it serves as the measure for the one
            // before.
            nextFrames.Add(Time(Frame));
            // An untimed frame follows, which keeps what the removal costs out of the next round.
            page.DestroyNow();
            Frame();
        }
        Console.WriteLine($"a page of 60 widgets: made in {Median(making):0.00} ms, "
            + $"its first frame takes {Median(frames) - Median(nextFrames):0.00} ms more than the next");

        // Must be taken before the hidden pages are made, which stay until the world ends.
        double before = StepTime();
        for (int i = 0; i < k_hiddenPages; i++)
            Open().SetActive(false);
        Console.WriteLine($"a scene frame {before * 1000:0} us, with {k_hiddenPages} hidden pages {StepTime() * 1000:0} us");

        SceneObject Open()
        {
            SceneObject page = world.Instantiate(TextBench.s_page);
            // Half a metre from the head along the world's Z axis, whichever way the head is
            // turned.
            page.Transform.Position = world.Xr.Rig.Head.Position + Vector3.UnitZ / 2;
            return page;
        }

        void Frame()
        {
            world.Step(1 / 72f);
            view.Draw(world);
        }

        double StepTime()
        {
            var times = new List<double>();
            for (int i = 0; i < k_frames; i++)
                times.Add(Time(() => world.Step(1 / 72f)));
            return Median(times);
        }
    }

    private static double Time(Action action)
    {
        long start = Stopwatch.GetTimestamp();
        action();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    /// <summary>
    /// For an even count this is the upper of the two middle values: index 20 of 40.
    /// </summary>
    private static double Median(List<double> values) => values.Order().ElementAt(values.Count / 2);
}
