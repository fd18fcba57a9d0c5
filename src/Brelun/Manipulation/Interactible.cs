/*
 * Base of things handled by hand, with their beacon, scale and scaling support; its move, turn and
 * scale requests answer false and leave the fields unchanged.
 */
namespace Brelun.Manipulation;

[Pending]
public class Interactible : Component
{
    public Beacon? m_myBeacon;
    /// <summary>
    /// Starts at 1. The touchpad page reads it each time it shows the scale text.
    /// </summary>
    public float m_currentScale = 1;
    public bool m_scaleSupport = true;
    public bool LocalTranslateTo(Vector3 localPosition) => false;
    public bool LocalRotateTo(Quaternion localRotation) => false;
    public bool LocalScaleTo(float scale) => false;
    /// <summary>
    /// Empty here, so an override need not call the base.
    /// </summary>
    public virtual void OnBeforeNewParent() { }
    public virtual void OnAfterNewParent() { }
    public bool IsLockedForTransform() => false;
    public void SetIsLockedLocal(bool isLocked) { }
    public void SetPlacementOverride(I_InteractiblePlacementOverride? placementOverride) { }

    /// <param name="first">It is told before all others.</param>
    public void RegisterExtension(I_InteractibleExtension anExtension, bool first = false) { }
    public void UnRegisterExtension(I_InteractibleExtension anExtension) { }
}
