/*
 * Slides a pedal along its parent's z axis from where it stood at the start; the sign of
 * DeflectionMeters says which way a positive input goes.
 */
namespace Brelun.Physics;

public sealed class RudderPedal : Component
{
    [Authored(optional: true)] public float DeflectionMeters = 0.002f;
    [Authored] public InputController Controller = null!;

    private Vector3 m_initialPosition;

    protected override void OnStart() => m_initialPosition = Transform.LocalPosition;

    protected override void OnFrame() => Transform.LocalPosition = m_initialPosition + Vector3.UnitZ * (Controller.GetAxisInput() * DeflectionMeters);
}
