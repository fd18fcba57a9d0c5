/*
 * Writes one rectangle of a block mesh into the buffer as four vertices and two triangles. AddQuad
 * places and scales the corners, has Grow widen them and Shade darken some, then lets SplitsAcross
 * choose the diagonal. All steps rely on one corner order: low, +v, +u, +u+v.
 */
namespace Brelun.VoxelEngine;

internal readonly ref partial struct BlockMesher
{
    private void AddQuad(Vector3 corner, Vector3 u, Vector3 v, Vector3 normal, Colour32 colour, int shaded, bool isFront)
    {
        // Room is made before any span is taken, since a span would go on pointing to an array
        // that growing had replaced.
        m_buffer.MakeRoom(4, 6);
        int first = m_buffer.VertexCount;
        Span<Vector3> vertices = m_buffer.Vertices.AsSpan(first, 4);
        corner = (corner + m_piece.Place) * m_piece.VoxelSize;
        (u, v) = (u * m_piece.VoxelSize, v * m_piece.VoxelSize);
        vertices[0] = corner;
        vertices[1] = corner + v;
        vertices[2] = corner + u;
        vertices[3] = corner + u + v;
        // Normalised, so that the overlap is the same distance whatever the size of the rectangle.
        if (m_overlap > 0)
            Grow(vertices, Vector3.Normalize(u) * m_overlap, Vector3.Normalize(v) * m_overlap);
        m_buffer.Normals.AsSpan(first, 4).Fill(normal);

        Span<Colour32> colours = m_buffer.Colours.AsSpan(first, 4);
        colours.Fill(colour);
        if (shaded != 0)
            Shade(colours, shaded);

        Span<int> indices = m_buffer.Indices.AsSpan(m_buffer.IndexCount, 6);
        // The triangles share corners 1 and 2 when split across, else 0 and 3; isFront reverses
        // the winding.
        ReadOnlySpan<byte> order = (SplitsAcross(shaded), isFront) switch
        {
            (true, true) => [2, 3, 1, 1, 0, 2],
            (true, false) => [2, 0, 1, 1, 3, 2],
            (false, true) => [3, 1, 0, 0, 2, 3],
            (false, false) => [3, 2, 0, 0, 1, 3],
        };
        for (int i = 0; i < 6; i++)
            indices[i] = first + order[i];
        m_buffer.VertexCount += 4;
        m_buffer.IndexCount += 6;
    }

    private static void Grow(Span<Vector3> vertices, Vector3 u, Vector3 v)
    {
        vertices[0] += -u - v;
        vertices[1] += v - u;
        vertices[2] += u - v;
        vertices[3] += u + v;
    }

    private void Shade(Span<Colour32> colours, int shaded)
    {
        // Corner 0 is read while it still has the plain colour. The last factor leaves alpha
        // alone.
        Vector4 dark = colours[0].ToVector() * new Vector4(1 - m_shade, 1 - m_shade, 1 - m_shade, 1);
        Colour32 colour = dark.ToColour32();
        if ((shaded & CornerShades.k_low) != 0)
            colours[0] = colour;
        if ((shaded & CornerShades.k_highV) != 0)
            colours[1] = colour;
        if ((shaded & CornerShades.k_highU) != 0)
            colours[2] = colour;
        if ((shaded & CornerShades.k_high) != 0)
            colours[3] = colour;
    }

    /// <summary>The diagonal along which the shading of the corners blends without a visible fold.</summary>
    private static bool SplitsAcross(int shaded)
    {
        // A single odd corner gets a triangle to itself: with only k_low shaded, across is 0 and
        // along 1, so the cut runs between corners 1 and 2. Two opposite dark corners give false
        // either way.
        int across = BitOperations.PopCount((uint)shaded & (CornerShades.k_highU | CornerShades.k_highV));
        int along = BitOperations.PopCount((uint)shaded & (CornerShades.k_low | CornerShades.k_high));
        return across > along ? across + along > 2 : across + along == 1;
    }
}
