using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>
/// Draws voxels as cubes. Faces of one plane are found by comparing the bits of two layers, and equal ones are merged
/// into the widest, then highest rectangle.
/// </summary>
internal readonly ref struct BlockMesher(MeshPiece piece, SolidBits solid, BlockFaces faces, bool isShaded, bool merges)
{
    private const int k_side = SolidBits.k_side;

    private readonly MeshPiece m_piece = piece;
    private readonly SolidBits m_solid = solid;
    private readonly BlockFaces m_faces = faces;
    private readonly bool m_isShaded = isShaded, m_merges = merges;

    private readonly record struct Axis(Vector3 Unit, int Length, int Stride);

    internal void Run()
    {
        m_solid.TurnRows(m_piece.Size);
        (VoxelGrid size, VoxelGrid model) = (m_piece.Size, m_piece.ModelSize);
        var x = new Axis(Vector3.UnitX, size.X, 1);
        var y = new Axis(Vector3.UnitY, size.Y, model.X);
        var z = new Axis(Vector3.UnitZ, size.Z, model.X * model.Y);
        for (int side = 0; side < 6; side += 3)
        {
            MeshSide(side, m_solid.AlongY, x, y, z);
            MeshSide(side + 1, m_solid.AlongZ, y, z, x);
            MeshSide(side + 2, m_solid.AlongX, z, x, y);
        }
    }

    /// <summary>All faces that look to one side; the rows of bits run along u.</summary>
    private void MeshSide(int side, ulong[] rows, in Axis depth, in Axis u, in Axis v)
    {
        Span<ulong> visible = stackalloc ulong[k_side];
        Span<CornerShades> shades = stackalloc CornerShades[k_side];
        int first = m_piece.ModelSize.IndexOf(m_piece.First.X, m_piece.First.Y, m_piece.First.Z);
        int front = side >= 3 ? 1 : 0;
        for (int layer = 0; layer < depth.Length; layer++)
        {
            ReadOnlySpan<ulong> ahead = rows.AsSpan((layer + 2 * front) * k_side);
            ulong used = FindFaces(rows.AsSpan((layer + 1) * k_side), ahead, u.Length, v.Length, visible);
            if (used == 0)
                continue;
            if (m_isShaded)
                for (ulong rest = used; rest != 0; rest &= rest - 1)
                {
                    int row = BitOperations.TrailingZeroCount(rest);
                    shades[row] = new CornerShades(ahead[row], ahead[row + 1], ahead[row + 2]);
                }
            MergeLayer(side, visible[..v.Length], shades, used, first + layer * depth.Stride, depth.Unit * (layer + front) + m_piece.Place, u, v);
        }
    }

    /// <summary>Finds the faces of each row that nothing covers, and tells which rows have any, a bit each.</summary>
    private static ulong FindFaces(ReadOnlySpan<ulong> own, ReadOnlySpan<ulong> ahead, int length, int count, Span<ulong> visible)
    {
        ulong used = 0;
        var inside = Vector256.Create(Bits(length));
        for (int row = 0; row < count; row += Vector256<ulong>.Count)
        {
            Vector256<ulong> faces = Vector256.AndNot(Vector256.Create(own[(row + 1)..]), Vector256.Create(ahead[(row + 1)..])) >> 1 & inside;
            faces.CopyTo(visible[row..]);
            used |= (ulong)(~Vector256.Equals(faces, Vector256<ulong>.Zero)).ExtractMostSignificantBits() << row;
        }
        return used & Bits(count);
    }

    private void MergeLayer(
        int side, Span<ulong> visible, ReadOnlySpan<CornerShades> shades, ulong used, int first, Vector3 corner, in Axis u, in Axis v)
    {
        ReadOnlySpan<Voxel> voxels = m_piece.Voxels;
        for (; used != 0; used &= used - 1)
        {
            int row = BitOperations.TrailingZeroCount(used), at = first + row * v.Stride;
            Vector3 start = corner + v.Unit * row;
            ulong faces = visible[row];
            // Faces that may be merged with the next one of the row, and with the one above.
            ulong joined = m_merges ? faces & faces >> 1 & shades[row].LikeNext : 0;
            ulong above = m_merges ? LikeAbove(visible, shades, row) : 0;
            while (faces != 0)
            {
                int column = BitOperations.TrailingZeroCount(faces);
                (int width, int height) = (1, 1);
                if (((joined | above) >> column & 1) != 0)
                {
                    width = CountAlike(voxels, at + column * u.Stride, BitOperations.TrailingZeroCount(~(joined >> column)) + 1, u.Stride);
                    height = Rise(visible, shades, row, Bits(width) << column, above, at + column * u.Stride, width, u.Stride, v.Stride);
                }
                m_faces.Add(new BlockFace(
                    start + u.Unit * column, (byte)side, (byte)width, (byte)height, (byte)shades[row].At(column), voxels[at + column * u.Stride].Color));
                faces &= ~(Bits(width) << column);
            }
        }
    }

    /// <summary>Takes the faces above a part of a row that are like it, and tells how many rows that makes.</summary>
    private int Rise(
        Span<ulong> visible, ReadOnlySpan<CornerShades> shades, int row, ulong part, ulong above, int at, int width, int strideU, int strideV)
    {
        ReadOnlySpan<Voxel> voxels = m_piece.Voxels;
        Colour32 colour = voxels[at].Color;
        int height = 1;
        while ((above & part) == part)
        {
            at += strideV;
            if (voxels[at].Color != colour || CountAlike(voxels, at, width, strideU) < width)
                break;
            visible[row + height] &= ~part;
            above = LikeAbove(visible, shades, row + height);
            height++;
        }
        return height;
    }

    /// <summary>The faces of the next row that are shaded like those below them.</summary>
    private static ulong LikeAbove(ReadOnlySpan<ulong> visible, ReadOnlySpan<CornerShades> shades, int row) =>
        row + 1 < visible.Length ? visible[row + 1] & shades[row].Like(shades[row + 1]) : 0;

    /// <summary>How many voxels in a row have the colour of the first.</summary>
    private static int CountAlike(ReadOnlySpan<Voxel> voxels, int at, int longest, int stride)
    {
        Colour32 colour = voxels[at].Color;
        int count = 1;
        while (count < longest && voxels[at += stride].Color == colour)
            count++;
        return count;
    }

    private static ulong Bits(int count) => (1ul << count) - 1;
}
