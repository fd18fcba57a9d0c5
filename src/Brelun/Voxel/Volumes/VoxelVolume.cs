/*
 * Adds to Volume what editing needs: changes of meshing and shading, tests against the hitbox,
 * undo, and the voxels last selected and edited. A changed setting is stored at once, but chunks
 * follow only with applyNow. The box tests work in the hitbox's local space, so the model may be
 * turned or scaled. Undo and redo act on the current frame alone, while ClearUndoHistory goes
 * through all frames.
 */
namespace Brelun.VoxelEngine;

/// <summary>The voxel model that everybody uses: with undo, snapshots and compression off the main thread.</summary>
public sealed partial class VoxelVolume : Volume
{
    private VoxelPoint m_lastSelectedVoxel = new(0, 0, 0);
    private VoxelPoint m_lastEditedVoxel = new(0, 0, 0);

    /// <summary>
    /// The cast needs each frame to be a VoxelFrame, which is what the default FramePrefab adds; a
    /// replacement has to do the same.
    /// </summary>
    private VoxelFrame CurrentVoxelFrame => (VoxelFrame)GetCurrentFrame();

    public MeshingMode GetMeshingMode() => MeshingMode;

    /// <summary>
    /// After a change without applyNow, a second call with the same mode returns early and creates
    /// no chunks, even with applyNow.
    /// </summary>
    public void ChangeMeshingMode(MeshingMode renderingMode, bool applyNow)
    {
        if (MeshingMode == renderingMode)
            return;
        MeshingMode = renderingMode;
        if (applyNow)
            CreateChunks(onlyAllocate: false);
    }

    public float GetSelfShadingIntensity() => SelfShadingIntensity;

    public void ChangeSelfShadingIntensity(float value, bool applyNow)
    {
        if (Scalar.Approximately(value, SelfShadingIntensity))
            return;
        SelfShadingIntensity = value;
        if (applyNow)
            UpdateAllChunks(immediate: false);
    }

    /// <summary>
    /// Compares the distance from the box's centre with half its size on each axis. A point on a
    /// face is outside, and a box of size zero, as new models have, contains no point.
    /// </summary>
    public bool PointWithinVolume(Vector3 worldPoint)
    {
        BoxCollider hitbox = Hitbox;
        Vector3 local = Vector3.Abs(hitbox.Transform.ToLocalPoint(worldPoint) - hitbox.Center), half = hitbox.Size / 2;
        return local.X < half.X && local.Y < half.Y && local.Z < half.Z;
    }

    /// <summary>The nearest place in its outer voxels.</summary>
    internal Vector3 KeepInside(Vector3 worldPoint)
    {
        BoxCollider hitbox = Hitbox;
        // Stays a quarter of a voxel inside the faces, so that the result lies in an outer voxel
        // and not on its border. With voxels of 0.1 and a box 3.2 wide, that is at most 1.575 from
        // the centre.
        Vector3 half = hitbox.Size / 2 - new Vector3(VoxelSize / 4);
        return hitbox.Transform.ToWorldPoint(Vector3.Clamp(hitbox.Transform.ToLocalPoint(worldPoint), hitbox.Center - half, hitbox.Center + half));
    }

    /// <summary>Whether a ray hits the model's box, and where. From inside, the hit is where the ray begins.</summary>
    [Agreed]
    public bool RayIntersectsHitbox(Ray aRay, float rayLength, out Vector3 hitPoint)
    {
        hitPoint = aRay.Origin;
        if (PointWithinVolume(aRay.Origin))
            return true;
        bool isHit = Hitbox.Raycast(aRay, rayLength, out RayHit hit);
        // A miss gives zero, which could also be a real place, so callers have to look at the
        // returned value first.
        hitPoint = isHit ? hit.Point : Vector3.Zero;
        return isHit;
    }

    /// <summary>
    /// Scales by X alone, so the result holds only for a model scaled evenly on all axes.
    /// </summary>
    public Vector3 GetCenterLocalPosition() => Transform.Rotation.Rotate(Hitbox.Center - Pivot) * Transform.LocalScale.X;

    public void RecordUndoForCurrentFrame() => CurrentVoxelFrame.RecordUndo();
    public void PerformUndoForCurrentFrame() => CurrentVoxelFrame.Undo();
    public void PerformRedoForCurrentFrame() => CurrentVoxelFrame.Redo();
    public bool CanUndoCurrentFrame() => CurrentVoxelFrame.CanUndo;
    public bool CanRedoCurrentFrame() => CurrentVoxelFrame.CanRedo;

    public void ClearUndoHistory()
    {
        foreach (Frame frame in Frames)
            ((VoxelFrame)frame).ClearHistory();
    }

    public void MarkCurrentFrameAsDirty() => GetCurrentFrame().MarkAsDirty();

    public void SetLastSelectedVoxel(VoxelPoint point) => m_lastSelectedVoxel = point;
    public VoxelPoint GetLastSelectedVoxel() => m_lastSelectedVoxel;
    public void SetLastEditedVoxel(VoxelPoint point) => m_lastEditedVoxel = point;
    public VoxelPoint GetLastEditedVoxel() => m_lastEditedVoxel;
}
