/*
 * Switches the local player between edit, pointer, custom and no trackers, and drives those
 * trackers frame by frame. The SetTo methods go through SetBeaconTrackerType, which removes the
 * old trackers and menus, records the type and makes a tracker for each body part given. OnFrame
 * then swaps in pointers if a dialog opens in null mode, gathers the beacons the hands prefer, and
 * aims the trackers whose body part is active. These steps share m_localPlayer: without it OnFrame
 * does nothing, and removal needs it to hide the cursors.
 */
namespace Brelun.Manipulation;

/// <summary>
/// Gives the local player's head and hands their trackers, all of one kind at a time, and tells them each frame where
/// the hands point.
/// </summary>
[FrameOrder(FrameOrder.Trackers)]
public sealed partial class BeaconTrackerManager : Singleton<BeaconTrackerManager>
{
    private readonly List<BeaconTrackerBase> m_activeTrackers = [];
    private readonly List<Beacon> m_priorityTargets = [];
    private BeaconTrackerTypes m_currentTrackerType;
    private Template? m_customTrackerPrefab;
    private Player? m_localPlayer;
    /// <summary>
    /// True only while pointers stand in for null mode because of a dialog; tells PointAtQuestion
    /// whether to go back to null mode when the dialog closes.
    /// </summary>
    private bool m_pointsAtQuestion;

    public enum BeaconTrackerTypes { EDIT_TRACKER, NULL_TRACKER, UI_CURSOR_TRACKER, CUSTOM_TRACKER }

    public bool IsInEditMode() => m_currentTrackerType == BeaconTrackerTypes.EDIT_TRACKER;

    /// <summary>Whether some hand prefers it at present.</summary>
    public bool IsPriorityTarget(Beacon beacon) => m_priorityTargets.Contains(beacon);

    public void SetToEditMode()
    {
        // Comes first, because the switch clears the hand menus and the main menu that are set
        // below.
        SetBeaconTrackerType(BeaconTrackerTypes.EDIT_TRACKER, GetDefaultBodyParts());
        ShowEditModeCHUI();
        if (MainMenuManager.Instance.OrNull() is not { } menus)
            return;
        menus.SetBeaconContextMenuLender(EditModeBeaconContextMenuLender.Instance.OrNull());
        menus.SetCurrentMainMenu(UIManager.Instance.MainMenu);
        menus.ShowMainMenuInFrontOfPlayer(force: false);
    }

    /// <summary>Lets hands take nothing, as while a toy is driven.</summary>
    public void SetToNull_Mode() => SetBeaconTrackerType(BeaconTrackerTypes.NULL_TRACKER, []);

    /// <summary>Lets hands point at the interface only.</summary>
    public void SetToUICursor_Mode() => SetBeaconTrackerType(BeaconTrackerTypes.UI_CURSOR_TRACKER, GetDefaultBodyParts());

    /// <param name="customTracker">Makes an object with a <see cref="BeaconTrackerBase"/>.</param>
    /// <param name="bodyParts">Head and hands by default.</param>
    public void SetToCustomTrackerMode(Template? customTracker, BPNode[]? bodyParts)
    {
        // Rejected before anything changes, so the present trackers stay.
        if (customTracker is null)
        {
            Log.Error("No custom tracker with BeaconTrackerBase?");
            return;
        }
        // Must be stored before the switch, as AddBeaconTracker reads the template from this
        // field.
        m_customTrackerPrefab = customTracker;
        SetBeaconTrackerType(BeaconTrackerTypes.CUSTOM_TRACKER, bodyParts ?? GetDefaultBodyParts());
    }

    /// <summary>
    /// Reaches the trackers that already exist; new ones read the same settings in
    /// AddBeaconTracker.
    /// </summary>
    [Notice]
    public void OnGameSettingsChanged()
    {
        GameSettings settings = GameSettings.Instance;
        foreach (BeaconTrackerBase tracker in m_activeTrackers)
            tracker.SetConfig(settings.GetSelectGrabToggleEnabled(), settings.GetPlayModeEnabled());
    }

    protected override void OnStart() => GetDefaultBodyParts();

    protected override void OnFrame()
    {
        if (m_localPlayer.OrNull() is not { } player)
            return;
        if (player.m_inputPlug!.IsConnected())
            PointAtQuestion(player.IsShowingModalDialog());
        player.GetGaze(out Vector3 gazeOrigin, out Vector3 gazeDirection);
        // Rebuilt from all trackers before any is aimed, so that IsPriorityTarget gives the first
        // hand the same answer as the last.
        m_priorityTargets.Clear();
        foreach (BeaconTrackerBase tracker in m_activeTrackers)
            if (tracker.SceneObject.IsActive && tracker.GetMyPriorityTarget() is { } beacon)
                m_priorityTargets.Add(beacon);
        // The index allows the list to change while a tracker runs, where foreach would throw.
        for (int i = 0; i < m_activeTrackers.Count; i++)
        {
            BeaconTrackerBase tracker = m_activeTrackers[i];
            bool isActive = player.IsBodyPartActive(tracker.m_bodyPart);
            tracker.SetActiveState(isActive);
            if (isActive)
                Aim(tracker, player, gazeOrigin, gazeDirection);
        }
    }

    /// <summary>Gives the hands pointers while something is asked: who drives has none, but answers that.</summary>
    private void PointAtQuestion(bool isAsked)
    {
        if (isAsked && m_currentTrackerType == BeaconTrackerTypes.NULL_TRACKER)
        {
            SetToUICursor_Mode();
            // Set after the switch, which clears it.
            m_pointsAtQuestion = true;
        }
        else if (!isAsked && m_pointsAtQuestion)
            SetToNull_Mode();
    }

    private static void Aim(BeaconTrackerBase tracker, Player player, Vector3 gazeOrigin, Vector3 gazeDirection)
    {
        BodyPartCursor cursor = player.GetBodyPartCursor(tracker.m_bodyPart)!;
        // Without a direction there is no ray: AquireTarget is skipped, so a lock-on tracker's
        // time to lose its target does not run down either.
        if (cursor.GetCursorDirection() != Vector3.Zero)
            tracker.AquireTarget(cursor.GetCursorOrigin(), cursor.GetCursorDirection(), cursor.GetCursorPosition(), gazeOrigin, gazeDirection);
    }

    private void SetBeaconTrackerType(BeaconTrackerTypes type, BPNode[] bodyParts)
    {
        RemoveAllTrackers();
        // A mode that is set while a dialog has pointers up thus stays when the dialog closes.
        m_pointsAtQuestion = false;
        ClearEditModeCHUI();
        MainMenuManager.Instance.OrNull()?.SetBeaconContextMenuLender(null);
        MainMenuManager.Instance.OrNull()?.SetCurrentMainMenu(null);
        // Set before the early returns, so null mode is recorded though it makes no trackers, and
        // before AddBeaconTracker, which picks the template by it.
        m_currentTrackerType = type;
        if (bodyParts.Length == 0)
            return;
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is not { } player)
        {
            Log.Error("Local player is null!, we can't set up trackers");
            return;
        }
        m_localPlayer = player;
        foreach (BPNode node in bodyParts)
            AddBeaconTracker(player, node);
    }

    private void AddBeaconTracker(Player player, BPNode node)
    {
        // Null mode does not get here, since it passes no body parts.
        Template template = m_currentTrackerType switch
        {
            BeaconTrackerTypes.UI_CURSOR_TRACKER => m_uiCursorTrackerPrefab,
            BeaconTrackerTypes.CUSTOM_TRACKER => m_customTrackerPrefab!,
            _ => m_editTrackerPrefab,
        };
        SceneObject sceneObject = World.Instantiate(template, SceneObject);
        // Only this body part goes without a tracker; the caller's loop goes on with the others.
        if (sceneObject.Get<BeaconTrackerBase>() is not { } tracker)
        {
            Log.Error("No custom tracker with BeaconTrackerBase?");
            sceneObject.Destroy();
            return;
        }
        sceneObject.Name = $"Tracker: {template.Name} T {m_currentTrackerType} P {node}";
        tracker.SetTrackingType(BodyPartManager.Instance.GetBodyPartInputType(node), node);
        tracker.SetConfig(GameSettings.Instance.GetSelectGrabToggleEnabled(), GameSettings.Instance.GetPlayModeEnabled());
        m_activeTrackers.Add(tracker);
        player.GetBodyPartCursor(node)?.SetCursorVisibility(tracker.m_gameCursorVisible);
    }

    /// <summary>Takes the trackers off all hands. They let go of what they hold at once, so that others can take it.</summary>
    private void RemoveAllTrackers()
    {
        // The list is emptied first and a copy is walked, so whatever DestroyNow sets off finds no
        // tracker here that is about to go.
        BeaconTrackerBase[] trackers = [.. m_activeTrackers];
        m_activeTrackers.Clear();
        foreach (BeaconTrackerBase tracker in trackers)
        {
            m_localPlayer.OrNull()?.GetBodyPart(tracker.m_bodyPart)?.GetCursor().SetCursorVisibility(false);
            tracker.SceneObject.DestroyNow();
        }
    }

    [Notice]
    private void OnLocalPlayerSpawned(Player player) => m_localPlayer = player;

    [Notice]
    private void OnLocalPlayerDespawned()
    {
        // Done before the player is forgotten, since the cursors are hidden through it.
        RemoveAllTrackers();
        m_localPlayer = null;
    }
}
