using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>What the edit window changes about the model. Colliders follow when the edit ends.</summary>
public sealed partial class VoxelEditorService
{
    public void SetGridEnabled(bool isEnabled) => m_printEnclosure.SceneObject.SetActive(isEnabled);
    public bool IsGridEnabled() => m_printEnclosure.SceneObject.IsActive;

    public void ResetModelScale(float scale)
    {
        m_model?.Controller.OrNull()?.ResetModelScale(scale);
        ModelChanged.Run();
    }

    public void ResizeVolumeTo(float scale)
    {
        m_model?.Interactible.OrNull()?.LocalScaleTo(scale);
        ModelChanged.Run();
    }

    public void SetCollisionMode(CollisionMode mode) => m_model?.CollisionMode = mode;
    public CollisionMode GetCollisionMode() => m_model?.CollisionMode ?? CollisionMode.None;

    /// <param name="lod">Each level halves the chunks.</param>
    public void SetApproximateColliderLOD(int lod)
    {
        if (lod is >= 0 and <= 2)
            m_model?.MaxChunkSize = m_model.DefaultMaxChunkSize >> lod;
        else
            Log.Error($"unhandled collider LOD {lod}");
    }

    /// <summary>Level of detail of the colliders. -1 for a size that is none of the levels.</summary>
    public int GetApproximateColliderLOD()
    {
        for (int lod = 0; lod <= 2; lod++)
            if (m_model?.MaxChunkSize == m_model?.DefaultMaxChunkSize >> lod)
                return lod;
        return -1;
    }

    /// <summary>Finest level of detail of the colliders: large models would get too many.</summary>
    public int GetApproximateColliderMaxLOD() => (int)MathF.Pow(EditedVolume!.Size.Count, 0.33333334f) switch
    {
        > 64 => 0,
        < 49 => 2,
        _ => 1,
    };

    public void SetVoxelMeshingMode(MeshingMode mode) => EditedVolume?.ChangeMeshingMode(mode, applyNow: true);
    public MeshingMode GetMeshingMode() => EditedVolume?.GetMeshingMode() ?? MeshingMode.Greedy;
    public void SetSelfShading(float intensity) => EditedVolume?.ChangeSelfShadingIntensity(intensity, applyNow: true);
    public float GetSelfShading() => EditedVolume?.GetSelfShadingIntensity() ?? 0;
    public void SetMaterial(int index) => m_model?.Controller.OrNull()?.ChangeMaterial(index);
    public int GetMaterial() => m_model?.Controller.OrNull()?.GetMaterialIndex() ?? 0;
    public bool IsPhysics() => m_model?.HasPhysics == true;
    public bool VolumeIs2D() => EditedVolume?.Is2DVoxel() == true;
    public Vector3 GetVolumeWorldPosition() => EditedVolume?.Transform.Position ?? Vector3.Zero;
    internal Vector3 GetNearestPoint(Vector3 from) => m_model?.Interactible.OrNull()?.GetNearestPoint(from) ?? GetVolumeWorldPosition();
    public bool CanUndo() => EditedVolume?.CanUndoCurrentFrame() == true;
    public bool CanRedo() => EditedVolume?.CanRedoCurrentFrame() == true;

    /// <summary>Scale of the model, and size of one of its voxels at scale 1.</summary>
    internal (float Scale, float Voxel) Size => (m_model?.Interactible.OrNull()?.m_currentScale ?? 1, EditedVolume?.VoxelSize ?? 0);
}
