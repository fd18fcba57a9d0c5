/*
 * Turns a needle to show one reading of the airplane above it. In each frame the value that Source
 * picks is placed between MinValue and MaxValue, and the same share between the two angles is the
 * turn about z. It starts from the rotation held in OnStart, so turns do not add up.
 */
namespace Brelun.Physics;

/// <summary>The needle of a dial.</summary>
public sealed class NeedleInstrument : Component
{
    public enum InstrumentSource { AirspeedKnots = 0, AltitudeThousandsFeet = 1, AltitudeHundredsFeet = 2, RateOfClimbFPM = 3, EngineRPM = 4, Heading = 5, Bank = 6 }

    [Authored(optional: true)] public InstrumentSource Source;
    [Authored(optional: true)] public float MinValue, MaxValue = 1;
    [Authored(optional: true)] public float MinAngleDegrees, MaxAngleDegrees = 360;

    private Aircraft m_aircraft = null!;
    private Quaternion m_initialRotation;

    protected override void OnStart()
    {
        m_aircraft = SceneObject.GetAbove<Aircraft>()!;
        m_initialRotation = Transform.LocalRotation;
    }

    protected override void OnFrame()
    {
        float share = Scalar.InverseLerp(MinValue, MaxValue, Read());
        Transform.LocalRotation = m_initialRotation * Rotation.AngleAxis(Scalar.Lerp(MinAngleDegrees, MaxAngleDegrees, share), Vector3.UnitZ);
    }

    /// <summary>
    /// Altitudes start again at 10, as a hand goes round: 12.5 thousand feet reads 2.5. A bank of
    /// 350 reads -10, so that a slight lean to either side stays near 0.
    /// </summary>
    internal float Read() => Source switch
    {
        InstrumentSource.AirspeedKnots => m_aircraft.GetAirspeedKnots(),
        InstrumentSource.AltitudeThousandsFeet => Scalar.Repeat(m_aircraft.GetAltitudeThousandsFeet(), 10),
        InstrumentSource.AltitudeHundredsFeet => Scalar.Repeat(m_aircraft.GetAltitudeHundredsFeet(), 10),
        InstrumentSource.RateOfClimbFPM => m_aircraft.GetRateOfClimbFPM(),
        InstrumentSource.EngineRPM => m_aircraft.GetEngineRPM(),
        InstrumentSource.Heading => m_aircraft.GetHeadingDegrees(),
        _ => m_aircraft.GetBankDegrees() is > 180 and var bank ? bank - 360 : m_aircraft.GetBankDegrees(),
    };
}
