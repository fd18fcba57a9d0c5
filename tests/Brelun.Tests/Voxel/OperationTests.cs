using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Scene;

namespace Brelun.Tests.Voxel;

public class OperationTests
{
    private static readonly VoxelGrid s_size = new(20, 18, 16);
    private static readonly VoxelGrid s_chunk = new(8, 8, 8);
    private static readonly Colour s_red = new(1, 0, 0), s_blue = new(0, 0, 1);

    private static (VoxelEngine.Voxel[] Voxels, DirtyChunks Dirty) Run(Action<VoxelPendingOperationQueue> fill, VoxelEngine.Voxel[]? start = null)
    {
        var queue = new VoxelPendingOperationQueue(16);
        fill(queue);
        VoxelEngine.Voxel[] voxels = start ?? new VoxelEngine.Voxel[s_size.Count];
        var dirty = new DirtyChunks(s_size, s_chunk);
        new ApplyBatchOperationsJob(voxels, s_size, queue, dirty).Execute();
        return (voxels, dirty);
    }

    private static string Solid(VoxelEngine.Voxel[] voxels) => string.Join(' ', Enumerable.Range(0, voxels.Length).Where(i => voxels[i].Active)
        .Select(i => $"{i % s_size.X},{i / s_size.X % s_size.Y},{i / s_size.X / s_size.Y}"));

    public static TheoryData<string, Action<VoxelPendingOperationQueue>, string> Cases => new()
    {
        { "half way between two voxels fills both", q => q.SetColorWithSampling(s_red, new Vector3(2.5f, 3, 4), 0.125f, 1), "2,3,4 3,3,4" },
        { "nearly on one voxel fills that one", q => q.SetColorWithSampling(s_red, new Vector3(2.9f, 3, 4), 0.125f, 1), "3,3,4" },
        { "painting never makes voxels", q => q.SetColorWithSampling(s_red, new Vector3(2.5f, 3, 4), 10, 1), "" },
        { "a sample on a voxel removes it alone", q => { q.SetAddBox(new(1, 1, 1), new(3, 1, 1), s_red); q.RemoveVoxelWithSampling(new Vector3(2, 1, 1), 0.064f); }, "1,1,1 3,1,1" },
        { "a ball of radius 0 is its centre", q => q.SetAddSphere(new(5, 5, 5), 0, s_red), "5,5,5" },
        { "a ball of radius 1 has six arms", q => q.SetAddSphere(new(5, 5, 5), 1, s_red), "5,5,4 5,4,5 4,5,5 5,5,5 6,5,5 5,6,5 5,5,6" },
        { "an inverted box is empty", q => q.SetAddBox(new(3, 1, 1), new(1, 1, 1), s_red), "" },
        { "outside of the model nothing happens", q => { q.SetVoxel(s_red, new(-1, 0, 0)); q.SetVoxel(s_red, new(20, 0, 0)); q.SetAddBox(new(-9, -9, -9), new(0, 0, 0), s_red); }, "0,0,0" },
    };

    [Theory]
    [MemberData(nameof(Cases))]
    public void Edits_fill_the_right_voxels(string name, Action<VoxelPendingOperationQueue> fill, string expected)
    {
        string solid = Solid(Run(fill).Voxels);
        Assert.True(expected == solid, $"{name}: {solid}");
    }

    [Fact]
    public void Adding_keeps_colours_painting_changes_them_and_both_leave_the_rest()
    {
        VoxelEngine.Voxel[] voxels = Run(q =>
        {
            q.SetVoxel(s_red, new(1, 1, 1));
            q.SetAddBox(new(0, 1, 1), new(2, 1, 1), s_blue);
            q.SetPaintBox(new(2, 1, 1), new(5, 1, 1), s_red);
            q.SetPaintVoxel(s_red, new(0, 1, 1), 0.5f);
        }).Voxels;
        Assert.Equal("0,1,1 1,1,1 2,1,1", Solid(voxels));
        Assert.Equal([new Colour32(128, 0, 128), new Colour32(255, 0, 0), new Colour32(255, 0, 0)], Enumerable.Range(0, 3).Select(x => voxels[s_size.IndexOf(x, 1, 1)].Color));
    }

    [Fact]
    public void Colour_changes_keep_plain_settings_exact_and_turn_hues_both_ways()
    {
        VoxelEngine.Voxel[] start = new VoxelEngine.Voxel[s_size.Count];
        start[0] = VoxelEngine.Voxel.Solid(new Colour32(200, 100, 50, 40));
        Assert.Equal(new Colour32(200, 100, 50), Run(q => q.SetAdjustAllColors(1, 1, 0), [.. start]).Voxels[0].Color);
        Assert.Equal(new Colour32(100, 50, 25), Run(q => q.SetAdjustAllColors(0.5f, 1, 0), [.. start]).Voxels[0].Color);
        Assert.Equal(new Colour32(50, 200, 100), Run(q => q.SetAdjustAllColors(1, 1, 120), [.. start]).Voxels[0].Color);
        Assert.Equal(new Colour32(100, 50, 200), Run(q => q.SetAdjustAllColors(1, 1, -120), [.. start]).Voxels[0].Color);
    }

    [Theory]
    [InlineData(10, 10, 10, "1,1,1")]
    [InlineData(8, 10, 10, "0,1,1 1,1,1")]
    [InlineData(7, 7, 10, "0,0,1 0,1,1 1,0,1 1,1,1")]
    [InlineData(0, 0, 0, "0,0,0")]
    public void A_voxel_marks_every_chunk_that_it_borders_on(int x, int y, int z, string expected)
    {
        DirtyChunks dirty = Run(q => q.SetVoxel(s_red, new(x, y, z))).Dirty;
        Assert.Equal(expected, string.Join(' ', from i in Enumerable.Range(0, 3) from j in Enumerable.Range(0, 3) from k in Enumerable.Range(0, 2) where dirty[i, j, k] select $"{i},{j},{k}"));
    }

    [Fact]
    public void A_brush_lands_with_its_centre_voxel_on_the_place_and_one_queue_takes_one_brush()
    {
        using var world = new World(new WorldOptions { Log = new TestLog() });
        using World.Visit visit = world.Enter();
        var line = new Brush(new(3, 1, 1));
        Assert.Equal("4,6,6 6,6,6 8,6,6", Solid(Run(q => q.ApplyBrush(s_red, new Vector3(6), line, 2, Quaternion.Identity, 0.125f, 1)).Voxels));
        Assert.Equal("6,6,5 6,6,6 6,6,7", Solid(Run(q => q.ApplyBrush(s_red, new Vector3(6), line, 1, Rotation.FromEuler(0, 90, 0), 0.125f, 1)).Voxels));
        Assert.Equal("3,3,3 6,6,6", Solid(Run(q =>
        {
            var dot = new Brush(new(1, 1, 1));
            q.ApplyBrush(s_red, new Vector3(6), dot, 1, Quaternion.Identity, 0.125f, 1);
            q.ApplyBrush(s_red, new Vector3(9), line, 1, Quaternion.Identity, 0.125f, 1);
            q.ApplyBrush(s_red, new Vector3(3), dot, 1, Quaternion.Identity, 0.125f, 1);
        }).Voxels));
    }

    private sealed class Brush(VoxelPoint size) : I_VoxelBrush
    {
        public VoxelEngine.Voxel[] GetBrushVoxels() => [.. Enumerable.Repeat(VoxelEngine.Voxel.Solid(Colour32.White), size.X * size.Y * size.Z)];
        public VoxelPoint GetBrushSize() => size;
        public ColorBlendMode GetBlendMode() => ColorBlendMode.MULTIPLY;
    }
}
