/*
 * Times each kind of voxel edit alone and prints how many million voxels it updates in a second.
 * Measure lists the kinds, each with the volume it starts from, the operation to queue and the
 * number of updates one step counts for. UpdatesASecond queues the steps once, then runs the same
 * queue in 40 rounds on a fresh copy of the start volume and keeps the best time.
 */
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Bench.Voxels;

/// <summary>Every kind of edit, on one thread, in a painted model of 90^3 voxels.</summary>
internal static class EditFigures
{
    private const int k_side = 90;
    private const int k_steps = 40;
    private const int k_rounds = 40;

    private static readonly VoxelGrid s_size = new(k_side, k_side, k_side);
    /// <summary>
    /// Static fields are set in the order they are written, so s_size has to stay above this one.
    /// </summary>
    private static readonly Voxel[] s_empty = new Voxel[s_size.Count];
    private static readonly Voxel[] s_painted = TestVoxels.Make(k_side, (_, _, _) => true, (x, y, z) => x / 9 + y / 7 + z / 8);
    private static readonly TestBrush s_brush = new();
    private static readonly Colour s_red = new(1, 0, 0);
    private static readonly Quaternion s_turned = Rotation.FromEuler(20, 30, 40);

    private readonly record struct Kind(string Name, Voxel[] Start, Action<VoxelPendingOperationQueue, Vector3> Add, long UpdatesAStep);

    internal static void Measure()
    {
        // Brush edits count as eight times the brush's solid voxels for each step, edits of the
        // whole volume as 90^3 = 729,000.
        long brush = 8L * s_brush.SolidVoxels, whole = s_size.Count;
        VoxelPoint low = new(0, 0, 0), high = new(k_side - 1, k_side - 1, k_side - 1), centre = new(k_side / 2, k_side / 2, k_side / 2);
        Kind[] kinds =
        [
            new("sculpt", s_empty, (q, at) => q.ApplyBrush(s_red, at, s_brush, 1, Quaternion.Identity, 0.125f, 1), brush),
            new("sculpt, turned brush", s_empty, (q, at) => q.ApplyBrush(s_red, at, s_brush, 1, s_turned, 0.125f, 1), brush),
            new("carve", s_painted, (q, at) => q.RemoveWithBrush(at, s_brush, 1, Quaternion.Identity, 0.064f), brush),
            new("carve, turned brush", s_painted, (q, at) => q.RemoveWithBrush(at, s_brush, 1, s_turned, 0.064f), brush),
            new("paint", s_painted, (q, at) => q.ApplyBrush(s_red, at, s_brush, 1, Quaternion.Identity, 10, 1), brush),
            new("paint thinly, turned brush", s_painted, (q, at) => q.ApplyBrush(s_red, at, s_brush, 1, s_turned, 10, 0.2f), brush),
            new("change colours", s_painted, (q, at) => q.AdjustColorsWithBrush(at, s_brush, 1, Quaternion.Identity, 1.1f, 0.9f, 5), brush),
            new("change colours, turned brush", s_painted, (q, at) => q.AdjustColorsWithBrush(at, s_brush, 1, s_turned, 1.1f, 0.9f, 5), brush),
            new("add the whole volume", s_empty, (q, _) => q.SetAddBox(low, high, s_red), whole),
            new("paint the whole volume", s_painted, (q, _) => q.SetPaintBox(low, high, s_red), whole),
            new("remove the whole volume", s_painted, (q, _) => q.SetRemoveBox(low, high), whole),
            new("a ball as large as the volume", s_empty, (q, _) => q.SetAddSphere(centre, k_side / 2f, s_red), whole),
            new("change all colours", s_painted, (q, _) => q.SetAdjustAllColors(1.1f, 0.9f, 5), whole),
        ];
        foreach (Kind kind in kinds)
            Console.WriteLine($"| {kind.Name} | {UpdatesASecond(kind) / 1e6:0} million voxel updates a second | |");
    }

    private static double UpdatesASecond(Kind kind)
    {
        var voxels = new Voxel[s_size.Count];
        var queue = new VoxelPendingOperationQueue(k_steps);
        // An edit of the whole volume is told from a brush edit by its count alone, and is queued
        // once. Brush edits are queued 40 times, with x going from 20.3 to 59.3.
        int steps = kind.UpdatesAStep == s_size.Count ? 1 : k_steps;
        for (int i = 0; i < steps; i++)
            kind.Add(queue, new Vector3(20.3f + i, 40.4f, 40.6f));
        var dirty = new DirtyChunks(s_size, new VoxelGrid(30, 30, 30));
        double best = Enumerable.Range(0, k_rounds).Min(_ =>
        {
            // What was carved can't be carved a second time, so each round starts again from the
            // unedited volume. This copy and the stroke below are made before the clock starts.
            kind.Start.CopyTo(voxels, 0);
            AdjustStroke? stroke = queue.Adjusts ? new AdjustStroke(voxels, s_size) : null;
            var job = new ApplyBatchOperationsJob(voxels, s_size, queue, dirty, stroke);
            return VoxelFigures.Milliseconds(() => job.Execute(layers: 1));
        });
        // The time is in milliseconds: 729,000 updates in 3 ms make 243 million a second.
        return kind.UpdatesAStep * steps / best * 1000;
    }
}
