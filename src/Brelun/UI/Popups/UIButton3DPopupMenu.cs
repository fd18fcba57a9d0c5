/*
 * Shows and hides m_popupMenu at the word of a UIPopupMenuToggleTrigger, which keeps the open
 * state and the timing. A click or ShowPopup goes to that trigger, which answers with
 * PopupMenuTriggered; DismissPopup or its timer ends in PopupMenuDismissed. Calling those two
 * directly would leave the trigger's state behind.
 */
namespace Brelun.UI;

/// <summary>Opens a popup of further widgets, which closes when the pointer has left them all.</summary>
public class UIButton3DPopupMenu : UIButton3D, I_UIPopupMenuToggleResponder
{
    /// <summary>Holds the popup's widgets, hidden at first.</summary>
    [Authored] public SceneObject m_popupMenu = null!;

    [Authored(optional: true)] public bool m_autoDismiss = true;

    public readonly ListenerList OnPopupTriggeredEvents = new();
    public readonly ListenerList OnPopupDismissedEvents = new();

    private UIPopupMenuToggleTrigger m_myPopupTrigger = null!;

    protected override bool HasRoomForTag => !m_popupMenu.IsActive;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (Get<UIPopupMenuToggleTrigger>() is { } existing)
        {
            Log.Warning("Why did we already have a UIPopupMenuToggleTrigger?, the Idea is that I build it on runtime to save you work");
            // Keeps its own responder, type and elements, as nothing is registered on it here.
            m_myPopupTrigger = existing;
            return;
        }
        m_myPopupTrigger = SceneObject.Add<UIPopupMenuToggleTrigger>();
        m_myPopupTrigger.ConfigureWith(this, UIPopupMenuToggleTrigger.TriggerType.OnClick, m_autoDismiss);
        foreach (UIElement3D element in m_popupMenu.GetAllBelow<UIElement3D>(inactiveToo: true))
            m_myPopupTrigger.RegisterPopupMenuRetainingElement(element);
        // Without this, going from the popup back to the button would close it after half a
        // second.
        m_myPopupTrigger.RegisterPopupMenuRetainingElement(this);
        m_myPopupTrigger.RegisterPopupMenuTriggeringElement(this);
    }

    public void ShowPopup() => m_myPopupTrigger.OrNull()?.ButtonPopupTriggered(this);
    public void DismissPopup() => m_myPopupTrigger.OrNull()?.TriggerDismissPopup();

    /// <summary>
    /// Runs again, listeners included, if triggered while open: the trigger does not check.
    /// </summary>
    public virtual void PopupMenuTriggered(I_UIElementFocuseable? theTrigger)
    {
        m_popupMenu.SetActive(true);
        HideTag();
        ShowHoverCaption(false);
        OnPopupTriggeredEvents.Run();
    }

    /// <summary>
    /// Comes once per opening, as the trigger ignores a dismissal when nothing is shown.
    /// </summary>
    public virtual void PopupMenuDismissed(I_UIElementFocuseable? theOldTrigger)
    {
        m_popupMenu.SetActive(false);
        OnPopupDismissedEvents.Run();
    }
}
