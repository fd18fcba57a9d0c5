/*
 * Turns three prepared blocks of voxels into meshes with GenMeshJob, in greedy, marching and
 * smooth mode, and copies two of the blocks for comparison. The blocks are filled once, when the
 * object is created, and serve all calls. Mesh hands the job a whole block as one piece, and Make
 * fills a block from two functions, one for shape and one for colour.
 */
using BenchmarkDotNet.Attributes;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Bench;

/// <summary>Blocks of voxels to meshes, on one thread, beside a copy of the same bytes.</summary>
[MemoryDiagnoser]
public class VoxelMeshing
{
    private static readonly Colour32[] s_colours = [new(214, 90, 74), new(238, 143, 66), new(116, 176, 92), new(71, 102, 189)];

    private readonly Voxel[] m_painted = Make(30, (x, y, z) => y < 12 + 6 * Math.Sin(x * 0.3) * Math.Cos(z * 0.25), (x, y, z) => x / 3 + y / 2 + z / 3);
    private readonly Voxel[] m_hills = Make(62, (x, y, z) => y < 30 + 12 * Math.Sin(x * 0.15) * Math.Cos(z * 0.11), (_, y, _) => y / 12);
    private readonly Voxel[] m_ball = Make(30, (x, y, z) => Math.Sqrt(Math.Pow(x - 14.5, 2) + Math.Pow(y - 14.5, 2) + Math.Pow(z - 14.5, 2)) < 14, (_, y, _) => y / 8);
    /// <summary>
    /// As large as the larger block; Copy_30 fills only its first 27,000 entries.
    /// </summary>
    private readonly Voxel[] m_copy = new Voxel[62 * 62 * 62];

    [Benchmark]
    public int Greedy_painted_30() => Mesh(m_painted, 30, MeshingMode.Greedy);

    [Benchmark]
    public int Greedy_hills_62() => Mesh(m_hills, 62, MeshingMode.Greedy);

    [Benchmark]
    public int Marching_ball_30() => Mesh(m_ball, 30, MeshingMode.Marching);

    [Benchmark]
    public int Smooth_ball_30() => Mesh(m_ball, 30, MeshingMode.Smooth);

    [Benchmark]
    public void Copy_30() => m_painted.CopyTo(m_copy, 0);

    [Benchmark]
    public void Copy_62() => m_hills.CopyTo(m_copy, 0);

    private static int Mesh(Voxel[] voxels, int side, MeshingMode mode)
    {
        var size = new VoxelGrid(side, side, side);
        var job = new GenMeshJob
        {
            Voxels = voxels,
            ModelSize = size,
            Offset = new VoxelPoint(0, 0, 0),
            Size = size,
            VoxelSize = 0.01f,
            SelfShadeIntensity = 0.2f,
            Mode = mode,
        };
        job.Execute();
        // Returning the length gives the benchmark a result that depends on the work.
        return job.Indices.Length;
    }

    private static Voxel[] Make(int side, Func<int, int, int, bool> isSolid, Func<int, int, int, int> colour)
    {
        var voxels = new Voxel[side * side * side];
        // x runs fastest, then y, then z: with side 30, index 1,000 is x = 10, y = 3, z = 1.
        for (int i = 0; i < voxels.Length; i++)
        {
            (int x, int y, int z) = (i % side, i / side % side, i / side / side);
            // The mask keeps the colour within the four entries: 5 becomes 1. Voxels that aren't
            // solid keep their default.
            if (isSolid(x, y, z))
                voxels[i] = Voxel.Solid(s_colours[colour(x, y, z) & 3]);
        }
        return voxels;
    }
}
