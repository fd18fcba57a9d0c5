using Platform.Xr;

namespace Brelun.Xr;

internal sealed partial class HandInternals
{
    /// <summary>Seconds that a hand which holds something may take to come free of it.</summary>
    private const float k_longestRelease = 1 / 3f;

    private readonly Cooldown m_physicalGrabEventUpTimeout = new();

    /// <summary>The states of gestures by action; there is none for those that a hand can't do.</summary>
    private readonly HandGestureState?[] m_gestureStates =
        [new(BPAction.Menu), new(BPAction.Select), new(BPAction.Grab), new(BPAction.TouchpadPress), null, null];

    private XrDeviceKinds Device => XrDeviceKinds.HandTracking | (Rig.GetBodyPart() == BPNode.LeftHand ? XrDeviceKinds.Left : XrDeviceKinds.Right);

    internal HandGestureState? StateOf(BPAction action) => m_gestureStates[(int)action];

    internal void OnUpdate()
    {
        foreach (HandGestureState? state in m_gestureStates)
            state?.Update();
        StateOf(BPAction.TouchpadPress)!.SetEventActive(SimulatedHand.Has(HandButtons.TouchpadPress));
        if (ConfigValues.m_selectInputFeatureName != "")
            StateOf(BPAction.Select)!.SetEventActive(
                m_module.World.Xr.FindDevice(Device)?.TryGetFeature(ConfigValues.m_selectInputFeatureName, out bool isHeld) == true && isHeld);
    }

    bool I_PendingGestureState.GetPendingGestureStateReadyToExecute() =>
        Rig.IsHandClearToReleaseGrab() || !m_physicalGrabEventUpTimeout.IsOnCooldown();

    private void ListenToHand()
    {
        Rig.SetTrackingStateHandlers(() => m_handIsTracked = true, () => (m_handIsTracked, m_trackingLossTime) = (false, m_module.World.Clock.Time));
        if (ConfigValues.m_selectInputFeatureName != "")
            return;
        Rig.SetPinchEventHandlers(StateOf(BPAction.Select)!.SetEventDown, () => End(BPAction.Select));
        Rig.SetGrabEventHandlers(StateOf(BPAction.Grab)!.SetEventDown, () => End(BPAction.Grab));
    }

    /// <summary>Ends an action, but later if the hand still holds something: fingers that touch it would knock it away.</summary>
    private void End(BPAction action)
    {
        if (!Rig.GetIsGrabbing() || Rig.IsHandClearToReleaseGrab())
        {
            StateOf(action)!.SetEventUp();
            return;
        }
        m_physicalGrabEventUpTimeout.StartCooldown(k_longestRelease);
        StateOf(action)!.SetPendingEventUp(this);
    }
}
