namespace Brelun.UI;

/// <summary>A component that is told when a pointer comes, presses, clicks and leaves. Its object needs a collider.</summary>
public interface I_PointerHandler
{
    void OnPointerEnter(BodyPartPointerEventData eventData);
    void OnPointerExit(BodyPartPointerEventData eventData);

    /// <summary>Called when it was pressed and released on the same object.</summary>
    void OnPointerClick(BodyPartPointerEventData eventData);

    void OnPointerDown(BodyPartPointerEventData eventData);

    /// <summary>Called when the button goes up, also when the pointer leaves while it presses.</summary>
    void OnPointerUp(BodyPartPointerEventData eventData);
}

public interface I_OnPointerHover
{
    /// <summary>Called once, after the pointer has rested on it for a second without a press.</summary>
    void OnPointerHover(BodyPartPointerEventData eventData);
}

public interface I_OnPointerUpdate
{
    /// <summary>Called in every frame while a pointer is on the object.</summary>
    void OnPointerPositionUpdate(Vector3 worldPosition);
}

/// <summary>All events that a pointable widget answers.</summary>
public interface I_UIElement3DHandlers : I_UIContextOptionFlag, I_OnPointerHover, I_PointerHandler;

/// <summary>Receives the events of the <see cref="UI3DModel"/> that it owns.</summary>
public interface I_UI3DModelOwner : I_UIElement3DHandlers
{
    /// <summary>The shape is another one now: texts and icons may have to move.</summary>
    void On3DModelChanged();

    /// <summary>Whoever wants the pointer's position every frame, or null.</summary>
    I_OnPointerUpdate? RequiresContinuousCursorPositionUpdates();
}
