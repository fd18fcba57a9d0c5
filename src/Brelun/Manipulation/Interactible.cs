namespace Brelun.Manipulation;

[Pending]
public class Interactible : Component
{
    public Beacon? m_myBeacon;
    public virtual void OnBeforeNewParent() { }
    public virtual void OnAfterNewParent() { }
    public bool IsLockedForTransform() => false;
    public void SetIsLockedLocal(bool isLocked) { }
    public void RegisterExtension(I_InteractibleExtension anExtension) { }
    public void UnRegisterExtension(I_InteractibleExtension anExtension) { }
}
