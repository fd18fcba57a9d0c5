namespace Brelun.UI;

[Pending]
public sealed class LaserPointerArrow : Component
{
    public void PointAt(Vector3 target) { }
}
