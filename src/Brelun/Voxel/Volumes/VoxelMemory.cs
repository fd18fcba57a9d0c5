using System.Runtime.CompilerServices;

namespace Brelun.VoxelEngine;

/// <summary>
/// What all voxel models of a scene may take together: some bytes of a stranger's can promise gigabytes. It is asked before
/// anything is made. Whatever is drawn here counts, too, but is never refused.
/// </summary>
internal sealed class VoxelMemory
{
    /// <summary>Bytes of the scene object that shows a chunk.</summary>
    private const int k_chunk = 2048;

    /// <summary>Bytes of one corner of a mesh with its share of triangles, here and on the graphics device.</summary>
    private const int k_corner = 2 * 34;

    /// <summary>Least memory for which it is worth trying to make meshes once more.</summary>
    internal const long k_worthATry = 64 << 20;

    internal FileMemory Pot { get; init; } = new(320);

    /// <summary>Names of what was left out and not told yet.</summary>
    internal List<string> Missed { get; } = [];

    /// <summary>Bytes that a model of these measures takes. Its hidden frames stay packed.</summary>
    internal static long For(VoxelGrid size, VoxelGrid chunkSize, int frames) =>
        (long)size.Count * Unsafe.SizeOf<Voxel>() + (long)size.CutInto(chunkSize).Count * frames * k_chunk;

    internal static long ForMesh(long corners) => corners * k_corner;
}
