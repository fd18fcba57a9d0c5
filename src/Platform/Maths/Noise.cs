namespace Platform.Maths;

/// <summary>
/// Chance that is smooth in four dimensions: near points have near values, and far ones have nothing to do with each
/// other. Values lie between -1 and 1, mostly around 0.
/// </summary>
public static class Noise
{
    // They turn the grid of cubes into one of simplices, which have five corners instead of sixteen, and back.
    private const float k_skew = 0.309017f;
    private const float k_unskew = 0.1381966f;

    /// <summary>Square of the distance beyond which a corner has no influence: no farther than the simplices that meet there.</summary>
    private const float k_reach = 0.5f;

    /// <summary>Makes the largest value 1.</summary>
    private const float k_toOne = 62;

    private const float k_octaveFalloff = 0.5f;

    /// <summary>Noise of two sizes of waves, the smaller ones half as strong.</summary>
    public static float Octaves(Vector4 point) => (At(point) + k_octaveFalloff * At(2 * point)) / (1 + k_octaveFalloff);

    public static float At(Vector4 point)
    {
        Vector4 cell = Floor(point + new Vector4(Sum(point) * k_skew));
        Vector4 way = point - cell + new Vector4(Sum(cell) * k_unskew);
        float value = Influence(cell, way);
        // From corner to corner along the axes, the one on which the point is farthest first.
        Vector4 left = way;
        for (int corner = 0; corner < 4; corner++)
        {
            int axis = Largest(left);
            left = left.With(axis, float.NegativeInfinity);
            cell = cell.With(axis, cell[axis] + 1);
            way = way.With(axis, way[axis] - 1) + new Vector4(k_unskew);
            value += Influence(cell, way);
        }
        return Math.Clamp(value * k_toOne, -1, 1);
    }

    /// <summary>What a corner, which has a slope of its own, adds to a point that lies so far away.</summary>
    private static float Influence(Vector4 corner, Vector4 way)
    {
        float nearness = k_reach - way.LengthSquared();
        if (nearness <= 0)
            return 0;
        nearness *= nearness;
        return nearness * nearness * Slope(Hash(corner), way);
    }

    /// <summary>Height of a corner's slope at some way from it. It follows three of the four axes, each upwards or downwards.</summary>
    private static float Slope(uint chance, Vector4 way)
    {
        way = way.With((int)(chance & 3), 0);
        return Signed(way.X, chance & 4) + Signed(way.Y, chance & 8) + Signed(way.Z, chance & 16) + Signed(way.W, chance & 32);
    }

    private static float Signed(float value, uint isNegative) => isNegative != 0 ? -value : value;

    private static uint Hash(Vector4 corner)
    {
        uint hash = 0;
        for (int axis = 0; axis < 4; axis++)
        {
            hash = (hash ^ (uint)(int)corner[axis]) * 0x9E3779B1;
            hash ^= hash >> 15;
        }
        return hash * 0x85EBCA77 >> 20;
    }

    private static int Largest(Vector4 values)
    {
        int axis = 0;
        for (int other = 1; other < 4; other++)
            if (values[other] > values[axis])
                axis = other;
        return axis;
    }

    private static Vector4 Floor(Vector4 v) => new(MathF.Floor(v.X), MathF.Floor(v.Y), MathF.Floor(v.Z), MathF.Floor(v.W));

    private static float Sum(Vector4 v) => Vector4.Dot(v, Vector4.One);
}
