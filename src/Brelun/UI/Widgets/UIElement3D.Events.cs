/*
 * Keeps a list of listeners for each kind of pointer event and runs it when the matching handler
 * is called. Subclasses override the handlers to change looks and call the base to reach the
 * listeners. An override that leaves out the base silences them, unless it runs the list itself,
 * as UIButton3D does for clicks. Listeners are told nothing of the event data.
 */
namespace Brelun.UI;

public partial class UIElement3D
{
    public readonly ListenerList OnPointerEnterEvents = new();
    public readonly ListenerList OnPointerExitEvents = new();
    /// <summary>
    /// UIButton3DWithRepeat runs this list at the press and again while held, so a listener can't
    /// count on a release before it.
    /// </summary>
    public readonly ListenerList OnClickEvents = new();
    public readonly ListenerList OnPointerDownEvents = new();
    public readonly ListenerList OnPointerUpEvents = new();
    public readonly ListenerList OnPointerHoverEvents = new();

    public void AddOnPointerEnterListener(Action listener) => OnPointerEnterEvents.Add(listener);
    public void AddOnPointerExitListener(Action listener) => OnPointerExitEvents.Add(listener);
    public void AddOnClickListener(Action listener) => OnClickEvents.Add(listener);
    public void AddOnPointerDownListener(Action listener) => OnPointerDownEvents.Add(listener);
    public void AddOnPointerUpListener(Action listener) => OnPointerUpEvents.Add(listener);
    public void AddOnPointerHoverListener(Action listener) => OnPointerHoverEvents.Add(listener);

    public virtual void OnPointerEnter(BodyPartPointerEventData eventData) => OnPointerEnterEvents.Run();
    public virtual void OnPointerExit(BodyPartPointerEventData eventData) => OnPointerExitEvents.Run();
    public virtual void OnPointerClick(BodyPartPointerEventData eventData) => OnClickEvents.Run();
    public virtual void OnPointerDown(BodyPartPointerEventData eventData) => OnPointerDownEvents.Run();
    public virtual void OnPointerUp(BodyPartPointerEventData eventData) => OnPointerUpEvents.Run();
    public virtual void OnPointerHover(BodyPartPointerEventData eventData) => OnPointerHoverEvents.Run();
}
