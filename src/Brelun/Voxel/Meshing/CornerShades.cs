using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>
/// For a row of faces, which of their corners touch a voxel that stands before them: one word for each corner, a bit
/// for each face.
/// </summary>
internal readonly struct CornerShades
{
    internal const int k_low = 1, k_highU = 2, k_high = 4, k_highV = 8;

    private readonly Vector256<ulong> m_corners;

    /// <summary>Three neighbouring rows of the layer before the faces, where voxel i is bit i + 1.</summary>
    internal CornerShades(ulong below, ulong beside, ulong above) => m_corners = Vector256.Create(
        beside | below | below >> 1,
        beside >> 2 | below >> 2 | below >> 1,
        beside >> 2 | above >> 2 | above >> 1,
        beside | above | above >> 1);

    internal int At(int column) => (int)(m_corners << (63 - column)).ExtractMostSignificantBits();

    /// <summary>The faces that are shaded like those of another row.</summary>
    internal ulong Like(in CornerShades other) => AllZero(m_corners ^ other.m_corners);

    /// <summary>The faces that are shaded like the next one of the row.</summary>
    internal ulong LikeNext => AllZero(m_corners ^ m_corners >> 1);

    private static ulong AllZero(Vector256<ulong> words)
    {
        Vector128<ulong> halves = words.GetLower() | words.GetUpper();
        return ~(halves[0] | halves[1]);
    }
}
