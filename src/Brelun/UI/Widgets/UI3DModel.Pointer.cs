namespace Brelun.UI;

public partial class UI3DModel
{
    private bool m_interactionEnabled = true;

    /// <summary>The pointer whose press the owner knows of.</summary>
    private BodyPartPointerEventData? m_pressedBy;

    /// <summary>The pointer that rests on the model.</summary>
    private BodyPartPointerEventData? m_pointer;
    private bool m_isPointerKnown;

    private I_UI3DModelOwner? Listener => m_interactionEnabled ? m_myOwner.OrNull() : null;

    /// <summary>
    /// Off, events are dropped. A press under way ends first: the owner would never hear of its release. On again, the owner
    /// hears of the pointer that came meanwhile.
    /// </summary>
    public virtual void SetInteractionEnabled(bool isEnabled)
    {
        if (!isEnabled && m_pressedBy is { } pointer)
        {
            TellOfExit(pointer);
            OnPointerUp(pointer);
        }
        m_interactionEnabled = isEnabled;
        if (isEnabled && !m_isPointerKnown && m_pointer is { } resting)
            OnPointerEnter(resting);
    }

    public virtual bool GetInteractionEnabled() => m_interactionEnabled;

    public void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        m_pointer = eventData;
        m_isPointerKnown = m_interactionEnabled;
        Listener?.OnPointerEnter(eventData);
    }

    public void OnPointerExit(BodyPartPointerEventData eventData)
    {
        m_pointer = null;
        TellOfExit(eventData);
    }

    private void TellOfExit(BodyPartPointerEventData eventData)
    {
        m_isPointerKnown = false;
        if (Listener is { } owner)
            owner.OnPointerExit(eventData);
        else
            SetHighlightedState(false);
    }

    public void OnPointerClick(BodyPartPointerEventData eventData) => Listener?.OnPointerClick(eventData);

    public void OnPointerDown(BodyPartPointerEventData eventData)
    {
        if (Listener is not { } owner)
            return;
        m_pressedBy = eventData;
        owner.OnPointerDown(eventData);
    }

    public void OnPointerUp(BodyPartPointerEventData eventData)
    {
        m_pressedBy = null;
        Listener?.OnPointerUp(eventData);
    }

    public void OnPointerHover(BodyPartPointerEventData eventData) => Listener?.OnPointerHover(eventData);

    /// <summary>Called by the receiver on this object while a pointer is on it.</summary>
    public void UI3DModelReceiveCursorUpdatesReceiverCall(Vector3 worldPosition)
    {
        if (m_myOwnerCursorUpdateFlag.OrNull() is { } receiver)
        {
            if (m_interactionEnabled)
                receiver.OnPointerPositionUpdate(worldPosition);
            return;
        }
        Log.Error("Got a UI3DModelReceiveCursorUpdatesReceiverCall and i have noone to send it to");
        if (Get<UI3DModelReceiveCursorUpdatesReceiver>() is { } idle)
            idle.Destroy();
        else
            Log.Error("Whaaaat? no UI3DModelReceiveCursorUpdatesReceiver?");
    }
}
