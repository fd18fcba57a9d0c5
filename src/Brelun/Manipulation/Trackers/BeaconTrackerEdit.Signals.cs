namespace Brelun.Manipulation;

/// <summary>From the buttons of a hand to what it does with the object.</summary>
public partial class BeaconTrackerEdit
{
    private const float k_firmSelect = 0.1f;

    /// <summary>Seconds of a long press; a shorter one keeps the object in the hand.</summary>
    private const float k_longPress = 0.4f;

    /// <summary>Seconds for which a toggle is new: the press that began it must not end it.</summary>
    private const float k_newToggle = 0.1f;

    private readonly Cooldown m_myCooldown = new();
    private bool m_selectCanBeUsedToGrab = true;
    private bool m_actionSelectStrengthIsActive;

    /// <summary>Lets select take things, or not while it does something else, such as drawing.</summary>
    public void SetSelectCanBeUsedToGrab(bool isAllowed) => m_selectCanBeUsedToGrab = isAllowed;

    /// <summary>A press on a thing takes it.</summary>
    public bool IsLookingForThings => m_selectCanBeUsedToGrab && !m_isAquisitionPaused;

    [Agreed]
    public bool IsInteractableUILayer(int hitLayer) => (GameManager.Instance.GetAllInteractibleUILayerMask() & 1 << hitLayer) != 0;

    private void HandleMotionControllerManipulation()
    {
        GrabSignals signals = ReadSignals();
        if (m_collaboratingWith.IsHeld())
        {
            HandleTwoHandedMotionControllerManipulation(signals.Held || signals.IsFirm && m_selectCanBeUsedToGrab);
            return;
        }
        bool isDone = !m_trackedBeacon.IsHeld() ? ActWithoutTarget(signals) : ActOnTarget(signals);
        if (isDone)
            SendCustomActions(signals);
    }

    private GrabSignals ReadSignals()
    {
        BodyPart hand = m_bodypartComponent;
        var signals = new GrabSignals
        {
            Held = hand.GetActionActive(BPAction.Grab),
            Begin = hand.GetActionStart(BPAction.Grab),
            End = hand.GetActionEnd(BPAction.Grab),
            ActionDown = hand.GetActionStart(BPAction.Select),
            ReleaseSelect = hand.GetActionEnd(BPAction.Select),
            IsFirm = hand.GetActionStrength(BPAction.Select) > k_firmSelect,
        };
        bool isOnUI = m_myBodyPartCursor.IsInteractibleUILayerHit();
        if (IsToggled)
            ApplyToggle(ref signals);
        else if (signals.ActionDown && m_selectCanBeUsedToGrab)
            ApplySelect(ref signals, isOnUI);
        if (IsNearInterface(UIManager.Instance.m_timeToLoseFocus))
            signals.ActionDown = false;
        if (!m_trackedBeacon.IsHeld())
            return signals;
        if (!IsGrabbing())
        {
            signals.Held = false;
            return signals;
        }
        signals.Begin = false;
        signals.End = signals.End && !signals.IsFirm || signals.ReleaseSelect && !signals.Held;
        signals.Held |= signals.IsFirm && !signals.ReleaseSelect;
        return signals;
    }

    private void ApplyToggle(ref GrabSignals signals)
    {
        double age = World.Clock.Time - m_grabToggleActivationTime;
        bool isReleased = signals.ReleaseSelect && (age > k_longPress || EndsWithPress || IsWindow(m_grabToggledBeacon))
            && !DeviceManager.Instance.GetDeviceConfiguration().grabToggleIsForced;
        bool isPressedAgain = signals.ActionDown && age >= k_newToggle;
        signals.ActionDown = isPressedAgain;
        if (m_trackedBeacon == m_grabToggledBeacon && !signals.Begin && !isReleased && !isPressedAgain && GetGrabToggleAllowed())
        {
            signals.Held = true;
            signals.Begin = !IsGrabbing();
            return;
        }
        DeactivateGrabToggle();
        // From now on only the grab button counts.
        bool isGrabbedAnew = signals.Begin;
        signals.Held = isGrabbedAnew;
        signals.End |= !isGrabbedAnew;
        signals.ReleaseSelect &= isGrabbedAnew;
        signals.ActionDown &= isGrabbedAnew;
        signals.IsFirm &= isGrabbedAnew;
    }

    /// <summary>Whether it stands for a window. Windows are dragged by their bars: a click there would leave them in the hand unasked.</summary>
    private static bool IsWindow(Beacon? beacon) => beacon.OrNull()?.GetOwner()?.Get<InteractibleWindowDragHandle>() is not null;

    private void ApplySelect(ref GrabSignals signals, bool isOnUI)
    {
        if (signals.Held || signals.Begin || signals.End)
            return;
        signals.Begin = !isOnUI;
        signals.ActionDown = isOnUI;
        signals.MakeToggle = !isOnUI && GetGrabToggleAllowed();
    }

    /// <summary>Whether the cursor is on a widget, or was a moment ago: a press there is no action.</summary>
    private bool IsNearInterface(float seconds)
    {
        bool isOnUI = m_myBodyPartCursor.IsInteractibleUILayerHit();
        // A mouse that has left a widget means what it points at.
        if (m_myBodyPartCursor.Pointer is not null)
            return isOnUI;
        if (m_myCooldown.IsOnCooldown())
            return true;
        if (!isOnUI)
            return false;
        m_myCooldown.StartCooldown(seconds);
        return true;
    }

    private void SendCustomActions(in GrabSignals signals)
    {
        if (signals.ActionDown)
            PerformCustomActionDown();
        else if (signals.ReleaseSelect)
            PerformCustomActionUp();
        float strength = m_bodypartComponent.GetActionStrength(BPAction.Select);
        if (strength <= 0 && !m_actionSelectStrengthIsActive)
            return;
        m_actionSelectStrengthIsActive = strength > 0;
        PerformCustomActionActive(strength);
    }

    private struct GrabSignals
    {
        internal bool Held, Begin, End;

        /// <summary>Select is pressed hard enough to hold something.</summary>
        internal bool IsFirm;
        internal bool ReleaseSelect;

        /// <summary>Select was pressed for something else than to grab.</summary>
        internal bool ActionDown;
        internal bool MakeToggle;
    }
}
