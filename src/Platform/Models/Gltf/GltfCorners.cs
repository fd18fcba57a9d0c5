using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

/// <summary>Turns all the ways in which triangles may be listed into one: three corners each, clockwise from outside.</summary>
internal static class GltfCorners
{
    /// <summary>Leaves out triangles with corners that don't exist.</summary>
    /// <param name="indices">Null when the vertices follow each other.</param>
    internal static int[] Triangles(PrimitiveType type, uint[]? indices, int vertexCount)
    {
        int count = indices?.Length ?? vertexCount;
        int triangles = type == PrimitiveType.TRIANGLES ? count / 3 : Math.Max(count - 2, 0);
        int[] corners = new int[triangles * 3];
        int length = 0;
        for (int i = 0; i < triangles; i++)
        {
            (int a, int b, int c) = type switch
            {
                PrimitiveType.TRIANGLE_STRIP => (i, i + 1 + i % 2, i + 2 - i % 2),
                PrimitiveType.TRIANGLE_FAN => (i + 1, i + 2, 0),
                _ => (i * 3, i * 3 + 1, i * 3 + 2),
            };
            uint first = Vertex(a), second = Vertex(b), third = Vertex(c);
            if (!Exists(first) || !Exists(second) || !Exists(third) || first == second || second == third || third == first)
                continue;
            // Mirrored, so they turn the other way than in the file.
            corners[length++] = (int)first;
            corners[length++] = (int)third;
            corners[length++] = (int)second;
        }
        return length == corners.Length ? corners : corners[..length];

        uint Vertex(int i) => indices is null ? (uint)i : indices[i];
        bool Exists(uint vertex) => vertex < vertexCount;
    }
}
