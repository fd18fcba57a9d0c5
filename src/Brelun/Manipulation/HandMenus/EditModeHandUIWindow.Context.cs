/*
 * Handles one borrowed window from request to return. ShowContextUIFromLender borrows it, records
 * the loan and has it shown; for a thing the lender is the main menu manager, for a widget its own
 * responder. ReturnContextMenu has the window hidden and then calls GiveContextWindowBack, as
 * OnProjectorHidingUI does too. Whichever call comes first clears the loan, so a later one finds
 * nothing to do.
 */
namespace Brelun.Manipulation;

/// <summary>
/// Windows that things and widgets lend to the hand. They open beside its cursor. However one closes, it is the hand's
/// projector that hides it, and only then does it go back.
/// </summary>
public sealed partial class EditModeHandUIWindow
{
    /// <summary>
    /// Set and cleared together with the lender. The window can be destroyed while on loan, so
    /// readers go through OrNull.
    /// </summary>
    private UIWindow3D? m_showingContextWindow;

    /// <summary>Set exactly while a window is on loan.</summary>
    private I_UIContextOptionLender? m_currentContextLender;

    /// <summary>
    /// Has meaning only while a lender is held; it is not reset when the window goes back.
    /// </summary>
    private object? m_currentContextID = 0;

    /// <summary>
    /// A missing hand, tracker, target or menu manager gives false, as does a beacon that supports
    /// CONTEXT_DISABLED.
    /// </summary>
    public bool IsTargettingBeaconWithOptions() =>
        m_bodyPart.IsAlive() && BeaconTrackerManager.Instance.FindTracker(m_bodyPartNode)?.GetTargetBeacon() is { } beacon
        && !beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.CONTEXT_DISABLED)
        && MainMenuManager.Instance.OrNull()?.IsContextAvailable(beacon) == true;

    public void ShowContextUIFromLender(I_UIContextOptionLender lender, object? contextID)
    {
        // There is room for one loan only, so the old window goes back first, even if the new
        // lender turns out to have nothing.
        ReturnContextMenu();
        if (lender.GetContextWithID(contextID, this, m_bodyPartNode, out Transform? target) is not { } sceneObject)
            return;
        // An object without a UIWindow3D can't be shown: it goes straight back and no loan is
        // recorded.
        if (sceneObject.Get<UIWindow3D>() is not { } window)
        {
            Log.Error("Context returned was not a HandUIPage");
            lender.TakeContextMenuBack(sceneObject, contextID);
            return;
        }
        (m_showingContextWindow, m_currentContextLender, m_currentContextID) = (window, lender, contextID);
        WayOut.AddTo(sceneObject, WayOutOf.Menu, ReturnContextMenu);
        // The loan is recorded before this, so that OnProjectorShowingUI finds the window it has
        // to observe.
        ShowPopoutContextWindow(window, target);
        ShowPageByState();
    }

    /// <summary>Opens the window that the widget under the cursor lends.</summary>
    public void ShowUIContextPressed()
    {
        if (m_bodyPartCursor?.GetCurrentUIContextContainer().OrNull() is { } container && container.GetContextResponder() is { } lender)
            ShowContextUIFromLender(lender, container.GetContextID());
    }

    /// <summary>Opens the menu of the thing that the hand points at or holds, which is let go.</summary>
    public void ShowBeaconContextMenuPressed()
    {
        if (BeaconTrackerManager.Instance.GetTargetBeacon(m_bodyPartNode) is { } beacon)
            ShowMenuOf(beacon);
        else
            Log.Warning("Got ShowBeaconContextMenuPressed  but there was no focusedBeacon");
    }

    internal void ShowMenuOf(Beacon beacon)
    {
        // The thing is let go even when there is no menu manager to open a menu.
        BeaconTrackerManager.Instance.StopTargettingBeaconForAll(beacon);
        if (MainMenuManager.Instance.OrNull() is { } menus)
            ShowContextUIFromLender(menus, beacon);
    }

    public void DimissContextPressed()
    {
        if (!m_currentContextLender.IsHeld())
            Log.Error("How did dismiss press without context?");
        else
            ReturnContextMenu();
    }

    internal override bool HasContextMenu => m_currentContextLender.IsHeld();

    public void ReturnContextMenu()
    {
        if (!m_currentContextLender.IsHeld())
            return;
        // If hiding already leads to OnProjectorHidingUI, the window goes back there and the call
        // below does nothing.
        ShowPopoutContextWindow(null, null);
        // The hand may be gone, and with it whatever would have hidden the window.
        GiveContextWindowBack();
    }

    public void ReturnContextMenuBack(I_UIContextOptionLender lender)
    {
        // One lender may have lent both the context window and the worn page. Its first request
        // then returns the window, and only a second one the page.
        if (lender == m_currentContextLender)
            ReturnContextMenu();
        else if (lender == m_currentEquipmentLender)
            ReturnEquipmentToLender();
        else
            Log.Error("Someone asked me to return their context back but it wasn't his! ");
    }

    public void OnProjectorShowingUI()
    {
        m_showingContextWindow.OrNull()?.AddWindowObserver(this);
        WindowOrPageTitleChanged();
    }

    public void OnProjectorHidingUI() => GiveContextWindowBack();

    public void OnTitleChanged() => WindowOrPageTitleChanged();
    public void OnContentChanged() { }

    /// <summary>
    /// The title of a living context window wins; without such a window, or if its title is null,
    /// the base decides.
    /// </summary>
    protected override string? GetCHUITitleToSet() =>
        (m_showingContextWindow.OrNull() is { } window ? TitleOf(window) : null) ?? base.GetCHUITitleToSet();

    private void GiveContextWindowBack()
    {
        if (!m_currentContextLender.IsHeld())
            return;
        // Copied and cleared before the calls below. Should one of them lead back here, the check
        // above ends it, and the window is handed over once.
        I_UIContextOptionLender lender = m_currentContextLender;
        UIWindow3D? window = m_showingContextWindow.OrNull();
        (m_showingContextWindow, m_currentContextLender) = (null, null);
        // A destroyed window can't be handed back, but the loan ends and the title and page are
        // still refreshed.
        if (window is not null)
        {
            window.RemoveWindowObserver(this);
            lender.OrNull()?.TakeContextMenuBack(window.SceneObject, m_currentContextID);
        }
        // The loan is settled by now, but a hand window that is itself gone has no title or page
        // to refresh.
        if (!this.IsAlive())
            return;
        WindowOrPageTitleChanged();
        ShowPageByState();
    }
}
