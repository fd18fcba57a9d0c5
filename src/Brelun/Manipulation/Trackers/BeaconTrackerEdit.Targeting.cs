namespace Brelun.Manipulation;

/// <summary>What the ray hits is taken; else what is nearest to its end and to the gaze.</summary>
public partial class BeaconTrackerEdit
{
    private const float k_lockOnTime = 0.1f;
    private const float k_rayRadius = 0.025f;

    /// <summary>Cosine of the widest angle between gaze and target.</summary>
    private const float k_gazeLimit = 0.5f;
    private const float k_priorityBonus = 10;

    private readonly Collider?[] m_raycastColliders = new Collider?[30];

    protected override Beacon? AquireLockOnTarget(Vector3 origin, Vector3 direction, Vector3 cursorPosition, Vector3 gazeOrigin,
        Vector3 gazeDirection, out float lockOnTime)
    {
        lockOnTime = k_lockOnTime;
        Beacon? target = m_beaconBeingEdited.OrNull() ?? FindBeaconUnderCursor();
        if (target is not null)
            SetMyPriorityTarget(target);
        else if (!m_myBodyPartCursor.IsUILayerHit() && (TakesWhatRayPasses || !IsOnThing))
            target = FindBeaconNearRay(origin, cursorPosition, gazeOrigin, gazeDirection);
        return m_isPlayMode && target is { } beacon && beacon.IsLockedToUserTransform() ? null : target;
    }

    /// <summary>A mouse presses what is under it, unless the press has just given the hand something. Hands shake as they press.</summary>
    protected override bool MeansWhatItPointsAt => !IsToggled && m_myBodyPartCursor.Pointer is not null
        && (m_bodypartComponent.GetActionStart(BPAction.Select) || m_bodypartComponent.GetActionStart(BPAction.Grab)
            || m_bodypartComponent.GetActionStart(BPAction.SecondarySelect));

    /// <summary>Whether hands find it and it allows what this tracker is for.</summary>
    private bool IsTrackable(Beacon beacon) =>
        beacon.SceneObject.IsActiveInHierarchy
        && (m_trackingLayerMask & 1 << beacon.SceneObject.Layer) != 0
        && (m_filterBeaconBy == Beacon.SUPPORTED_OPERATIONS.NONE || PassesFilter(beacon));

    protected virtual bool PassesFilter(Beacon beacon) => beacon.SupportsOperation(m_filterBeaconBy);

    /// <summary>Things count that the ray passes. It need not end in them: an empty model has nothing to hit.</summary>
    protected virtual bool TakesWhatRayPasses => false;

    /// <summary>The cursor is on a thing, perhaps one that can't be taken now, as while its menu is open: nobody means its neighbour.</summary>
    private bool IsOnThing => m_myBodyPartCursor.GetHitObject()?.GetAbove<Interactible>() is not null;

    /// <summary>What the cursor is on. Members of a group are locked: the group itself answers for them.</summary>
    private Beacon? FindBeaconUnderCursor()
    {
        for (SceneObject? o = m_myBodyPartCursor.GetHitObject(); o is not null; o = o.Parent)
            if (o.Get<Interactible>()?.GetBeacon() is { } beacon && IsTrackable(beacon))
                return beacon;
        return null;
    }

    private Beacon? FindBeaconNearRay(Vector3 origin, Vector3 cursorPosition, Vector3 gazeOrigin, Vector3 gazeDirection)
    {
        int count = World.Physics.OverlapCapsule(origin, cursorPosition, k_rayRadius, m_raycastColliders, m_trackingLayerMask);
        Beacon? best = null;
        float bestScore = -1;
        foreach (Collider? collider in m_raycastColliders.AsSpan(0, count))
        {
            if (collider!.Get<Beacon>() is not { } beacon || !IsTrackable(beacon))
                continue;
            float score = Score(collider, beacon, origin, cursorPosition, gazeOrigin, gazeDirection);
            if (score >= bestScore)
                (best, bestScore) = (beacon, score);
        }
        return best;
    }

    /// <summary>
    /// How well a thing fits as a target. Less than -1 for what the ray only passes, and for what the user does not
    /// look at, unless the hand is inside it.
    /// </summary>
    private float Score(Collider collider, Beacon beacon, Vector3 origin, Vector3 cursorPosition, Vector3 gazeOrigin, Vector3 gazeDirection)
    {
        Vector3 place = collider.Transform.Position;
        Bounds bounds = collider.WorldBounds;
        float alignment = Vector3.Dot(gazeDirection, (place - gazeOrigin).NormalisedOrZero());
        if (!TakesWhatRayPasses && !bounds.Contains(origin) && (alignment < k_gazeLimit || !bounds.Grown(k_rayRadius).Contains(cursorPosition)))
            return float.NegativeInfinity;
        alignment = MathF.Max(alignment, k_gazeLimit);
        float score = (alignment - k_gazeLimit) * 10 * MathF.Pow(10, -Vector3.Distance(place, cursorPosition));
        return BeaconTrackerManager.Instance.IsPriorityTarget(beacon) ? score * k_priorityBonus : score;
    }
}
