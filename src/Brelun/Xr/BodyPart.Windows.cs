/*
 * Places the hand menu where the device wants it, and passes windows on to the projection source
 * beside the cursor. PlaceHandUI runs whenever device parameters are loaded and may hang the menu
 * under a foreign transform; TakeBackHandUI undoes that when the part is unbound. Both UI objects
 * are optional, so their absence is handled in each method.
 */
namespace Brelun.Xr;

/// <summary>The hand menu on the part and the context window beside its cursor.</summary>
public partial class BodyPart
{
    private bool m_handUIParentedExternally;

    public void ShowHandUI(SceneObject? theUI)
    {
        if (!m_handUI.IsAlive())
            return;
        m_handUI.SetOwner(this);
        m_handUI.ShowUI(theUI);
    }

    /// <summary>Shows a window beside the hand's cursor. No window hides the one shown.</summary>
    public void ShowContextWindow(SceneObject? theWindow, Transform? contextSourceTransform)
    {
        if (!m_contextMenuProjectionSource.IsAlive())
        {
            Log.Error("Asked to show context window but i don't have a m_contextMenuProjectionSource");
            return;
        }
        // A null or destroyed window switches the source off, yet is still passed on below, so
        // that the source is told of the change.
        m_contextMenuProjectionSource.SceneObject.SetActive(theWindow.IsAlive());
        m_contextMenuProjectionSource.ShowUI(theWindow, contextSourceTransform);
    }

    [Agreed]
    public SceneObject? GetContextWindowBeingShown() => m_contextMenuProjectionSource.OrNull()?.GetCurrentUI();

    public void SetContextWindowListener(I_UIProjectionSourceListener? listener) => m_contextMenuProjectionSource.OrNull()?.SetListener(listener);

    private void PlaceHandUI()
    {
        if (!m_handUI.IsAlive())
            return;
        Devices.GetHandUIConfig(m_bodyPartNode, out Vector3 position, out Quaternion rotation, out Transform? parent);
        m_handUIParentedExternally = parent is not null;
        // Without a parent from the device, the menu hangs under this part. The pose is local, so
        // it is set after the parent.
        m_handUI.SceneObject.SetParent(parent?.SceneObject ?? SceneObject);
        m_handUI.Transform.SetLocalPose(position, rotation);
        m_handUI.Transform.LocalScale = Vector3.One;
    }

    private void TakeBackHandUI()
    {
        if (!m_handUIParentedExternally)
            return;
        m_handUI.OrNull()?.SceneObject.SetParent(SceneObject);
        // Makes a second call do nothing until PlaceHandUI finds an outside parent again.
        m_handUIParentedExternally = false;
    }
}
