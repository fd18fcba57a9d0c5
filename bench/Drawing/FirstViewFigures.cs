using System.Diagnostics;
using System.Numerics;
using Brelun.Startup;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Driver;
using Platform.Maths;
using Platform.Scene;
using Platform.Storage;

namespace Bench.Drawing;

/// <summary>Frames a second of the furnished room with both hands raised and toys on the table, at 1280 x 720.</summary>
internal static class FirstViewFigures
{
    private const int k_pictures = 200;

    internal static void Measure()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        string shipped = Path.Combine(AppContext.BaseDirectory, "shipped");
        ShippedRecords.Build(templates, shipped);
        using var world = new World(new WorldOptions { Templates = templates, Shipped = new ShippedFiles(shipped) });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Xr.Rig.Head = new Pose(new Vector3(0, 1.6f, 0), Rotation.FromEuler(20, 0, 0));
        world.Xr.Rig.Left.IsRaised = true;
        // Through the first windows, to the toys of the first scene and the main menu.
        var script = new ScriptSource(["until 60 Yes", "click Yes", "until 10 /Stage/VoxelVolume", "wait 1", "click Next", "click Next", "click Next", "until 30 /Stage/Horse", "wait 4"]);
        var driver = new ScriptDriver(world, script, TextWriter.Null, Product.FindCommands());
        for (; !driver.IsDone; world.Step(1 / 72f))
            driver.Advance();

        using var view = new GameView(new WindowOptions { IsHeadless = true });
        var steps = new double[k_pictures];
        var pictures = new double[k_pictures];
        TimeSpan work = default;
        for (int i = -20; i < k_pictures; i++)
        {
            long start = Stopwatch.GetTimestamp();
            world.Step(1 / 72f);
            long stepped = Stopwatch.GetTimestamp();
            view.Draw(world);
            if (i < 0)
            {
                work = Environment.CpuUsage.TotalTime;
                continue;
            }
            steps[i] = Stopwatch.GetElapsedTime(start, stepped).TotalMilliseconds;
            pictures[i] = Stopwatch.GetElapsedTime(stepped).TotalMilliseconds;
        }
        work = Environment.CpuUsage.TotalTime - work;
        view.Screenshot(world, "first-view.png");
        Array.Sort(steps);
        Array.Sort(pictures);
        Console.WriteLine($"first view: a scene frame {steps[k_pictures / 2]:0.00} ms, a picture {pictures[k_pictures / 2]:0.0} ms (median; a tenth below {pictures[k_pictures / 10]:0.0}), {work.TotalMilliseconds / k_pictures:0} ms of all cores' work, see first-view.png");
    }
}
