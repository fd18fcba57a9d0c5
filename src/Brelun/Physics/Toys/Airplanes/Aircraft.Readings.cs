namespace Brelun.Physics;

/// <summary>What its instruments show.</summary>
public sealed partial class Aircraft
{
    private const float k_milesAnHour = 3.6f * 0.6213728f;

    public float GetAirspeedKnots() => Body.Velocity.Length() * Conversions.MetersPerSecondToKnots;
    [Agreed] public float GetAirspeedMPH() => Body.Velocity.Length() * k_milesAnHour;
    public float GetAltitude() => Transform.Position.Y * Conversions.MetersToFeet;
    public float GetAltitudeThousandsFeet() => GetAltitude() / 1000;
    public float GetAltitudeHundredsFeet() => GetAltitude() / 100;
    public float GetHeadingDegrees() => Transform.Rotation.ToEuler().Y;
    public float GetBankDegrees() => Transform.LocalRotation.ToEuler().Z;

    /// <summary>How fast it climbs, in feet a minute.</summary>
    public float GetRateOfClimbFPM() => Body.Velocity.Y * Conversions.MetersToFeet * 60;

    /// <param name="index">From 0; beyond the last one it is the last.</param>
    public float GetEngineRPM(int index = 0) => m_engines.Length == 0 ? 0 : m_engines[Math.Clamp(index, 0, m_engines.Length - 1)].CurrentRPM;
}
