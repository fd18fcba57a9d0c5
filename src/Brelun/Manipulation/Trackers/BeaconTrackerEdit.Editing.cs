/*
 * Opens and closes the hand's edit of the beacon it tracks, and sets how long the object then
 * sleeps before physics may move it. Input handling calls StartEditingInteractible while a button
 * is in use, which opens an edit through BeginEdit or renews the open one; StopEditingInteractible
 * closes it, at once if forced, otherwise after the timeout. When the beacon is given up,
 * EndTrackObject ends grab, beam and edit before the base class ends the focus. The edited beacon
 * and its Interactible are set and cleared together.
 */
using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>An edit is open from the moment the hand takes hold of an object until it lets go.</summary>
public partial class BeaconTrackerEdit
{
    /// <summary>Seconds that an edit outlasts its last use, for devices that press now and then.</summary>
    private const float k_editTimeout = 0.5f;

    /// <summary>Out of play mode, things stay where they are put for this long before they may fall.</summary>
    private const float k_sleepAfterEdit = 10;

    /// <summary>Seconds until things may fall once the user has turned to something else.</summary>
    private const float k_sleepAfterFocus = 1;

    private readonly Cooldown m_lockMessageCooldown = new();
    private Beacon? m_beaconBeingEdited;
    private Interactible? m_interactibleBeingEdited;
    /// <summary>
    /// Kept from the end of an edit until the focus ends, when its long sleep can be cut short.
    /// </summary>
    private PhysicsComponent? m_physicsPutToSleep;
    private double m_editStartTime;
    private float m_editTimeout = k_editTimeout;

    public bool IsInteractingWithBeacon() => m_interactibleBeingEdited.IsHeld();
    public Interactible? GetInteractibleBeingEdited() => m_interactibleBeingEdited.OrNull();

    /// <summary>Begins to edit the tracked object, or keeps an edit open. False when it can't be edited.</summary>
    public bool StartEditingInteractible()
    {
        if (m_interactibleBeingEdited.IsHeld() && m_trackedBeacon != m_beaconBeingEdited)
            StopEditingInteractible(forceStop: true);
        if (!m_interactibleBeingEdited.IsHeld() && m_trackedBeacon.OrNull() is { } beacon && !BeginEdit(beacon))
            return false;
        // Renewed by repeated calls: with a timeout of 0.5, after a call at 10.0 an unforced stop
        // at 10.4 does nothing, and one at 10.6 closes the edit.
        m_editStartTime = World.Clock.Time;
        return true;
    }

    public void StopEditingInteractible(bool forceStop)
    {
        if (!m_interactibleBeingEdited.IsHeld() || !forceStop && World.Clock.Time - m_editStartTime <= m_editTimeout)
            return;
        Interactible interactible = m_interactibleBeingEdited;
        DecorateBeaconWith(null);
        (m_beaconBeingEdited, m_interactibleBeingEdited) = (null, null);
        // The fields are empty by now, so a further stop set off from here would return at the
        // guard above.
        interactible.LocalInteractionEnd(m_bodyPart);
        if (m_isPlayMode || interactible.OrNull()?.Get<PhysicsComponent>() is not { } physics || physics.IsDestroyed())
            return;
        physics.PerformTempSleepLocal(k_sleepAfterEdit);
        m_physicsPutToSleep = physics;
    }

    /// <summary>
    /// Refuses while an edit is open, unless select works as a grab toggle: then grab and edit end
    /// too.
    /// </summary>
    public override bool RelinquishTrackedObjectRequest()
    {
        if (m_interactibleBeingEdited.IsHeld() && !m_useSelectGrabToggle)
            return false;
        EndTrackObject();
        return true;
    }

    protected override void FocusStart()
    {
        base.FocusStart();
        if (m_performHighlight)
            m_trackedBeacon!.Highlight();
    }

    protected override void FocusEnd()
    {
        base.FocusEnd();
        if (m_performHighlight)
            m_trackedBeacon.OrNull()?.StopHighlight();
        LetSleeperFallAfter(k_sleepAfterFocus);
    }

    protected override void EndTrackObject()
    {
        if (m_interactibleBeingEdited.IsHeld())
        {
            if (IsGrabbing())
                EndGrab();
            EndBeam();
            StopEditingInteractible(forceStop: true);
        }
        // Has to come last: it leads to FocusEnd, which cuts the ten seconds of sleep just begun
        // to one. Called earlier, it would miss that object.
        base.EndTrackObject();
    }

    /// <summary>
    /// Fills the fields only after both checks, so a refusal leaves no edit half open.
    /// </summary>
    private bool BeginEdit(Beacon beacon)
    {
        if (beacon.GetOwner()?.Get<Interactible>() is not { } interactible)
        {
            Log.Error("Editable beacon without an Interactible  component ");
            return false;
        }
        if (interactible.IsLockedForTransform())
        {
            ShowLocked(beacon, interactible);
            return false;
        }
        (m_beaconBeingEdited, m_interactibleBeingEdited) = (beacon, interactible);
        interactible.LocalInteractionBegin(m_bodyPart, lockBeaconLocallyToo: false);
        return true;
    }

    private void ShowLocked(Beacon beacon, Interactible interactible)
    {
        // A held button asks again in the next frame, so the message is limited to one in half a
        // second.
        if (m_lockMessageCooldown.IsOnCooldown())
            return;
        m_lockMessageCooldown.StartCooldown(0.5f);
        Vector3 cursor = m_myBodyPartCursor.GetCursorPosition();
        Vector3 place = beacon.IsPointWithinBounds(cursor) ? cursor : interactible.Transform.Position;
        FloatingTextManager.Instance.Display("Locked", place + new Vector3(0, 0.05f, 0));
    }

    private void LetSleeperFallAfter(float seconds)
    {
        // A body that is already awake is not put to sleep anew.
        if (m_physicsPutToSleep.OrNull() is { } physics && !physics.IsDestroyed() && physics.IsSleeping())
            physics.PerformTempSleepLocal(seconds);
        m_physicsPutToSleep = null;
    }
}
