/*
 * Builds a large textured model, packs it into an archive, and drops that into the running room
 * four times. Each round measures the time until the model is ready, the longest scene step and
 * the growth of the managed heap, then the same for further copies by model id. A round ends by
 * destroying all models, because the next one expects to find just one. Steps keep the pace of 72
 * a second, but only the work in them is measured.
 */
using System.Diagnostics;
using System.IO.Compression;
using Brelun.Content;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;
using Platform.Rooms;
using Platform.Storage;

namespace Bench;

/// <summary>How long a large model takes from its archive into the room, and what it costs the main thread on the way. Nothing is drawn.</summary>
internal static class ModelFigures
{
    /// <summary>
    /// Ten parts of 224 x 224 squares make 1,003,520 triangles. A texture takes 16 MB of raw
    /// pixels.
    /// </summary>
    private const int k_parts = 10, k_side = 224, k_pictureSide = 2048, k_copies = 10;

    internal static void Measure()
    {
        string folder = Directory.CreateTempSubdirectory("brelun-").FullName;
        using (var data = DataFolder.Open(folder))
            Measure(data);
        Directory.Delete(folder, recursive: true);
    }

    private static void Measure(DataFolder data)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), Data = data, WaitsForBackgroundWork = false });
        world.Room.Network = new MemoryRelay();
        using World.Visit visit = world.Enter();
        Product.Start(world);
        string path = data.PathOf("large.zip");
        File.WriteAllBytes(path, Write(world));
        Console.WriteLine($"{k_parts * k_side * k_side * 2:N0} triangles, {k_parts} textures of {k_pictureSide} x {k_pictureSide}, "
            + $"an archive of {new FileInfo(path).Length >> 20} MB");
        // Sixty frames let the start and the making of the archive die down before the first
        // round.
        RunFor(world, 60);
        for (int round = 1; round <= 4; round++)
        {
            // With another comment it is another file, which the program doesn't know yet.
            using (ZipArchive archive = ZipFile.Open(path, ZipArchiveMode.Update))
                archive.Comment = $"Round {round}";
            Bring(world, path, round);
        }
    }

    private static void Bring(World world, string path, int round)
    {
        // The forced collection comes first and so stays out of the measured time.
        long before = Memory(), start = Stopwatch.GetTimestamp();
        world.DropFile(path, new Vector2(0.5f, 0.4f));
        double longest = RunUntil(world, () => world.FindAll<SketchfabNetworkObject>().Any(model => model.IsReady));
        double time = Stopwatch.GetElapsedTime(start).TotalSeconds;
        // Work that follows after the model is ready may still hold up a frame, so a further sixty
        // count.
        longest = Math.Max(longest, RunFor(world, 60));
        // Throws if a model is left over from the round before.
        SketchfabNetworkObject first = world.FindAll<SketchfabNetworkObject>().Single();
        long one = Memory() - before;
        Console.WriteLine($"round {round}: in the room after {time:0.00} s, longest frame {longest:0.0} ms, {one >> 20} MB");

        // Nine more beside the first, with the same model id.
        for (int i = 1; i < k_copies; i++)
            ItemManager.Instance.Spawn(GameManager.m_sketchfabItemId, ItemType.Internal, new Vector3(i * 0.4f, 1, 2), Quaternion.Identity, 0)!
                .Get<SketchfabNetworkObject>()!.InitializeWith(first.GetModelId());
        start = Stopwatch.GetTimestamp();
        longest = RunUntil(world, () => world.FindAll<SketchfabNetworkObject>().All(model => model.IsReady));
        // The elapsed time is read before the memory, whose collection would otherwise count.
        // Subtraction binds tighter than the shift, so the difference is what becomes MB.
        Console.WriteLine($"  {k_copies - 1} copies after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms, "
            + $"longest frame {longest:0.0} ms, {Memory() - before >> 20} MB together");
        foreach (SketchfabNetworkObject model in world.FindAll<SketchfabNetworkObject>().ToArray())
            model.SceneObject.Destroy();
        // Gives the destroyed models time to go before the next round takes its memory and
        // searches.
        RunFor(world, 60);
    }

    /// <summary>
    /// Returns the longest step in milliseconds, or 0 if the condition holds at once.
    /// </summary>
    private static double RunUntil(World world, Func<bool> isDone)
    {
        double longest = 0;
        while (!isDone())
            longest = Math.Max(longest, Step(world));
        return longest;
    }

    private static double RunFor(World world, int frames) => Enumerable.Range(0, frames).Max(_ => Step(world));

    /// <summary>In the pace of a real program, so that workers get their time.</summary>
    private static double Step(World world)
    {
        long start = Stopwatch.GetTimestamp();
        world.Step(1 / 72f);
        double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // A step of 5 ms leaves 8 ms to sleep. Zero is the least, because Sleep takes -1 as
        // waiting forever and throws on lower values.
        Thread.Sleep(Math.Max((int)(1000 / 72f - time), 0));
        return time;
    }

    /// <summary>
    /// Collects first, so only managed objects still in use count.
    /// </summary>
    private static long Memory() => GC.GetTotalMemory(forceFullCollection: true);

    private static byte[] Write(World world)
    {
        SceneObject whole = world.CreateObject("Large");
        // Five parts to a row, each one unit wide: part 7 is at (2, 0, 1).
        for (int i = 0; i < k_parts; i++)
            world.CreateObject("Part", whole).Add<MeshRenderer>(renderer =>
            {
                renderer.Mesh = Hills(i);
                renderer.Material = new Material(Shading.Lit, Colour.White) { Texture = Clouds(i) };
            }).Transform.LocalPosition = new Vector3(i % 5, 0, i / 5);
        var writer = new GltfWriter();
        writer.Add(whole);
        // The model must come into the room from the archive only.
        whole.DestroyNow();
        return writer.ToArchive();
    }

    /// <summary>
    /// The seed shifts the waves, so each part has a mesh of its own. Heights stay within 9 / 224,
    /// about 0.04.
    /// </summary>
    private static Mesh Hills(int seed)
    {
        var builder = new MeshBuilder();
        for (int z = 0; z <= k_side; z++)
            for (int x = 0; x <= k_side; x++)
                builder.AddVertex(new Vector3(x, MathF.Sin(x * 0.1f + seed) * MathF.Sin(z * 0.13f) * 9, z) / k_side, Vector3.UnitY, new Vector2(x, z) / k_side);
        for (int z = 0; z < k_side; z++)
            for (int x = 0; x < k_side; x++)
            {
                // A row has 225 vertices, so the first square has the corners 0, 225, 226 and 1.
                int at = z * (k_side + 1) + x;
                builder.AddQuad(at, at + k_side + 1, at + k_side + 2, at + 1);
            }
        return builder.ToMesh();
    }

    private static Texture Clouds(int seed)
    {
        byte[] pixels = new byte[k_pictureSide * k_pictureSide * 4];
        var random = new Random(seed);
        for (int i = 0; i < pixels.Length; i += 4)
        {
            float x = i / 4 % k_pictureSide * 0.01f, y = i / 4 / k_pictureSide * 0.01f;
            // From 20 to 225 with the noise of 0 to 5, so the three colours derived from it fit
            // into a byte without wrapping. The noise also keeps the picture from compressing to
            // very little.
            int shade = (int)(120 + 100 * MathF.Sin(x + seed) * MathF.Cos(y + x * 0.3f)) + random.Next(6);
            (pixels[i], pixels[i + 1], pixels[i + 2], pixels[i + 3]) = ((byte)shade, (byte)(shade / 2 + 60), (byte)(255 - shade), 255);
        }
        return new Texture(k_pictureSide, k_pictureSide, pixels);
    }
}
