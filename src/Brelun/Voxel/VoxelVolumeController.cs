using Brelun.Physics;

namespace Brelun.VoxelEngine;

/// <summary>A voxel model that all peers see alike and that is saved with the scene.</summary>
public sealed partial class VoxelVolumeController : NetworkObject, I_PropertyClassComponent, I_VoxelVolumeCompressFramesCompleteCallback
{
    private const int k_defaultMaxChunkSize = 32;
    private const int k_default2DMaxChunkSize = 96;

    private VoxelVolume m_myVolume = null!;
    private Interactible? m_myInteractible;
    private int m_maxChunkSize = k_defaultMaxChunkSize;
    private int m_currentMaterialIndex;

    [Authored]
    public Template m_volumePrefab = VoxelTemplates.Model;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myVolume = World.Instantiate(m_volumePrefab, SceneObject).Get<VoxelVolume>()!;
        m_myVolume.SceneObject.Name = "Model";
        m_myInteractible = Get<Interactible>();
        m_shared.Join();
        m_myVolume.SetCollisionLayer(GetCollisionLayer());
        m_myVolume.PartIsLeftOut = Miss;
        m_myVolume.FrameHasChanged = NoteDrawing;
        m_myVolume.AddStatusChangedObserver(VolumeStatusChanged);
    }

    protected override void OnStart()
    {
        base.OnStart();
        m_myInteractible.OrNull()?.GetBeacon()?.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_VOXEL);
        if (!IsNetworkViewMine || m_shared.AreShared)
            return;
        ShareVolume();
        m_shared.ShareFirst();
        // A new model is shared and saved even if nobody ever draws in it.
        m_myVolume.Frames.ForEach(frame => frame.MarkAsDirty());
        PerformWriteFrameProperties();
    }

    protected override void OnDestroyed()
    {
        m_shared.Leave();
        base.OnDestroyed();
    }

    /// <summary>Not all of its box stands on the table, for want of room there, and nobody has moved it since.</summary>
    internal bool HangsByChance { get; set; }

    public VoxelVolume GetVoxelVolume() => m_myVolume;
    public bool IsEditedByAnother => Get<EditLock>()?.IsTakenByAnother == true;

    public override bool HasModel => true;
    public override bool ModelIsReady => m_myVolume.IsReady();
    public override bool ModelCanHavePhysics => m_myVolume.m_collisionMode is not (CollisionMode.None or CollisionMode.MeshColliderConcave);
    public override int GetTriangleCount() => m_myVolume.GetTriangleCount();
    public override long GetMemoryUse() => m_myVolume.GetMemoryUse();

    protected override void OnComponentAttachmentsChanged()
    {
        base.OnComponentAttachmentsChanged();
        if (Get<PhysicMaterialComponent>() is { } surface)
            m_myVolume.SetPhysicMaterial(surface.GetMaterial());
    }

    protected override void OnCollisionLayerChanged() => m_myVolume.OrNull()?.SetCollisionLayer(GetCollisionLayer());

    public int GetMaxChunkSize() => m_maxChunkSize;
    public int GetDefaultMaxChunkSize() => k_defaultMaxChunkSize;
    public int GetDefault2DMaxChunkSize() => k_default2DMaxChunkSize;

    public void SetMaxChunkSize(int newMaxChunkSize)
    {
        m_maxChunkSize = newMaxChunkSize;
        m_myVolume.SetMaxChunkSize(newMaxChunkSize);
    }

    public void SetIs2DVoxel(bool is2D) => m_myVolume.MarkAs2DVoxel(is2D);

    public int GetMaterialIndex() => m_currentMaterialIndex;

    /// <summary>Shows another material, here only until the next write.</summary>
    public void ChangeMaterial(int materialIndex)
    {
        m_currentMaterialIndex = materialIndex;
        m_myVolume.SetMaterial(GameManager.Instance.GetVoxelMaterialByIndex(materialIndex));
    }

    /// <summary>Takes another scale for the same size in the room.</summary>
    public void ResetModelScale(float newModelScale) => m_myInteractible.OrNull()?.LocalResetModelScale(newModelScale);

    /// <summary>Voxels grow by what the object's scale loses, so the model keeps its size in the room.</summary>
    [Notice]
    private void InteractibleModelScaleReset(Vector2 scales)
    {
        m_myVolume.VoxelSize *= scales.X / scales.Y;
        WriteToPropertyClass();
    }

    private void VolumeStatusChanged()
    {
        ReadyStateChanged();
        if (!m_myVolume.IsReady() || m_myInteractible.OrNull() is not { } interactible)
            return;
        interactible.MeshSizeChanged();
        if (interactible.GetBeacon() is { } beacon)
            Fit(beacon);
    }

    /// <summary>
    /// Fits the beacon to what was built, so that hands find that. All of the model's box is there for them only while
    /// nothing else is, as during an edit.
    /// </summary>
    private void Fit(Beacon beacon)
    {
        SceneObject hitbox = m_myVolume.Hitbox.SceneObject;
        if (m_myVolume.SceneObject.UnturnedColliderBounds(collider => collider.SceneObject != hitbox && collider.SceneObject != beacon.SceneObject) is { } built)
            beacon.SetCustomBounds(built with { Center = built.Center - Transform.Position });
        else
            beacon.RecalculateBounds();
    }
}
