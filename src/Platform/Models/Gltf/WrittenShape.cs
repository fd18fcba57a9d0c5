/*
 * Reads places, normals, texture points and triangles from lines of text into the lists of a
 * ShapeRoom. The first three are collected as they come; each corner of a triangle then picks from
 * them by number, so they must stand before the triangles that use them. Lines of other kinds are
 * skipped.
 */
using System.Globalization;
using System.Text;

namespace Platform.Models.Gltf;

/// <summary>A shape as lines of text, in which whole numbers can be read as well. It has no colours.</summary>
internal static class WrittenShape
{
    /// <exception cref="InvalidDataException">It holds other things than were announced.</exception>
    internal static void Read(byte[] file, ShapeRoom room)
    {
        List<Vector3> places = [], normals = [], points = [];
        // What shares a place may have other normals or texture points.
        var vertices = new Dictionary<string, int>();
        // Corners written so far, and so the next free position in room.Corners.
        int count = 0;
        using var lines = new StreamReader(new MemoryStream(file), Encoding.ASCII);
        while (lines.ReadLine() is { } line)
            switch (line.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                case ["v", .. var numbers]:
                    places.Add(ReadVector(numbers));
                    break;
                case ["vn", .. var numbers]:
                    normals.Add(ReadVector(numbers));
                    break;
                case ["vt", .. var numbers]:
                    points.Add(ReadVector(numbers));
                    break;
                // Takes triangles only, and only while there is room; any other face falls through
                // to the exception below.
                case ["f", var a, var b, var c] when count + 3 <= room.Corners.Length:
                    foreach (string corner in (ReadOnlySpan<string>)[a, b, c])
                        room.Corners[count++] = FindVertex(corner, room);
                    break;
                case ["f", ..]:
                    throw new InvalidDataException("The shape has other corners than its model says");
            }

        int FindVertex(string corner, ShapeRoom room)
        {
            if (vertices.TryGetValue(corner, out int vertex))
                return vertex;
            // Count is read before the entry is added, so vertices are numbered 0, 1, 2 in the
            // order they are first met.
            vertices[corner] = vertex = vertices.Count;
            if (vertex >= room.Places.Length)
                throw new InvalidDataException("The shape has more vertices than its model says");
            // The text counts from 1, the lists from 0: "7/3/2" gives 6, 2, 1. An empty number, as
            // in "7//2", gives -1, which stands for no entry.
            int[] numbers = [.. corner.Split('/').Select(static number => int.TryParse(number, out int value) ? value - 1 : -1)];
            room.Places[vertex] = places[numbers[0]];
            // Read only if the text has points and the model has a list for them.
            if (points.Count > 0 && room.Points.Length > 0)
                room.Points[vertex] = new Vector2(points[numbers[1]].X, points[numbers[1]].Y);
            if (normals.Count > 0 && room.Normals.Length > 0)
                room.Normals[vertex] = normals[numbers[2]];
            return vertex;
        }
    }

    private static Vector3 ReadVector(string[] numbers)
    {
        // Numbers that are missing stay 0 and those after the third are ignored, so "vt 0.5 0.25"
        // gives (0.5, 0.25, 0).
        Vector3 vector = default;
        for (int i = 0; i < Math.Min(numbers.Length, 3); i++)
            vector = vector.With(i, float.Parse(numbers[i], CultureInfo.InvariantCulture));
        return vector;
    }
}
