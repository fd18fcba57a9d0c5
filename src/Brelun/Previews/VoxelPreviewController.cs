using Brelun.VoxelEngine;

namespace Brelun.Previews;

/// <summary>
/// Makes a small voxel model of any object, to be shown on buttons and stored beside saved things. It lives on a pooled
/// object: see <see cref="PoolManager"/>.
/// </summary>
public sealed partial class VoxelPreviewController : SpinningModel, I_VoxelVolumeSerializationComplete, I_VoxelScannerCallback
{
    /// <summary>What the preview grows to when it is shown.</summary>
    public Vector3 m_finalScale = Vector3.One;

    /// <summary>Degrees from the side, and seconds before it spins.</summary>
    private const float k_fromTheSide = 22, k_timeToSee = 2;

    /// <summary>Thinner models are pictures.</summary>
    private const int k_thinnest = 2;

    private readonly SceneObjectVoxelScanner m_meshScanner = new();
    private VoxelVolume? m_myVolume;
    private Action? m_onCompleteCallback;
    private Vector3 m_targetPhysicalDimensions = Vector3.One;
    private bool m_scanReady;
    private float? m_frontAngle;

    /// <summary>Degrees by which the whole stands turned to the part of it that is shown.</summary>
    internal float TurnOfWhole { get; private set; }

    /// <summary>Metres from the place of a figure to the middle of what was drawn, which the thumbnail shows.</summary>
    internal Vector3 Middle { get; private set; }

    private bool m_serializeVolume;

    protected override void OnCreated() => Initialize();
    protected override void OnDestroyed() => CancelScan();

    public bool ScanIsReady() => m_scanReady;

    public bool IsFlat => Photo is not null || Volume.ZSize <= k_thinnest;

    /// <summary>Degrees by which it is turned to look at the user. Pictures are read from behind, most things look ahead.</summary>
    public float FrontAngle => m_frontAngle ?? (IsFlat ? 0 : 180);

    /// <summary>Turns the figure on a widget a little from the side, for a while before it spins.</summary>
    internal void FaceUser()
    {
        Transform.LocalRotation = Rotation.FromEuler(0, IsFlat ? FrontAngle : FrontAngle + k_fromTheSide, 0);
        RestFor(k_timeToSee);
    }

    /// <summary>At this scale it is as large as what it shows. Records of format 1 don't know: then it is as it was scanned.</summary>
    public float OwnScale => m_targetPhysicalDimensions == Vector3.One ? 1 : m_targetPhysicalDimensions.LargestComponent() / Size.LargestComponent();

    public void SetLocalScale(Vector3 desiredScale) => m_finalScale = desiredScale;
    public Vector3 GetSize() => Size * Volume.Transform.LocalScale;

    /// <summary>What it takes of a widget as it turns, at a scale of 1.</summary>
    internal Vector2 TurningSize
    {
        get
        {
            Vector3 size = Size;
            return new Vector2(IsFlat ? size.X : size.FromAbove().Length(), size.Y);
        }
    }

    [Agreed]
    public Vector3 GetLocalCenterPoint() => Volume.GetCenterLocalPosition();

    private Vector3 Size => Photo is null ? Volume.Hitbox.Size : new Vector3(PhotoSize, 0);

    /// <summary>The voxel model that shows the preview. Pooled ones sleep until somebody needs them.</summary>
    private VoxelVolume Volume
    {
        get
        {
            Initialize();
            return m_myVolume!;
        }
    }

    public void Initialize()
    {
        if (m_myVolume.IsAlive())
            return;
        m_myVolume = Get<VoxelVolume>()!;
        m_myVolume.Material ??= GameManager.Instance.GetVoxelMaterialByIndex(0);
        m_myVolume.m_collisionMode = CollisionMode.None;
        // It belongs to a button, not to the room.
        m_myVolume.CastShadows = m_myVolume.ReceiveShadows = false;
        m_myVolume.UpdateCurrentFrameSize(1, 1, 1, clearData: true);
        m_myVolume.AddFrame(0);
        m_myVolume.CreateChunks(onlyAllocate: true);
    }

    /// <summary>
    /// Begins to turn a thing into a preview. False when there is nothing to show: things without voxels get one only
    /// to be stored.
    /// </summary>
    public bool Scan(SceneObject anObject, bool serializeVolumeToo, Action? onCompleteCallback)
    {
        Initialize();
        CancelScan();
        (m_serializeVolume, m_onCompleteCallback) = (serializeVolumeToo, onCompleteCallback);
        if (serializeVolumeToo && anObject.Get<NetworkObject>() is { } networkObject)
            m_record = Describe(networkObject);
        bool isScene = anObject.Get<Stage>() is not null;
        if (isScene && serializeVolumeToo)
            ScenePhotographer.Instance.OrNull()?.Photograph();
        SceneObject shown = FindShown(anObject);
        if (shown != anObject)
            NoteWhatIsShown(shown);
        if (FindLargestModel(shown) is { } model)
        {
            VoxelBox drawn = FindDrawn(model);
            if (shown == anObject)
                NoteMiddle(anObject.Transform, model, drawn);
            ScanVoxelVolume(model, drawn);
            return true;
        }
        return serializeVolumeToo && ScanMeshes(shown, mustBeSomething: shown == anObject && !isScene);
    }

    /// <summary>What was found so far is forgotten, and nobody is told.</summary>
    public void CancelScan()
    {
        m_meshScanner.CancelScan();
        m_myVolume.OrNull()?.DiscardWriteFrameTasks();
        (m_frontAngle, TurnOfWhole, Middle, m_whole) = (null, 0, default, default);
        (m_scanReady, m_onCompleteCallback, m_record, m_serializedVolumeResult) = (false, null, null, null);
    }

    /// <summary>Finishes the scan before it returns. Nobody is told.</summary>
    public void ForceCompleteScan()
    {
        m_onCompleteCallback = null;
        if (m_meshScanner.IsScanning())
        {
            m_meshScanner.ForceComplete();
            ((I_VoxelScannerCallback)this).ScanComplete();
        }
        if (m_serializeVolume && Volume.IsWrittingFrames())
            Volume.ForceCompleteSerializeVolume();
        Volume.UpdateChunks(immediate: true);
    }

    public void ClearPreview()
    {
        CancelScan();
        HidePhoto();
        if (m_myVolume.OrNull() is not { } volume)
            return;
        // The next figure may have no style of its own.
        volume.ChangeMeshingMode(MeshingMode.Greedy, applyNow: false);
        volume.ClearCurrentFrame();
    }

    void I_VoxelScannerCallback.ProgressUpdate(float progress) { }

    void I_VoxelScannerCallback.ScanComplete()
    {
        Volume.GetCurrentFrame().ForceComplete();
        ModelStands();
    }

    private void ModelStands()
    {
        if (m_serializeVolume)
            Volume.GenerateSerializedVolume(this);
        else
            ScanComplete();
    }

    public void VolumeSerializationComplete(SerializedVoxelVolume? serializedVolume)
    {
        m_serializedVolumeResult = serializedVolume;
        ScanComplete();
    }

    private void ScanComplete()
    {
        Transform.LocalScale = m_finalScale;
        m_scanReady = true;
        m_onCompleteCallback?.Invoke();
    }
}
