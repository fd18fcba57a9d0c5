namespace Brelun.UI;

public partial class UIToggle3D
{
    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        base.OnPointerEnter(eventData);
        SetHighlight(true);
        ShowHoverCaption(true);
        if (UIInputManager.Instance.OrNull()?.IsActionDown(eventData.m_bodyPart) == true)
            OnPointerDown(eventData);
    }

    /// <summary>A pressed look stays until the press ends.</summary>
    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        base.OnPointerExit(eventData);
        ShowHoverCaption(IsOn && m_textRemainsVisibleWhenOn);
        SetHighlight(false);
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData) => SetModelClickedState(true);

    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        SetModelClickedState(false);
        SetToggleState(!IsOn, performCallbacks: true);
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData) { }

    private void SetHighlight(bool isHighlighted)
    {
        SetModelHighligtedState(isHighlighted);
        m_mySelectedModel.OrNull()?.SetHighlightedState(isHighlighted);
    }
}
