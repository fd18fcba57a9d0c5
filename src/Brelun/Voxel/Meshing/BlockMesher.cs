namespace Brelun.VoxelEngine;

/// <summary>
/// Draws voxels as cubes. Faces of one plane are found a row at a time by comparing the bits of two layers, and equal
/// ones are merged into the widest, then highest rectangle.
/// </summary>
internal readonly ref partial struct BlockMesher(
    MeshPiece piece, SolidBits solid, MeshBuffer buffer, float overlap, float shade, bool merges)
{
    private const int k_side = SolidBits.k_side;

    private readonly MeshPiece m_piece = piece;
    private readonly SolidBits m_solid = solid;
    private readonly MeshBuffer m_buffer = buffer;
    private readonly float m_overlap = overlap, m_shade = shade;
    private readonly bool m_merges = merges;

    private readonly record struct Axis(Vector3 Unit, int Length, int Stride);

    internal void Run()
    {
        m_solid.TurnRows(m_piece.Size);
        (VoxelGrid size, VoxelGrid model) = (m_piece.Size, m_piece.ModelSize);
        var x = new Axis(Vector3.UnitX, size.X, 1);
        var y = new Axis(Vector3.UnitY, size.Y, model.X);
        var z = new Axis(Vector3.UnitZ, size.Z, model.X * model.Y);
        foreach (bool isFront in (ReadOnlySpan<bool>)[false, true])
        {
            MeshAxis(m_solid.AlongY, x, y, z, isFront);
            MeshAxis(m_solid.AlongZ, y, z, x, isFront);
            MeshAxis(m_solid.AlongX, z, x, y, isFront);
        }
    }

    /// <summary>All faces that look along one axis, up or down; the rows of bits run along u.</summary>
    private void MeshAxis(ulong[] rows, in Axis depth, in Axis u, in Axis v, bool isFront)
    {
        Span<ulong> visible = stackalloc ulong[k_side];
        Span<CornerShades> shades = stackalloc CornerShades[k_side];
        visible = visible[..v.Length];
        ulong inside = (1ul << u.Length) - 1;
        int first = m_piece.ModelSize.IndexOf(m_piece.First.X, m_piece.First.Y, m_piece.First.Z);
        for (int layer = 0; layer < depth.Length; layer++)
        {
            ReadOnlySpan<ulong> own = rows.AsSpan((layer + 1) * k_side, v.Length + 2);
            ReadOnlySpan<ulong> ahead = rows.AsSpan((isFront ? layer + 2 : layer) * k_side, v.Length + 2);
            ulong any = 0;
            for (int row = 0; row < visible.Length; row++)
            {
                ulong faces = (own[row + 1] & ~ahead[row + 1]) >> 1 & inside;
                visible[row] = faces;
                any |= faces;
                if (faces != 0)
                    shades[row] = m_shade > 0 ? new CornerShades(ahead[row], ahead[row + 1], ahead[row + 2]) : default;
            }
            if (any != 0)
                MergeLayer(visible, shades, first + layer * depth.Stride, isFront ? layer + 1 : layer, depth, u, v, isFront);
        }
    }

    private void MergeLayer(
        Span<ulong> visible, ReadOnlySpan<CornerShades> shades, int first, int plane, in Axis depth, in Axis u, in Axis v, bool isFront)
    {
        ReadOnlySpan<Voxel> voxels = m_piece.Voxels;
        for (int row = 0; row < visible.Length; row++)
            while (visible[row] != 0)
            {
                int column = BitOperations.TrailingZeroCount(visible[row]);
                int at = first + row * v.Stride + column * u.Stride;
                Colour32 colour = voxels[at].Color;
                int shaded = shades[row].At(column);
                (int width, int height) = (1, 1);
                ulong span = 1ul << column;
                if (m_merges)
                {
                    ulong like = visible[row] & shades[row].Like(shaded);
                    for (; (like >> (column + width) & 1) != 0 && voxels[at + width * u.Stride].Color == colour; width++)
                        span |= 1ul << (column + width);
                    while (row + height < visible.Length
                        && (visible[row + height] & shades[row + height].Like(shaded) & span) == span
                        && IsOneColour(voxels, at + height * v.Stride, width, u.Stride, colour))
                        height++;
                }
                for (int i = 0; i < height; i++)
                    visible[row + i] &= ~span;
                Vector3 corner = depth.Unit * plane + u.Unit * column + v.Unit * row;
                AddQuad(corner, u.Unit * width, v.Unit * height, isFront ? depth.Unit : -depth.Unit, colour, shaded, isFront);
            }
    }

    private static bool IsOneColour(ReadOnlySpan<Voxel> voxels, int at, int count, int stride, Colour32 colour)
    {
        for (int i = 0; i < count; i++, at += stride)
            if (voxels[at].Color != colour)
                return false;
        return true;
    }
}
