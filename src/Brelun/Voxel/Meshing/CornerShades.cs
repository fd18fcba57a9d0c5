namespace Brelun.VoxelEngine;

/// <summary>
/// For a row of faces, which of their corners touch a voxel that stands before them: one word for each corner, a bit
/// for each face.
/// </summary>
internal readonly struct CornerShades
{
    internal const int k_low = 1, k_highU = 2, k_high = 4, k_highV = 8;

    private readonly ulong m_low, m_highU, m_high, m_highV;

    /// <summary>Three neighbouring rows of the layer before the faces, where voxel i is bit i + 1.</summary>
    internal CornerShades(ulong below, ulong beside, ulong above)
    {
        m_low = beside | below | below >> 1;
        m_highU = beside >> 2 | below >> 2 | below >> 1;
        m_high = beside >> 2 | above >> 2 | above >> 1;
        m_highV = beside | above | above >> 1;
    }

    internal int At(int column) =>
        (int)(m_low >> column & 1 | (m_highU >> column & 1) << 1 | (m_high >> column & 1) << 2 | (m_highV >> column & 1) << 3);

    /// <summary>The faces whose corners are shaded in the same way.</summary>
    internal ulong Like(int shaded) =>
        ~(m_low ^ All(shaded, k_low)) & ~(m_highU ^ All(shaded, k_highU)) & ~(m_high ^ All(shaded, k_high)) & ~(m_highV ^ All(shaded, k_highV));

    private static ulong All(int shaded, int corner) => (shaded & corner) != 0 ? ~0ul : 0;
}
