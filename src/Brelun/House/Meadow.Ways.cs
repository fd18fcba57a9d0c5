namespace Brelun.House;

/// <summary>The road round the table, the way to the mill, and the pond beside it.</summary>
internal static partial class Meadow
{
    /// <summary>Metres from the table's middle to both edges of the road round it, and how wide these are.</summary>
    private const float k_roadFrom = 3.1f, k_roadTo = 3.7f, k_border = 0.05f;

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

    private static float DistanceToPath(Vector3 place) => Enumerable.Range(0, 21).Min(i => Vector3.Distance(PathAt(i / 20f), place with { Y = 0 }));

    /// <summary>Adds the path to the mill.</summary>
    private static void AddPath(MeshBuilder builder)
    {
        const int steps = 40;
        ReadOnlySpan<(float Aside, Colour Colour)> strips =
            [(-0.46f, s_pathRim), (-0.41f, s_pathRim), (-0.41f, s_path), (0.41f, s_path), (0.41f, s_pathRim), (0.46f, s_pathRim)];
        int first = builder.VertexCount;
        for (int i = 0; i <= steps; i++)
        {
            Vector3 way = PathAt((i + 0.5f) / steps) - PathAt((i - 0.5f) / steps), side = Vector3.Normalize(new Vector3(way.Z, 0, -way.X));
            foreach ((float aside, Colour colour) in strips)
            {
                Vector3 place = PathAt((float)i / steps) + side * aside, fromTable = place - s_middle;
                // It begins where the road round the table ends, and covers that one's border.
                float outward = (k_roadTo - 1.3f * k_border) / fromTable.Length();
                place = s_middle + fromTable * (i == 0 ? outward : MathF.Max(outward, 1));
                // On hills it needs more to stay above the grass.
                place.Y = Hills.HeightAt(place) + Scalar.Lerp(k_onGrass, 0.054f, Scalar.Clamp01(5f * i / steps - 1.5f));
                builder.Colour = InAir(outward < 1 ? colour : s_path, place);
                builder.AddVertex(place, Vector3.UnitY);
            }
        }
        for (int i = 0; i < steps; i++)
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
