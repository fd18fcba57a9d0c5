namespace Brelun.VoxelEngine;

/// <summary>
/// Draws voxels as a closed surface through the centres of the empty voxels around them. A cell spans eight voxels and
/// belongs to the piece that holds its lowest one.
/// </summary>
internal readonly ref partial struct SurfaceMesher(MeshPiece piece, SolidBits solid, MeshBuffer buffer, bool isSmooth)
{
    private const int k_side = SolidBits.k_side;

    private readonly MeshPiece m_piece = piece;
    private readonly SolidBits m_solid = solid;
    private readonly MeshBuffer m_buffer = buffer;
    private readonly SurfaceVertices m_vertices = SurfaceVertices.Rent(buffer, isSmooth);
    private readonly bool m_isSmooth = isSmooth;

    internal void Run()
    {
        // The cells before the first voxel belong to the first piece. Soft edges also look at the cells all around,
        // which add no triangles of their own.
        VoxelGrid size = m_piece.Size;
        (int x0, int y0, int z0) = (FirstOwn(m_piece.First.X), FirstOwn(m_piece.First.Y), FirstOwn(m_piece.First.Z));
        int ring = m_isSmooth ? 1 : 0;
        (int startX, int startY, int startZ) = m_isSmooth ? (-1, -1, -1) : (x0, y0, z0);
        ulong inside = ((1ul << (size.X + ring - startX)) - 1) << (startX + 1);
        for (int z = startZ; z < size.Z + ring; z++)
            for (int y = startY; y < size.Y + ring; y++)
            {
                bool isOwnRow = z >= z0 && z < size.Z && y >= y0 && y < size.Y;
                int row = (z + 1) * k_side + y + 1;
                ulong[] rows = m_solid.AlongX;
                (ulong a, ulong b, ulong c, ulong d) = (rows[row], rows[row + k_side], rows[row + 1], rows[row + k_side + 1]);
                (ulong some, ulong all) = (a | b | c | d, a & b & c & d);
                for (ulong mixed = (some | some >> 1) & ~(all & all >> 1) & inside; mixed != 0; mixed &= mixed - 1)
                {
                    int bit = BitOperations.TrailingZeroCount(mixed);
                    int code = (int)(a >> bit & 3 | (b >> bit & 3) << 2 | (c >> bit & 3) << 4 | (d >> bit & 3) << 6);
                    int x = bit - 1;
                    AddCell(x, y, z, code, isOwnRow && x >= x0 && x < size.X);
                }
            }
        m_vertices.Finish(m_piece);
        m_vertices.Return();

        static int FirstOwn(int first) => first == 0 ? -1 : 0;
    }

    private void AddCell(int x, int y, int z, int code, bool isOwn)
    {
        byte[] triangles = SurfaceCells.Triangles[code];
        if (triangles.Length == 0)
            return;
        Span<Vector4> colours = stackalloc Vector4[8];
        MixColours(m_piece.ModelSize.IndexOf(m_piece.First.X + x, m_piece.First.Y + y, m_piece.First.Z + z), code, colours);
        for (int i = 0; i < triangles.Length; i += 3)
        {
            (int a, int b, int c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            Vector3 normal = Vector3.Cross(SurfaceCells.Offsets[b] - SurfaceCells.Offsets[a], SurfaceCells.Offsets[c] - SurfaceCells.Offsets[a]);
            m_vertices.AddTriangle((x, y, z), a, b, c, normal, colours[a], colours[b], colours[c], isOwn);
        }
    }

    /// <summary>For each empty corner the mixed colour of the cell's solid voxels, seen from a point near it.</summary>
    private void MixColours(int first, int code, Span<Vector4> colours)
    {
        VoxelGrid model = m_piece.ModelSize;
        Span<Vector4> solid = stackalloc Vector4[8];
        (Colour32 one, bool isOne, int seen) = (default, true, 0);
        for (int rest = code; rest != 0; rest &= rest - 1)
        {
            int i = BitOperations.TrailingZeroCount(rest);
            Colour32 colour = m_piece.Voxels[first + (i & 1) + model.X * ((i >> 2) + model.Y * (i >> 1 & 1))].Color;
            isOne &= seen++ == 0 || colour == one;
            one = colour;
            solid[i] = colour.ToVector();
        }
        if (isOne)
        {
            Vector4 opaque = one.ToVector();
            opaque.W = 1;
            colours.Fill(opaque);
            return;
        }
        for (int empty = ~code & 0xFF; empty != 0; empty &= empty - 1)
        {
            int corner = BitOperations.TrailingZeroCount(empty);
            (Vector4 sum, float weights) = (default, 0);
            for (int rest = code; rest != 0; rest &= rest - 1)
            {
                int i = BitOperations.TrailingZeroCount(rest);
                float weight = SurfaceCells.Weights[corner * 8 + i];
                sum += solid[i] * weight;
                weights += weight;
            }
            sum /= weights;
            sum.W = 1;
            colours[corner] = sum;
        }
    }
}
