namespace Brelun.Manipulation;

[Pending]
public sealed class Interactible : Component
{
    public bool IsLockedForTransform() => false;
    public void SetIsLockedLocal(bool isLocked) { }
}
