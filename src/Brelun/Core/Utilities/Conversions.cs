namespace Brelun.Core;

/// <summary>Units of the cockpit instruments.</summary>
public static class Conversions
{
    public const float MetersPerSecondToKnots = 1.94f;
    public const float MetersToFeet = 3.28f;
}
