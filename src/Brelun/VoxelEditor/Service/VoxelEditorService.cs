/*
 * Connects the editor to one voxel model and lets go of it again. ConnectToService checks the
 * player and the model, has SetUpOnDemand build windows, previews and cursors at the first use,
 * and starts the edit. Shortly after, FinishInterfaceConfig ties the trackers to the model and
 * shows the hand menus. DisconnectFromService takes back the grid, the physics override and the
 * cursors' settings but leaves m_isSetUp standing, so the next connection reuses what was built.
 */
using Brelun.VoxelEngine;
using static Brelun.Services.ServiceManager;
using static Brelun.VoxelEditor.VoxelEditorService.ConcreteVoxelOperationBase;

namespace Brelun.VoxelEditor;

/// <summary>
/// Lets the user sculpt and paint one voxel model at a time. The parts of this class: what the registry of services
/// wants, the edit of one model, its settings, the loop of each frame, signals of the hands, cursors, brushes.
/// </summary>
public sealed partial class VoxelEditorService : Component, I_ServiceProvider
{
    private const float k_cursorLineWidth = 0.0005f;
    private const int k_firstBrushSize = 3;

    /// <summary>
    /// Filled by SetUpOnDemand with one entry for each tracked body part.
    /// </summary>
    private readonly Dictionary<BPNode, BodyPartCursorData> m_cursorDataMap = [];
    private BPNode[] m_bodyPartsToTrack = [];

    /// <summary>The operators by what becomes of the voxels.</summary>
    private ConcreteVoxelOperationBase[] m_operations = [];

    private VoxelPrintEnclosure m_printEnclosure = null!;
    private VoxelEditWindow m_editWindow = null!;
    private EditModeHandUIWindow m_handUIRight = null!, m_handUILeft = null!;
    private Player? m_localPlayer;
    /// <summary>
    /// While this is false the grid, windows and previews are still null, so nothing may touch
    /// them.
    /// </summary>
    private bool m_isSetUp;
    private bool m_alreadyEquippedStartupCHUI;

    public ServiceMetaData GetServiceMetadata() => new("Edit Model", s_icon, "Change its cubes");
    public int GetServiceID() => (int)SERVICE_IDS.VOXEL_EDIT;
    public Template GetCreateNewApplicationPrefab() => m_createNewVoxelAppPrefab;
    /// <summary>
    /// The shift binds tighter than the &amp;, so this tests the single bit whose position is the
    /// value of EDIT_VOXEL. If that value were 3, the mask would need the bit worth 8.
    /// </summary>
    public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & 1 << (int)Beacon.SUPPORTED_OPERATIONS.EDIT_VOXEL) != 0;
    public bool IsAlwaysOn() => false;
    public SceneObject GetSceneObject() => SceneObject;

    /// <summary>A model is edited, whether its grid shows or not.</summary>
    public bool IsConnected() => m_model is not null;

    public void QuitServiceRequest() => ServiceManager.Instance.StopEditService(this);

    public void ConnectToService(SceneObject? parameter, bool isNewItem)
    {
        // Both must be there: a local player, and an object whose volume controller allows edits.
        // A null parameter fails the pattern too, and the request ends before anything has been
        // changed.
        if (PlayerManager.Instance.GetLocalPlayer() is not { } player || parameter?.Get<VoxelVolumeController>() is not { MayBeEdited: true } model)
        {
            QuitServiceRequest();
            return;
        }
        m_localPlayer = player;
        // Has to come before the grid and the trackers: it creates m_printEnclosure, which
        // SetGridEnabled uses, and fills m_bodyPartsToTrack, which is empty until then.
        SetUpOnDemand();
        SetGridEnabled(true);
        BeaconTrackerManager trackers = BeaconTrackerManager.Instance;
        trackers.SetToCustomTrackerMode(m_trackerPrefab, m_bodyPartsToTrack);
        foreach (BPNode node in m_bodyPartsToTrack)
            trackers.GetBeaconTracker(node)?.AddInterfaceListener(this);
        MainMenuManager.Instance.SetCurrentMainMenu(m_editWindow.SceneObject);
        GameSettings.Instance.SetDisablePhysicsHandOverride(true);
        StartEditingVolume(model, isNewItem);
        // The trackers start in the next frame.
        After(0.001f, FinishInterfaceConfig);
    }

    public void DisconnectFromService()
    {
        // The user may leave before the delayed call has run; it would then put locks and
        // raycasters on a session that is over.
        Cancel(FinishInterfaceConfig);
        // Without a set-up there is no grid to hide, and SetGridEnabled would fail on the null
        // enclosure.
        if (!m_isSetUp)
            return;
        SetGridEnabled(false);
        GameSettings.Instance.OrNull()?.SetDisablePhysicsHandOverride(false);
        StopEditingVolume();
        // The edit has been stopped by now. Without a player there are no cursors to reset, and
        // the trackers are not switched back either.
        if (m_localPlayer.OrNull() is not { } player)
            return;
        foreach (BPNode node in m_bodyPartsToTrack)
        {
            player.GetBodyPartCursor(node)?.SetCursorInvisibilityOverride(false);
            player.GetBodyPartCursor(node)?.SetCustomRaycaster(null);
        }
        BeaconTrackerManager.Instance.SetToEditMode();
    }

    protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

    /// <summary>Makes all that an edit needs at the first one: it would hold up the program's start.</summary>
    private void SetUpOnDemand()
    {
        if (m_isSetUp)
            return;
        EarlyCode.Prepare(typeof(VoxelEditorService), typeof(VoxelVolume), typeof(BackgroundWork));
        // Makes one operator for each value of the enum, in the order of the values. Only the one
        // for ADD_VOXEL gets true as its second argument.
        m_operations = [.. Enum.GetValues<VoxelOperationType>().Select(deed => new ConcreteVoxelOperationBase(deed, deed == VoxelOperationType.ADD_VOXEL, this))];
        m_printEnclosure = World.Instantiate(m_printEnclosurePrefab, SceneObject).Get<VoxelPrintEnclosure>()!;
        m_previewBox = World.Instantiate(m_previewBoxPrefab, SceneObject).Get<VoxelPreviewBox>()!;
        m_previewSphere = World.Instantiate(m_previewSpherePrefab, SceneObject).Get<VoxelPreviewSphere>()!;
        HidePreviewVFX();
        m_bodyPartsToTrack = BeaconTrackerManager.Instance.GetDefaultBodyParts();
        foreach (BPNode node in m_bodyPartsToTrack)
            m_cursorDataMap[node] = BuildBodyPart(node);
        m_secondaryCursor = MakeCursor("Edit Cube B", hasGuides: false);

        m_editWindow = UIManager.Instance.MakeElement(m_editWindowPrefab).Get<VoxelEditWindow>()!;
        m_scanPanel = UIManager.Instance.MakeElement(m_scanPanelPrefab).Get<RoomScanPanel>()!;
        m_scanPanel.SetService(this);
        m_scanPanel.SceneObject.SetActive(false);
        m_scan = SceneObject.Add<RoomScan>();
        m_handUIRight = MakeHandMenu("voxel hand ui right");
        m_handUILeft = MakeHandMenu("voxel hand ui left");
        // Subscribed once, because the check at the top lets this code through only until
        // m_isSetUp is true. A second subscription would run UseBrush twice for each change.
        Brush.Changed.Add(UseBrush);
        m_editWindow.SetBuilder(this);
        m_isSetUp = true;
        SetPointBrushSize(k_firstBrushSize);
        SwitchEditMode(EditMode.ADD);
        m_editWindow.SceneObject.SetActive(false);
    }

    private EditModeHandUIWindow MakeHandMenu(string name)
    {
        SceneObject menu = World.Instantiate(m_handMenuPrefab, SceneObject);
        menu.Name = name;
        menu.SetActive(false);
        var window = menu.Get<EditModeHandUIWindow>()!;
        window.SetEventHandler(this);
        window.HACK_MarkAsUsesEquipment();
        return window;
    }

    /// <summary>Now that the trackers exist, ties them to the model and shows what goes with it.</summary>
    private void FinishInterfaceConfig()
    {
        // Time has passed since ConnectToService, so player, model or its interactible may be
        // gone; then nothing is tied.
        if (m_localPlayer.OrNull() is not { } player || m_model is not { } model || model.Interactible.OrNull() is not { } interactible)
            return;
        // Set before the loop, which puts this beacon among the locks of each tracker.
        model.Beacon = interactible.GetBeacon();
        Beacon? windowBar = m_editWindow.GetDragHandleBeacon();
        foreach (BPNode node in m_bodyPartsToTrack)
        {
            if (BeaconTrackerManager.Instance.GetBeaconTracker(node) is BeaconTrackerEditWithBeaconLock tracker)
            {
                // Either beacon can be null. OfType drops nulls, so a tracker gets two, one or no
                // new locks.
                tracker.m_beaconLocks.AddRange(new[] { model.Beacon, windowBar }.OfType<Beacon>());
                SetTrackerToMode(tracker);
            }
            // Stands outside the check of the tracker's type, so a body part with another kind of
            // tracker still gets this raycaster. DisconnectFromService sets it back to null.
            player.GetBodyPartCursor(node)?.SetCustomRaycaster(this);
        }
        ShowHandMenus(player);
    }

    /// <summary>Shows the menus on the hands. The first time, one of them wears the brush's size.</summary>
    private void ShowHandMenus(Player player)
    {
        player.ShowHandUI(m_handUIRight.SceneObject, BPNode.RightHand);
        player.ShowHandUI(m_handUILeft.SceneObject, BPNode.LeftHand);
        if (m_alreadyEquippedStartupCHUI)
            return;
        // Raised before the menu is looked up, so there is one attempt only, even if that hand
        // shows another kind of menu.
        m_alreadyEquippedStartupCHUI = true;
        // The right hand goes first; the left is taken whenever the right is inactive, without
        // asking whether it is active itself.
        BPNode hand = player.IsBodyPartActive(BPNode.RightHand) ? BPNode.RightHand : BPNode.LeftHand;
        if (player.GetBodyPartCHUI(hand) is EditModeHandUIWindow menu)
            m_editWindow.EquipStartupCHUIs(menu);
    }
}
