/*
 * Leans a lever about its x axis from its rotation at the start: not at all for inputs up to 0,
 * and by MaxDeflectionDegrees from 1 on.
 */
namespace Brelun.Physics;

public sealed class ThrottleStick : Component
{
    [Authored(optional: true)] public float MaxDeflectionDegrees = 25;
    [Authored] public InputController Controller = null!;

    private Quaternion m_initialRotation;

    protected override void OnStart() => m_initialRotation = Transform.LocalRotation;

    protected override void OnFrame() =>
        Transform.LocalRotation = m_initialRotation * Rotation.AngleAxis(Scalar.Clamp01(Controller.GetAxisInput()) * MaxDeflectionDegrees, Vector3.UnitX);
}
