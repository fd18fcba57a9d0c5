/*
 * Turns pointer events on a button into its looks, its hover caption and its click. Enter, exit,
 * down and up change the model first and then call the base, which runs the listeners, so these
 * find the button in its new state. A click goes through Click instead, which subclasses can call
 * at other moments.
 */
namespace Brelun.UI;

public partial class UIButton3D
{
    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        SetModelHighligtedState(true);
        ShowHoverCaption(true);
        base.OnPointerEnter(eventData);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        // A press that is dragged off the button stops showing here, without waiting for the
        // release.
        if (m_myModel.OrNull() is { } model && model.GetClickedState())
            model.SetClickedState(false);
        SetModelHighligtedState(false);
        ShowHoverCaption(false);
        base.OnPointerExit(eventData);
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        SetModelClickedState(true);
        base.OnPointerDown(eventData);
    }

    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        SetModelClickedState(false);
        base.OnPointerUp(eventData);
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData) => Click();

    /// <summary>What a click does: the listeners, then the sound.</summary>
    protected void Click()
    {
        OnClickEvents.Run();
        if (m_clickFeedback)
            UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }
}
