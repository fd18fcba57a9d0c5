namespace Brelun.Manipulation;

/// <summary>A toggle keeps an object in the hand without a held button.</summary>
public partial class BeaconTrackerEdit
{
    private Beacon? m_grabToggledBeacon;
    private bool m_isForceGrabToggle;

    /// <summary>When the toggle began. 0 when the release of the button that began it ends it.</summary>
    private double m_grabToggleActivationTime;

    private bool IsToggled => m_grabToggledBeacon.IsHeld();

    /// <summary>The thing stays in the hand until the next press.</summary>
    internal bool KeepsThing => IsToggled && IsInteractingWithBeacon();

    public bool GetGrabToggleAllowed()
    {
        if (!m_useSelectGrabToggle && !(IsToggled && m_isForceGrabToggle))
            return false;
        return m_localPlayer.OrNull() is not { } player || !player.IsShowingUI() || player.IsUIManuallyMovable();
    }

    public void ActivateGrabToggle(Beacon beacon, bool isForceGrab)
    {
        (m_grabToggledBeacon, m_isForceGrabToggle) = (beacon, isForceGrab);
        m_grabToggleActivationTime = World.Clock.Time;
    }

    public void DeactivateGrabToggle() => (m_grabToggledBeacon, m_isForceGrabToggle) = (null, false);

    /// <summary>Puts an object into this hand, as if it had been taken.</summary>
    /// <param name="isGrabToggle">It stays there until the next press.</param>
    /// <param name="minimumDistance">Moves it out along the ray if the cursor's end is nearer.</param>
    public bool BeginManualGrab(Beacon? beacon, bool isGrabToggle, float minimumDistance)
    {
        if (beacon.OrNull()?.GetOwner()?.Get<Interactible>() is not { } interactible)
        {
            Log.Error("attempt to force grab a null beacon");
            return false;
        }
        if (minimumDistance > m_myBodyPartCursor.GetHitDistance())
            MoveOut(beacon!, interactible, minimumDistance);
        if (!TrackAtOnce(beacon!))
            return false;
        ActivateGrabToggle(beacon!, isForceGrab: true);
        if (!isGrabToggle)
            m_grabToggleActivationTime = 0;
        return true;
    }

    /// <summary>Puts an object into this hand at once, by a given point of it.</summary>
    public bool BeginManualGrab_V2(Beacon? beacon, Vector3 contactPoint)
    {
        if (beacon.OrNull()?.GetOwner() is null)
        {
            Log.Error("attempt to force grab a null beacon");
            return false;
        }
        if (!TrackAtOnce(beacon!) || !StartEditingInteractible())
            return false;
        BeginGrab(HandPose, contactPoint);
        return true;
    }

    public void StopManualGrabToggle(Beacon beacon)
    {
        if (m_grabToggledBeacon != beacon)
            return;
        DeactivateGrabToggle();
        StopTargettingBeacon();
    }

    private bool TrackAtOnce(Beacon beacon)
    {
        ProcessAquiredTarget(beacon, 1, ignoreLockonDelay: true);
        if (beacon == m_trackedBeacon)
            return true;
        // Another hand may have it.
        Log.Warning($"can't forcegrab: my tracked: {m_trackedBeacon} i should be tracking: {beacon}");
        return false;
    }

    private void MoveOut(Beacon beacon, Interactible interactible, float distance)
    {
        Vector3 target = m_myBodyPartCursor.GetCursorOrigin() + m_myBodyPartCursor.GetCursorDirection() * distance
            + interactible.Transform.Position - beacon.Transform.Position;
        interactible.TranslateTo(interactible.Transform.WorldToParent(target));
    }
}
