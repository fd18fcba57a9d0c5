/*
 * Turns the start and end of the select action into pointer events for the focused object.
 * UpdateAction looks at the action once a frame and calls ActionUp and ActionDown; the object
 * remembered between them decides whether a release is also a click.
 */
namespace Brelun.UI;

internal sealed partial class UIBodyPartInput
{
    private bool m_isActionActive;
    private int m_lastFrameOfAction;

    public bool IsActionDown() => m_isActionActive;

    /// <summary>A slot may be updated twice in one frame; a press counts once.</summary>
    private void UpdateAction()
    {
        int frame = manager.World.Clock.Frame;
        if (m_lastFrameOfAction == frame)
            return;
        m_lastFrameOfAction = frame;
        bool begins = bodyPart.GetActionStart(BPAction.Select);
        // The end goes first: if both come in one frame, the other order would let EndPress clear
        // the press that has just begun.
        if (bodyPart.GetActionEnd(BPAction.Select))
            ActionUp();
        if (begins)
            ActionDown();
    }

    public void ActionDown()
    {
        m_uiPointerData.PressObject = GetFocusedObject();
        if (m_uiPointerData.PressObject is not { } pressed)
            return;
        m_uiPointerData.PressHit = m_uiPointerData.Current;
        m_isActionActive = true;
        m_currentTimeToHoverSelect = -1;
        PointerDispatch.Send<I_PointerHandler>(pressed, m_uiPointerData, static (handler, data) => handler.OnPointerDown(data));
    }

    public void ActionUp()
    {
        // Up and then click are sent only if the focus is still on the pressed object; the press
        // ends in either case.
        if (GetFocusedObject() is { } focused && focused == m_uiPointerData.PressObject)
        {
            m_uiPointerData.PressHit = m_uiPointerData.Current;
            PointerDispatch.Send<I_PointerHandler>(focused, m_uiPointerData, static (handler, data) => handler.OnPointerUp(data));
            PointerDispatch.Send<I_PointerHandler>(focused, m_uiPointerData, static (handler, data) => handler.OnPointerClick(data));
            bodyPart.PerformInterfaceClickFeedback();
        }
        EndPress();
    }

    private void EndPress()
    {
        m_isActionActive = false;
        m_uiPointerData.PressObject = null;
    }
}
