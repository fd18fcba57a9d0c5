/*
 * Lights up a window's bar while a pointer is on it and hands a press to the mover behind it.
 * Enter and exit both end in ShowFocus, which switches highlight, icon, text and the mover's focus
 * together; position updates move the icon in between. A press asks the mover to take hold with
 * the pointing body part, and a click sounds if it agrees.
 */
namespace Brelun.UI;

/// <summary>The bar by which a window is taken and moved.</summary>
public sealed class UIElementGrabHandle : UIElement3D, I_OnPointerUpdate
{
    /// <summary>Text that is shown while a pointer is on the bar.</summary>
    [Authored(optional: true)] public SceneObject? m_textContainer;

    /// <summary>Follows the pointer on the bar.</summary>
    [Authored] public SceneObject m_grabIcon = null!;

    [Authored(optional: true)] public float m_minimumGrabDistance;
    [Authored(optional: true)] public I_WindowMover? m_myInteractible;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_grabIcon.SetActive(false);
    }

    public void SetDragInteractible(I_WindowMover interactible) => m_myInteractible = interactible;

    public void OnPointerPositionUpdate(Vector3 worldPosition) => m_grabIcon.Transform.Position = worldPosition;

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        base.OnPointerEnter(eventData);
        ShowFocus(true);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        base.OnPointerExit(eventData);
        ShowFocus(false);
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        // Without a mover the call gives null, which is not true, so the press stays as silent as
        // when TakeWith refuses.
        if (m_myInteractible.OrNull()?.TakeWith(eventData.m_bodyPart, m_minimumGrabDistance) == true)
            UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }

    private void ShowFocus(bool isFocused)
    {
        SetModelHighligtedState(isFocused);
        m_grabIcon.SetActive(isFocused);
        m_textContainer.OrNull()?.SetActive(isFocused);
        m_myInteractible.OrNull()?.SetIsBeingFocused(isFocused);
    }
}
