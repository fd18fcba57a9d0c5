/*
 * Accepts physics calls, but only SetWorldPosition and SetWorldRotation act, writing straight to
 * the Transform; waking, freezing and temporary sleep do nothing, and IsDestroyed always answers
 * false.
 */
namespace Brelun.Physics;

[Pending]
public sealed class PhysicsComponent : Component, I_NetworkComponent
{
    public bool RequiresViewSync() => false;
    public void OnComponentAttached() { }
    public void OnBeforeCompomentDestroy() { }
    public bool IsDestroyed() => false;
    public void WakeUp() { }
    public void SetIsFrozen(bool isFrozen) { }
    public void SetWorldPosition(Vector3 position) => Transform.Position = position;
    public void SetWorldRotation(Quaternion rotation) => Transform.Rotation = rotation;
    public void PerformTempSleepLocal(float duration) { }
}
