/*
 * Meets the network component interface with empty handlers and requests no view sync.
 */
namespace Brelun.Physics;

[Pending]
public sealed class PhysicMaterialComponent : Component, I_NetworkComponent
{
    public bool RequiresViewSync() => false;
    public void OnComponentAttached() { }
    public void OnBeforeCompomentDestroy() { }
}
