/*
 * Checks three editor parts without a second world: the walk through grid cells along a ray, the
 * snapping of a brush and the grid walls around a model. The walk is compared with fine sampling
 * of the same ray, the other two with worked values.
 */
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.VoxelEditor;

public sealed class EditorPartsTests : WorldTest
{
    [Fact]
    public void A_walk_passes_the_same_cells_as_many_small_steps()
    {
        // The fixed seed makes a failing ray come back on each run.
        var random = new Random(4);
        var size = new VoxelGrid(9, 7, 11);
        for (int i = 0; i < 300; i++)
        {
            Vector3 Any(float reach) => new(random.NextSingle() * reach, random.NextSingle() * reach, random.NextSingle() * reach);
            // Origins lie between -8 and 16 on each axis, so rays start inside the grid and on
            // either side of it.
            Vector3 origin = Any(24) - new Vector3(8), direction = Vector3.Normalize(Any(2) - Vector3.One);
            var walk = new VoxelWalk(origin, direction, size);
            var passed = new List<VoxelPoint>();
            while (walk.MoveNext())
                passed.Add(walk.Cell);
            // No cell is farther than about 30 from an origin, so 50 covers the whole crossing.
            for (float way = 0; way < 50; way += 0.01f)
            {
                Vector3 at = origin + direction * way;
                (int x, int y, int z) = ((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y), (int)MathF.Floor(at.Z));
                // Points near a cell's border are left out, since rounding could put them in the
                // neighbour.
                if (size.Contains(x, y, z) && Vector3.Distance(at, new Vector3(x, y, z) + new Vector3(0.5f)) < 0.45f)
                    Assert.Contains(new VoxelPoint(x, y, z), passed);
            }
            Assert.Equal(passed.Distinct().Count(), passed.Count);
        }
    }

    [Theory]
    [InlineData(20, true)]
    [InlineData(23, false)]
    public void A_brush_snaps_within_22_degrees(float degrees, bool snaps)
    {
        Quaternion brush = Rotation.FromEuler(0, 0, degrees);
        // Snapping must bring the brush's up axis back to within about 0.8 degrees of Y.
        Assert.Equal(snaps, BrushSnap.Snap(Quaternion.Identity, brush, Vector3.UnitY, Vector3.UnitX, out Quaternion rotation));
        if (snaps)
            Assert.True(rotation.Rotate(Vector3.UnitY).Y > 0.9999f);
    }

    [Fact]
    public void The_box_around_a_model_has_a_cell_for_each_voxel()
    {
        using World.Visit visit = World.Enter();
        var box = World.Instantiate(VoxelPrintEnclosure.Template).Get<VoxelPrintEnclosure>()!;
        box.SetPrintParameters(0.01f, 10, 20, 30, new Vector3(0.05f, 0.1f, 0.15f), 1);
        Log.Expect("print enclosure rcv invalid param");
        // A zero count must be refused with the expected log line, so the asserts below still see
        // the first call's values.
        box.SetPrintParameters(0.01f, 10, 0, 30, default, 1);
        // The floor measures 10 × 0.01 by 30 × 0.01, and its scale is a tenth of that; it lies
        // half the height, 20 × 0.01 / 2 = 0.1, below the centre.
        AssertNear(new Vector3(0.01f, 1, 0.03f), box.m_bottomSurface.Transform.LocalScale);
        AssertNear(new Vector3(0, -0.1f, 0), box.m_bottomSurface.Transform.LocalPosition);
        AssertNear(new Vector3(0, 0, 0.15f), box.m_backSurface.Transform.LocalPosition);
        Assert.Equal(new Vector2(10, 30), box.m_bottomSurface.Get<Platform.Graphics.MeshRenderer>()!.Material!.Tiling);
        // All walls look inwards.
        foreach (GridSurface wall in (GridSurface[])[box.m_topSurface, box.m_frontSurface, box.m_backSurface, box.m_leftSurface, box.m_rightSurface, box.m_bottomSurface])
            Assert.True(Vector3.Dot(wall.Transform.Up, wall.Transform.LocalPosition) < 0);
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 1e-6f, $"{expected} {actual}");
}
