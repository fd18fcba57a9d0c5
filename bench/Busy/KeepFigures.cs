using System.Diagnostics;
using Brelun.Core;
using Brelun.Sharing;
using Brelun.Startup;
using Brelun.VoxelEngine;
using Bench.Voxels;
using Platform.Maths;

namespace Bench.Busy;

/// <summary>
/// What it costs that a scene of toys and ten voxel figures is written while somebody draws in one of these: the longest frame
/// in the seconds before, and in those in which it happens.
/// </summary>
internal static class KeepFigures
{
    private const float k_frame = 1 / 72f;
    private const int k_between = 20 * 72, k_seconds = 3 * 72, k_rounds = 10, k_figures = 10, k_side = 64;

    internal static void Measure(int toys)
    {
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        world.Run(2);
        BusyScene.SpreadToys(world, toys);
        VoxelVolumeController[] figures = [.. Enumerable.Range(0, k_figures).Select(MakeFigure)];
        figures[0].StartedEditing();
        // The copies begin every twenty seconds after the start.
        world.Run(k_between - k_seconds - (int)(world.Clock.Time / k_frame) % k_between);

        List<double> before = [], during = [];
        for (int round = 0; round < k_rounds; round++)
        {
            before.Add(Longest(world, figures[0]));
            during.Add(Longest(world, figures[0]));
            world.Run(k_between - 2 * k_seconds);
        }
        Console.WriteLine($"| {toys} toys and {k_figures} figures | longest frame {BusyScene.Show(before)} | while they are written {BusyScene.Show(during)} |");
    }

    private static double Longest(World world, VoxelVolumeController figure)
    {
        double longest = 0;
        for (int i = 0; i < k_seconds; i++)
        {
            VoxelPendingOperationQueue queue = figure.GetVoxelVolume().GetNewPendingOperationsQueue(1);
            queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(i % k_side, i / k_side, 1));
            figure.GetVoxelVolume().ApplyPendingOperationQueue(queue);
            long start = Stopwatch.GetTimestamp();
            world.Step(k_frame);
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // As in a window, where other threads have the rest of the time.
            Thread.Sleep(2);
        }
        return longest;
    }

    private static VoxelVolumeController MakeFigure(int number)
    {
        var figure = ItemManager.Instance.Spawn((int)InternalItems.VoxelVolume, ItemType.Internal, new Vector3(-number, 1, 2), Quaternion.Identity, 0)!
            .Get<VoxelVolumeController>()!;
        VoxelVolume volume = figure.GetVoxelVolume();
        volume.UpdateCurrentFrameSize(k_side, k_side, k_side, clearData: true);
        figure.SetMaxChunkSize(32);
        volume.AddFrame(0);
        TestVoxels.Make(k_side, TestVoxels.IsInBall(k_side), (x, y, z) => x / 9 + y / 7 + z / 8).CopyTo(volume.GetCurrentFrame().VoxelArray!, 0);
        volume.MarkAsInitialized();
        volume.CreateChunks(onlyAllocate: false);
        return figure;
    }
}
