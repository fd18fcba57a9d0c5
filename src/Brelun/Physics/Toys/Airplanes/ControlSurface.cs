namespace Brelun.Physics;

/// <summary>A flap at the trailing edge of the wing on the same object.</summary>
public sealed class ControlSurface : AircraftControlSurface
{
    /// <summary>Which part of the wing it covers, from 0 at the root to 1 at the tip.</summary>
    [Authored(optional: true)] public float m_from, m_to = 1;

    /// <summary>Distance of the hinge from the wing's edge, as a share of the chord.</summary>
    [Authored(optional: true)] public float HingeDistanceFromTrailingEdge = 0.25f;

    /// <summary>What it adds to the angle of the sections before it.</summary>
    internal float TurnAt(float place) => place >= m_from && place <= m_to ? CurrentDeflection * HingeDistanceFromTrailingEdge : 0;
}
