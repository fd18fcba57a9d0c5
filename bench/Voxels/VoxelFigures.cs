/*
 * Measures meshing, editing and a whole large model, and prints rows of a table. Measure times the
 * meshing cases in turn, then runs EditFigures, then MeasureModel, which starts a world of its
 * own. Print puts a best time beside that of a plain copy of as many voxels. Milliseconds is the
 * clock for all of it, and for EditFigures too.
 */
using System.Diagnostics;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Bench.Voxels;

/// <summary>
/// `voxels`: the best of many rounds that take turns, so that other work on the machine spoils none of them alone.
/// </summary>
internal static class VoxelFigures
{
    private const int k_rounds = 400;

    internal static void Measure()
    {
        Voxel[] painted = TestVoxels.Make(30, (x, y, z) => y < 12 + 6 * Math.Sin(x * 0.3) * Math.Cos(z * 0.25), (x, y, z) => x / 3 + y / 2 + z / 3);
        Voxel[] hills = TestVoxels.Make(62, (x, y, z) => y < 30 + 12 * Math.Sin(x * 0.15) * Math.Cos(z * 0.11), (_, y, _) => y / 12);
        Voxel[] ball = TestVoxels.Make(30, TestVoxels.IsInBall(30), (_, y, _) => y / 8);
        Measure(
            ("greedy mesh, painted 30^3 chunk", painted.Length, () => Mesh(painted, 30, MeshingMode.Greedy)),
            ("greedy mesh, 62^3 hills in 4 colours", hills.Length, () => Mesh(hills, 62, MeshingMode.Greedy)),
            ("marching style, 30^3 ball", ball.Length, () => Mesh(ball, 30, MeshingMode.Marching)),
            ("smooth style, 30^3 ball", ball.Length, () => Mesh(ball, 30, MeshingMode.Smooth)));
        EditFigures.Measure();
        MeasureModel();
    }

    private static void Measure(params (string Name, int Voxels, Action Work)[] cases)
    {
        var best = new double[cases.Length];
        // Starts at the largest value so that the first round's time replaces it.
        Array.Fill(best, double.MaxValue);
        for (int round = 0; round < k_rounds; round++)
            for (int i = 0; i < cases.Length; i++)
                best[i] = Math.Min(best[i], Milliseconds(cases[i].Work));
        for (int i = 0; i < cases.Length; i++)
            Print(cases[i].Name, best[i], cases[i].Voxels);
    }

    private static void Print(string name, double milliseconds, int voxels)
    {
        var (from, to) = (new Voxel[voxels], new Voxel[voxels]);
        // The copy is timed here, in rounds of its own: 2 ms beside a copy of 0.05 ms prints as 40
        // x.
        double copy = Enumerable.Range(0, k_rounds).Min(_ => Milliseconds(() => from.CopyTo(to, 0)));
        Console.WriteLine($"| {name} | {milliseconds:0.00} ms | {milliseconds / copy:0} x a copy of the same bytes |");
    }

    private static void Mesh(Voxel[] voxels, int side, MeshingMode mode)
    {
        var size = new VoxelGrid(side, side, side);
        new GenMeshJob
        {
            Voxels = voxels,
            ModelSize = size,
            Offset = new VoxelPoint(0, 0, 0),
            Size = size,
            VoxelSize = 0.01f,
            SelfShadeIntensity = 0.2f,
            Mode = mode,
        }.Execute();
    }

    /// <summary>The largest new model: all of it meshed, and the longest main-thread frame of a stroke.</summary>
    private static void MeasureModel()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        using var world = new World(new WorldOptions { Templates = templates, WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        for (int i = 0; i < 72; i++)
            world.Step(1 / 72f);
        var model = ItemManager.Instance.Spawn((int)InternalItems.VoxelVolume, ItemType.Internal, Vector3.Zero, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!;
        VoxelVolume volume = model.GetVoxelVolume();
        volume.UpdateCurrentFrameSize(90, 90, 90, clearData: true);
        model.SetMaxChunkSize(32);
        volume.AddFrame(0);
        volume.m_collisionMode = CollisionMode.None;
        // The voxels go straight into the array of the frame just added, so this comes after the
        // size and the frame are set, and before the volume is marked as initialised and its
        // chunks are created.
        TestVoxels.Make(90, TestVoxels.IsInBall(90), (x, y, z) => x / 9 + y / 7 + z / 8).CopyTo(volume.GetCurrentFrame().VoxelArray!, 0);
        volume.MarkAsInitialized();
        volume.CreateChunks(onlyAllocate: false);
        // The best of 60 rounds; 729,000 is 90^3, the number of voxels in the copy beside it.
        Print("whole 90^3 model, all cores", Enumerable.Range(0, 60).Min(_ => Milliseconds(() => volume.UpdateAllChunks(immediate: true))), 729_000);

        model.StartedEditing();
        var brush = new TestBrush();
        // Ends as the least of the strokes' worst frames: strokes whose longest frames took 9, 7
        // and 8 ms give 7. A hitch from elsewhere that hits one stroke therefore doesn't decide
        // the figure. It starts at the largest value so that the first stroke replaces it.
        double longest = double.MaxValue;
        long allocated = GC.GetTotalAllocatedBytes(precise: true);
        for (int stroke = 0; stroke < 5; stroke++)
        {
            double worst = 0;
            for (int frame = 0; frame < 60; frame++)
                worst = Math.Max(worst, Milliseconds(() =>
                {
                    // Each frame queues four equal brush marks, and the time covers queueing,
                    // applying and the world's step. Within a stroke the marks move along x from
                    // 15 to 74, and each stroke lies 10 further in y, from 20 to 60.
                    VoxelPendingOperationQueue queue = volume.GetNewPendingOperationsQueue(8);
                    for (int i = 0; i < 4; i++)
                        queue.ApplyBrush(new Colour(1, 0, 0), new Vector3(15 + frame, 20 + stroke * 10, 45), brush, 0.4f, Rotation.FromEuler(20, 30, 40), 0.125f, 1);
                    volume.ApplyPendingOperationQueue(queue);
                    world.Step(1 / 72f);
                }));
            longest = Math.Min(longest, worst);
        }
        // The difference covers all threads, and the 5 * 60 = 300 frames share it: 3,072,000 bytes
        // print as 10 KB.
        allocated = GC.GetTotalAllocatedBytes(precise: true) - allocated;
        Console.WriteLine($"| longest main-thread frame of a stroke in that model | {longest:0.0} ms, {allocated / 300 / 1024} KB allocated | |");
    }

    internal static double Milliseconds(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
