namespace Brelun.House;

/// <summary>How the open country rises around the table.</summary>
internal static class Hills
{
    /// <summary>Where the hill with the mill is.</summary>
    internal static readonly Vector3 s_ofMill = new(11.5f, 0, 22.5f);

    internal static readonly Colour s_far = Colour.Hex("#8DBBBC");

    internal static readonly Hill[] s_all = [.. PlaceHills()];

    /// <param name="Size">Radius and height.</param>
    /// <param name="Colour">None where the meadow goes on over it.</param>
    internal readonly record struct Hill(Vector3 Middle, Vector2 Size, Colour? Colour)
    {
        internal float HeightAt(Vector3 place)
        {
            float reach = ((place - Middle) with { Y = 0 }).LengthSquared() / (Size.X * Size.X);
            return reach < 1 ? Size.Y * (0.5f + 0.5f * MathF.Cos(MathF.Sqrt(reach) * MathF.PI)) : 0;
        }
    }

    /// <summary>Places three rings of hills, low where the first view looks, and one hill for the mill.</summary>
    private static IEnumerable<Hill> PlaceHills()
    {
        foreach ((float distance, float height, float radius, int count, Colour? colour) in ((float, float, float, int, Colour?)[])
            [(27, 1.5f, 13, 9, null), (47, 4, 20, 11, Colour.Hex("#96C09A")), (82, 8.6f, 34, 12, s_far)])
            for (int i = 0; i < count; i++)
            {
                float angle = (i + 0.37f * distance) * MathF.Tau / count;
                var way = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle));
                float rise = height * (way.Z > 0.8f ? 0.55f : 0.8f + 0.2f * MathF.Sin(i * 2.4f));
                yield return new Hill(way * distance, new Vector2(radius * (1 + 0.25f * MathF.Sin(i * 1.7f)), rise), colour);
            }
        yield return new Hill(s_ofMill, new Vector2(11, 1.6f), null);
    }

    /// <summary>How high the ground is at a place: hills grow into each other.</summary>
    internal static float HeightAt(Vector3 place)
    {
        float sum = 0;
        foreach (ref readonly Hill hill in s_all.AsSpan())
        {
            float height = hill.HeightAt(place);
            sum += height * height * height;
        }
        return MathF.Cbrt(sum);
    }

    internal static Vector3 NormalAt(Vector3 place)
    {
        const float step = 0.3f;
        float height = HeightAt(place);
        return Vector3.Normalize(new Vector3(height - HeightAt(place + Vector3.UnitX * step), step, height - HeightAt(place + Vector3.UnitZ * step)));
    }
}
