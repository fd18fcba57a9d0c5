/*
 * Times the main thread's frames in one world that gets fuller: first the bare room, then with
 * GIFs on show, then while a text label grows and is resized. Measure puts these phases in order,
 * and each one goes through Run, whose sorted times Report turns into a median and a maximum.
 * Later phases still contain what the earlier ones placed, so their figures have to be read
 * against the ones before.
 */
using System.Diagnostics;
using Brelun.Content;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;
using Platform.Rooms;
using Tests.Shared;

namespace Bench;

/// <summary>What GIFs and texts cost the main thread in a frame, drawing not counted.</summary>
internal static class ContentFigures
{
    private const int k_gifs = 24, k_frames = 500;
    private const string k_letters = "The quick brown fox jumps over the lazy dog. Zwölf Boxkämpfer jagen Viktor quer über den großen Sylter Deich.\n";

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        world.Room.Network = new MemoryRelay();
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Run(world, 200);
        Report("the room alone", Run(world, k_frames));

        // Rows of six, 0.3 apart. The division i / 6 is a whole number, so GIF 13 is at x = 0.3
        // and y = 1.6.
        for (int i = 0; i < k_gifs; i++)
            Place($"/files/{i}.gif", MakeGif((byte)i), new Vector3(i % 6 * 0.3f, 1 + i / 6 * 0.3f, 2));
        Run(world, 300);
        Console.WriteLine($"{world.FindAll<ImageNetworkObject>().Count(image => image.ModelIsReady)} GIFs of 500 x 500 "
            + $"hold {world.FindAll<ImageNetworkObject>().Sum(image => image.GetMemoryUse()) >> 20} MB");
        Report($"with {k_gifs} GIFs", Run(world, k_frames));

        var text = ItemManager.Instance.Spawn(GameManager.m_textLabelItemId, ItemType.Internal, Vector3.Zero, Quaternion.Identity, 0)!.Get<TextNetworkObject>()!;
        // One copy of the letters has only 110 characters, too few for the 200 frames; the slice
        // would throw without the second copy.
        Report("typing 200 letters into a text", Run(world, 200, i => text.SetText((k_letters + k_letters)[..(i + 1)])));
        Report("moving its size slider", Run(world, 200, i => text.SetSize(0.01f + i * 0.0005f)));
    }

    private static void Place(string address, byte[] file, Vector3 place)
    {
        // The file is put into the cache under the hash of its address before the item is given
        // that address, as no server stands behind it.
        PersistentFileCacheManager.Instance.GetWebCache().SaveByteArrayToPersistentModels(file, GameUtils.GetSHA256(address), "img.gif");
        ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal, place, Quaternion.Identity, 0)!.Get<ImageNetworkObject>()!.InitializeWith(address);
    }

    private static byte[] MakeGif(byte first)
    {
        var sketch = new GifSketch(500, 500);
        // Each file starts at another value, so no two are alike: number 5 runs from 5 to 104.
        for (int i = 0; i < 100; i++)
            sketch.Add((byte)((first + i) % 127), 4);
        return sketch.ToFile();
    }

    private static double[] Run(World world, int frames, Action<int>? before = null)
    {
        double[] times = new double[frames];
        for (int i = 0; i < frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            // Called after the clock has started, so the change to the text counts as part of the
            // frame.
            before?.Invoke(i);
            world.Step(1 / 72f);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            // As a program does: its workers go on meanwhile.
            Thread.Sleep(Math.Max((int)(1000 / 72f - times[i]), 0));
        }
        // Report relies on this order: it takes the middle element as the median and the last as
        // the slowest. Which frame took how long is lost here.
        Array.Sort(times);
        return times;
    }

    private static void Report(string what, double[] times) =>
        Console.WriteLine($"{what}: {times[times.Length / 2]:0.00} ms a frame, the slowest {times[^1]:0.00}");
}
