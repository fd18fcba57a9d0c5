namespace Brelun.House;

/// <summary>The road round the table, the way to the mill, and the pond beside it.</summary>
internal static partial class Meadow
{
    /// <summary>Metres from the table's middle to both edges of the road round it, and how wide these are.</summary>
    private const float k_roadFrom = 3.1f, k_roadTo = 3.7f, k_border = 0.05f;

    /// <summary>Metres from the middle of the path to the mill to its edges.</summary>
    private const float k_halfPath = 0.46f;

    private const int k_pathSteps = 40;

    private static readonly Vector3[] s_alongPath = [.. Enumerable.Range(0, k_pathSteps + 1).Select(i => PathAt((float)i / k_pathSteps))];

    /// <summary>A place on the path from the road to the mill, from 0 to 1: it leads past the pond in soft bends.</summary>
    private static Vector3 PathAt(float t)
    {
        // Each with how far it goes aside for a metre ahead.
        ReadOnlySpan<(Vector2 Place, float Aside)> bends = [(new(2, 3.9f), 0), (new(2.5f, 6.9f), 0.45f), (new(7.2f, 13), 0.75f), (new(11.15f, 21.75f), 0.45f)];
        float z = Scalar.Lerp(bends[0].Place.Y, bends[^1].Place.Y, t);
        int i = 1;
        while (i + 1 < bends.Length && z > bends[i].Place.Y)
            i++;
        ((Vector2 from, float leaving), (Vector2 to, float arriving)) = (bends[i - 1], bends[i]);
        float length = to.Y - from.Y, part = (z - from.Y) / length, rest = 1 - part;
        float bow = part * rest * (leaving * rest - arriving * part) * length;
        return new Vector3(Scalar.Lerp(from.X, to.X, part * part * (3 - 2 * part)) + bow, 0, z);
    }

    /// <summary>Metres over the ground from a place to the middle of the path.</summary>
    private static float DistanceToPath(Vector3 place)
    {
        place.Y = 0;
        float least = float.MaxValue;
        for (int i = 0; i < k_pathSteps; i++)
        {
            Vector3 from = s_alongPath[i], way = s_alongPath[i + 1] - from;
            float part = Scalar.Clamp01(Vector3.Dot(place - from, way) / way.LengthSquared());
            least = MathF.Min(least, Vector3.DistanceSquared(place, from + part * way));
        }
        return MathF.Sqrt(least);
    }

    /// <summary>Adds the path to the mill.</summary>
    private static void AddPath(MeshBuilder builder)
    {
        const float paved = k_halfPath - k_border;
        ReadOnlySpan<(float Aside, Colour Colour)> strips =
            [(-k_halfPath, s_pathRim), (-paved, s_pathRim), (-paved, s_path), (paved, s_path), (paved, s_pathRim), (k_halfPath, s_pathRim)];
        int first = builder.VertexCount;
        for (int i = 0; i <= k_pathSteps; i++)
        {
            Vector3 way = PathAt((i + 0.5f) / k_pathSteps) - PathAt((i - 0.5f) / k_pathSteps), side = Vector3.Normalize(new Vector3(way.Z, 0, -way.X));
            foreach ((float aside, Colour colour) in strips)
            {
                Vector3 place = s_alongPath[i] + side * aside, fromTable = place - s_middle;
                // It begins where the road round the table ends, and covers that one's border.
                float outward = (k_roadTo - 1.3f * k_border) / fromTable.Length();
                place = s_middle + fromTable * (i == 0 ? outward : MathF.Max(outward, 1));
                // On hills it needs more to stay above the grass.
                place.Y = Hills.HeightAt(place) + Scalar.Lerp(k_onGrass, 0.054f, Scalar.Clamp01(5f * i / k_pathSteps - 1.5f));
                builder.Colour = InAir(outward < 1 ? colour : s_path, place);
                builder.AddVertex(place, Vector3.UnitY);
            }
        }
        for (int i = 0; i < k_pathSteps; i++)
            for (int strip = 0; strip < strips.Length; strip += 2)
            {
                int at = first + i * strips.Length + strip;
                builder.AddQuad(at, at + strips.Length, at + strips.Length + 1, at + 1);
            }
    }

    /// <summary>A place in the pond or at its shore.</summary>
    /// <param name="radius">Metres from its middle, about.</param>
    private static Vector3 PondAt(float angle, float radius)
    {
        (float sine, float cosine) = MathF.SinCos(angle);
        float bent = radius * (1 + 0.05f * MathF.Sin(angle * 3));
        return s_pond + new Vector3(sine * 1.1f * bent, k_onGrass, cosine * bent);
    }

    /// <summary>Whether a place is in the pond or on its shore.</summary>
    internal static bool IsInPond(Vector3 place) => Vector3.Distance(place, s_pond) < 2.4f
        && Vector3.Distance(place, s_pond) < Vector3.Distance(PondAt(MathF.Atan2((place.X - s_pond.X) / 1.1f, place.Z - s_pond.Z), 2.03f), s_pond);

    /// <summary>The shore before a place in the pond, as seen by the eyes, where a thing stands dry; any other place stays.</summary>
    internal static Vector3 ToShore(Vector3 place, Vector3 eye)
    {
        const float step = 0.1f, berth = 0.2f;
        if (!IsInPond(place))
            return place;
        Vector3 ahead = Vector3.Normalize((eye - place) with { Y = 0 });
        while (IsInPond(place))
            place += ahead * step;
        return place + ahead * berth;
    }

    private static void AddPond(MeshBuilder builder)
    {
        const int sides = 80;
        Colour deep = Colour.Hex("#A3CFE2"), water = Colour.Hex("#B4D8E4"), shallow = Colour.Hex("#D3E8E2");
        ReadOnlySpan<(float Radius, Colour Colour)> rings = [(0, deep), (1.2f, water), (1.2f, water), (1.85f, shallow), (1.85f, s_path), (2, s_pathRim)];
        int first = builder.VertexCount;
        foreach ((float radius, Colour colour) in rings)
            for (int i = 0; i < sides; i++)
            {
                Vector3 place = PondAt(i * MathF.Tau / sides, radius);
                builder.Colour = InAir(colour, place);
                builder.AddVertex(place, Vector3.UnitY);
            }
        for (int ring = 0; ring < rings.Length; ring += 2)
            for (int i = 0; i < sides; i++)
            {
                int at = first + ring * sides, next = (i + 1) % sides;
                builder.AddQuad(at + i, at + sides + i, at + sides + next, at + next);
            }
        // The sky mirrors in it, level for whoever stands at the table.
        foreach ((float x, float z, float length) in (ReadOnlySpan<(float, float, float)>)
            [(0.15f, 0.55f, 0.6f), (-0.45f, 0.35f, 0.32f), (-0.2f, -0.55f, 0.4f)])
        {
            int light = builder.VertexCount;
            builder.Colour = InAir(Colour.Hex("#E2F0F3"), s_pond);
            Solids.AddBall(builder, new Vector3(length, 0.002f, 0.1f * length), new Vector3(x, 0, z), 12);
            builder.Transform(Matrix4x4.CreateRotationY(MathF.Atan2(s_pond.X, s_pond.Z)) * Matrix4x4.CreateTranslation(s_pond), light);
        }
    }
}
