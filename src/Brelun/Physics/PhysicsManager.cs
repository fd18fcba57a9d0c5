/*
 * Singleton whose methods for stage moves and contact offset do nothing.
 */
namespace Brelun.Physics;

[Pending]
public sealed class PhysicsManager : Singleton<PhysicsManager>
{
    public void OnBeforeStageRepositions() { }
    public void OnAfterStageRepositions() { }
    public void SetContactOffset(float offset) { }
}
