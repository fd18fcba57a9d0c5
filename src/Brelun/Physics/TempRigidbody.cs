/*
 * Places its object directly through the transform, not through a rigid body.
 */
namespace Brelun.Physics;

[Pending]
public sealed class TempRigidbody : Component
{
    public void MovePosition(Vector3 newPosition) => Transform.Position = newPosition;
    public void DestroyYourself() => DestroyNow();
}
