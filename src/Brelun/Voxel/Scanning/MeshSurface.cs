/*
 * Holds a mesh ready for ray casts and answers the colour where a ray hit. The constructor moves
 * the vertices into the scan's frame and reads the materials once. MakeOutside and MakeInside
 * build trees over the same triangles with opposite winding, and ColourAt must be told which of
 * the two a hit came from.
 */
using System.Runtime.InteropServices;

namespace Brelun.VoxelEngine;

/// <summary>A mesh as a scan sees it: its triangles in the frame of the scan, and the colour at any place on them.</summary>
internal sealed class MeshSurface
{
    private readonly Vector3[] m_vertices;
    private readonly Vector2[] m_texturePoints;
    private readonly Colour32[] m_colours;
    private readonly int[][] m_subMeshes;
    private readonly Paint[] m_paints;

    internal MeshSurface(Mesh mesh, Material[] materials, Matrix4x4 toScan)
    {
        m_vertices = Array.ConvertAll(mesh.Vertices, vertex => Vector3.Transform(vertex, toScan));
        m_texturePoints = mesh.TexturePoints;
        m_colours = mesh.Colours;
        m_subMeshes = mesh.SubMeshes;
        // With fewer materials than sub-meshes the last one serves the rest: three sub-meshes and
        // two materials use 0, 1, 1. At least one material is needed, or the index is -1.
        m_paints = [.. m_subMeshes.Select((_, i) => new Paint(materials[Math.Min(i, materials.Length - 1)]))];
        Box = Bounds.FromPoints(m_vertices);
    }

    /// <summary>What a material gives to the colour; materials may change while workers read this.</summary>
    private readonly record struct Paint(Vector4 Colour, Texture? Texture, byte[] Pixels, Vector2 Tiling, Vector2 Offset, bool HasBakedShade)
    {
        internal Paint(Material material) : this(material, material.Texture?.Finest) { }

        private Paint(Material material, Texture? texture)
            : this(material.Colour.ToVector(), texture, texture?.Pixels ?? [], material.Tiling, material.TextureOffset, material.HasBakedShade) { }
    }

    internal Bounds Box { get; }

    /// <summary>Rays meet its faces from outside.</summary>
    internal TriangleTree MakeOutside() => new(m_vertices, m_subMeshes);

    /// <summary>Rays meet its faces from inside. Triangles keep their numbers.</summary>
    internal TriangleTree MakeInside() => new(m_vertices, Array.ConvertAll(m_subMeshes, TurnInsideOut));

    internal Vector4 ColourAt(in TriangleHit hit, bool isInside)
    {
        // Triangles are numbered through all sub-meshes in order, whole ones only. With 6 and 9
        // indices, triangle 3 starts at corner 9; less 6 that is corner 3 of the second sub-mesh.
        int part = 0, corner = hit.Triangle * 3;
        while (corner >= m_subMeshes[part].Length / 3 * 3)
            corner -= m_subMeshes[part++].Length / 3 * 3;
        // The inside tree was built with the last two corners swapped, so its V and W belong to
        // them in that order.
        ReadOnlySpan<int> triangle = m_subMeshes[part].AsSpan(corner, 3);
        (int a, int b, int c) = isInside ? (triangle[0], triangle[2], triangle[1]) : (triangle[0], triangle[1], triangle[2]);
        // The three weights add up to 1: V = 0.25 and W = 0.5 leave 0.25 for the first corner.
        float u = 1 - hit.V - hit.W;
        Paint paint = m_paints[part];
        // A texture goes before vertex colours, which are then ignored even if there are no
        // texture points.
        if (paint.Texture is { } texture)
            return m_texturePoints.Length == 0
                ? paint.Colour
                : paint.Colour * Texel(texture, paint, u * m_texturePoints[a] + hit.V * m_texturePoints[b] + hit.W * m_texturePoints[c]);
        if (m_colours.Length == 0)
            return paint.Colour;
        // With baked shade the vertex alpha is dropped, so opacity comes from the material alone.
        Vector4 colour = u * m_colours[a].ToVector() + hit.V * m_colours[b].ToVector() + hit.W * m_colours[c].ToVector();
        if (paint.HasBakedShade)
            colour.W = 1;
        return paint.Colour * colour;
    }

    private static Vector4 Texel(Texture texture, in Paint paint, Vector2 point)
    {
        // The clamp keeps the far edge inside: at width 256, an X of 1 gives 256 and is read as
        // 255.
        point = texture.PlaceOf(point * paint.Tiling + paint.Offset);
        int x = Math.Clamp((int)(point.X * texture.Width), 0, texture.Width - 1), y = Math.Clamp((int)(point.Y * texture.Height), 0, texture.Height - 1);
        return MemoryMarshal.Cast<byte, Color32Bit>(paint.Pixels)[y * texture.Width + x].ReadRGBA();
    }

    /// <summary>
    /// Works on a copy, for ColourAt still reads the indices in their first order. Corners 0, 1, 2
    /// become 0, 2, 1, and each triangle stays in its position.
    /// </summary>
    private static int[] TurnInsideOut(int[] indices)
    {
        int[] turned = [.. indices];
        for (int i = 0; i + 2 < turned.Length; i += 3)
            (turned[i + 1], turned[i + 2]) = (turned[i + 2], turned[i + 1]);
        return turned;
    }
}
