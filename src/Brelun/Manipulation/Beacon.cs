/*
 * Holds a reference to an owner; its methods change nothing and its queries answer false.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class Beacon : Component
{
    public SceneObject? m_owner;
    public void BeginXRayView(float duration) { }
    public bool IsPointWithinBounds(Vector3 point) => false;
    public bool Lock(int playerId, string? key) => false;
}
