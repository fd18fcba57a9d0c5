/*
 * Measures what it costs to draw a crowd in which each object has moved since the last picture.
 * Fill sets up a camera and a grid of objects that share one mesh and a few materials; Measure
 * draws some pictures unrecorded, then moves the crowd and times each drawing. It also reports the
 * bytes allocated per picture on this thread.
 */
using System.Diagnostics;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;

namespace Bench.Drawing;

/// <summary>
/// What 2,000 moving objects of 20 materials cost the main thread for each picture. The picture is tiny and each object
/// a single triangle, so that a software renderer's own work hardly counts.
/// </summary>
internal static class CrowdFigures
{
    private const int k_objects = 2000, k_materials = 20, k_pictures = 400;

    internal static void Measure()
    {
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 16, Height = 16 });
        using var world = new World();
        SceneObject[] crowd = Fill(world);
        // Pictures to warm up: compiling and the first uploads shouldn't count.
        for (int i = 0; i < 50; i++)
            view.Draw(world);

        var times = new double[k_pictures];
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < k_pictures; i++)
        {
            // The moves come before the clock starts, so their time isn't counted, but anything
            // they allocate is.
            foreach (SceneObject member in crowd)
                member.Transform.LocalPosition += new Vector3(0, 0.0001f, 0);
            long start = Stopwatch.GetTimestamp();
            view.Draw(world);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        Array.Sort(times);
        // Index 380 of 400 sorted times: one picture in twenty takes at least this long.
        Console.WriteLine($"{k_objects} objects, {k_materials} materials: median {times[k_pictures / 2]:0.00} ms, "
            + $"slowest of 20 {times[k_pictures * 19 / 20]:0.00} ms, {allocated / k_pictures} bytes a picture");
    }

    private static SceneObject[] Fill(World world)
    {
        world.CreateObject("Camera").Add<Camera>();
        var materials = new Material[k_materials];
        // Hues go from 0 to 0.95 in steps of 0.05. A hue of 1 would be the same red as 0.
        for (int i = 0; i < k_materials; i++)
            materials[i] = new Material(Shading.Lit, Colour.FromHsv((float)i / k_materials, 0.6f, 0.9f));
        var triangle = new Mesh
        {
            Vertices = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX],
            SubMeshes = [[0, 1, 2]],
        };
        var crowd = new SceneObject[k_objects];
        for (int i = 0; i < k_objects; i++)
        {
            SceneObject member = crowd[i] = world.CreateObject("Member");
            // 50 columns and 40 rows, halved with the rest of the vector: x from -12.5 to 12, y
            // from -10 to 9.5, all at a depth of 30.
            member.Transform.LocalPosition = new Vector3(i % 50 - 25, i / 50 - 20, 60) * 0.5f;
            member.Transform.LocalScale = new Vector3(0.2f);
            member.Add<MeshRenderer>(renderer =>
            {
                renderer.Mesh = triangle;
                // Neighbours have different materials, and each material serves 100 objects. The
                // loop has a single i, so this must run before i moves on.
                renderer.Material = materials[i % k_materials];
            });
        }
        return crowd;
    }
}
