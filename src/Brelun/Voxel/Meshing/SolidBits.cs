using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>
/// Which voxels of a piece and its surroundings are solid, a bit each, as rows along every axis. One voxel more is
/// held below the piece and up to two above, so voxel i of a row is bit i + 1.
/// </summary>
internal sealed class SolidBits
{
    internal const int k_side = 64;

    private const int k_atOnce = 16;

    // Whoever reads several rows at once may read past the last one.
    private const int k_room = k_side * k_side + 8;

    private readonly ulong[] m_alongX = new ulong[k_room];
    private readonly ulong[] m_alongY = new ulong[k_room];
    private readonly ulong[] m_alongZ = new ulong[k_room];
    private readonly ulong[] m_plane = new ulong[k_side];

    /// <summary>Rows along x, at [z * 64 + y].</summary>
    internal ulong[] AlongX => m_alongX;

    /// <summary>Rows along y, at [x * 64 + z].</summary>
    internal ulong[] AlongY => m_alongY;

    /// <summary>Rows along z, at [y * 64 + x].</summary>
    internal ulong[] AlongZ => m_alongZ;

    /// <summary>Reads which voxels of a piece are solid. False when none is.</summary>
    /// <param name="above">How many voxels beyond the piece are wanted, 1 or 2.</param>
    internal bool Read(in MeshPiece piece, int above)
    {
        (int height, int depth) = (piece.Size.Y + 1 + above, piece.Size.Z + 1 + above);
        int first = Math.Max(piece.First.X - 1, 0), end = Math.Min(piece.First.X + piece.Size.X + above, piece.ModelSize.X);
        int shift = first - (piece.First.X - 1);
        ulong any = 0;
        for (int z = 0; z < depth; z++)
            for (int y = 0; y < height; y++)
            {
                (int modelY, int modelZ) = (piece.First.Y - 1 + y, piece.First.Z - 1 + z);
                ulong row = 0;
                if ((uint)modelY < (uint)piece.ModelSize.Y && (uint)modelZ < (uint)piece.ModelSize.Z)
                    row = ReadRow(piece.Voxels.AsSpan(piece.ModelSize.IndexOf(first, modelY, modelZ), end - first)) << shift;
                m_alongX[z * k_side + y] = row;
                any |= row;
            }
        return any != 0;
    }

    /// <summary>Rows along y and z, which only block styles need.</summary>
    internal void TurnRows(VoxelGrid size)
    {
        (int width, int height, int depth) = (size.X + 2, size.Y + 2, size.Z + 2);
        for (int z = 0; z < depth; z++)
        {
            m_alongX.AsSpan(z * k_side, height).CopyTo(m_plane);
            Transpose(m_plane, height);
            for (int x = 0; x < width; x++)
                m_alongY[x * k_side + z] = m_plane[x];
        }
        for (int y = 0; y < height; y++)
        {
            for (int z = 0; z < depth; z++)
                m_plane[z] = m_alongX[z * k_side + y];
            Transpose(m_plane, depth);
            m_plane.AsSpan(0, width).CopyTo(m_alongZ.AsSpan(y * k_side));
        }
    }

    private static ulong ReadRow(ReadOnlySpan<Voxel> voxels)
    {
        ulong row = 0;
        if (voxels.Length < k_atOnce)
        {
            for (int i = 0; i < voxels.Length; i++)
                row |= (voxels[i].State == VoxelState.Active ? 1ul : 0) << i;
            return row;
        }
        // The last ones overlap those before them.
        int last = voxels.Length - k_atOnce;
        for (int i = 0; i < last; i += k_atOnce)
            row |= ReadSixteen(voxels[i..]) << i;
        return row | ReadSixteen(voxels[last..]) << last;
    }

    /// <summary>Which of sixteen voxels are solid, a bit each. Their state is every fifth byte.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ulong ReadSixteen(ReadOnlySpan<Voxel> voxels)
    {
        ReadOnlySpan<byte> bytes = MemoryMarshal.AsBytes(voxels)[..(k_atOnce * 5)];
        Vector128<byte> states =
            Vector128.Shuffle(Vector128.Create(bytes), Vector128.Create(0, 5, 10, 15, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255)) |
            Vector128.Shuffle(Vector128.Create(bytes[20..]), Vector128.Create(255, 255, 255, 255, 0, 5, 10, 15, 255, 255, 255, 255, 255, 255, 255, 255)) |
            Vector128.Shuffle(Vector128.Create(bytes[40..]), Vector128.Create(255, 255, 255, 255, 255, 255, 255, 255, 0, 5, 10, 15, 255, 255, 255, 255)) |
            Vector128.Shuffle(Vector128.Create(bytes[60..]), Vector128.Create(255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 0, 5, 10, 15));
        return Vector128.Equals(states, Vector128.Create((byte)VoxelState.Active)).ExtractMostSignificantBits();
    }

    /// <summary>Swaps rows and columns of a 64 x 64 square of bits, by halves, quarters and so on.</summary>
    private static void Transpose(Span<ulong> rows, int used)
    {
        rows[used..].Clear();
        ulong mask = 0x00000000FFFFFFFF;
        int half = k_side / 2;
        for (; half >= Vector256<ulong>.Count; half >>= 1, mask ^= mask << half)
            for (int row = 0; row < k_side; row = (row + half + Vector256<ulong>.Count) & ~half)
            {
                Vector256<ulong> low = Vector256.Create<ulong>(rows[row..]), high = Vector256.Create<ulong>(rows[(row + half)..]);
                Vector256<ulong> swapped = (low >> half ^ high) & Vector256.Create(mask);
                (high ^ swapped).CopyTo(rows[(row + half)..]);
                (low ^ swapped << half).CopyTo(rows[row..]);
            }
        for (; half != 0; half >>= 1, mask ^= mask << half)
            for (int row = 0; row < k_side; row = (row + half + 1) & ~half)
            {
                ulong swapped = (rows[row] >> half ^ rows[row + half]) & mask;
                rows[row + half] ^= swapped;
                rows[row] ^= swapped << half;
            }
    }
}
