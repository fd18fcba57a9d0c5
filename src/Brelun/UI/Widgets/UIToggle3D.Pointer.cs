/*
 * Handles the toggle's hover and press. Enter and exit keep m_isPointedAt up to date, and
 * OnPointerUp reads it to decide whether the press counts. SetToggleState then does the switching,
 * the callbacks and the sound.
 */
namespace Brelun.UI;

public partial class UIToggle3D
{
    private bool m_isPointedAt;

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        m_isPointedAt = true;
        base.OnPointerEnter(eventData);
        SetHighlight(true);
        ShowHoverCaption(true);
        // A press already under way when the pointer arrives gets the pressed look again.
        if (eventData.PressObject.IsAlive())
            OnPointerDown(eventData);
    }

    /// <summary>The pointer has left. A pressed look stays until the press ends.</summary>
    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        m_isPointedAt = false;
        base.OnPointerExit(eventData);
        ShowHoverCaption(IsOn && m_textRemainsVisibleWhenOn);
        SetHighlight(false);
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData) => SetModelClickedState(true);

    /// <summary>The press has ended: the toggle switches, unless the pointer slid off.</summary>
    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        // Drops the pressed look first, for the case that nothing switches. In a group the
        // argument below has no effect: OnToggleClicked turns this toggle on, so pressing an
        // active member keeps it on.
        SetModelClickedState(IsOn);
        if (m_isPointedAt)
            SetToggleState(!IsOn, performCallbacks: true);
    }

    /// <summary>
    /// OnPointerUp has done it all, including OnClickEvents.
    /// </summary>
    public override void OnPointerClick(BodyPartPointerEventData eventData) { }

    private void SetHighlight(bool isHighlighted)
    {
        SetModelHighligtedState(isHighlighted);
        m_mySelectedModel.OrNull()?.SetHighlightedState(isHighlighted);
    }
}
