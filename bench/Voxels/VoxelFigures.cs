using System.Diagnostics;
using System.Numerics;
using Brelun.Core;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Scene;

namespace Bench.Voxels;

/// <summary>
/// `voxels`: the best of many rounds that take turns, so that other work on the machine spoils none of them alone.
/// </summary>
internal static class VoxelFigures
{
    private const int k_rounds = 400;
    private static readonly Colour32[] s_colours = [new(214, 90, 74), new(238, 143, 66), new(116, 176, 92), new(71, 102, 189)];

    internal static void Measure()
    {
        Voxel[] painted = Make(30, (x, y, z) => y < 12 + 6 * Math.Sin(x * 0.3) * Math.Cos(z * 0.25), (x, y, z) => x / 3 + y / 2 + z / 3);
        Voxel[] hills = Make(62, (x, y, z) => y < 30 + 12 * Math.Sin(x * 0.15) * Math.Cos(z * 0.11), (_, y, _) => y / 12);
        Voxel[] ball = Make(30, IsInBall(30), (_, y, _) => y / 8);
        Measure(
            ("greedy mesh, painted 30^3 chunk", painted.Length, () => Mesh(painted, 30, MeshingMode.Greedy)),
            ("greedy mesh, 62^3 hills in 4 colours", hills.Length, () => Mesh(hills, 62, MeshingMode.Greedy)),
            ("marching style, 30^3 ball", ball.Length, () => Mesh(ball, 30, MeshingMode.Marching)),
            ("smooth style, 30^3 ball", ball.Length, () => Mesh(ball, 30, MeshingMode.Smooth)));
        MeasureStroke();
        MeasureModel();
    }

    private static void Measure(params (string Name, int Voxels, Action Work)[] cases)
    {
        var best = new double[cases.Length];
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

    /// <summary>A turned ball of 14,000 voxels drawn through a model, on one thread.</summary>
    private static void MeasureStroke()
    {
        var size = new VoxelGrid(90, 90, 90);
        var voxels = new Voxel[size.Count];
        var brush = new Brush();
        var queue = new VoxelPendingOperationQueue(40);
        for (int i = 0; i < 40; i++)
            queue.ApplyBrush(new Colour(1, 0, 0), new Vector3(20 + i, 40, 40), brush, 1, Rotation.FromEuler(20, 30, 40), 0.125f, 1);
        var job = new ApplyBatchOperationsJob(voxels, size, queue, new DirtyChunks(size, new VoxelGrid(30, 30, 30)));
        double best = Enumerable.Range(0, 40).Min(_ =>
        {
            Array.Clear(voxels);
            return Milliseconds(() => job.Apply(0, size.Z));
        });
        double updates = 40 * 8.0 * brush.GetBrushVoxels().Count(voxel => voxel.Active);
        Console.WriteLine($"| edits, one core | {updates / best / 1000:0} million corner updates a second | |");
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
        Make(90, IsInBall(90), (x, y, z) => x / 9 + y / 7 + z / 8).CopyTo(volume.GetCurrentFrame().VoxelArray!, 0);
        volume.MarkAsInitialized();
        volume.CreateChunks(onlyAllocate: false);
        Print("whole 90^3 model, all cores", Enumerable.Range(0, 60).Min(_ => Milliseconds(() => volume.UpdateAllChunks(immediate: true))), 729_000);

        model.StartedEditing();
        var brush = new Brush();
        double longest = double.MaxValue;
        for (int stroke = 0; stroke < 5; stroke++)
        {
            double worst = 0;
            for (int frame = 0; frame < 60; frame++)
                worst = Math.Max(worst, Milliseconds(() =>
                {
                    VoxelPendingOperationQueue queue = volume.GetNewPendingOperationsQueue(8);
                    for (int i = 0; i < 4; i++)
                        queue.ApplyBrush(new Colour(1, 0, 0), new Vector3(15 + frame, 20 + stroke * 10, 45), brush, 0.4f, Rotation.FromEuler(20, 30, 40), 0.125f, 1);
                    volume.ApplyPendingOperationQueue(queue);
                    world.Step(1 / 72f);
                }));
            longest = Math.Min(longest, worst);
        }
        Console.WriteLine($"| longest main-thread frame of a stroke in that model | {longest:0.0} ms | |");
    }

    private static double Milliseconds(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private static Func<int, int, int, bool> IsInBall(int side) =>
        (x, y, z) => Vector3.Distance(new Vector3(x, y, z), new Vector3((side - 1) / 2f)) < side / 2f - 1;

    private static Voxel[] Make(int side, Func<int, int, int, bool> isSolid, Func<int, int, int, int> colour)
    {
        var voxels = new Voxel[side * side * side];
        for (int i = 0; i < voxels.Length; i++)
        {
            (int x, int y, int z) = (i % side, i / side % side, i / side / side);
            if (isSolid(x, y, z))
                voxels[i] = Voxel.Solid(s_colours[colour(x, y, z) & 3]);
        }
        return voxels;
    }

    private sealed class Brush : I_VoxelBrush
    {
        private readonly Voxel[] m_voxels = Make(30, IsInBall(30), (_, _, _) => 0);

        public Voxel[] GetBrushVoxels() => m_voxels;
        public VoxelPoint GetBrushSize() => new(30, 30, 30);
        public ColorBlendMode GetBlendMode() => ColorBlendMode.MULTIPLY;
    }
}
