using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>A small voxel model that is stamped, carved or painted at the cursor.</summary>
public sealed partial class VoxelBrushController : Component, I_VoxelBrush
{
    internal static readonly Template Template = new("Brush", scope =>
    {
        VoxelTemplates.BuildModel(scope);
        VoxelVolume volume = scope.Root.Get<VoxelVolume>()!;
        (volume.VoxelSize, volume.m_collisionMode) = (1, CollisionMode.None);
        scope.Add<VoxelBrushController>();
        scope.Add<Persistence>();
    });

    private readonly ListenerList m_statusChangedCallback = new();
    private VoxelVolume? m_myVolume;
    private Quaternion m_brushOrientation = Quaternion.Identity;
    private float m_brushSnapDegrees = 22;
    private ColorBlendMode m_colorBlend = ColorBlendMode.MULTIPLY;
    private int m_currentActiveVoxelCount;

    protected override void OnCreated() => Initialize();

    public void Initialize()
    {
        if (m_myVolume.IsAlive())
            return;
        m_myVolume = Get<VoxelVolume>()!;
        m_myVolume.AddStatusChangedObserver(VoxelVolumeStatusChanged);
    }

    public VoxelVolume GetVoxelVolume()
    {
        Initialize();
        return m_myVolume!;
    }

    public bool IsReady() => GetVoxelVolume().IsReady();
    public VoxelPoint GetBrushSize() => new(GetVoxelVolume().XSize, GetVoxelVolume().YSize, GetVoxelVolume().ZSize);
    public Voxel[] GetBrushVoxels() => GetVoxelVolume().GetCurrentFrame().VoxelArray!;

    /// <summary>Number of set voxels.</summary>
    public int GetActiveVoxelCount() => m_currentActiveVoxelCount;

    /// <summary>How the brush is turned, relative to the ray of the hand that draws.</summary>
    public Quaternion GetBrushOrientation() => m_brushOrientation;
    public void SetBrushOrientation(Quaternion orientation) => m_brushOrientation = orientation;

    public ColorBlendMode GetBlendMode() => m_colorBlend;
    public void SetBlendMode(ColorBlendMode mode) => m_colorBlend = mode;

    /// <summary>Tells when the brush gets ready or is no longer so; at once if it is.</summary>
    public void AddStatusChangedObserver(Action callback)
    {
        m_statusChangedCallback.Add(callback);
        if (IsReady())
            m_statusChangedCallback.Run();
    }

    private void VoxelVolumeStatusChanged()
    {
        m_currentActiveVoxelCount = m_myVolume.OrNull() is { } volume && volume.IsReady() ? GetBrushVoxels().Take(volume.Size.Count).Count(voxel => voxel.Active) : 0;
        m_statusChangedCallback.Run();
    }
}
