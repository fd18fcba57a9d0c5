using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Voxels;

public class MeshingTests
{
    private const float k_voxelSize = 0.01f;
    private const float k_shade = 0.2f;

    private static GenMeshJob Mesh(Voxel[] voxels, VoxelGrid model, MeshingMode mode, VoxelPoint? offset = null, VoxelGrid? size = null, float shade = k_shade)
    {
        var job = new GenMeshJob
        {
            Voxels = voxels,
            ModelSize = model,
            Offset = offset ?? new VoxelPoint(0, 0, 0),
            Size = size ?? model,
            VoxelSize = k_voxelSize,
            SelfShadeIntensity = shade,
            Mode = mode,
        };
        job.Execute();
        return job;
    }

    /// <summary>A model larger than one piece along an axis, a chunk in the middle of a model, a whole model.</summary>
    [Theory]
    [InlineData(9, 7, 8, 0, 0, 0, 9, 7, 8)]
    [InlineData(20, 20, 20, 5, 6, 7, 8, 9, 10)]
    [InlineData(70, 3, 4, 0, 0, 0, 70, 3, 4)]
    public void Merged_rectangles_cover_each_visible_face_once_in_its_colour(int mx, int my, int mz, int ox, int oy, int oz, int sx, int sy, int sz)
    {
        var model = new VoxelGrid(mx, my, mz);
        Voxel[] voxels = TestModels.Random(model, 5, 0.6);
        var (offset, size) = (new VoxelPoint(ox, oy, oz), new VoxelGrid(sx, sy, sz));
        GenMeshJob plain = Mesh(voxels, model, MeshingMode.Greedy, offset, size, shade: 0);
        HashSet<(Vector3, Vector3, Colour32)> expected = ExpectedFaces(voxels, model, offset, size);
        Assert.True(plain.Vertices.Length < expected.Count * 4);
        Assert.True(expected.SetEquals(CoveredFaces(plain).Select(face => (face.Centre, face.Normal, face.Colours.Item1))));

        GenMeshJob greedy = Mesh(voxels, model, MeshingMode.Greedy, offset, size);
        GenMeshJob culled = Mesh(voxels, model, MeshingMode.Culled, offset, size);
        Assert.Equal(expected.Count * 4, culled.Vertices.Length);
        Assert.True(CoveredFaces(culled).ToHashSet().SetEquals(CoveredFaces(greedy)));
        Assert.All(new[] { plain, greedy, culled }, AssertNormalsFit);
    }

    [Fact]
    public void A_flat_slab_is_six_rectangles()
    {
        var model = new VoxelGrid(4, 4, 1);
        Voxel[] voxels = [.. Enumerable.Repeat(Voxel.Solid(Colour32.White), 16)];
        Assert.Equal(6 * 4, Mesh(voxels, model, MeshingMode.Greedy, shade: 0).Vertices.Length);
        Assert.Equal(48 * 4, Mesh(voxels, model, MeshingMode.Culled, shade: 0).Vertices.Length);
    }

    [Fact]
    public void Corners_beside_a_higher_voxel_are_darker()
    {
        var model = new VoxelGrid(2, 2, 1);
        Voxel white = Voxel.Solid(new Colour32(200, 100, 50));
        GenMeshJob job = Mesh([white, white, white, default], model, MeshingMode.Greedy);
        Colour32[] top = [.. job.Vertices.Index().Where(v => job.Normals[v.Index] == Vector3.UnitY && v.Item.Y < 0.015f).OrderBy(v => v.Item.X)
            .Select(v => job.Colours[v.Index])];
        Assert.Equal(new Colour32[] { new(160, 80, 40), new(160, 80, 40), new(200, 100, 50), new(200, 100, 50) }, top);
    }

    [Fact]
    public void A_single_voxel_becomes_an_octahedron()
    {
        var model = new VoxelGrid(5, 5, 5);
        var voxels = new Voxel[model.Count];
        voxels[model.IndexOf(2, 2, 2)] = Voxel.Solid(new Colour32(10, 200, 30));
        GenMeshJob flat = Mesh(voxels, model, MeshingMode.Marching), smooth = Mesh(voxels, model, MeshingMode.Smooth);
        Assert.Equal((24, 24), (flat.Vertices.Length, flat.Indices.Length));
        Assert.Equal((6, 24), (smooth.Vertices.Length, smooth.Indices.Length));
        Assert.All(smooth.Vertices, v => Assert.Equal(0.01f, Vector3.Distance(v, new Vector3(0.025f)), 5));
        Assert.All(flat.Colours.Concat(smooth.Colours), c => Assert.Equal(new Colour32(10, 200, 30), c));
        foreach (GenMeshJob job in new[] { flat, smooth })
        {
            Assert.All(Triangles(job), t => Assert.True(Vector3.Dot(t.Turn, job.Vertices[t.First] - new Vector3(0.025f)) > 0));
            Assert.All(job.Vertices.Zip(job.Normals), v => Assert.True(Vector3.Dot(v.First - new Vector3(0.025f), v.Second) > 0));
        }
    }

    [Theory]
    [InlineData(MeshingMode.Marching)]
    [InlineData(MeshingMode.Smooth)]
    public void Surfaces_of_neighbouring_chunks_close_without_a_gap(MeshingMode mode)
    {
        var model = new VoxelGrid(13, 11, 9);
        Voxel[] voxels = TestModels.Random(model, 8, 0.4);
        var edges = new Dictionary<(Vector3, Vector3), int>();
        for (int z = 0; z < 9; z += 5)
            for (int y = 0; y < 11; y += 5)
                for (int x = 0; x < 13; x += 5)
                {
                    GenMeshJob job = Mesh(voxels, model, mode, new VoxelPoint(x, y, z), new VoxelGrid(Math.Min(5, 13 - x), Math.Min(5, 11 - y), Math.Min(5, 9 - z)));
                    if (mode == MeshingMode.Marching)
                        AssertNormalsFit(job);
                    for (int i = 0; i < job.Indices.Length; i += 3)
                        for (int k = 0; k < 3; k++)
                        {
                            Vector3 a = At(job.Indices[i + k]), b = At(job.Indices[i + (k + 1) % 3]);
                            edges[(a, b)] = edges.GetValueOrDefault((a, b)) + 1;
                            edges[(b, a)] = edges.GetValueOrDefault((b, a)) - 1;
                        }

                    Vector3 At(int vertex)
                    {
                        Vector3 p = job.Vertices[vertex] / k_voxelSize + new Vector3(x, y, z);
                        return new Vector3(MathF.Round(p.X * 2), MathF.Round(p.Y * 2), MathF.Round(p.Z * 2));
                    }
                }
        Assert.NotEmpty(edges);
        Assert.All(edges.Values, count => Assert.Equal(0, count));
    }

    /// <summary>Flat triangles lie square to their normals and are seen from where those point.</summary>
    private static void AssertNormalsFit(GenMeshJob job) =>
        Assert.All(Triangles(job), t => Assert.True(Vector3.Dot(Vector3.Normalize(t.Turn), job.Normals[t.First]) > 0.999f));

    private static IEnumerable<(int First, Vector3 Turn)> Triangles(GenMeshJob job) => job.Indices.Chunk(3).Select(t =>
        (t[0], Vector3.Cross(job.Vertices[t[1]] - job.Vertices[t[0]], job.Vertices[t[2]] - job.Vertices[t[0]])));

    /// <summary>Centre, direction and colour of every face that must show.</summary>
    private static HashSet<(Vector3, Vector3, Colour32)> ExpectedFaces(Voxel[] voxels, VoxelGrid model, VoxelPoint offset, VoxelGrid size)
    {
        var faces = new HashSet<(Vector3, Vector3, Colour32)>();
        for (int x = 0; x < size.X; x++)
            for (int y = 0; y < size.Y; y++)
                for (int z = 0; z < size.Z; z++)
                    foreach (Vector3 side in (ReadOnlySpan<Vector3>)[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ])
                    {
                        Vector3 at = new(x + offset.X, y + offset.Y, z + offset.Z);
                        if (IsSolid(at) && !IsSolid(at + side))
                            faces.Add((new Vector3(x, y, z) + new Vector3(0.5f) + side / 2, side, voxels[model.IndexOf((int)at.X, (int)at.Y, (int)at.Z)].Color));
                    }
        return faces;

        bool IsSolid(Vector3 p) =>
            model.Contains((int)p.X, (int)p.Y, (int)p.Z) && p.X >= 0 && p.Y >= 0 && p.Z >= 0 && voxels[model.IndexOf((int)p.X, (int)p.Y, (int)p.Z)].Active;
    }

    private static List<(Vector3 Centre, Vector3 Normal, (Colour32, Colour32, Colour32, Colour32) Colours)> CoveredFaces(GenMeshJob job)
    {
        var faces = new List<(Vector3, Vector3, (Colour32, Colour32, Colour32, Colour32))>();
        for (int i = 0; i < job.Vertices.Length; i += 4)
        {
            Vector3 corner = job.Vertices[i] / k_voxelSize, v = job.Vertices[i + 1] / k_voxelSize - corner, u = job.Vertices[i + 2] / k_voxelSize - corner;
            (int width, int height) = ((int)MathF.Round(u.Length()), (int)MathF.Round(v.Length()));
            for (int a = 0; a < width; a++)
                for (int b = 0; b < height; b++)
                {
                    Vector3 centre = corner + u * ((a + 0.5f) / width) + v * ((b + 0.5f) / height);
                    faces.Add((Round(centre), job.Normals[i], (job.Colours[i], job.Colours[i + 1], job.Colours[i + 2], job.Colours[i + 3])));
                }
        }
        Assert.Equal(faces.Count, faces.Distinct().Count());
        return faces;

        static Vector3 Round(Vector3 p) => new(MathF.Round(p.X * 2) / 2, MathF.Round(p.Y * 2) / 2, MathF.Round(p.Z * 2) / 2);
    }
}
