using Brelun.VoxelEngine;
using Platform.Maths;
using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.Tests.Voxels;

public class OperationTests
{
    private static readonly VoxelGrid s_size = new(20, 18, 16);
    private static readonly VoxelGrid s_chunk = new(8, 8, 8);
    private static readonly Colour s_red = new(1, 0, 0), s_blue = new(0, 0, 1);

    private static (Voxel[] Voxels, DirtyChunks Dirty) Run(Action<VoxelPendingOperationQueue> fill, Voxel[]? start = null)
    {
        var queue = new VoxelPendingOperationQueue(16);
        fill(queue);
        Voxel[] voxels = start ?? new Voxel[s_size.Count];
        var dirty = new DirtyChunks(s_size, s_chunk);
        new ApplyBatchOperationsJob(voxels, s_size, queue, dirty).Execute();
        return (voxels, dirty);
    }

    private static string Solid(Voxel[] voxels) => string.Join(' ', Enumerable.Range(0, voxels.Length).Where(i => voxels[i].Active)
        .Select(i => $"{i % s_size.X},{i / s_size.X % s_size.Y},{i / s_size.X / s_size.Y}"));

    public static TheoryData<string, Action<VoxelPendingOperationQueue>, string> Cases => new()
    {
        { "half way between two voxels fills both", q => q.SetColorWithSampling(s_red, new Vector3(2.5f, 3, 4), 0.125f, 1), "2,3,4 3,3,4" },
        { "nearly on one voxel fills that one", q => q.SetColorWithSampling(s_red, new Vector3(2.9f, 3, 4), 0.125f, 1), "3,3,4" },
        { "painting never makes voxels", q => q.SetColorWithSampling(s_red, new Vector3(2.5f, 3, 4), 10, 1), "" },
        { "a sample on a voxel removes it alone",
            q => { q.SetAddBox(new(1, 1, 1), new(3, 1, 1), s_red); q.RemoveVoxelWithSampling(new Vector3(2, 1, 1), 0.064f); }, "1,1,1 3,1,1" },
        { "a ball of radius 0 is its centre", q => q.SetAddSphere(new(5, 5, 5), 0, s_red), "5,5,5" },
        { "a ball of radius 1 has six arms", q => q.SetAddSphere(new(5, 5, 5), 1, s_red), "5,5,4 5,4,5 4,5,5 5,5,5 6,5,5 5,6,5 5,5,6" },
        { "an inverted box is empty", q => q.SetAddBox(new(3, 1, 1), new(1, 1, 1), s_red), "" },
        { "outside of the model nothing happens",
            q => { q.SetVoxel(s_red, new(-1, 0, 0)); q.SetVoxel(s_red, new(20, 0, 0)); q.SetAddBox(new(-9, -9, -9), new(0, 0, 0), s_red); },
            "0,0,0" },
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
        Voxel[] voxels = Run(q =>
        {
            q.SetVoxel(s_red, new(1, 1, 1));
            q.SetAddBox(new(0, 1, 1), new(2, 1, 1), s_blue);
            q.SetPaintBox(new(2, 1, 1), new(5, 1, 1), s_red);
            q.SetPaintVoxel(s_red, new(0, 1, 1), 0.5f);
        }).Voxels;
        Assert.Equal("0,1,1 1,1,1 2,1,1", Solid(voxels));
        Assert.Equal([new Colour32(128, 0, 128), new Colour32(255, 0, 0), new Colour32(255, 0, 0)],
            Enumerable.Range(0, 3).Select(x => voxels[s_size.IndexOf(x, 1, 1)].Color));
    }

    [Fact]
    public void Colour_changes_keep_plain_settings_exact_and_turn_hues_both_ways()
    {
        Voxel[] start = new Voxel[s_size.Count];
        start[0] = Voxel.Solid(new Colour32(200, 100, 50, 40));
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
        Assert.Equal(expected, string.Join(' ',
            from i in Enumerable.Range(0, 3)
            from j in Enumerable.Range(0, 3)
            from k in Enumerable.Range(0, 2)
            where dirty[i, j, k]
            select $"{i},{j},{k}"));
    }

    [Fact]
    public void A_brush_lands_with_its_centre_voxel_on_the_place_and_one_queue_takes_one_brush()
    {
        using var world = new World(new WorldOptions { Log = new TestLog() });
        using World.Visit visit = world.Enter();
        var line = TestBrush.Full(3, 1, 1);
        Assert.Equal("4,6,6 6,6,6 8,6,6", Solid(Run(q => q.ApplyBrush(s_red, new Vector3(6), line, 2, Quaternion.Identity, 0.125f, 1)).Voxels));
        Assert.Equal("6,6,5 6,6,6 6,6,7", Solid(Run(q => q.ApplyBrush(s_red, new Vector3(6), line, 1, Rotation.FromEuler(0, 90, 0), 0.125f, 1)).Voxels));
        Assert.Equal("3,3,3 6,6,6", Solid(Run(q =>
        {
            var dot = TestBrush.Full(1, 1, 1);
            q.ApplyBrush(s_red, new Vector3(6), dot, 1, Quaternion.Identity, 0.125f, 1);
            q.ApplyBrush(s_red, new Vector3(9), line, 1, Quaternion.Identity, 0.125f, 1);
            q.ApplyBrush(s_red, new Vector3(3), dot, 1, Quaternion.Identity, 0.125f, 1);
        }).Voxels));
    }

    /// <summary>Long random queues, in one piece and in layers, leave the voxels that the plainest code leaves.</summary>
    [Theory]
    [InlineData("points", 0, OpType.SET_COLOR, OpType.SET_COLOR_NO_OVERWRITE, OpType.REMOVE_VOXEL, OpType.PAINT_VOXEL)]
    [InlineData("samples", 0, OpType.SET_COLOR_SAMPLE, OpType.REMOVE_WITH_SAMPLE)]
    [InlineData("boxes", 0, OpType.ADD_BOX, OpType.PAINT_BOX, OpType.REMOVE_BOX)]
    [InlineData("balls", 0, OpType.ADD_SPHERE, OpType.PAINT_SPHERE, OpType.REMOVE_SPHERE)]
    [InlineData("brushes", 0, OpType.APPLY_BRUSH, OpType.REMOVE_BRUSH)]
    [InlineData("a stroke that adjusts", 2, OpType.ADJ_COL_BRUSH)]
    [InlineData("colour changes", 2, OpType.APPLY_BRUSH, OpType.ADJUST_ALL_COLORS)]
    public void Edits_equal_the_plainest_code(string name, int tolerance, params OpType[] kinds)
    {
        var random = new Random(kinds.Length + (int)kinds[0]);
        var brush = new TestBrush(new(4, 3, 5), TestModels.Random(new VoxelGrid(4, 3, 5), 2));
        Voxel[] slow = TestModels.Random(s_size, 3);
        for (int i = 0; i < slow.Length; i += 17)
            slow[i] = slow[i] with { State = VoxelState.Hidden };
        Voxel[] whole = [.. slow], layered = [.. slow];
        var expected = new SlowEdits(slow, s_size, brush);
        AdjustStroke stroke = new(whole, s_size), layeredStroke = new(whole, s_size);
        for (int round = 0; round < 60; round++)
        {
            var queue = new VoxelPendingOperationQueue(4);
            queue.RegisterBrush(brush);
            for (int i = 0; i < 4; i++)
                queue.Add(Random(random, kinds[random.Next(kinds.Length)]));
            foreach (PendingVoxelOperation operation in queue.Operations)
                expected.Apply(operation);
            Voxel[] before = [.. whole];
            var dirty = new DirtyChunks(s_size, s_chunk);
            new ApplyBatchOperationsJob(whole, s_size, queue, dirty, stroke).Execute();
            AssertMarked(before, whole, dirty);
            new ApplyBatchOperationsJob(layered, s_size, queue, new DirtyChunks(s_size, s_chunk), layeredStroke).Execute(layers: 4);
            Assert.Equal(whole, layered);
            for (int i = 0; i < slow.Length; i++)
                Assert.True(slow[i].State == whole[i].State && Difference(slow[i].Color, whole[i].Color) <= tolerance,
                    $"{name}, round {round}: {whole[i]} in place of {slow[i]}");
            // Small differences must not add up.
            whole.CopyTo(slow, 0);
        }
    }

    /// <summary>What changed is meshed anew, with all chunks that border on it.</summary>
    private static void AssertMarked(Voxel[] before, Voxel[] after, DirtyChunks dirty)
    {
        for (int i = 0; i < after.Length; i++)
        {
            if (before[i] == after[i])
                continue;
            (int x, int y, int z) = (i % s_size.X, i / s_size.X % s_size.Y, i / s_size.X / s_size.Y);
            for (int corner = 0; corner < 27; corner++)
            {
                (int nx, int ny, int nz) = (x + corner % 3 - 1, y + corner / 3 % 3 - 1, z + corner / 9 - 1);
                Assert.True(!s_size.Contains(nx, ny, nz) || dirty[nx / s_chunk.X, ny / s_chunk.Y, nz / s_chunk.Z]);
            }
        }
    }

    private static int Difference(Colour32 a, Colour32 b) =>
        Math.Max(Math.Max(Math.Abs(a.R - b.R), Math.Abs(a.G - b.G)), Math.Max(Math.Abs(a.B - b.B), Math.Abs(a.A - b.A)));

    private static PendingVoxelOperation Random(Random random, OpType kind)
    {
        bool isBox = kind is OpType.ADD_BOX or OpType.PAINT_BOX or OpType.REMOVE_BOX, adjusts = kind is OpType.ADJUST_ALL_COLORS or OpType.ADJ_COL_BRUSH;
        var place = new Vector3(random.Next(-4, 24), random.Next(-4, 22), random.Next(-4, 20));
        bool isBetween = !isBox && random.Next(4) != 0;
        return new PendingVoxelOperation
        {
            operationType = kind,
            arrayPosFloat = isBetween ? place + new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) : place,
            arrayPos = adjusts ? (random.Next(50, 150), random.Next(50, 150), random.Next(-180, 180))
                : isBox ? ((int)place.X + random.Next(-1, 9), (int)place.Y + random.Next(9), (int)place.Z + random.Next(9))
                : ((int)place.X, (int)place.Y, (int)place.Z),
            aColor = new Vector4(random.NextSingle(), random.NextSingle(), random.NextSingle(), random.NextSingle()),
            threshold = kind is OpType.ADD_SPHERE or OpType.PAINT_SPHERE or OpType.REMOVE_SPHERE ? random.Next(12) / 2f : random.Next(3) == 0 ? 10 : 0.1f,
            colorBlendIntensity = random.NextSingle() * 1.1f,
            brushScale = 0.5f + random.NextSingle(),
            brushRotation = random.Next(2) == 0 ? Quaternion.Identity : Rotation.FromEuler(random.Next(360), random.Next(360), random.Next(360)),
        };
    }
}
