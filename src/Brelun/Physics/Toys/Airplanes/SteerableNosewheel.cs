namespace Brelun.Physics;

/// <summary>Steers the wheel on the same object on the ground.</summary>
public sealed class SteerableNosewheel : AircraftAttachment
{
    /// <summary>Negative for a tail wheel.</summary>
    [Authored(optional: true)] public float MaxDeflectionDegrees = 30;

    [Authored] public InputController Controller = null!;

    private WheelCollider m_wheel = null!;

    protected override void OnStart() => m_wheel = Get<WheelCollider>()!;

    protected override void OnFrame() => m_wheel.SteerAngle = Controller.GetAxisInput() * MaxDeflectionDegrees;
}
