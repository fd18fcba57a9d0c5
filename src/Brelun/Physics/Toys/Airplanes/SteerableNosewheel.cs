namespace Brelun.Physics;

/// <summary>Steers the wheel on the same object on the ground.</summary>
public sealed class SteerableNosewheel : AircraftAttachment
{
    /// <summary>Degrees that the wheel turns at most. Negative for a tail wheel.</summary>
    [Authored(optional: true)] public float MaxDeflectionDegrees = 30;

    [Authored] public InputController Controller = null!;

    /// <summary>What is seen to turn.</summary>
    [Authored(optional: true)] public SceneObject? m_model;

    private WheelCollider m_wheel = null!;

    protected override void OnStart() => m_wheel = Get<WheelCollider>()!;

    protected override void OnFrame()
    {
        m_wheel.SteerAngle = Controller.GetAxisInput() * MaxDeflectionDegrees;
        if (m_model.OrNull() is { } model)
            model.Transform.LocalRotation = Rotation.FromEuler(0, m_wheel.SteerAngle, 0);
    }
}
