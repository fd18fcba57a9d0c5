/*
 * Shares one object between two trackers, each of which names the other in m_collaboratingWith.
 * HoldTogetherWith starts both sides; from then on HandleMotionControllerManipulation passes each
 * frame to HandleTwoHandedMotionControllerManipulation, where both trackers show a beam but the
 * primary alone moves the object. Either side may end the hold through EndCollaborationWith, which
 * clears its own state and then has the partner do the same. A living object is left with the hand
 * that did not ask for the end.
 */
namespace Brelun.Manipulation;

/// <summary>
/// Two hands on one object. The one that had it first moves it for both: to the middle of the hands, turned like a bar
/// that both of them hold.
/// </summary>
public partial class BeaconTrackerEdit
{
    private BeaconTrackerBase? m_collaboratingWith;
    private Beacon? m_beaconUsedInCollaboration;
    private bool m_isPrimaryCollaborator;

    /// <summary>Where this hand holds the object, in the beacon's space.</summary>
    private Vector3 m_myCollaborateLocalPosition;

    private TwoHandHold? m_hold;

    public override BeaconTrackerBase? GetCollaborator() => m_collaboratingWith;

    public override bool CanColaborateWithSecondaryTracker(BeaconTrackerBase secondary) =>
        m_bodypartInputType != BPInputType.Gamepad && m_interactibleBeingEdited.IsHeld();

    public override void PrimaryCollaboratorIsTransforming(bool isTransforming) => SetBeingTransformedState(isTransforming);

    public override Vector3 GetCollaborationContactPosition()
    {
        // During a shared hold the point is kept in the beacon's space, so it travels with the
        // object as the primary moves it.
        if (m_beaconUsedInCollaboration.OrNull() is { } beacon)
            return beacon.Transform.ToWorldPoint(m_myCollaborateLocalPosition);
        if (m_virtualHand is { } hand)
            return hand.ContactPoint;
        return GetTargetBeacon().OrNull() is { } target ? CalculateContactPointToBeacon(target, m_bodypartComponent.GetPosition()) : m_bodypartComponent.GetPosition();
    }

    public override void BeginCollaborationWith(BeaconTrackerBase other)
    {
        Beacon beacon = GetTargetBeacon()!;
        // Read before m_beaconUsedInCollaboration is set: afterwards the getter would answer from
        // m_myCollaborateLocalPosition, which is not filled in yet.
        Vector3 contact = GetCollaborationContactPosition();
        m_isPrimaryCollaborator = !GetIsTrackingSecondarily();
        m_myCollaborateLocalPosition = beacon.Transform.ToLocalPoint(contact);
        m_collaboratingWith = other;
        m_beaconUsedInCollaboration = beacon;
        PauseAquisition(endCurrentTracking: false);
        if (!m_isPrimaryCollaborator)
            return;
        m_hold = new TwoHandHold(HandPose, PoseOf(other), contact, other.GetCollaborationContactPosition(), beacon.Transform.Rotation, Eye);
        // The primary's grab starts again from the middle pose, because FollowHand will now be
        // given poses from m_hold instead of HandPose.
        ResetGrab(new Pose(m_hold.Middle, beacon.Transform.Rotation), m_hold.Middle);
    }

    public override void EndCollaborationWith(BeaconTrackerBase other, bool endRequestorWasPrimary)
    {
        // Ends the mutual call below: the partner calls back here, but by then m_collaboratingWith
        // is null.
        if (!m_collaboratingWith.IsHeld())
            return;
        // These three are copied first, as the assignment after them wipes what they are read
        // from, the contact point included.
        Beacon? beacon = m_beaconUsedInCollaboration;
        Vector3 contact = GetCollaborationContactPosition();
        bool wasPrimary = m_isPrimaryCollaborator;
        (m_collaboratingWith, m_beaconUsedInCollaboration, m_isPrimaryCollaborator) = (null, null, false);
        EndBeam();
        HandleCursorInPointingState();
        ResumeAquisition();
        // Both sides get the same endRequestorWasPrimary. If true, the primary drops the object
        // here before the partner takes it up through BeginManualGrab_V2, at the partner's own
        // contact point. If false, the primary goes on alone from its own pose and the secondary
        // takes nothing.
        if (wasPrimary && endRequestorWasPrimary)
            EndTrackObject();
        else if (wasPrimary)
            ResetGrab(HandPose, contact);
        other.EndCollaborationWith(this, endRequestorWasPrimary);
        if (!wasPrimary && endRequestorWasPrimary && beacon.IsAlive())
            BeginManualGrab_V2(beacon, contact);
    }

    private void HoldTogetherWith(BeaconTrackerBase? primary)
    {
        if (primary?.CanColaborateWithSecondaryTracker(this) != true)
            return;
        primary.BeginCollaborationWith(this);
        BeginCollaborationWith(primary);
    }

    /// <summary>Moves the object that both hands hold by one frame.</summary>
    private void HandleTwoHandedMotionControllerManipulation(bool isHeld)
    {
        BeaconTrackerBase other = m_collaboratingWith!;
        if (!isHeld || !m_beaconUsedInCollaboration.IsAlive() || m_isPrimaryCollaborator && !IsGrabbing())
        {
            EndCollaborationWith(other, m_isPrimaryCollaborator);
            return;
        }
        ShowBeam(GetCollaborationContactPosition());
        if (!m_isPrimaryCollaborator || m_virtualHand is not { } hand || m_interactibleBeingEdited.OrNull() is not { } interactible)
            return;
        FollowHand(hand, m_hold!.Move(HandPose, PoseOf(other), GetCollaborationContactPosition(), other.GetCollaborationContactPosition(), Eye));
        bool isMoved = m_beaconBeingEdited!.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_TRANSLATE);
        bool isTurned = m_beaconBeingEdited.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_ROTATE);
        // What the beacon doesn't support keeps its present value: with EDIT_ROTATE alone, the
        // position passed is the one the object already has.
        ApplyTransformations(interactible,
            isMoved ? hand.Object.Position : interactible.Transform.Position,
            isTurned ? hand.Object.Rotation : interactible.Transform.Rotation,
            maySnap: true);
        SetBeingTransformedState(isMoved || isTurned);
        // The secondary has returned before this point in its own frame, so its listeners learn of
        // the movement through this call.
        other.PrimaryCollaboratorIsTransforming(isMoved || isTurned);
    }

    /// <summary>Begins to hold from another pose, without a jump.</summary>
    private void ResetGrab(Pose hand, Vector3 contactPoint)
    {
        if (m_interactibleBeingEdited.IsAlive())
            BeginGrab(hand, contactPoint);
    }

    private static Vector3 Eye => GameCamera.main.Transform.Position;

    private static Pose PoseOf(BeaconTrackerBase tracker) =>
        tracker.GetBodypartComponent() is { } part ? new Pose(part.GetPosition(), part.GetRotation()) : Pose.Identity;
}
