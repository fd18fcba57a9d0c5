using Brelun.Physics;
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>What the edit window changes about the model. Colliders follow when the edit ends.</summary>
public sealed partial class VoxelEditorService
{
    private CollisionMode m_volumeCollisionMode;

    /// <summary>Smaller chunks make an approximate collider more exact.</summary>
    private int m_volumeMaxChunkSize;

    private int DefaultMaxChunkSize => VolumeIs2D() ? m_volumeController!.GetDefault2DMaxChunkSize() : m_volumeController!.GetDefaultMaxChunkSize();

    public void SetGridEnabled(bool isEnabled) => m_printEnclosure.SceneObject.SetActive(isEnabled);
    public bool IsGridEnabled() => m_printEnclosure.SceneObject.IsActive;

    public void ResetModelScale(float scale)
    {
        m_volumeController.OrNull()?.ResetModelScale(scale);
        ModelChanged.Run();
    }

    public void ResizeVolumeTo(float scale)
    {
        m_volumeInteractible.OrNull()?.LocalScaleTo(scale);
        ModelChanged.Run();
    }

    public void SetCollisionMode(CollisionMode mode) => m_volumeCollisionMode = mode;
    public CollisionMode GetCollisionMode() => m_volumeCollisionMode;

    /// <param name="lod">Each level halves the chunks.</param>
    public void SetApproximateColliderLOD(int lod)
    {
        if (lod is >= 0 and <= 2)
            m_volumeMaxChunkSize = DefaultMaxChunkSize >> lod;
        else
            Log.Error($"unhandled collider LOD {lod}");
    }

    /// <summary>-1 for a size that is none of the levels.</summary>
    public int GetApproximateColliderLOD()
    {
        for (int lod = 0; lod <= 2; lod++)
            if (m_volumeMaxChunkSize == DefaultMaxChunkSize >> lod)
                return lod;
        return -1;
    }

    /// <summary>Large models would get too many colliders.</summary>
    public int GetApproximateColliderMaxLOD() => (int)MathF.Pow(m_myVolume!.Size.Count, 0.33333334f) switch
    {
        > 64 => 0,
        < 49 => 2,
        _ => 1,
    };

    public void SetVoxelMeshingMode(MeshingMode mode) => m_myVolume.OrNull()?.ChangeMeshingMode(mode, applyNow: true);
    public MeshingMode GetMeshingMode() => m_myVolume.OrNull()?.GetMeshingMode() ?? MeshingMode.Greedy;
    public void SetSelfShading(float intensity) => m_myVolume.OrNull()?.ChangeSelfShadingIntensity(intensity, applyNow: true);
    public float GetSelfShading() => m_myVolume.OrNull()?.GetSelfShadingIntensity() ?? 0;
    public void SetMaterial(int index) => m_volumeController.OrNull()?.ChangeMaterial(index);
    public int GetMaterial() => m_volumeController.OrNull()?.GetMaterialIndex() ?? 0;
    public bool IsPhysics() => m_volumeController.OrNull()?.Get<PhysicsComponent>() is not null;
    public bool VolumeIs2D() => m_myVolume.OrNull()?.Is2DVoxel() == true;
    public Vector3 GetVolumeWorldPosition() => m_myVolume.OrNull()?.Transform.Position ?? Vector3.Zero;
    internal Vector3 GetNearestPoint(Vector3 from) => m_volumeInteractible.OrNull()?.GetNearestPoint(from) ?? GetVolumeWorldPosition();
    public bool CanUndo() => m_myVolume.OrNull()?.CanUndoCurrentFrame() == true;
    public bool CanRedo() => m_myVolume.OrNull()?.CanRedoCurrentFrame() == true;

    /// <summary>Of the model, and of one of its voxels at scale 1.</summary>
    internal (float Scale, float Voxel) Size => (m_volumeInteractible.OrNull()?.m_currentScale ?? 1, m_myVolume.OrNull()?.VoxelSize ?? 0);
}
