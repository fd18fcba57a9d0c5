namespace Brelun.Physics;

[Pending]
public sealed class PhysicsComponent : Component, I_NetworkComponent
{
    public bool RequiresViewSync() => false;
    public void OnComponentAttached() { }
    public void OnBeforeCompomentDestroy() { }
    public bool IsDestroyed() => false;
    public void WakeUp() { }
    public void PerformTempSleepLocal(float duration) { }
}
