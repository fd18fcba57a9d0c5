namespace Brelun.Manipulation;

/// <summary>
/// The hand menu of edit mode. It turns to the page that fits what its hand does: pointing at a thing, holding one,
/// pointing at a widget that has a window to lend.
/// </summary>
public sealed partial class EditModeHandUIWindow : HandUIWindow, I_BeaconTrackerListener, I_UIProjectionSourceListener, I_UIContextOptionBorrower, I_UIWindowObserver
{
    private bool m_isSelecting;
    private bool m_isGrabbing;

    /// <summary>The cursor is on a widget that offers a window out of reach.</summary>
    private bool m_isOverUIContext;

    private bool m_isShowingEquip;
    private bool m_isShowingUnequip;

    /// <summary>The cursor has not left the widget of the worn equipment since it was put on.</summary>
    private bool m_justEquipped;

    protected override void OnCreated()
    {
        base.OnCreated();
        ShowPage(null);
    }

    protected override void OnDestroyed()
    {
        ReturnContextMenu();
        ReturnEquipmentToLender();
        base.OnDestroyed();
    }

    public override void SetControllingBodyPart(BPNode node)
    {
        base.SetControllingBodyPart(node);
        InitializePagesForInputType(BodyPartManager.Instance.GetBodyPartInputType(node));
        foreach (HandUIPage? page in RolePages)
            page?.SetBodyPart(node);
    }

    public override void OnActivate()
    {
        base.OnActivate();
        BeaconTrackerManager.Instance.FindTracker(m_bodyPartNode)?.AddInterfaceListener(this);
        m_bodyPart.OrNull()?.SetContextWindowListener(this);
    }

    public override void OnDeactivate()
    {
        base.OnDeactivate();
        BeaconTrackerManager? trackers = BeaconTrackerManager.Instance.OrNull();
        // It outlives the hand that it was on.
        SceneObject.SetParent(trackers?.SceneObject);
        ReturnContextMenu();
        trackers?.FindTracker(m_bodyPartNode)?.RemoveInterfaceListener(this);
        m_bodyPart.OrNull()?.SetContextWindowListener(null);
    }

    public void ShowPageByState()
    {
        HandUIPage? page =
            m_isOverUIContext ? m_uiContextPage
            : m_isGrabbing ? m_grabbingPage
            : m_isSelecting ? m_selectingPage
            : m_currentContextLender.IsHeld() ? m_dismissContextPage
            : m_isShowingUnequip ? m_unequipPage
            : m_isShowingEquip ? m_equipPage
            : m_currentEquipment;
        // Trackers and lenders may outlive the menu.
        if (this.IsAlive() && page != GetCurrentActivePage())
            ShowPage(page);
    }

    internal override string? OnlyDeed =>
        GetCurrentActivePage() is not { } page || page == m_grabbingPage || page == m_currentEquipment ? null
        : page == m_equipPage ? "Put it on the hand"
        : page == m_unequipPage ? "Take it off the hand"
        : page.GetTitle();

    public void InterfaceFocusStart(Beacon beacon, BPNode bodyPart) => SetSelecting(true);
    public void InterfaceFocusEnd(Beacon beacon, BPNode bodyPart) => SetSelecting(false);

    public void InterfaceTransformingBeacon(bool isBeingTransformed, BPNode bodyPart)
    {
        m_isGrabbing = isBeingTransformed;
        ShowPageByState();
    }

    private void SetSelecting(bool isSelecting)
    {
        if (!m_selectingPage.IsAlive())
            return;
        m_isSelecting = isSelecting;
        ShowPageByState();
    }
}
