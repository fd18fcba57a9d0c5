/*
 * Runs a single touchpad pointer for the menu's hand. A configuration change for that hand stores
 * the new cursor configuration, creates the pointer if its template is set, binds it and switches
 * it on or off. Pages leave the disc size in fields through ShowTouchpadCursor, and OnFrame passes
 * them to the pointer while the touchpad is in use. Register and Unregister pair up the player
 * registration and the observer.
 */
namespace Brelun.Manipulation;

/// <summary>The thumb on the hand's touchpad moves a pointer of its own over the disc.</summary>
public partial class HandUIWindow
{
    /// <summary>Makes an object with a <see cref="TouchpadVirtualBodypartController"/>.</summary>
    [Authored(optional: true)] public Template? m_touchpadBodypartControllerPrefab;

    private TouchpadVirtualBodypartController? m_touchpadBodypartController;
    private BodyPartCursorConfig? m_bodypartCursorConfig;
    private bool m_shouldShowTouchpadCursor;
    private float m_currentDiskRadius = 0.02f;
    private float m_currentRaycastHeight = 0.005f;

    /// <summary>
    /// False as long as no configuration has been fetched.
    /// </summary>
    private bool UsesTouchpad => m_bodypartCursorConfig is { usesTouchpadCursor: true };

    /// <summary>
    /// Only stores the values; the pointer gets them at the next OnFrame.
    /// </summary>
    public void ShowTouchpadCursor(float diskRadius, float raycastHeight) =>
        (m_shouldShowTouchpadCursor, m_currentDiskRadius, m_currentRaycastHeight) = (true, diskRadius, raycastHeight);

    public void HideTouchpadCursor() => m_shouldShowTouchpadCursor = false;

    public virtual void BodyPartConfigChanged(BPNode node)
    {
        if (node != m_bodyPartNode)
            return;
        // Has to come before the handler, which decides by UsesTouchpad and so by this field.
        BodyPartManager.Instance.GetCursorConfig(node, out m_bodypartCursorConfig);
        HandleBodypartConfigChanged();
    }

    protected virtual void HandleBodypartConfigChanged()
    {
        // Without a hand there is nothing to bind to, so no pointer is made yet.
        if (m_bodyPart.OrNull() is not { } hand)
            return;
        if (!m_touchpadBodypartController.IsAlive() && m_touchpadBodypartControllerPrefab is { } template)
        {
            SceneObject sceneObject = World.Instantiate(template, SceneObject);
            sceneObject.Name = $"Touchpad Datasource: {m_bodyPartNode}";
            m_touchpadBodypartController = sceneObject.Get<TouchpadVirtualBodypartController>();
        }
        // Repeated for an existing pointer too, since hand or configuration may differ from last
        // time.
        m_touchpadBodypartController.OrNull()?.ConfigureWith(hand);
        m_touchpadBodypartController.OrNull()?.SetActiveState(UsesTouchpad);
    }

    protected override void OnEnabled() => m_touchpadBodypartController.OrNull()?.SetActiveState(UsesTouchpad);
    protected override void OnDisabled() => m_touchpadBodypartController.OrNull()?.SetActiveState(false);

    protected override void OnFrame()
    {
        if (UsesTouchpad)
            m_touchpadBodypartController.OrNull()?.UpdateData(m_shouldShowTouchpadCursor, m_currentDiskRadius, m_currentRaycastHeight);
    }

    private void Register()
    {
        // Either leftover, pointer or observer, leads to a full Unregister before registering
        // again.
        if (m_touchpadBodypartController.OrNull()?.IsRegisteredToPlayer() == true || BodyPartManager.Instance.IsObservingChanges(this))
        {
            Log.Error("Why were our virtual bodyparts already registered? ");
            Unregister();
        }
        if (UsesTouchpad)
            m_touchpadBodypartController.OrNull()?.RegisterBodypartToPlayer();
        BodyPartManager.Instance.AddBodyPartConfigChangeObserver(this);
    }

    private void Unregister()
    {
        // Asks first whether this window is observing, so calling it without a prior Register
        // removes nothing from the manager.
        if (BodyPartManager.Instance.OrNull() is { } devices && devices.IsObservingChanges(this))
            devices.RemoveBodyPartConfigChangeObserver(this);
        // Done whatever UsesTouchpad says now, as it may have been true at Register.
        m_touchpadBodypartController.OrNull()?.UnregisterBodypartFromPlayer();
    }
}
