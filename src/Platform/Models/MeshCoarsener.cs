using System.Runtime.InteropServices;

namespace Platform.Models;

/// <summary>Finds simpler shapes for heavy meshes, which are drawn where nobody could see the difference. For workers.</summary>
internal static class MeshCoarsener
{
    /// <summary>Meshes with fewer triangles cost little.</summary>
    private const int k_heavy = 5000;

    /// <summary>Each shape has so many times fewer triangles than the one before.</summary>
    private const int k_step = 4;

    /// <summary>Part of a mesh's size: what strays farther is no likeness any more.</summary>
    private const float k_mostError = 0.1f;

    private const nuint k_stride = 3 * sizeof(float);

    internal static CoarseShape[] Coarsen(Mesh mesh)
    {
        // What bends or swells could look quite different from how it rests.
        if (mesh.TriangleCount < k_heavy || mesh.IsSkinned || mesh.MorphTargets.Length > 0)
            return [];
        try
        {
            var shapes = new List<CoarseShape>();
            float size = MeshOptimizer.SizeOf(Numbers(mesh), (nuint)mesh.Vertices.Length, k_stride), error = 0;
            for (int[][] parts = mesh.SubMeshes; parts.Sum(part => part.Length) > k_heavy / k_step * 3;)
            {
                int[][] simpler = new int[parts.Length][];
                float worst = 0;
                for (int i = 0; i < parts.Length; i++)
                {
                    simpler[i] = Simplify(mesh, parts[i], out float strays);
                    worst = MathF.Max(worst, strays);
                }
                error += worst;
                if (error > k_mostError || simpler.Sum(part => part.Length) * 2 > parts.Sum(part => part.Length))
                    break;
                shapes.Add(new CoarseShape(simpler, error * size));
                parts = simpler;
            }
            return [.. shapes];
        }
        catch (DllNotFoundException)
        {
            return [];
        }
    }

    private static int[] Simplify(Mesh mesh, int[] corners, out float error)
    {
        error = 0;
        if (corners.Length == 0)
            return corners;
        int[] result = new int[corners.Length];
        nuint left = MeshOptimizer.Simplify(result, corners, (nuint)corners.Length, Numbers(mesh), (nuint)mesh.Vertices.Length, k_stride,
            (nuint)(corners.Length / k_step / 3 * 3), k_mostError, options: 0, out error);
        return result[..(int)left];
    }

    private static ReadOnlySpan<float> Numbers(Mesh mesh) => MemoryMarshal.Cast<Vector3, float>(mesh.Vertices.AsSpan());
}
