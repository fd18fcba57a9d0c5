/*
 * Scans a ball mesh into a voxel volume while a started world keeps stepping, and prints the total
 * time, the processor time and the frame times. Measure first lets the world settle, then prepares
 * the ball and a volume with one frame added, and starts the scan with an End as callback. It then
 * steps at 72 frames a second at most, until End was told and the volume's chunks are ready.
 */
using System.Diagnostics;
using Brelun.Startup;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;

namespace Bench.Voxels;

/// <summary>A model of 100,000 triangles becomes one of 101^3 voxels, its inside filled, while the scene goes on.</summary>
internal static class ScanFigures
{
    /// <summary>
    /// 224 rings of 224 quads with two triangles each make 100,352 triangles.
    /// </summary>
    private const int k_budget = 101 * 101 * 101, k_rings = 224;

    internal static void Measure()
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        for (int i = 0; i < 200; i++)
            world.Step(1 / 72f);
        SceneObject thing = world.CreateObject("Thing");
        thing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (MakeBall(), new Material(Shading.Lit, Colour.White)));
        VoxelVolume volume = world.Instantiate(VoxelTemplates.Model).Get<VoxelVolume>()!;
        volume.AddFrame(0);
        var end = new End();
        // Processor time covers all threads of the process, so the difference can exceed the time
        // that passes.
        TimeSpan busy = Process.GetCurrentProcess().TotalProcessorTime;
        List<double> frames = [];
        long start = Stopwatch.GetTimestamp();
        new SceneObjectVoxelScanner().Scan(thing, k_budget, false, 1, true, Colour.White, false, volume, true, end);
        double first = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // The end of the scan isn't enough, since chunks may still have operations in process.
        while (!end.IsReached || !volume.GetCurrentFrame().AllChunksReadyAndNoOperationsInProcess)
        {
            long frame = Stopwatch.GetTimestamp();
            world.Step(1 / 72f);
            frames.Add(Stopwatch.GetElapsedTime(frame).TotalMilliseconds);
            // Sleeps for what is left of 13.9 ms: 8.9 ms after a step of 5 ms, nothing after one
            // of 20 ms.
            Thread.Sleep(TimeSpan.FromMilliseconds(Math.Max(0, 1000 / 72f - frames[^1])));
        }
        int set = volume.GetCurrentFrame().VoxelArray!.Take(volume.Size.Count).Count(voxel => voxel.Active);
        Console.WriteLine($"| {thing.Get<MeshRenderer>()!.Mesh!.TriangleCount} triangles into {volume.Size.X} x {volume.Size.Y} x {volume.Size.Z}, {set} voxels set | "
            + $"{Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s, of processors {(Process.GetCurrentProcess().TotalProcessorTime - busy).TotalSeconds:0.0} s, "
            + $"first call {first:0.0} ms, frames: median {frames.Order().ElementAt(frames.Count / 2):0.0} ms, longest {frames.Max():0.0} ms |");
    }

    private static Mesh MakeBall()
    {
        List<Vector3> vertices = [];
        List<int> indices = [];
        for (int ring = 0; ring <= k_rings; ring++)
            for (int i = 0; i <= k_rings; i++)
            {
                (float height, float around) = (MathF.PI * ring / k_rings, 2 * MathF.PI * i / k_rings);
                vertices.Add(new Vector3(MathF.Sin(height) * MathF.Cos(around), MathF.Cos(height), MathF.Sin(height) * MathF.Sin(around)) * 0.5f);
                // Points of the last ring and the last column only close the quads before them and
                // start none of their own.
                if (ring == k_rings || i == k_rings)
                    continue;
                // A ring has 225 points, so ring 1 with i = 2 gives at = 227 and below = 452.
                int at = ring * (k_rings + 1) + i, below = at + k_rings + 1;
                indices.AddRange([at, at + 1, below, below, at + 1, below + 1]);
            }
        return new Mesh("Ball") { SubMeshes = [[.. indices]], Vertices = [.. vertices] };
    }

    private sealed class End : I_VoxelScannerCallback
    {
        internal bool IsReached { get; private set; }
        public void ScanComplete() => IsReached = true;
        public void ProgressUpdate(float progress) { }
    }
}
