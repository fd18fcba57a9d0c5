namespace Brelun.UI;

/// <summary>
/// Decides when a popup opens and closes; its responder shows and hides it. Some elements open it, some hold it open
/// while a pointer is on them, some close it. Half a second after the pointer has left all of them it closes itself.
/// </summary>
public sealed class UIPopupMenuToggleTrigger : Component
{
    private const float k_timeToDismiss = 0.5f;

    [Authored(optional: true)] public SceneObject? m_responder;
    [Authored(optional: true)] public List<UIElement3D> m_elementsThatDismiss = [], m_elementsThatRetain = [], m_elementsThatTrigger = [];
    [Authored(optional: true)] public TriggerType m_popupMenuTriggerType;
    [Authored(optional: true)] public bool m_autoDismiss = true;

    private I_UIPopupMenuToggleResponder? m_popupMenuResponder;
    private I_UIElementFocuseable? m_buttonShowingPopupMenu;
    private bool m_isShowingPopupMenu;

    /// <summary>
    /// What a pointer is on. More than one at times: the ends of a slider are elements of their own, and it tells late
    /// what it has lost.
    /// </summary>
    private readonly HashSet<I_UIElementFocuseable> m_pointedAt = [];

    protected override void OnCreated()
    {
        if (m_responder.IsAlive())
            m_popupMenuResponder = m_responder.Get<I_UIPopupMenuToggleResponder>();
        m_elementsThatDismiss.ForEach(RegisterPopupMenuDismisingElement);
        m_elementsThatTrigger.ForEach(RegisterPopupMenuTriggeringElement);
        m_elementsThatRetain.ForEach(RegisterPopupMenuRetainingElement);
    }

    protected override void OnDisabled() => TriggerDismissPopup();

    /// <summary>Sets what opens and closes. Called before any triggering element is registered: the type says what they listen to.</summary>
    public void ConfigureWith(I_UIPopupMenuToggleResponder theResponder, TriggerType triggerType, bool autoDismiss)
    {
        m_popupMenuResponder = theResponder;
        m_popupMenuTriggerType = triggerType;
        m_autoDismiss = autoDismiss;
    }

    public void RegisterPopupMenuTriggeringElement(I_UIElementFocuseable anElement)
    {
        if (m_popupMenuTriggerType == TriggerType.OnClick)
            anElement.AddOnClickListener(() => ButtonPopupTriggered(anElement));
        else if (m_popupMenuTriggerType == TriggerType.OnHover)
            anElement.AddOnPointerHoverListener(() => ButtonPopupTriggered(anElement));
    }

    public void RegisterPopupMenuRetainingElement(I_UIElementFocuseable anElement)
    {
        anElement.AddOnPointerEnterListener(() => PopupRetainingButtonGotFocus(anElement));
        anElement.AddOnPointerExitListener(() => PopupRetainingButtonLostFocus(anElement));
    }

    public void RegisterPopupMenuDismisingElement(I_UIElementFocuseable anElement) => anElement.AddOnPointerEnterListener(TriggerDismissPopup);

    public void ButtonPopupTriggered(I_UIElementFocuseable theButton)
    {
        m_isShowingPopupMenu = true;
        m_buttonShowingPopupMenu = theButton;
        m_popupMenuResponder.OrNull()?.PopupMenuTriggered(theButton);
    }

    public void TriggerDismissPopup()
    {
        Cancel(CheckFocus);
        if (!m_isShowingPopupMenu)
            return;
        m_isShowingPopupMenu = false;
        m_pointedAt.Clear();
        m_popupMenuResponder.OrNull()?.PopupMenuDismissed(m_buttonShowingPopupMenu);
    }

    private void PopupRetainingButtonGotFocus(I_UIElementFocuseable element)
    {
        m_pointedAt.Add(element);
        CheckFocusLater();
    }

    private void PopupRetainingButtonLostFocus(I_UIElementFocuseable element)
    {
        m_pointedAt.Remove(element);
        CheckFocusLater();
    }

    private void CheckFocusLater()
    {
        Cancel(CheckFocus);
        After(k_timeToDismiss, CheckFocus);
    }

    private void CheckFocus()
    {
        if (m_autoDismiss && m_pointedAt.Count == 0)
            TriggerDismissPopup();
    }

    public enum TriggerType
    {
        OnHover = 0,
        OnClick = 1,
        NoTrigger = 2,
    }
}
