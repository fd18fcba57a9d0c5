/*
 * Collects voxel edits in a pooled list, together with the one brush that they may share. Most
 * public methods turn their arguments into a PendingVoxelOperation and append it; those that take
 * a brush ask RegisterBrush first and add nothing if it refuses. ApplyBatchOperationsJob reads
 * Brush when it is constructed and walks Operations once for each layer while it runs, so the
 * queue must neither change nor be disposed of in that time. Dispose then passes the list on to a
 * later queue.
 */
using System.Runtime.InteropServices;

namespace Brelun.VoxelEngine;

/// <summary>
/// Edits in the order in which they are to be applied. Its maker fills it and hands it to a frame, which owns it from
/// then on. All brush edits of one queue use the same brush.
/// </summary>
public sealed class VoxelPendingOperationQueue
{
    /// <summary>Longer lists, as of large scans, are not worth keeping.</summary>
    private const int k_longestReused = 100_000;

    private List<PendingVoxelOperation> m_pendingOps = Pool<List<PendingVoxelOperation>>.Rent();
    private I_VoxelBrush? m_brushUsed;

    /// <summary>
    /// Only reserves room: a rented list may already have more, and the queue can grow past
    /// initialSize.
    /// </summary>
    public VoxelPendingOperationQueue(int initialSize) => m_pendingOps.EnsureCapacity(initialSize);

    /// <summary>
    /// A view straight into the list's memory, without a copy. Adding an edit can move the list to
    /// a new array, and Dispose empties it, so the span must be taken anew after either.
    /// </summary>
    internal ReadOnlySpan<PendingVoxelOperation> Operations => CollectionsMarshal.AsSpan(m_pendingOps);
    internal I_VoxelBrush? Brush => m_brushUsed.OrNull();

    /// <summary>A brush adjusts colours: what its stroke did before counts.</summary>
    internal bool Adjusts { get; private set; }

    /// <summary>Gives the memory back to the next queue. Called by the frame when all is applied.</summary>
    internal void Dispose()
    {
        (List<PendingVoxelOperation> used, m_pendingOps) = (m_pendingOps, []);
        // Capacity decides, not the number of edits, since that is the memory the pool would hold
        // on to: 100,000 is still kept, 100,001 is not. The queue already has a new empty list
        // here, so it no longer shares the one it passes on.
        if (used.Capacity > k_longestReused)
            return;
        // Has to come before Return, or the next queue would start with these edits.
        used.Clear();
        Pool<List<PendingVoxelOperation>>.Return(used);
    }

    public int GetLength() => m_pendingOps.Count;

    /// <summary>Adds an edit that was written down elsewhere, as on worker threads.</summary>
    public void Add(in PendingVoxelOperation operation) => m_pendingOps.Add(operation);

    /// <summary>The edits of another queue, which is used up by that.</summary>
    internal void Take(VoxelPendingOperationQueue other)
    {
        // They go behind this queue's own edits and keep their order. The entries are copied as
        // values, so the other queue can give up its list right after.
        m_pendingOps.AddRange(other.m_pendingOps);
        other.Dispose();
    }

    public void SetVoxel(Colour aColor, VoxelPoint position) => Add(PendingVoxelOperation.GetSetColorOperation(aColor, position));

    public void SetVoxelNoOverwrite(Colour aColor, VoxelPoint position) =>
        Add(PendingVoxelOperation.GetSetColorNoOverwriteOperation(aColor, position));

    public void SetRemoveVoxel(VoxelPoint position) => Add(PendingVoxelOperation.GetRemoveVoxelOperation(position));

    public void SetPaintVoxel(Colour aColor, VoxelPoint position, float colorBlendIntensity) =>
        Add(PendingVoxelOperation.GetPaintVoxelOperation(aColor, position, colorBlendIntensity));

    public void SetColorWithSampling(Colour aColor, Vector3 position, float addVoxelThreshold, float colorBlendIntensity) =>
        Add(PendingVoxelOperation.GetSetColorWithSamplingOperation(aColor, position, addVoxelThreshold, colorBlendIntensity));

    public void RemoveVoxelWithSampling(Vector3 position, float removeVoxelThreshold) =>
        Add(PendingVoxelOperation.GetRemoveVoxelWithSamplingOperation(position, removeVoxelThreshold));

    public void SetAddBox(VoxelPoint bottomLeftFront, VoxelPoint topRightBack, Colour aColor) =>
        Add(PendingVoxelOperation.GetAddBoxOperation(bottomLeftFront, topRightBack, aColor));

    public void SetPaintBox(VoxelPoint bottomLeftFront, VoxelPoint topRightBack, Colour aColor) =>
        Add(PendingVoxelOperation.GetPaintBoxOperation(bottomLeftFront, topRightBack, aColor));

    public void SetRemoveBox(VoxelPoint bottomLeftFront, VoxelPoint topRightBack) =>
        Add(PendingVoxelOperation.GetRemoveBoxOperation(bottomLeftFront, topRightBack));

    public void SetAddSphere(VoxelPoint center, float radius, Colour aColor) =>
        Add(PendingVoxelOperation.GetAddSphereOperation(center, radius, aColor));

    public void SetPaintSphere(VoxelPoint center, float radius, Colour aColor) =>
        Add(PendingVoxelOperation.GetPaintSphereOperation(center, radius, aColor));

    public void SetRemoveSphere(VoxelPoint center, float radius) =>
        Add(PendingVoxelOperation.GetRemoveSphereOperation(center, radius));

    public void SetAdjustAllColors(float brightness, float saturation, float hue) =>
        Add(PendingVoxelOperation.GetAdjustAllColorsOperation(brightness, saturation, hue));

    public void ApplyBrush(
        Colour aColor, Vector3 position, I_VoxelBrush? theBrush, float brushScale, Quaternion brushRotation, float addVoxelThreshold, float colorBlendIntensity)
    {
        if (RegisterBrush(theBrush))
            Add(PendingVoxelOperation.GetApplyBrushOperation(aColor, position, brushScale, brushRotation, addVoxelThreshold, colorBlendIntensity));
    }

    public void RemoveWithBrush(Vector3 position, I_VoxelBrush? theBrush, float brushScale, Quaternion brushRotation, float removeVoxelThreshold)
    {
        if (RegisterBrush(theBrush))
            Add(PendingVoxelOperation.GetRemoveWithBrushOperation(position, brushScale, brushRotation, removeVoxelThreshold));
    }

    public void AdjustColorsWithBrush(
        Vector3 position, I_VoxelBrush? theBrush, float brushScale, Quaternion brushRotation, float brightness, float saturation, float hue)
    {
        if (!RegisterBrush(theBrush))
            return;
        // Set only once the brush is accepted, so a refused edit leaves the flag as it was.
        Adjusts = true;
        Add(PendingVoxelOperation.GetAdjustColorsWithBrushOperation(position, brushScale, brushRotation, brightness, saturation, hue));
    }

    /// <summary>
    /// Decides whether a brush edit may be queued; on false the callers drop theirs. The job reads
    /// the voxels, size and blend mode of a single brush for the whole queue, so edits meant for a
    /// second one would be stamped with the wrong shape. Passing the same brush again succeeds.
    /// </summary>
    public bool RegisterBrush(I_VoxelBrush? theBrush)
    {
        if (!theBrush.IsAlive())
        {
            Log.Error("null brush");
            return false;
        }
        // Compares references, so an equal copy of the brush counts as another one. A registered
        // brush that is no longer alive may be replaced.
        if (m_brushUsed.IsAlive() && m_brushUsed != theBrush)
        {
            Log.Error("Only 1 brush at a time is supported in VoxelPendingOperationQueue");
            return false;
        }
        m_brushUsed = theBrush;
        return true;
    }
}
