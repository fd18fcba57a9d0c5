using SharpGLTF.Schema2;
using Material = Platform.Graphics.Material;

namespace Platform.Models.Gltf;

/// <summary>Points and lines, which have no size in a file, as thin solid things. They are drawn without light.</summary>
internal static class GltfStrokes
{
    /// <summary>Radius of lines and points, as a part of the whole that they belong to.</summary>
    private const float k_lineRadius = 0.006f, k_pointRadius = 0.02f;

    /// <summary>Most points of a cloud that are shown: of more, only some are.</summary>
    private const int k_mostPoints = 100_000;

    private static readonly Vector3[] s_tips = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];

    internal static bool Are(PrimitiveType type) =>
        type is PrimitiveType.POINTS or PrimitiveType.LINES or PrimitiveType.LINE_LOOP or PrimitiveType.LINE_STRIP;

    /// <param name="indices">Null when the vertices follow each other.</param>
    /// <param name="colours">Of the vertices, or none.</param>
    internal static GltfPart? Read(PrimitiveType type, uint[]? indices, Vector3[] vertices, Vector4[] colours, Material material)
    {
        float radius = Bounds.FromPoints(vertices).Size.LargestComponent() * (type == PrimitiveType.POINTS ? k_pointRadius : k_lineRadius);
        int length = indices?.Length ?? vertices.Length;
        int strokes = type == PrimitiveType.LINES ? length / 2 : type == PrimitiveType.LINE_STRIP ? length - 1 : length;
        int step = Math.Max((strokes + k_mostPoints - 1) / k_mostPoints, 1);
        var builder = new MeshBuilder();
        for (int i = 0; i < strokes; i += step)
        {
            int first = type == PrimitiveType.LINES ? i * 2 : i, last = type == PrimitiveType.POINTS ? first : (first + 1) % length;
            uint a = indices?[first] ?? (uint)first, b = indices?[last] ?? (uint)last;
            if (a >= vertices.Length || b >= vertices.Length)
                continue;
            Add(builder, (vertices[a], ColourAt(a)), (vertices[b], ColourAt(b)), radius);
        }
        return builder.TriangleCount == 0 ? null : new GltfPart
        {
            Material = new Material(Shading.Unlit, material.Colour),
            Vertices = builder.Vertices.ToArray(),
            Normals = builder.Normals.ToArray(),
            Colours = builder.Colours.ToArray(),
            Corners = builder.ToMesh().SubMeshes[0],
        };

        Colour32 ColourAt(uint i) => i < colours.Length ? Colour.FromLight(colours[i]).ToBytes() : Colour32.White;
    }

    /// <summary>A small octahedron, drawn out between both ends.</summary>
    private static void Add(MeshBuilder builder, (Vector3 Place, Colour32 Colour) from, (Vector3 Place, Colour32 Colour) to, float radius)
    {
        bool isLine = from.Place != to.Place;
        Quaternion turn = Rotation.FromTo(Vector3.UnitX, isLine ? to.Place - from.Place : Vector3.UnitX);
        int first = builder.VertexCount;
        // The sides of a line begin at its one end and end at its other.
        foreach (Vector3 tip in s_tips)
            AddVertex(tip.X > 0 ? to : from, tip);
        if (isLine)
            for (int side = 2; side < s_tips.Length; side++)
                AddVertex(to, s_tips[side]);
        int far = isLine ? s_tips.Length : 2;
        for (int i = 0; i < 4; i++)
        {
            // Round the line: up, to the far side, down, to the near side.
            (int a, int b) = i switch { 0 => (0, 2), 1 => (2, 1), 2 => (1, 3), _ => (3, 0) };
            builder.AddTriangle(first, first + far + a, first + far + b);
            builder.AddTriangle(first + 1, first + 2 + b, first + 2 + a);
            if (isLine)
                builder.AddQuad(first + 2 + a, first + 2 + b, first + far + b, first + far + a);
        }

        void AddVertex((Vector3 Place, Colour32 Colour) end, Vector3 tip)
        {
            builder.Colour = end.Colour;
            builder.AddVertex(end.Place + turn.Rotate(tip * radius), turn.Rotate(tip));
        }
    }
}
