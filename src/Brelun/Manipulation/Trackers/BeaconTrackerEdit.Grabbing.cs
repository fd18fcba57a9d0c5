namespace Brelun.Manipulation;

/// <summary>The object hangs on a virtual hand, which follows the real one: closely when near, gently from afar.</summary>
public partial class BeaconTrackerEdit
{
    /// <summary>Metres between hand and contact point up to which the object follows at once.</summary>
    private const float k_closeGrab = 0.15f;

    /// <summary>Where an object is held when the hand is inside it.</summary>
    private const float k_cursorDistFromHand = 0.05f;

    /// <summary>Reach of a hand that does not point.</summary>
    private const float k_shortRay = 0.1f;

    private readonly SnappingModule m_snapModule = new();
    private VirtualHand? m_virtualHand;

    private Pose HandPose => new(m_bodypartComponent.GetPosition(), m_bodypartComponent.GetRotation());

    public bool IsGrabbing() => m_virtualHand is not null;

    [Agreed]
    public Vector3 GetGrabbedObjectWorldPos() => m_virtualHand?.Object.Position ?? Vector3.Zero;

    [Agreed]
    public Quaternion GetGrabbedObjectWorldRot() => m_virtualHand?.Object.Rotation ?? Quaternion.Identity;

    [Agreed]
    public Vector3 GetGrabbedObjectContactPos() => m_virtualHand?.ContactPoint ?? Vector3.Zero;

    /// <summary>Where a hand that takes the object touches it: where it points, or else the nearest place.</summary>
    public Vector3 CalculateContactPointToBeacon(Beacon beacon, Vector3 bodypartPosition)
    {
        Vector3 origin = m_myBodyPartCursor.GetCursorOrigin(), end = m_myBodyPartCursor.GetCursorPosition();
        Bounds bounds = beacon.GetCollider().WorldBounds;
        if (bounds.Contains(bodypartPosition))
            return origin + m_myBodyPartCursor.GetCursorDirection() * k_cursorDistFromHand;
        if (bounds.Contains(end))
            return end;
        Vector3 way = end - origin, owner = beacon.GetOwner()?.Transform.Position ?? bounds.Center;
        float along = way.LengthSquared() > 0 ? Scalar.Clamp01(Vector3.Dot(owner - origin, way) / way.LengthSquared()) : 0;
        return bounds.ClosestPoint(origin + way * along);
    }

    /// <summary>Does with the tracked object what the hand's buttons say. False when the frame ends here, as for a locked object.</summary>
    private bool ActOnTarget(in GrabSignals signals)
    {
        if (signals.Held || signals.Begin)
        {
            if (!StartEditingInteractible())
                return false;
        }
        else
        {
            StopEditingInteractible(forceStop: false);
            EndBeam();
            HandleCursorInPointingState();
        }
        if (signals.Begin)
            Take(signals.MakeToggle);
        if (signals.End)
        {
            EndGrab();
            StopEditingInteractible(forceStop: true);
        }
        else if (signals.Held)
        {
            return Carry();
        }
        ReportMotion(isTransforming: false, isBeamBusy: false);
        return true;
    }

    /// <summary>Says so when another person has the thing pointed at: this hand can't find it.</summary>
    private void TellWhoHasIt()
    {
        if (m_myBodyPartCursor.GetHitObject()?.GetAbove<Interactible>() is { } thing)
            TellWhoHas(thing);
    }

    /// <summary>Says what another person does with the thing, if this user can't have it.</summary>
    internal static void TellWhoHas(Interactible thing)
    {
        if (DeedOfAnother(thing) is { } deed)
            FloatingTextManager.Instance.DisplayAnswer($"Somebody else {deed} it");
    }

    /// <summary>What another person does with the thing, in a word; null for what this user can have.</summary>
    internal static string? DeedOfAnother(Interactible thing) =>
        thing.IsHeldBySomebodyElse ? "holds"
        : thing.Get<EditLock>() is { IsTakenByAnother: true } ? "edits"
        : thing.Get<InputSocket>()?.IsConnected() == true ? "drives"
        : null;

    private bool ActWithoutTarget(in GrabSignals signals)
    {
        StopEditingInteractible(forceStop: true);
        SetBeingTransformedState(false);
        HandleCursorInPointingState();
        if (signals.Begin || m_bodypartComponent.GetActionStart(BPAction.SecondarySelect))
            TellWhoHasIt();
        if (!signals.Begin || GetPrimaryTrackingSourceForSecondaryTrackingMode() is not { } otherHand)
            return true;
        if (!BeaconTrackerManager.Instance.SecondaryTrackerInteractionRequest(otherHand, this))
        {
            HoldTogetherWith(BeaconTrackerManager.Instance.GetBeaconTracker(otherHand));
            return true;
        }
        if (!m_trackedBeacon.IsAlive() || IsGrabbing())
            return true;
        if (!StartEditingInteractible())
            return false;
        Take(signals.MakeToggle);
        return true;
    }

    private void Take(bool makeToggle)
    {
        BeginGrab(HandPose, CalculateContactPointToBeacon(m_beaconBeingEdited!, m_bodypartComponent.GetPosition()));
        if (makeToggle)
            ActivateGrabToggle(m_beaconBeingEdited!, isForceGrab: false);
    }

    private void BeginGrab(Pose hand, Vector3 contactPoint)
    {
        if (m_virtualHand is not null)
            EndGrab();
        Interactible interactible = m_interactibleBeingEdited!;
        Transform held = interactible.Transform;
        m_virtualHand = new VirtualHand(hand, new Pose(held.Position, held.Rotation), contactPoint);
        if (interactible.m_snappingSupport)
            m_snapModule.BeginSnapping(interactible);
    }

    private void EndGrab()
    {
        DeactivateGrabToggle();
        m_virtualHand = null;
        m_currentTractorBeamMagnitude = 0;
        m_snapModule.EndSnapping();
    }

    /// <summary>Moves the held object by one frame. False when the hand holds nothing.</summary>
    private bool Carry()
    {
        if (m_virtualHand is not { } hand || m_interactibleBeingEdited.OrNull() is not { } interactible)
            return false;
        (Vector3 Point, bool MayFly)? lead = m_lead;
        m_lead = null;
        if (lead is { } led)
            hand.Lead(HandPose, led.Point);
        else
            FollowHand(hand, HandPose);
        Beacon beacon = m_beaconBeingEdited!;
        bool isMoved = beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_TRANSLATE);
        bool isTurned = beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_ROTATE);
        bool isScaled = m_inputScaleValue != 0 && beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE);
        if (isMoved && lead is null)
            GrabTractorBeamMotion(hand, m_inputMotionVector.Y);
        if (isTurned)
            GrabTractorBeamRotation(hand, new Vector3(m_inputMotionVector.Z, -m_inputMotionVector.X, 0));
        if (isScaled)
            interactible.LocalScaleTo(GrabTractorBeamScale(hand, interactible.m_currentScale));
        ApplyTransformations(interactible,
            isMoved || isScaled ? hand.Object.Position : interactible.Transform.Position,
            isTurned ? hand.Object.Rotation : interactible.Transform.Rotation,
            maySnap: !isScaled, lead?.MayFly);
        // A body follows its hand a little later: the beam ends on what is seen.
        ShowBeam(hand.ContactOn(interactible.Transform));
        bool isBeamBusy = World.Clock.Time < m_humsUntil || isScaled || isMoved && m_inputMotionVector.Y != 0
            || isTurned && (m_inputMotionVector.X != 0 || m_inputMotionVector.Z != 0);
        ReportMotion(isMoved || isTurned || isScaled, isBeamBusy);
        return true;
    }

    /// <summary>Moves the virtual hand the same part of the way to the real one in every frame: less of it, the longer the beam.</summary>
    private static void FollowHand(VirtualHand virtualHand, Pose hand)
    {
        float closest = DeviceManager.Instance.GetDeviceConfiguration().additionalGrabLerpFactor;
        float beam = Vector3.Distance(virtualHand.Position, virtualHand.ContactPoint) - k_closeGrab;
        virtualHand.Follow(hand, beam <= 0 ? closest : Math.Clamp(MathF.Pow(MathF.Max(1 - beam * 0.25f, 0), 10), 0.1f, closest));
    }

    /// <param name="mayFly">Null unless a pointer leads it.</param>
    private void ApplyTransformations(Interactible interactible, Vector3 position, Quaternion rotation, bool maySnap, bool? mayFly = null)
    {
        var target = new Pose(position, rotation);
        if (maySnap && GameSettings.Instance.GetSnappingEnabled() && m_snapModule.MotionControllerSnap(interactible.Transform, ref target))
            UIManager.Instance.PlaySnapSound(target.Position);
        target = target with { Position = SolidGround.Lead(interactible, target.Position) };

        bool hasMoved = interactible.LocalTranslateTo(interactible.Transform.WorldToParent(target.Position));
        Quaternion local = interactible.Transform.WorldToParent(target.Rotation);
        if (!interactible.m_rotationX || !interactible.m_rotationY || !interactible.m_rotationZ)
            local = TurnOnAllowedAxes(interactible, local.ToEuler());
        Quaternion turned = interactible.LocalRotateTo(local) ? interactible.Transform.ParentToWorld(local) : interactible.Transform.Rotation;
        if (mayFly is { } flies && hasMoved)
            interactible.Get<RigidBody>()?.LeadTo(target.Position, turned, flies);
    }

    private static Quaternion TurnOnAllowedAxes(Interactible interactible, Vector3 euler)
    {
        Vector3 current = interactible.Transform.LocalEuler;
        return Rotation.FromEuler(
            interactible.m_rotationX ? euler.X : current.X,
            interactible.m_rotationY ? euler.Y : current.Y,
            interactible.m_rotationZ ? euler.Z : current.Z);
    }

    private void ReportMotion(bool isTransforming, bool isBeamBusy)
    {
        SetBeingTransformedState(isTransforming);
        m_localPlayer.OrNull()?.TractorBeamShouldPlaySound(m_bodyPart, isBeamBusy);
    }

    private void ShowBeam(Vector3 end)
    {
        m_localPlayer.OrNull()?.EngageTractorBeam(m_bodyPart, end);
        m_myBodyPartCursor.SetCursorVisibility(false);
    }

    private void EndBeam() => m_localPlayer.OrNull()?.EndTractorBeam(m_bodyPart);

    public void SetCursorToDefaultMaxDistance() => m_myBodyPartCursor.SetToDefaultRayDistance();
    public void SetCursorMaxDistance(float maxDistance) => m_myBodyPartCursor.SetMaxRayDistance(maxDistance);

    private void HandleCursorInPointingState()
    {
        bool isPointing = m_bodypartComponent.IsInPointingState();
        m_myBodyPartCursor.SetCursorVisibility(isPointing);
        if (isPointing)
            SetCursorToDefaultMaxDistance();
        else
            SetCursorMaxDistance(k_shortRay);
    }
}
