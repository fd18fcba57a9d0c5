namespace Platform.Maths;

public static class Scalar
{
    public const float k_degToRad = MathF.PI / 180;
    public const float k_radToDeg = 180 / MathF.PI;

    public static float Clamp01(float x) => Math.Clamp(x, 0, 1);

    /// <summary>The fraction is clamped to 0..1.</summary>
    public static float Lerp(float a, float b, float fraction) => a + (b - a) * Clamp01(fraction);

    public static float InverseLerp(float a, float b, float x) => a == b ? 0 : Clamp01((x - a) / (b - a));

    public static float MoveTowards(float from, float to, float step) =>
        MathF.Abs(to - from) <= step ? to : from + MathF.CopySign(step, to - from);

    /// <summary>Whether two numbers are equal within what single precision can tell apart.</summary>
    public static bool Approximately(float a, float b) =>
        MathF.Abs(b - a) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), float.Epsilon * 8);

    /// <summary>Wraps x into 0 &lt;= x &lt; length.</summary>
    public static float Repeat(float x, float length) => Math.Clamp(x - MathF.Floor(x / length) * length, 0, MathF.BitDecrement(length));

    /// <summary>The shorter way from one heading to another, in degrees.</summary>
    public static float TurnBetween(float from, float to) => Repeat(to - from + 180, 360) - 180;

    /// <summary>How far something goes on, by halving the way between a number at which it still does and one at which it no longer does.</summary>
    public static float FindLast(float good, float bad, int halvings, Predicate<float> isGood)
    {
        for (int i = 0; i < halvings; i++)
        {
            float middle = (good + bad) / 2;
            (good, bad) = isGood(middle) ? (middle, bad) : (good, middle);
        }
        return good;
    }

    /// <summary>Leaves 0 and comes to 1 softly.</summary>
    public static float Ease(float fraction) => fraction * fraction * (3 - 2 * fraction);
}
