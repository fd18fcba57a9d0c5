namespace Platform.Graphics;

/// <summary>Rounded solids of few triangles. Sizes are full widths unless they are called a radius.</summary>
public static class Solids
{
    /// <summary>Metres of rounding from which one slanted strip is too coarse.</summary>
    private const float k_softFrom = 0.02f;

    /// <summary>Cosine of the widest bend that still looks round.</summary>
    private const float k_gentle = 0.6f;

    /// <summary>How many corners a circle needs to look round at arm's length.</summary>
    internal static int Corners(float radius, int least = 10) => Math.Clamp((int)(80 * MathF.Sqrt(radius)) * 2, least, 28);

    /// <summary>Edges rounded by a third of the smallest side; the top may be smaller than the bottom.</summary>
    public static void AddBox(MeshBuilder builder, Vector3 size, Vector3 center, Quaternion turn, float topWidth = 1, float topLength = 1)
    {
        Vector3 half = size / 2;
        float round = MathF.Min(size.X, MathF.Min(size.Y, size.Z)) / 3;
        if (round > k_softFrom)
        {
            AddCushion(builder, half, round, center, turn);
            return;
        }
        int first = builder.VertexCount;
        // A corner has one vertex for each of its three faces; the strips between them are the rounding.
        for (int axis = 0; axis < 3; axis++)
            for (int corner = 0; corner < 8; corner++)
            {
                var sign = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner & 4) / 2 - 1);
                Vector3 point = (sign * (half - new Vector3(round))).With(axis, sign[axis] * half[axis]), normal = Axes.Along(axis, sign[axis]);
                float up = point.Y / size.Y + 0.5f;
                point *= new Vector3(Scalar.Lerp(1, topWidth, up), 1, Scalar.Lerp(1, topLength, up));
                if (axis != 1)
                    normal.Y = (1 - (axis == 0 ? topWidth : topLength)) * half[axis] / size.Y;
                builder.AddVertex(center + turn.Rotate(point), Vector3.Normalize(turn.Rotate(normal)));
            }
        int At(int axis, int corner) => first + axis * 8 + corner;
        for (int axis = 0; axis < 3; axis++)
        {
            int u = 1 << (axis + 1) % 3, v = 1 << (axis + 2) % 3, w = 1 << axis;
            AddQuad(builder, At(axis, 0), At(axis, v), At(axis, u | v), At(axis, u));
            AddQuad(builder, At(axis, w), At(axis, w | u), At(axis, w | u | v), At(axis, w | v));
            // The four edges along this axis, each between the faces of the two others.
            int next = (axis + 1) % 3, last = (axis + 2) % 3;
            foreach (int corner in (ReadOnlySpan<int>)[0, u, v, u | v])
                AddQuad(builder, At(next, corner), At(next, corner | w), At(last, corner | w), At(last, corner));
        }
        for (int corner = 0; corner < 8; corner++)
            builder.AddOutward(At(0, corner), At(1, corner), At(2, corner));
    }

    /// <summary>A box whose rounding is large enough to be seen as one.</summary>
    private static void AddCushion(MeshBuilder builder, Vector3 half, float round, Vector3 center, Quaternion turn)
    {
        // Tangents of the angles from one side of a face to the other; the middle two have the flat part between them.
        ReadOnlySpan<float> bends = [-1, -0.414f, 0, 0, 0.414f, 1];
        int last = bends.Length - 1;
        for (int face = 0; face < 6; face++)
        {
            int axis = face / 2, first = builder.VertexCount;
            for (int i = 0; i <= last; i++)
                for (int j = 0; j <= last; j++)
                {
                    int side = face % 2 * 2 - 1;
                    Vector3 normal = Vector3.Normalize(Axes.From(axis, side, bends[i], bends[j]));
                    Vector3 core = Axes.From(axis, side, i > last / 2 ? 1 : -1, j > last / 2 ? 1 : -1);
                    builder.AddVertex(center + turn.Rotate(core * (half - new Vector3(round)) + normal * round), turn.Rotate(normal));
                }
            for (int i = 0; i < last; i++)
                for (int j = 0; j < last; j++)
                {
                    int at = first + i * (last + 1) + j, next = at + last + 1;
                    AddQuad(builder, at, at + 1, next + 1, next);
                }
        }
    }

    public static void AddBall(MeshBuilder builder, Vector3 halfAxes, Vector3 center, int? sides = null)
    {
        int corners = sides ?? Corners(MathF.Max(halfAxes.X, MathF.Max(halfAxes.Y, halfAxes.Z))), rows = corners / 2 + 1;
        var rings = new List<Vector3[]>();
        for (int row = 1; row < rows; row++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.PI * row / rows);
            rings.Add(Ring(corners, around => center + halfAxes * new Vector3(around.X * sin, -cos, around.Y * sin)));
        }
        int first = builder.VertexCount;
        Loft.Add(builder, rings, center - Vector3.UnitY * halfAxes.Y, center + Vector3.UnitY * halfAxes.Y);
        for (int i = first; i < builder.VertexCount; i++)
            builder.Normals[i] = ((builder.Vertices[i] - center) / (halfAxes * halfAxes)).NormalisedOrZero();
    }

    /// <summary>Adds what is turned about the y axis of the frame: rows of radius and height. Gentle bends are smooth, others are edges.</summary>
    public static void AddLathe(MeshBuilder builder, ReadOnlySpan<Vector2> profile, Vector3 origin, Quaternion turn, int sides = 16)
    {
        for (int i = 0; i + 1 < profile.Length; i++)
        {
            Vector2 a = profile[i], b = profile[i + 1];
            Vector2 normal = Normal(a, b);
            Vector2 atA = i > 0 ? Bend(normal, Normal(profile[i - 1], a)) : normal;
            Vector2 atB = i + 2 < profile.Length ? Bend(normal, Normal(b, profile[i + 2])) : normal;
            int first = builder.VertexCount;
            for (int side = 0; side <= sides; side++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * side / sides);
                Add(a, atA);
                Add(b, atB);

                void Add(Vector2 point, Vector2 n) => builder.AddVertex(
                    origin + turn.Rotate(new Vector3(point.X * cos, point.Y, point.X * sin)),
                    turn.Rotate(new Vector3(n.X * cos, n.Y, n.X * sin)));
            }
            for (int side = 0; side < sides; side++)
            {
                int at = first + side * 2;
                if (a.X > 0)
                    builder.AddOutward(at, at + 1, at + 2);
                if (b.X > 0)
                    builder.AddOutward(at + 1, at + 3, at + 2);
            }
        }

        static Vector2 Bend(Vector2 own, Vector2 other) => Vector2.Dot(own, other) > k_gentle ? Vector2.Normalize(own + other) : own;
    }

    /// <summary>The same outline with a point more wherever it bends gently.</summary>
    internal static Vector2[] Soften(ReadOnlySpan<Vector2> profile)
    {
        var soft = new List<Vector2>();
        int from = 0;
        for (int i = 1; i < profile.Length; i++)
        {
            if (i < profile.Length - 1 && IsGentle(profile[i - 1], profile[i], profile[i + 1]))
                continue;
            soft.AddRange(Loft.Smooth(profile[from..(i + 1)].ToArray(), i - from > 1 ? 2 : 1, Vector2.Lerp).Skip(soft.Count > 0 ? 1 : 0));
            from = i;
        }
        return [.. soft];
    }

    /// <summary>Whether an outline bends gently at its middle point. Pieces of very different length don't: they would swing about there.</summary>
    private static bool IsGentle(Vector2 a, Vector2 b, Vector2 c)
    {
        float ratio = Vector2.Distance(a, b) / MathF.Max(Vector2.Distance(b, c), 1e-9f);
        return Vector2.Dot(Normal(a, b), Normal(b, c)) > k_gentle && ratio is > 0.25f and < 4;
    }

    private static Vector2 Normal(Vector2 from, Vector2 to) => new Vector2(to.Y - from.Y, from.X - to.X).NormalisedOrZero();

    /// <summary>A short cylinder along the y axis of the frame, its rims a little rounded.</summary>
    public static void AddDrum(MeshBuilder builder, float radius, float length, Vector3 center, Quaternion turn)
    {
        float half = length / 2, round = MathF.Min(radius, half) * 0.3f;
        Vector2[] outline =
            [new(0, -half), new(radius - round, -half), new(radius, round - half), new(radius, half - round), new(radius - round, half), new(0, half)];
        AddLathe(builder, outline, center, turn, Corners(radius, least: 14));
    }

    public static void AddRod(MeshBuilder builder, float radius, Vector3 from, Vector3 to) =>
        AddLathe(builder, [new(0, 0), new(radius, 0), new(radius, Vector3.Distance(from, to)), new(0, Vector3.Distance(from, to))], from,
            Rotation.FromTo(Vector3.UnitY, to - from), 6);

    /// <summary>A round ring about the y axis of the frame.</summary>
    public static void AddRing(MeshBuilder builder, float radius, float thickness, Vector3 center, Quaternion turn, int? sides = null)
    {
        Span<Vector2> profile = stackalloc Vector2[9];
        for (int i = 0; i < profile.Length; i++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * i / (profile.Length - 1));
            profile[i] = new Vector2(radius + cos * thickness / 2, sin * thickness / 2);
        }
        AddLathe(builder, profile, center, turn, sides ?? Corners(radius, least: 18));
    }

    /// <summary>Points placed from those round the unit circle.</summary>
    internal static Vector3[] Ring(int sides, Func<Vector2, Vector3> place)
    {
        var ring = new Vector3[sides];
        for (int i = 0; i < sides; i++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * i / sides);
            ring[i] = place(new Vector2(cos, sin));
        }
        return ring;
    }

    private static void AddQuad(MeshBuilder builder, int a, int b, int c, int d)
    {
        builder.AddOutward(a, b, c);
        builder.AddOutward(a, c, d);
    }

    /// <summary>A triangle turned to where its corners' normals point.</summary>
    internal static void AddOutward(this MeshBuilder builder, int a, int b, int c)
    {
        Span<Vector3> v = builder.Vertices, n = builder.Normals;
        if (Vector3.Dot(Vector3.Cross(v[b] - v[a], v[c] - v[a]), n[a] + n[b] + n[c]) >= 0)
            builder.AddTriangle(a, b, c);
        else
            builder.AddTriangle(a, c, b);
    }
}
