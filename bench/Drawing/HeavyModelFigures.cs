/*
 * Measures what a frame costs, scene step plus picture, before, during and after a heavy model
 * arrives. A ball is built in code, written out as a glTF file and destroyed again, so that the
 * first series of frames has no model in it. The import then runs while frames go on, and its
 * callback ends the waiting loop. The last series comes after some seconds of steps without
 * pictures.
 */
using System.Diagnostics;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models;
using Platform.Models.Gltf;

namespace Bench.Drawing;

/// <summary>A ball of a million triangles arrives from its file and stands there 80 pixels wide.</summary>
internal static class HeavyModelFigures
{
    /// <summary>
    /// 708 x 708 squares of two triangles each make 1,002,528 triangles.
    /// </summary>
    private const int k_side = 708, k_pictures = 100;

    /// <summary>Seconds for coarser shapes to be found.</summary>
    private const int k_patience = 8;

    internal static void Measure()
    {
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 1280, Height = 720 });
        using var world = new World(new WorldOptions { WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        world.CreateObject("Camera").Add<Camera>();
        world.Data.Write("ball.glb", Write(world));
        SceneObject? model = null;
        Place place = world.CreateObject("Place").Add<Place>();
        place.Transform.LocalPosition = new Vector3(0, 0, 18);
        // The median: of 100 sorted times, the one at index 50. A few slow frames at the start
        // don't move it.
        double empty = Enumerable.Range(0, k_pictures).Select(_ => Draw(world, view)).Order().ElementAt(k_pictures / 2), longest = 0;
        ModelImport.Begin(place, world.Data.PathOf("ball.glb"), (made, _) => model = made);
        // The callback above sets the model, so frames must go on here for the import to finish.
        while (model is null)
            longest = Math.Max(longest, Draw(world, view));
        // Unsorted, because only the longest of these counts: the first frames with the model
        // belong to its arrival.
        double[] first = [.. Enumerable.Range(0, k_pictures).Select(_ => Draw(world, view))];
        for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < k_patience; Thread.Sleep(10))
            world.Step(1 / 72f);
        double[] later = [.. Enumerable.Range(0, k_pictures).Select(_ => Draw(world, view)).Order()];
        view.Screenshot(world, "artifacts/heavy.png");
        Console.WriteLine($"a million triangles, 80 pixels wide: frames take {empty:0.0} ms without them, {later[k_pictures / 2]:0.0} with them; "
            + $"longest while they come {Math.Max(longest, first.Max()):0} ms");
    }

    private static double Draw(World world, GameView view)
    {
        long start = Stopwatch.GetTimestamp();
        world.Step(1 / 72f);
        view.Draw(world);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private static byte[] Write(World world)
    {
        SceneObject ball = world.CreateObject("Ball");
        ball.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Ball(), new Material(Shading.Lit, Colour.White)));
        var writer = new GltfWriter();
        writer.Add(ball);
        // Gone at once, or the frames without the model would show this ball.
        ball.DestroyNow();
        return writer.ToBytes();
    }

    private static Mesh Ball()
    {
        var builder = new MeshBuilder();
        // The last column repeats the places of the first, and so each row has k_side + 1 vertices
        // and the quads need no wrap-around.
        for (int i = 0; i <= k_side; i++)
            for (int j = 0; j <= k_side; j++)
            {
                (float down, float round) = (MathF.PI * i / k_side, MathF.Tau * j / k_side);
                Vector3 way = new(MathF.Sin(down) * MathF.Cos(round), MathF.Cos(down), MathF.Sin(down) * MathF.Sin(round));
                // The radius runs from 0.96 to 1.04, while the normal stays that of a smooth ball.
                builder.AddVertex(way * (1 + 0.04f * MathF.Sin(9 * down) * MathF.Sin(11 * round)), way);
            }
        for (int i = 0; i < k_side; i++)
            for (int j = 0; j < k_side; j++)
            {
                int at = i * (k_side + 1) + j;
                // The corners go round the square: the first has 0, 1, 710 and 709, with 709
                // vertices to a row.
                builder.AddQuad(at, at + 1, at + k_side + 2, at + k_side + 1);
            }
        return builder.ToMesh();
    }

    private sealed class Place : Component;
}
