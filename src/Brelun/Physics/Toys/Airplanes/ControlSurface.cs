namespace Brelun.Physics;

/// <summary>A flap at the trailing edge of a wing.</summary>
public sealed record ControlSurface(Aircraft.AircraftChannel m_channel, float MaxDeflectionDegrees)
{
    /// <summary>Which part of the wing it covers, from -1 at the left tip to 1 at the right one.</summary>
    public float m_from { get; init; } = -1;

    public float m_to { get; init; } = 1;

    /// <summary>As a share of the chord.</summary>
    public float HingeDistanceFromTrailingEdge { get; init; } = 0.25f;

    /// <summary>Goes up where its twin goes down.</summary>
    public bool Invert { get; init; }

    /// <summary>Degrees, downwards.</summary>
    public float CurrentDeflection { get; private set; }

    public void SetInput(float input) => CurrentDeflection = Math.Clamp(Invert ? -input : input, -1, 1) * MaxDeflectionDegrees;
}
