namespace Brelun.UI;

/// <summary>Shows and hides the popup that a <see cref="UIPopupMenuToggleTrigger"/> decides about.</summary>
public interface I_UIPopupMenuToggleResponder
{
    void PopupMenuTriggered(I_UIElementFocuseable? theTrigger);
    void PopupMenuDismissed(I_UIElementFocuseable? theOldTrigger);
}
