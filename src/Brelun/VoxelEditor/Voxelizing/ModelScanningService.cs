using Brelun.Content;
using Brelun.VoxelEngine;
using static Brelun.Services.ServiceManager;

namespace Brelun.VoxelEditor;

/// <summary>
/// Turns a picture, a text, a model or a toy into a voxel model beside it. Until the service is left, each scan with other
/// settings fills the same new model. The parts of this class: what the registry of services wants, the thing that is
/// scanned, the new model.
/// </summary>
public sealed partial class ModelScanningService : Component, I_ServiceProvider, I_VoxelScannerCallback, NetworkObject.I_ReadyStateObserver
{
    private readonly SceneObjectVoxelScanner m_meshScanner = new();
    private ModelScannerControlPanel m_editPanel = null!;
    private VoxelPrintEnclosure m_grid = null!;

    /// <summary>Look of the next model, as long as there is none.</summary>
    private MeshingMode m_defaultMeshingMode = MeshingMode.Greedy;
    private float m_defaultSelfShading = MeshingModeSelect.k_selfShading;

    public ServiceMetaData GetServiceMetadata() => new("Voxelize", m_serviceIcon, "Makes a figure of cubes");
    public int GetServiceID() => (int)SERVICE_IDS.MODEL_SCANNER;
    public bool CanServiceEditBeacon(int beaconOperationMask) => (beaconOperationMask & 1 << (int)Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT) != 0;
    public bool IsAlwaysOn() => false;
    public bool IsConnected() => m_objectBeingScanned.IsHeld();
    public SceneObject GetSceneObject() => SceneObject;
    public void QuitServiceRequest() => ServiceManager.Instance.StopEditService(this);

    public Template? GetCreateNewApplicationPrefab()
    {
        Log.Error("Why did we get a create new request on ScanningService?");
        return null;
    }

    public void ConnectToService(SceneObject? parameter, bool isNewItem)
    {
        if (parameter?.Get<Interactible>() is not { } interactible)
        {
            QuitServiceRequest();
            return;
        }
        UIManager.Instance.MakeOnDemand(ref m_editPanel, m_editPanelPrefab, SetUp);
        SetScanSourceObject(parameter, interactible);
        m_editPanel.SetScanMenuEnabled(true);
        m_editPanel.SetSourceStats(m_source.Triangles, m_source.Memory);
        m_editPanel.RefreshUI();
        BeaconTrackerManager.Instance.SetToCustomTrackerMode(m_editModeInterfacePrefab, null);
        BeaconTrackerManager.Instance.ShowEditModeCHUI();
        MainMenuManager.Instance.SetCurrentMainMenu(m_editPanel.SceneObject);
        MainMenuManager.Instance.KeepInSight(parameter);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: false);
        // The trackers start in the next frame.
        After(0.001f, FinishInterfaceConfig);
    }

    public void DisconnectFromService()
    {
        CancelAll();
        if (m_meshScanner.IsScanning())
            CancelScanRequest();
        FinishEditingVoxelVolume();
        ClearScanSourceObject();
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is not null)
            BeaconTrackerManager.Instance.SetToEditMode();
    }

    public void SetMeshingMode(MeshingMode aMode)
    {
        m_defaultMeshingMode = aMode;
        Target?.ChangeMeshingMode(aMode, applyNow: true);
    }

    public void SetSelfShading(float value)
    {
        m_defaultSelfShading = value;
        Target?.ChangeSelfShadingIntensity(value, applyNow: true);
    }

    public MeshingMode GetMeshingMode() => Target?.GetMeshingMode() ?? m_defaultMeshingMode;
    public float GetSelfShading() => Target?.GetSelfShadingIntensity() ?? m_defaultSelfShading;

    protected override void OnCreated() => ServiceManager.Instance.RegisterEditService(this);

    private void SetUp(ModelScannerControlPanel panel)
    {
        panel.SetOwner(this);
        m_grid = World.Instantiate(m_gridPrefab, SceneObject).Get<VoxelPrintEnclosure>()!;
        m_grid.SceneObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (!m_objectBeingScanned.IsHeld())
            return;
        // Somebody else may have taken it away.
        if (!m_objectBeingScanned.IsAlive())
        {
            QuitServiceRequest();
            return;
        }
        m_stillness.Keep(m_objectBeingScanned);
        m_grid.Transform.SetPose(m_objectBeingScanned.Transform.Position, m_objectBeingScanned.Transform.Rotation);
    }

    /// <summary>Lets hands take the thing, its voxels and the panel, and nothing else meanwhile.</summary>
    private void FinishInterfaceConfig()
    {
        LetHandsTake(m_scannedInteractible.OrNull()?.GetBeacon());
        LetHandsTake(m_editPanel.GetDragHandleBeacon());
    }

    private static void LetHandsTake(Beacon? beacon)
    {
        if (beacon is null)
            return;
        foreach (BPNode node in BeaconTrackerManager.Instance.GetDefaultBodyParts())
            if (BeaconTrackerManager.Instance.FindTracker(node) is BeaconTrackerEditWithBeaconLock tracker)
                tracker.m_beaconLocks.Add(beacon);
    }
}
