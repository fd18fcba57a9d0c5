namespace Brelun.House;

/// <summary>Grass with the road in it, and the hills into which it rises: one surface, so that no edge is seen between them.</summary>
internal static partial class Meadow
{
    /// <summary>Colour of the grass: two greens in soft patches, which are smaller near the table, where one drives.</summary>
    private static Colour GrassAt(Vector3 place)
    {
        const float from = 7, to = 14;
        float near = Scalar.Clamp01((to - Vector3.Distance(place with { Y = 0 }, s_middle)) / (to - from));
        float wide = 0.35f * MathF.Sin(place.X * 0.43f + 1.3f) * MathF.Sin(place.Z * 0.37f + 0.4f) + 0.25f * MathF.Sin(place.X * 0.13f - place.Z * 0.19f);
        float small = 0.6f * MathF.Sin(place.X * 1.7f + 0.8f * MathF.Sin(place.Z * 1.1f)) * MathF.Sin(place.Z * 1.5f + 0.8f * MathF.Sin(place.X * 0.9f));
        return Colour.Lerp(s_grass, s_brightGrass, Scalar.Clamp01(0.5f + Scalar.Lerp(wide, 0.5f * wide + small, near)));
    }

    /// <summary>Colour of the ground. Far hills are another green, into which that of the meadow passes.</summary>
    private static Colour32 PaintGround(Vector3 place)
    {
        Colour grass = GrassAt(place);
        (Colour colour, float all) = (Colour.Lerp(grass, Hills.s_far, (Vector3.Distance(place, s_middle) - 30) / 20), 1);
        foreach (ref readonly Hills.Hill hill in Hills.s_all.AsSpan())
        {
            float height = hill.HeightAt(place);
            if (height <= 0)
                continue;
            float share = 50 * height * height * height;
            all += share;
            colour = Colour.Lerp(colour, hill.Colour ?? grass, share / all);
        }
        float light = all > 1 ? Vector3.Dot(Hills.NormalAt(place), s_toSun) - s_toSun.Y : 0;
        return InAir(colour * (1 + 0.7f * light), place);
    }

    /// <summary>Adds one sector of the ground. Its net is finest near the table, and where hills are seen against the sky.</summary>
    private static void AddGround(MeshBuilder builder, int sector)
    {
        const float seam = 34;
        AddRings(builder, sector, 16,
        [
            (0, null), (1.2f, null), (2.2f, null), (k_roadFrom, null), (k_roadFrom, s_pathRim), (k_roadFrom + k_border, s_pathRim), (k_roadFrom + k_border, s_path),
            (k_roadTo - k_border, s_path), (k_roadTo - k_border, s_pathRim), (k_roadTo, s_pathRim), (k_roadTo, null),
            .. Grass(4.3f, 5, 5.7f, 6.5f, 7.4f, 8.4f, 9.5f, 10.8f, 12.2f, 13.6f, 15, 16.5f, 18, 19.5f, 21, 22.5f, 24, 25.5f, 27, 28.5f, 30, 32, seam + 0.5f),
        ]);
        // A little one above the other, they leave no gaps.
        AddRings(builder, sector, 32, Grass(seam - 0.5f, 38, 42, 45, 47.5f, 50, 54, 60, 66, 71, 75, 79, 82, 85, 89, 95, k_rim));

        static (float, Colour?)[] Grass(params ReadOnlySpan<float> radii)
        {
            var rings = new (float, Colour?)[radii.Length];
            for (int i = 0; i < rings.Length; i++)
                rings[i] = (radii[i], null);
            return rings;
        }
    }

    /// <param name="rings">Their colours where they are not grass.</param>
    private static void AddRings(MeshBuilder builder, int sector, int steps, ReadOnlySpan<(float Radius, Colour? Paved)> rings)
    {
        int first = builder.VertexCount;
        foreach ((float radius, Colour? paved) in rings)
            for (int i = 0; i <= steps; i++)
            {
                (float sine, float cosine) = MathF.SinCos((sector + (float)i / steps) * MathF.Tau / k_sectors);
                Vector3 place = s_middle + new Vector3(sine, 0, cosine) * radius;
                place.Y = Hills.HeightAt(place);
                builder.Colour = paved is { } colour ? InAir(colour, place) : PaintGround(place);
                builder.AddVertex(place, Vector3.UnitY);
            }
        for (int ring = 0; ring + 1 < rings.Length; ring++)
            for (int i = 0; i < steps && rings[ring].Radius < rings[ring + 1].Radius; i++)
            {
                int at = first + ring * (steps + 1) + i, outer = at + steps + 1;
                builder.AddQuad(at, outer, outer + 1, at + 1);
            }
    }
}
