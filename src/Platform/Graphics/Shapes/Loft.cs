namespace Platform.Graphics;

/// <summary>Closed smooth surfaces through rings of points that all have the same number of corners.</summary>
public static class Loft
{
    /// <summary>Adds the surface between the rings, each of which lies round its own middle.</summary>
    /// <param name="startPoint">Closes the beginning with a point in the middle; null leaves it open.</param>
    public static void Add(MeshBuilder builder, IReadOnlyList<Vector3[]> rings, Vector3? startPoint = null, Vector3? endPoint = null)
    {
        int sides = rings[0].Length, rows = rings.Count, first = builder.VertexCount;
        for (int row = 0; row < rows; row++)
        {
            Vector3 middle = Middle(rings[row]);
            for (int i = 0; i < sides; i++)
            {
                Vector3 before = row > 0 ? rings[row - 1][i] : startPoint ?? rings[0][i];
                Vector3 after = row + 1 < rows ? rings[row + 1][i] : endPoint ?? rings[^1][i];
                Vector3 around = rings[row][(i + 1) % sides] - rings[row][(i + sides - 1) % sides];
                Vector3 normal = Vector3.Cross(around, after - before), outward = rings[row][i] - middle;
                float length = normal.Length();
                builder.AddVertex(rings[row][i], length < 1e-12f ? Vector3.Normalize(outward) : normal / (Vector3.Dot(normal, outward) < 0 ? -length : length));
            }
        }
        for (int row = 0; row + 1 < rows; row++)
            for (int i = 0; i < sides; i++)
            {
                int a = first + row * sides + i, b = first + row * sides + (i + 1) % sides;
                builder.AddOutward(a, b, b + sides);
                builder.AddOutward(a, b + sides, a + sides);
            }
        if (startPoint is { } start)
            AddFan(builder, first, sides, start, start - Middle(rings[Math.Min(1, rows - 1)]));
        if (endPoint is { } end)
            AddFan(builder, first + (rows - 1) * sides, sides, end, end - Middle(rings[Math.Max(rows - 2, 0)]));
    }

    private static void AddFan(MeshBuilder builder, int ring, int sides, Vector3 point, Vector3 outward)
    {
        int middle = builder.AddVertex(point, outward.NormalisedOrZero());
        for (int i = 0; i < sides; i++)
            builder.AddOutward(middle, ring + i, ring + (i + 1) % sides);
    }

    /// <summary>Points on a smooth curve through the given ones, with a number of steps between each two.</summary>
    internal static List<T> Smooth<T>(IReadOnlyList<T> points, int steps, Func<T, T, float, T> blend)
    {
        var smooth = new List<T>();
        for (int i = 0; i + 1 < points.Count; i++)
            for (int step = 0; step < steps; step++)
                smooth.Add(step == 0 ? points[i] : Between(points, i, (float)step / steps, blend));
        smooth.Add(points[^1]);
        return smooth;
    }

    /// <summary>Blends of the neighbours' extensions: passes through all points without a corner.</summary>
    private static T Between<T>(IReadOnlyList<T> points, int i, float t, Func<T, T, float, T> blend)
    {
        T a = points[Math.Max(i - 1, 0)], b = points[i], c = points[i + 1], d = points[Math.Min(i + 2, points.Count - 1)];
        T first = blend(blend(a, b, t + 1), blend(b, c, t), (t + 1) / 2);
        T second = blend(blend(b, c, t), blend(c, d, t - 1), t / 2);
        return blend(first, second, t);
    }

    private static Vector3 Middle(Vector3[] ring)
    {
        Vector3 sum = default;
        foreach (Vector3 point in ring)
            sum += point;
        return sum / ring.Length;
    }
}
