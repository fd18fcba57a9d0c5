using System.Globalization;

namespace Brelun.Core;

public static partial class GameUtils
{
    private const float k_smallestNormal = 1.17549435E-38f;

    /// <summary>The nearest multiple of the step; halfway between two, the even one.</summary>
    public static float RoundWithStep(float aNumber, float aStep) => MathF.Round(aNumber / aStep) * aStep;

    /// <summary>Digits behind the point in the number's shortest text.</summary>
    public static int CountDecimalDigits(float n)
    {
        string text = n.ToString(CultureInfo.InvariantCulture);
        int point = text.IndexOf('.');
        return point < 0 ? 0 : text.Length - point - 1;
    }

    /// <summary>A response curve through 0 and 1: the greater the exponent, the gentler its beginning.</summary>
    /// <param name="e">Percent of the largest exponent.</param>
    public static float expo(float val, float e, float maxExpo)
    {
        float k = e / 100 * maxExpo;
        return val * MathF.Exp(MathF.Abs(k * val) - k);
    }

    /// <summary>Whether two numbers are equal but for a difference relative to the size of both.</summary>
    public static bool ApproximatelyEqualEpsilon(float a, float b, float epsilon)
    {
        if (a == b)
            return true;
        float difference = MathF.Abs(a - b);
        if (a == 0 || b == 0 || difference < k_smallestNormal)
            return difference < epsilon * k_smallestNormal;
        return difference / MathF.Min(MathF.Abs(a) + MathF.Abs(b), float.MaxValue) < epsilon;
    }
}
