namespace Brelun.House;

/// <summary>What only somebody sees who drives by: short blades, daisies, lighter and darker moss between them, and pebbles on the road.</summary>
internal static partial class Meadow
{
    /// <summary>Metres of a side of the squares that the ground is cut into, each with as many details.</summary>
    internal const float k_cell = 0.25f;
    internal const int k_inCell = k_blades + k_others;

    private const float k_aboveGround = 0.0012f;
    private const int k_blades = 8, k_others = 4;

    internal enum DetailKind { Tuft, Daisy, Moss, Pebble }

    /// <summary>Something small on the ground. It grows as one comes nearer.</summary>
    /// <param name="Size">Full grown; 0 where nothing is.</param>
    /// <param name="Gain">How fast it grows, and <paramref name="Delay"/> how late: of many neighbours ever fewer are seen farther away.</param>
    /// <param name="Aside">The way to which a tuft leans.</param>
    /// <param name="Colour">That of tips, or in the middle of what is round. Moss lets the ground shine through.</param>
    /// <param name="Root">Darker: that of the foot, or of the rim.</param>
    internal readonly record struct Detail(
        Vector3 Foot, float Size, float Gain, float Delay, Vector3 Aside, DetailKind Kind, Colour32 Colour, Colour32 Root = default);

    /// <summary>Works out what is in a square of the ground, the same each time.</summary>
    internal static void FindDetails(int x, int z, Span<Detail> into)
    {
        // Each grows over the way on which so many of its neighbours begin to.
        const float growing = 4;
        var random = new Random(x * 7919 + z);
        bool isAtPath = DistanceToPath(new Vector3(x + 0.5f, 0, z + 0.5f) * k_cell) < k_halfPath + k_cell;
        for (int i = 0; i < k_inCell; i++)
        {
            Vector3 foot = new((x + random.NextSingle()) * k_cell, 0, (z + random.NextSingle()) * k_cell);
            (float size, float chance) = (0.6f + 0.8f * random.NextSingle(), random.NextSingle());
            (bool isBlade, int before, int all) = i < k_blades ? (true, i, k_blades) : (false, i - k_blades, k_others);
            into[i] = IsInPond(foot)
                ? default
                : MakeDetail(foot, isAtPath, isBlade, chance) with { Size = size, Gain = (all + growing) / growing, Delay = before / growing };
        }
    }

    private static Detail MakeDetail(Vector3 foot, bool isAtPath, bool isBlade, float chance)
    {
        (float sine, float cosine) = MathF.SinCos(chance * MathF.Tau * 7);
        bool isOnRoad = Vector3.Distance(foot, s_middle) is > k_roadFrom - k_border and < k_roadTo + k_border
            || isAtPath && DistanceToPath(foot) < k_halfPath + 0.02f;
        foot.Y = Hills.HeightAt(foot) + k_aboveGround;
        Colour grass = GrassAt(foot);
        var detail = new Detail { Foot = foot, Aside = new Vector3(sine, 0, cosine) };
        if (isBlade && !isOnRoad)
            return detail with { Colour = InAir(Colour.Lerp(grass, s_stem, 0.2f + 0.5f * chance), foot), Root = InAir(s_stem * 0.82f, foot) };
        if (isOnRoad)
            return detail with { Kind = DetailKind.Pebble, Colour = InAir(s_path * (0.9f + 0.08f * chance), foot), Root = InAir(s_path * 0.74f, foot) };
        return chance < 0.08f
            ? detail with { Kind = DetailKind.Daisy, Colour = Colour32.White, Root = Colour.Hex("#DCDDE8").ToBytes() }
            : detail with { Kind = DetailKind.Moss, Colour = chance < 0.6f ? s_stem.WithAlpha(0.3f).ToBytes() : s_brightGrass.WithAlpha(0.5f).ToBytes() };
    }
}
