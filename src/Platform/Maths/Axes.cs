namespace Platform.Maths;

/// <summary>Makes vectors from the number of an axis: 0, 1 and 2 are x, y and z. Parts written by that number go wrong (BRL003).</summary>
public static class Axes
{
    public static Vector3 Along(int axis, float length) => From(axis, length, 0, 0);

    /// <summary>The first number belongs to the axis, the others to those that follow it in a circle.</summary>
    public static Vector3 From(int axis, float own, float next, float last) => axis switch
    {
        0 => new Vector3(own, next, last),
        1 => new Vector3(last, own, next),
        _ => new Vector3(next, last, own),
    };

    /// <summary>The same vector with another number on one axis.</summary>
    public static Vector3 With(this Vector3 v, int axis, float value) => axis switch
    {
        0 => v with { X = value },
        1 => v with { Y = value },
        _ => v with { Z = value },
    };

    internal static Vector4 With(this Vector4 v, int axis, float value) => axis switch
    {
        0 => v with { X = value },
        1 => v with { Y = value },
        2 => v with { Z = value },
        _ => v with { W = value },
    };
}
