/*
 * Drops files into a running room and reports the three longest frames after each drop, with the
 * scene and the picture apart. Frames run by wall clock for a fixed number of seconds, but their
 * cost is the processor time of the main thread. The room is measured alone first, for comparison.
 * Nothing is removed between drops, so later files are measured on top of earlier ones.
 */
using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Bench.Drawing;
using Brelun.Core;
using Brelun.Startup;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Rooms;
using Platform.Scene;
using Platform.Storage;

namespace Bench;

/// <summary>
/// How long large files that are dropped hold up the program, and what it takes of the machine's memory with them. Those of a folder come
/// together. Processor time counts: others may use the machine, too.
/// </summary>
internal static class DropFigures
{
    /// <summary>
    /// On Linux, clock 3 of clock_gettime counts the processor time of the calling thread. Waiting
    /// and work on other threads don't count.
    /// </summary>
    private const int k_mainThread = 3, k_seconds = 40;

    internal static void Measure(string[] files)
    {
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 1280, Height = 720 });
        view.Rehearse();
        string folder = Directory.CreateTempSubdirectory("brelun-").FullName;
        using DataFolder data = DataFolder.Open(folder);
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), Data = data, WaitsForBackgroundWork = false });
        world.Room.Network = new MemoryRelay();
        using World.Visit visit = world.Enter();
        Product.Start(world);
        FirstScene.Play(world, "until 60 No", "click No", "until 10 Home");
        Report("the room alone", Run(world, view, 4));
        foreach (string file in files)
        {
            // All files directly in a folder are dropped before the next frame runs; those in
            // folders below it are not.
            foreach (string dropped in Directory.Exists(file) ? Directory.GetFiles(file) : [file])
                world.DropFile(Path.GetFullPath(dropped), new Vector2(0.5f, 0.4f));
            Report(Path.GetFileName(file), Run(world, view, k_seconds));
        }
        Directory.Delete(folder, recursive: true);
    }

    private static List<(double Step, double Draw)> Run(World world, GameView view, double seconds)
    {
        var times = new List<(double, double)>();
        for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < seconds;)
        {
            double before = Now();
            world.Step(1 / 72f);
            double between = Now();
            view.Refresh(world);
            times.Add((between - before, Now() - between));
            // Leaves time to background threads; it falls outside both measured spans.
            Thread.Sleep(5);
        }
        return times;
    }

    private static void Report(string what, List<(double Step, double Draw)> times)
    {
        // Ordered by the sum, but shown apart: "12 + 3" is 12 ms of scene and 3 ms of picture.
        IEnumerable<string> longest = times.OrderByDescending(static time => time.Step + time.Draw).Take(3).Select(static time => $"{time.Step:0} + {time.Draw:0}");
        Console.WriteLine($"{what}: the longest of {times.Count} frames took {string.Join(", ", longest)} ms (scene + picture); {ReadMemory() >> 20} MB");
    }

    private static long ReadMemory()
    {
        using Process own = Process.GetCurrentProcess();
        // What the whole process has in physical memory, native memory included, not only the
        // managed heap.
        return own.WorkingSet64;
    }

    private static double Now()
    {
        _ = clock_gettime(k_mainThread, out Time time);
        // In milliseconds: 2 seconds and 500,000 nanoseconds give 2000.5.
        return time.Seconds * 1000.0 + time.Nanoseconds / 1e6;
    }

    [DllImport("libc")]
    private static extern int clock_gettime(int clock, out Time time);

    /// <summary>
    /// Filled by libc, so order and size of the two fields must match its timespec on a 64-bit
    /// system.
    /// </summary>
    private readonly record struct Time(long Seconds, long Nanoseconds);
}
