/*
 * Reads the ply text and bytes that the decoder writes and fills the caller's lists in a
 * ShapeRoom. The header lines give the counts and the layout of a vertex, from which Read works
 * out where each number lies. It then walks the bytes once, first through the vertices and then
 * through the triangles, so both loops must move on by exactly what each entry takes.
 */
using System.Runtime.InteropServices;
using System.Text;

namespace Platform.Models.Gltf;

/// <summary>A shape as a list of vertices and one of triangles behind a few lines of text that say what each holds.</summary>
internal static class DecodedShape
{
    private const int k_corners = 3;

    /// <returns>False when the decoder couldn't write it in this form.</returns>
    /// <exception cref="InvalidDataException">It holds other things than were announced.</exception>
    internal static bool Read(ReadOnlySpan<byte> file, ShapeRoom room)
    {
        // Without this line the caller gets false and decodes the shape again as obj.
        ReadOnlySpan<byte> end = "end_header\n"u8;
        int head = file.IndexOf(end);
        if (head < 0)
            return false;
        string[] lines = Encoding.ASCII.GetString(file[..head]).Split('\n');
        int vertices = Count(lines, "element vertex "), triangles = Count(lines, "element face ");
        string[] parts = [.. lines.Where(static line => line.StartsWith("property ") && !line.StartsWith("property list "))];
        // Places are read from the very start of a vertex, so x, y and z must come first.
        bool hasPlaces = parts.Take(3).SequenceEqual(["property float x", "property float y", "property float z"]);
        if (!hasPlaces || vertices != room.Places.Length || triangles * k_corners > room.Corners.Length)
            throw new InvalidDataException("The shape holds other things than its model says");

        ReadOnlySpan<byte> rest = file[(head + end.Length)..];
        // With floats x, y, z, nx, ny, nz and then four uchar colours, normal is 12, colour 24 and
        // stride 28.
        int normal = PlaceOf(parts, "nx"), colour = PlaceOf(parts, "red"), stride = parts.Sum(SizeOf);
        int shades = parts.Count(static part => part.Split(' ')[^1] is "red" or "green" or "blue" or "alpha");
        bool areBytes = parts.Contains("property uchar red"), hasPoints = lines.Contains("property list uchar float texcoord");
        for (int i = 0; i < vertices; i++, rest = rest[stride..])
        {
            room.Places[i] = MemoryMarshal.Read<Vector3>(rest);
            if (normal >= 0 && room.Normals.Length > 0)
                room.Normals[i] = MemoryMarshal.Read<Vector3>(rest[normal..]);
            // With three shades, the fourth component keeps what the caller filled in.
            for (int k = 0; colour >= 0 && room.Colours.Length > 0 && k < shades; k++)
                room.Colours[i] = room.Colours[i].With(k, areBytes ? rest[colour + k] / 255f : MemoryMarshal.Read<float>(rest[(colour + k * sizeof(float))..]));
        }
        for (int i = 0; i < triangles; i++)
        {
            // Each list begins with its length.
            Span<int> triangle = room.Corners.Slice(i * k_corners, k_corners);
            // One byte of length and three ints of 4 bytes make 13.
            MemoryMarshal.Cast<byte, int>(rest[1..13]).CopyTo(triangle);
            rest = rest[13..];
            if (!hasPoints)
                continue;
            // Points come per corner but are kept per vertex, so the last triangle that uses a
            // vertex decides.
            for (int k = 0; k < k_corners && room.Points.Length > 0; k++)
                room.Points[triangle[k]] = MemoryMarshal.Read<Vector2>(rest[(1 + k * 8)..]);
            // One byte of length and six floats make 25, which are passed over even when nobody
            // wants the points.
            rest = rest[25..];
        }
        return true;
    }

    private static int SizeOf(string part) => part.StartsWith("property uchar") ? 1 : 4;

    /// <summary>Where a number begins in the bytes of a vertex; -1 when it has none.</summary>
    private static int PlaceOf(string[] parts, string name) =>
        Array.FindIndex(parts, part => part.EndsWith($" {name}")) is >= 0 and var at ? parts.Take(at).Sum(SizeOf) : -1;

    /// <summary>
    /// Gives -1 for a missing or unreadable count, which can't match the number of places.
    /// </summary>
    private static int Count(string[] lines, string what) =>
        Array.Find(lines, line => line.StartsWith(what)) is { } line && int.TryParse(line.AsSpan(what.Length), out int count) ? count : -1;
}
