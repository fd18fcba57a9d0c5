namespace Brelun.UI;

/// <summary>The edge of a slab, clockwise, holes the other way round, with the direction outwards at each point.</summary>
internal sealed class SlabOutline(Vector2[] points, Vector2[] directions)
{
    internal Vector2[] Points { get; } = points;
    internal Vector2[] Directions { get; } = directions;
    internal int Count => Points.Length;

    internal Vector2 At(int i, float outwards) => Points[i] + Directions[i] * outwards;

    /// <summary>Begins at the upper left.</summary>
    internal static SlabOutline RoundedBox(float width, float height, float radius)
    {
        radius = MathF.Min(radius, MathF.Min(width, height) / 2);
        int steps = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(radius / 0.0004f)), 1, 20);
        var points = new Vector2[4 * (steps + 1)];
        var directions = new Vector2[points.Length];
        for (int i = 0; i < points.Length; i++)
        {
            int corner = i / (steps + 1);
            float angle = (2 - corner - (float)(i % (steps + 1)) / steps) * MathF.PI / 2;
            directions[i] = new Vector2(MathF.Cos(angle), MathF.Sin(angle));
            var middle = new Vector2((width / 2 - radius) * (corner is 1 or 2 ? 1 : -1), (height / 2 - radius) * (corner < 2 ? 1 : -1));
            points[i] = middle + directions[i] * radius;
        }
        return new SlabOutline(points, directions);
    }

    /// <summary>An outline through points, whose directions follow from their neighbours.</summary>
    internal static SlabOutline Around(Vector2[] points)
    {
        var directions = new Vector2[points.Length];
        for (int i = 0; i < points.Length; i++)
        {
            Vector2 before = points[(i + points.Length - 1) % points.Length], after = points[(i + 1) % points.Length];
            Vector2 along = (points[i] - before).NormalisedOrZero() + (after - points[i]).NormalisedOrZero();
            directions[i] = new Vector2(-along.Y, along.X).NormalisedOrZero();
        }
        return new SlabOutline(points, directions);
    }

    /// <summary>Fills a box with upright strips, so that its fade runs straight down.</summary>
    internal int[] Strips()
    {
        var triangles = new List<int>();
        for (int low = Count - 1, high = 0; high + 1 < low; high++, low--)
        {
            triangles.AddRange([high, high + 1, low]);
            if (high + 2 < low)
                triangles.AddRange([high + 1, low - 1, low]);
        }
        return [.. triangles];
    }
}
