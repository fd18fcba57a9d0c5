namespace Brelun.Xr;

/// <summary>Actions as the rest of the product sees them: a simulated press goes before the device.</summary>
public partial class BodyPart
{
    private readonly GESTURE_SIM_STATE?[] m_gestureSimulationStates = new GESTURE_SIM_STATE?[(int)BPAction.Count];

    /// <summary>Whether a press begins: true in the one frame in which it does.</summary>
    public bool GetActionStart(BPAction anAction) =>
        m_gestureSimulationStates[(int)anAction] is { } simulated ? simulated == GESTURE_SIM_STATE.SIM_START : GetDeviceActionStart(anAction);

    public bool GetActionActive(BPAction anAction) =>
        m_gestureSimulationStates[(int)anAction] is { } simulated ? simulated == GESTURE_SIM_STATE.SIM_ACTIVE : GetDeviceActionActive(anAction);

    /// <summary>How strongly the action is pressed, from 0 to 1.</summary>
    public float GetActionStrength(BPAction anAction) =>
        m_gestureSimulationStates[(int)anAction] is { } simulated ? simulated == GESTURE_SIM_STATE.SIM_ACTIVE ? 1 : 0 : GetDeviceActionStrength(anAction);

    /// <summary>Whether a press ends: true in the one frame in which it does.</summary>
    public bool GetActionEnd(BPAction anAction) =>
        m_gestureSimulationStates[(int)anAction] is { } simulated ? simulated == GESTURE_SIM_STATE.SIM_END : GetDeviceActionEnd(anAction);

    public bool IsSimulatingAction(BPAction anAction) => m_gestureSimulationStates[(int)anAction] is not null;

    /// <summary>Plays one whole press over the coming frames, as if a button had been clicked. Ignored during a real one.</summary>
    public void SimulateAction(BPAction anAction)
    {
        if (IsSimulatingAction(anAction) || GetDeviceActionStart(anAction) || GetDeviceActionActive(anAction) || GetDeviceActionEnd(anAction))
            return;
        m_gestureSimulationStates[(int)anAction] = GESTURE_SIM_STATE.SIM_BEGIN;
    }

    private void AdvanceSimulatedPresses()
    {
        foreach (ref GESTURE_SIM_STATE? state in m_gestureSimulationStates.AsSpan())
            state = state >= GESTURE_SIM_STATE.SIM_COMPLETE ? null : state + 1;
    }

    private void ClearSimulatedPresses() => Array.Clear(m_gestureSimulationStates);

    /// <summary>How far a simulated press has come: one step for each update of the part.</summary>
    public enum GESTURE_SIM_STATE
    {
        SIM_BEGIN = 0,
        SIM_START = 1,
        SIM_ACTIVE = 2,
        SIM_END = 3,
        SIM_COMPLETE = 4,
    }
}
