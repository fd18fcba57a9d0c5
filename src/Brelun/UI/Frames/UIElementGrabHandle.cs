namespace Brelun.UI;

/// <summary>The bar by which a window is taken and moved.</summary>
public sealed class UIElementGrabHandle : UIElement3D, I_OnPointerUpdate
{
    /// <summary>Shown while a pointer is on the bar.</summary>
    [Authored(optional: true)] public SceneObject? m_textContainer;

    /// <summary>Follows the pointer on the bar.</summary>
    [Authored] public SceneObject m_grabIcon = null!;

    [Authored(optional: true)] public float m_minimumGrabDistance;
    [Authored(optional: true)] public InteractibleWindowDragHandle? m_myInteractible;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_grabIcon.SetActive(false);
    }

    public void SetDragInteractible(InteractibleWindowDragHandle interactible) => m_myInteractible = interactible;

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

    /// <summary>A hand holds the window until its next press, a finger or thumb as long as it presses.</summary>
    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        BPNode node = eventData.m_bodyPart;
        bool isGrabToggle = BodyPartManager.Instance.GetPrimaryBodypart(node) == node;
        if (m_myInteractible.OrNull()?.BeginManualGrabWith(node, isGrabToggle, m_minimumGrabDistance) == true)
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
