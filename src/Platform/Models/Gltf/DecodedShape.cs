using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Platform.Models.Gltf;

/// <summary>A shape as a list of vertices and one of triangles behind a few lines of text that say what each holds.</summary>
internal static class DecodedShape
{
    private const int k_corners = 3;

    /// <exception cref="InvalidDataException">It holds other things than were announced.</exception>
    internal static void Read(ReadOnlySpan<byte> file, Span<Vector3> places, Span<Vector3> normals, Span<Vector2> points, Span<int> corners)
    {
        ReadOnlySpan<byte> end = "end_header\n"u8;
        int head = file.IndexOf(end);
        string[] lines = head < 0 ? [] : Encoding.ASCII.GetString(file[..head]).Split('\n');
        int vertices = Count(lines, "element vertex "), triangles = Count(lines, "element face ");
        string[] parts = [.. lines.Where(static line => line.StartsWith("property ") && !line.StartsWith("property list "))];
        bool hasPlaces = parts.Take(3).SequenceEqual(["property float x", "property float y", "property float z"]);
        if (!hasPlaces || vertices != places.Length || triangles * k_corners > corners.Length)
            throw new InvalidDataException("The shape holds other things than its model says");

        ReadOnlySpan<byte> rest = file[(head + end.Length)..];
        bool hasNormals = parts.Contains("property float nx"), hasPoints = lines.Contains("property list uchar float texcoord");
        int stride = parts.Sum(static part => part.StartsWith("property uchar") ? 1 : 4);
        for (int i = 0; i < vertices; i++, rest = rest[stride..])
        {
            places[i] = MemoryMarshal.Read<Vector3>(rest);
            if (hasNormals)
                normals[i] = MemoryMarshal.Read<Vector3>(rest[12..]);
        }
        for (int i = 0; i < triangles; i++)
        {
            // Each list begins with its length.
            Span<int> triangle = corners.Slice(i * k_corners, k_corners);
            MemoryMarshal.Cast<byte, int>(rest[1..13]).CopyTo(triangle);
            rest = rest[13..];
            if (!hasPoints)
                continue;
            for (int k = 0; k < k_corners; k++)
                points[triangle[k]] = MemoryMarshal.Read<Vector2>(rest[(1 + k * 8)..]);
            rest = rest[25..];
        }
    }

    private static int Count(string[] lines, string what) =>
        Array.Find(lines, line => line.StartsWith(what)) is { } line && int.TryParse(line.AsSpan(what.Length), out int count) ? count : -1;
}
