namespace Brelun.Physics;

/// <summary>Holds the wheel on the same object.</summary>
public sealed class WheelBrake : AircraftAttachment
{
    /// <summary>Newton metres of the brake, at scale 1.</summary>
    [Authored(optional: true)] public float BrakeTorque = 0.002f;

    [Authored(optional: true)] public InputController Controller = new();

    private WheelCollider m_wheel = null!;

    protected override void OnStart() => m_wheel = Get<WheelCollider>()!;

    protected override void OnPhysicsStep()
    {
        float scale = Aircraft.Scale;
        m_wheel.BrakeTorque = Controller.GetButton() ? BrakeTorque * scale * scale * scale : 0;
    }
}
