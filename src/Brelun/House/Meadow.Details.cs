namespace Brelun.House;

/// <summary>What only somebody sees who drives by: short blades, leaves of clover, and pebbles on the road.</summary>
internal static partial class Meadow
{
    private const float k_cell = 0.25f, k_aboveGround = 0.0012f;
    private const int k_blades = 8, k_leaves = 4;

    /// <summary>
    /// Makes the details around a place: the same each time, and ever fewer farther away, so that no edge is seen. Each grows
    /// as one comes nearer.
    /// </summary>
    internal static Mesh MakeDetails(Vector3 middle, float reach)
    {
        // Each grows over the way on which so many of its neighbours begin to.
        const int growing = 4;
        middle.Y = 0;
        var builder = new MeshBuilder();
        int cells = (int)MathF.Ceiling(reach / k_cell), column = (int)MathF.Floor(middle.X / k_cell), row = (int)MathF.Floor(middle.Z / k_cell);
        for (int x = column - cells; x <= column + cells; x++)
            for (int z = row - cells; z <= row + cells; z++)
            {
                Vector3 cell = new Vector3(x + 0.5f, 0, z + 0.5f) * k_cell;
                if (Vector3.Distance(cell, middle) > reach + k_cell)
                    continue;
                var random = new Random(x * 7919 + z);
                bool isAtPath = DistanceToPath(cell) < k_halfPath + k_cell;
                for (int i = 0; i < k_blades + k_leaves; i++)
                {
                    Vector3 foot = new((x + random.NextSingle()) * k_cell, 0, (z + random.NextSingle()) * k_cell);
                    (float size, float chance) = (0.6f + 0.8f * random.NextSingle(), random.NextSingle());
                    (bool isBlade, int before, int all) = i < k_blades ? (true, i, k_blades) : (false, i - k_blades, k_leaves);
                    float near = MathF.Max(1 - Vector3.Distance(foot, middle) / reach, 0), grown = Scalar.Clamp01((near * near * (all + growing) - before) / growing);
                    if (grown > 0 && !IsInPond(foot))
                        AddDetail(builder, foot with { Y = Hills.HeightAt(foot) }, size * grown, isAtPath, isBlade, chance);
                }
            }
        return builder.ToMesh("Details of the ground");
    }

    private static void AddDetail(MeshBuilder builder, Vector3 foot, float size, bool isAtPath, bool isBlade, float chance)
    {
        (float sine, float cosine) = MathF.SinCos(chance * MathF.Tau * 7);
        var aside = new Vector3(sine, 0, cosine);
        bool isOnRoad = Vector3.Distance(foot with { Y = 0 }, s_middle) is > k_roadFrom - k_border and < k_roadTo + k_border
            || isAtPath && DistanceToPath(foot) < k_halfPath + 0.02f;
        if (isBlade && !isOnRoad)
        {
            var across = new Vector3(cosine, 0, -sine);
            for (int i = -1; i <= 1; i++)
            {
                builder.Colour = InAir(GrassAt(foot) * (0.86f + 0.06f * i + 0.08f * chance), foot);
                Vector3 way = 0.3f * aside + 0.55f * i * across + Vector3.UnitY * (1 - 0.3f * MathF.Abs(i));
                AddBlade(builder, foot + 0.004f * size * i * across, foot + 0.026f * size * way, 0.005f * size * across);
            }
            return;
        }
        builder.Colour = InAir(isOnRoad ? s_path * (0.86f + 0.08f * chance) : GrassAt(foot) * (chance < 0.5f ? 0.9f : 1.07f), foot);
        Vector3 length = aside * (0.011f * size), width = new Vector3(cosine, 0, -sine) * (0.008f * size), place = foot + Vector3.UnitY * k_aboveGround;
        builder.AddFace(place - length, place - length / 2 + width, place + length / 2 + width, place + length);
        builder.AddFace(place + length, place + length / 2 - width, place - length / 2 - width, place - length);
    }
}
