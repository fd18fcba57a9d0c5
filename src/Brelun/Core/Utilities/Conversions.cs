namespace Brelun.Core;

/// <summary>Factors from metres to the units of airplanes.</summary>
[Agreed]
public static class Conversions
{
    [Agreed] public const float MetersPerSecondToKnots = 1.94f;
    [Agreed] public const float MetersToFeet = 3.28f;
}
