/*
 * Brings the program to its first playable scene and measures frames and pictures there. Open
 * builds the world and uses Play to click through the first windows by script; the caller gets the
 * world and has to dispose of it. Measure then takes that world and a view, steps and draws in
 * turn, and prints the medians.
 */
using System.Diagnostics;
using Brelun.Startup;
using Desktop.Graphics;
using Platform.Driver;
using Platform.Maths;
using Platform.Storage;

namespace Bench.Drawing;

/// <summary>The program as it stands when its first windows have been left for the toys on the table.</summary>
internal static class FirstScene
{
    private const int k_pictures = 200, k_before = 20;

    internal static World Open()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        string shipped = Path.Combine(AppContext.BaseDirectory, "shipped");
        // The records have to be written to the folder before the world is given its files from
        // there.
        ShippedRecords.Build(templates, shipped);
        var world = new World(new WorldOptions { Templates = templates, Shipped = new ShippedFiles(shipped) });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Xr.Rig.Head = new Pose(new Vector3(0, 1.6f, 0), Rotation.FromEuler(20, 0, 0));
        world.Xr.Rig.Left.IsRaised = true;
        // The script names windows and objects as the program shows them, so a changed label or
        // path there needs a change here.
        Play(world, "until 60 Yes", "click Yes", "until 10 /Stage/VoxelVolume", "wait 1", "click Next", "click Next", "click Next", "until 30 /Stage/Horse", "wait 4");
        return world;
    }

    internal static void Play(World world, params string[] lines)
    {
        var driver = new ScriptDriver(world, new ScriptSource(lines), TextWriter.Null, Product.FindCommands());
        // The world steps after each advance, so what a line has caused can take effect before the
        // driver looks again.
        for (; !driver.IsDone; world.Step(1 / 72f))
            driver.Advance();
    }

    /// <summary>Times of frames and of their pictures. The last picture is kept beside the figures.</summary>
    internal static void Measure(World world, GameView view, string name, Action<int>? beforeFrame = null)
    {
        var steps = new double[k_pictures];
        var pictures = new double[k_pictures];
        TimeSpan work = default;
        // The 20 rounds below zero only warm up. The callback still sees them, as it counts from 0
        // to 219.
        for (int i = -k_before; i < k_pictures; i++)
        {
            beforeFrame?.Invoke(i + k_before);
            long start = Stopwatch.GetTimestamp();
            world.Step(1 / 72f);
            long stepped = Stopwatch.GetTimestamp();
            view.Draw(world);
            // Each warm-up round overwrites the start value, so the one that remains was read just
            // before the first counted frame.
            if (i < 0)
            {
                work = Environment.CpuUsage.TotalTime;
                continue;
            }
            steps[i] = Stopwatch.GetElapsedTime(start, stepped).TotalMilliseconds;
            pictures[i] = Stopwatch.GetElapsedTime(stepped).TotalMilliseconds;
        }
        work = Environment.CpuUsage.TotalTime - work;
        // Name gives the bare folder name, so the path stays relative: "first scene" becomes
        // artifacts/first-scene.png.
        string file = Path.Combine(Directory.CreateDirectory("artifacts").Name, name.Replace(' ', '-') + ".png");
        view.Screenshot(world, file);
        // Frames and pictures are sorted separately, so the two medians needn't come from the same
        // round.
        Array.Sort(steps);
        Array.Sort(pictures);
        Console.WriteLine($"{name}: a scene frame {steps[k_pictures / 2]:0.00} ms, a picture {pictures[k_pictures / 2]:0.0} ms (median; "
            + $"a tenth below {pictures[k_pictures / 10]:0.0}), {work.TotalMilliseconds / k_pictures:0} ms of all cores' work, see {file}");
    }
}
