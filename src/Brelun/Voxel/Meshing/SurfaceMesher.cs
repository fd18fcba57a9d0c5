/*
 * Walks the cells of one piece, finds those with both solid and empty corners by comparing rows of
 * bits, and adds their triangles to the shared buffer. Run packs the corners of such a cell into
 * an eight-bit code; AddCell looks up its triangles, has MixColours prepare the corner colours and
 * gets a vertex number for each corner from SurfaceVertices. The solid bits must have been read
 * for the same piece before Run, two voxels beyond it for soft edges.
 */
namespace Brelun.VoxelEngine;

/// <summary>
/// Draws voxels as a closed surface through the centres of the empty voxels around them. A cell spans eight voxels and
/// belongs to the piece that holds its lowest one.
/// </summary>
internal ref struct SurfaceMesher(MeshPiece piece, SolidBits solid, MeshBuffer buffer, SurfaceVertices vertices, bool isSmooth)
{
    private const int k_side = SolidBits.k_side;

    private readonly MeshPiece m_piece = piece;
    private readonly SolidBits m_solid = solid;
    private readonly MeshBuffer m_buffer = buffer;
    private readonly SurfaceVertices m_vertices = vertices;
    private readonly bool m_isSmooth = isSmooth;
    /// <summary>
    /// Taken at construction and added to each vertex number, so the buffer must already hold the
    /// vertices of earlier pieces.
    /// </summary>
    private readonly int m_firstVertex = buffer.VertexCount;

    // From the first voxel of a cell to each of its eight.
    private readonly int[] m_steps =
        [.. Enumerable.Range(0, 8).Select(i => piece.ModelSize.IndexOf(i & 1, i >> 2, i >> 1 & 1))];

    // Of the corners of the last cell, and the colour that they share.
    private readonly Vector4[] m_colours = new Vector4[8];
    private readonly Colour32[] m_flatColours = new Colour32[8];
    /// <summary>
    /// Null when the corner colours differ, or before the first cell.
    /// </summary>
    private Colour32? m_shared;

    internal void Run()
    {
        // The cells before the first voxel belong to the first piece. Soft edges also look at the cells all around,
        // which add no triangles of their own.
        VoxelGrid size = m_piece.Size;
        (int x0, int y0, int z0) = (FirstOwn(m_piece.First.X), FirstOwn(m_piece.First.Y), FirstOwn(m_piece.First.Z));
        int ring = m_isSmooth ? 1 : 0;
        (int startX, int startY, int startZ) = m_isSmooth ? (-1, -1, -1) : (x0, y0, z0);
        // One bit for each cell to visit, where cell x is bit x + 1. With 61 voxels and soft edges
        // that is 63 bits, from 0 to 62; 64 would wrap the shift and leave none.
        ulong inside = ((1ul << (size.X + ring - startX)) - 1) << (startX + 1);
        ulong[] rows = m_solid.AlongX;
        for (int z = startZ; z < size.Z + ring; z++)
            for (int y = startY; y < size.Y + ring; y++)
            {
                // A cell at -1 that isn't at the model's edge belongs to the piece before, so no
                // triangle is drawn twice.
                bool isOwnRow = z >= z0 && z < size.Z && y >= y0 && y < size.Y;
                int row = (z + 1) * k_side + y + 1;
                (ulong a, ulong b, ulong c, ulong d) = (rows[row], rows[row + k_side], rows[row + 1], rows[row + k_side + 1]);
                (ulong some, ulong all) = (a | b | c | d, a & b & c & d);
                // Keeps cells where at least one of the eight voxels is solid, but not all of
                // them.
                for (ulong mixed = (some | some >> 1) & ~(all & all >> 1) & inside; mixed != 0; mixed &= mixed - 1)
                {
                    int bit = BitOperations.TrailingZeroCount(mixed);
                    // Bit 0 of a corner's number is x, bit 1 is z and bit 2 is y, as in
                    // SurfaceCells. If only the voxel at x + 1, y + 1, z is solid, c gives 2 and
                    // the code is 32, corner 5.
                    int code = (int)(a >> bit & 3 | (b >> bit & 3) << 2 | (c >> bit & 3) << 4 | (d >> bit & 3) << 6);
                    int x = bit - 1;
                    AddCell(x, y, z, code, isOwnRow && x >= x0 && x < size.X);
                }
            }
        m_vertices.Finish(m_piece, m_buffer, m_isSmooth);

        static int FirstOwn(int first) => first == 0 ? -1 : 0;
    }

    private void AddCell(int x, int y, int z, int code, bool isOwn)
    {
        // Mixed cells can have no triangles: with code 254 each cut ends at corner 0, the only
        // empty one.
        CellTriangle[] triangles = SurfaceCells.Triangles[code];
        if (triangles.Length == 0)
            return;
        // This first voxel may lie outside the model. Only solid corners are read from there, and
        // those are inside.
        MixColours(m_piece.ModelSize.IndexOf(m_piece.First.X + x, m_piece.First.Y + y, m_piece.First.Z + z), code);
        int place = SurfaceVertices.PlaceOf(x, y, z);
        foreach (CellTriangle triangle in triangles)
        {
            (int a, int b, int c) = (Vertex(place, triangle.A, triangle.Way), Vertex(place, triangle.B, triangle.Way), Vertex(place, triangle.C, triangle.Way));
            // Vertex is called for foreign cells too, so that they count in the averages of soft
            // edges. Without soft edges each visited cell is an own one.
            if (isOwn)
                m_buffer.AddTriangle(m_firstVertex + a, m_firstVertex + b, m_firstVertex + c);
        }
    }

    private readonly int Vertex(int cell, int corner, int way)
    {
        int place = cell + SurfaceVertices.Steps[corner];
        return m_isSmooth ? m_vertices.Average(place, way, m_colours[corner]) : m_vertices.Share(place, way, m_flatColours[corner]);
    }

    /// <summary>Mixes for each empty corner the colours of the cell's solid voxels, seen from a point near it.</summary>
    private void MixColours(int first, int code)
    {
        ReadOnlySpan<Voxel> voxels = m_piece.Voxels.AsSpan();
        ReadOnlySpan<int> steps = m_steps;
        Colour32 one = voxels[first + steps[BitOperations.TrailingZeroCount(code)]].Color;
        // Drops solid voxels while they match the first; if none is left, the cell has one colour
        // and needs no weights.
        int rest = code & code - 1;
        while (rest != 0 && voxels[first + steps[BitOperations.TrailingZeroCount(rest)]].Color == one)
            rest &= rest - 1;
        if (rest != 0)
            MixSeveral(first, code);
        else if (m_shared != one)
        {
            // Remembered before alpha is set, since it is compared with the colours of voxels as
            // they are.
            m_shared = one;
            one = one with { A = 255 };
            m_flatColours.AsSpan().Fill(one);
            m_colours.AsSpan().Fill(one.ToVector());
        }
    }

    private void MixSeveral(int first, int code)
    {
        // Otherwise a following cell of the old shared colour would skip the fill and keep these
        // mixed colours.
        m_shared = null;
        ReadOnlySpan<float> weightsOf = SurfaceCells.Weights;
        Span<Vector4> solid = stackalloc Vector4[8];
        for (int rest = code; rest != 0; rest &= rest - 1)
        {
            int i = BitOperations.TrailingZeroCount(rest);
            solid[i] = m_piece.Voxels[first + m_steps[i]].Color.ToVector();
        }
        for (int empty = ~code & 0xFF; empty != 0; empty &= empty - 1)
        {
            int corner = BitOperations.TrailingZeroCount(empty);
            (Vector4 sum, float weights) = (default, 0);
            for (int rest = code; rest != 0; rest &= rest - 1)
            {
                int i = BitOperations.TrailingZeroCount(rest);
                float weight = weightsOf[corner * 8 + i];
                sum += solid[i] * weight;
                weights += weight;
            }
            // The weights needn't add up to 1. For corner 0 with voxels 1 and 7 solid they are
            // 0.147 and 0.027, so the shares are about 84 and 16 percent. The sum can't be zero,
            // as code has a solid voxel and each weight is positive.
            sum /= weights;
            sum.W = 1;
            // Entries of solid corners stay stale, which does no harm because triangles use only
            // empty ones.
            m_colours[corner] = sum;
            m_flatColours[corner] = sum.ToColour32();
        }
    }
}
