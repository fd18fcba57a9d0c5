/*
 * Creates the hand's pointers from optional templates and keeps them in step with the cursor
 * configuration. BodyPartConfigChanged fetches the configuration, then HandleBodypartConfigChanged
 * makes missing pointers, binds them to the hand and activates those in use. Pages only store the
 * wanted disc size through ShowTouchpadCursor and HideTouchpadCursor; OnFrame hands it to the
 * touchpad pointer. Register and Unregister tie the pointers to the player and this window to
 * configuration changes.
 */
namespace Brelun.Manipulation;

/// <summary>A hand's menu brings pointers of its own: the thumb on the touchpad moves one over the disc, a bare hand's index fingertip is one.</summary>
public partial class HandUIWindow
{
    /// <summary>Makes an object with a <see cref="TouchpadVirtualBodypartController"/>.</summary>
    [Authored(optional: true)] public Template? m_touchpadBodypartControllerPrefab;

    /// <summary>Makes an object with a <see cref="FingerVirtualBodypartController"/>.</summary>
    [Authored(optional: true)] public Template? m_fingerBodypartControllerPrefab;

    private TouchpadVirtualBodypartController? m_touchpadBodypartController;
    private FingerVirtualBodypartController? m_fingerBodypartController;
    /// <summary>
    /// While this is null, neither pointer counts as used.
    /// </summary>
    private BodyPartCursorConfig? m_bodypartCursorConfig;
    private bool m_shouldShowTouchpadCursor;
    /// <summary>
    /// Also sets how far the title stands from the middle, see PositionTitle.
    /// </summary>
    private float m_currentDiskRadius = 0.02f;
    private float m_currentRaycastHeight = 0.005f;

    /// <summary>Whether the thumb has a touchpad. For simulated bare hands a mouse may be the thumb, too.</summary>
    private bool UsesTouchpad => m_bodypartCursorConfig is { usesTouchpadCursor: true } || UsesFinger && World.Xr.Rig.HasBareHands;

    private bool UsesFinger => m_bodypartCursorConfig is { usesFingerCursor: true };

    /// <summary>
    /// Put together at each read, so it reflects the current configuration. A pointer without a
    /// template appears as null, hence the null-conditional calls in the loops.
    /// </summary>
    private (BaseVirtualBodypartController? Controller, bool IsUsed)[] Pointers =>
        [(m_touchpadBodypartController.OrNull(), UsesTouchpad), (m_fingerBodypartController.OrNull(), UsesFinger)];

    public void ShowTouchpadCursor(float diskRadius, float raycastHeight) =>
        (m_shouldShowTouchpadCursor, m_currentDiskRadius, m_currentRaycastHeight) = (true, diskRadius, raycastHeight);

    /// <summary>
    /// Radius and height keep their last values, so the title does not jump when the cursor goes.
    /// </summary>
    public void HideTouchpadCursor() => m_shouldShowTouchpadCursor = false;

    public virtual void BodyPartConfigChanged(BPNode node)
    {
        // Changes are reported for other body parts too; only those of this menu's hand matter.
        if (node != m_bodyPartNode)
            return;
        BodyPartManager.Instance.GetCursorConfig(node, out m_bodypartCursorConfig);
        HandleBodypartConfigChanged();
    }

    protected virtual void HandleBodypartConfigChanged()
    {
        if (m_bodyPart.OrNull() is not { } hand)
            return;
        // A living pointer is kept, so repeated configuration changes don't pile up objects.
        m_touchpadBodypartController = m_touchpadBodypartController.OrNull() ?? Make<TouchpadVirtualBodypartController>(m_touchpadBodypartControllerPrefab);
        m_fingerBodypartController = m_fingerBodypartController.OrNull() ?? Make<FingerVirtualBodypartController>(m_fingerBodypartControllerPrefab);
        foreach ((BaseVirtualBodypartController? pointer, bool isUsed) in Pointers)
        {
            // Unused pointers pass through here as well: that is how one is switched off when the
            // configuration stops asking for it.
            pointer?.ConfigureWith(hand);
            pointer?.SetActiveState(isUsed);
        }
    }

    protected override void OnEnabled() => ActivatePointers(true);
    protected override void OnDisabled() => ActivatePointers(false);

    protected override void OnFrame()
    {
        // Runs even while the cursor is hidden, since the flag itself has to reach the controller.
        if (UsesTouchpad)
            m_touchpadBodypartController.OrNull()?.UpdateData(m_shouldShowTouchpadCursor, m_currentDiskRadius, m_currentRaycastHeight);
        if (UsesFinger)
            m_fingerBodypartController.OrNull()?.UpdateData();
    }

    /// <summary>
    /// Disabling switches off both pointers; enabling brings back only those that the configuration
    /// asks for.
    /// </summary>
    private void ActivatePointers(bool isActive)
    {
        foreach ((BaseVirtualBodypartController? pointer, bool isUsed) in Pointers)
            pointer?.SetActiveState(isActive && isUsed);
    }

    private T? Make<T>(Template? template) where T : BaseVirtualBodypartController
    {
        if (template is null)
            return null;
        SceneObject made = World.Instantiate(template, SceneObject);
        made.Name = $"{template.Name}: {m_bodyPartNode}";
        return made.Get<T>();
    }

    private void Register()
    {
        // One leftover registration is enough to undo them all, so that the observer is not added
        // on top of itself.
        if (Array.Exists(Pointers, pointer => pointer.Controller.OrNull()?.IsRegisteredToPlayer() == true) || BodyPartManager.Instance.IsObservingChanges(this))
        {
            Log.Error("Why were our virtual bodyparts already registered? ");
            Unregister();
        }
        foreach ((BaseVirtualBodypartController? pointer, bool isUsed) in Pointers)
            if (isUsed)
                pointer?.RegisterBodypartToPlayer();
        BodyPartManager.Instance.AddBodyPartConfigChangeObserver(this);
    }

    private void Unregister()
    {
        // The manager may already be gone when the menu is torn down.
        if (BodyPartManager.Instance.OrNull() is { } devices && devices.IsObservingChanges(this))
            devices.RemoveBodyPartConfigChangeObserver(this);
        // Ignores whether a pointer is in use, because the configuration may have changed since
        // Register.
        foreach ((BaseVirtualBodypartController? pointer, _) in Pointers)
            pointer?.UnregisterBodypartFromPlayer();
    }
}
