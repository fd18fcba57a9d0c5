/*
 * Carries out one pending operation at a time on the layers from m_zStart up to, but not
 * including, m_zEnd. Apply picks the method by the operation's type. Single voxels are checked
 * with Holds before their index is computed, while boxes, spheres and samples clip themselves.
 * Whatever changes a voxel must also mark its place in m_dirty, which Set does for the single
 * ones.
 */
using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.VoxelEngine;

/// <summary>Some layers of a model, changed by one thread. Edits outside of them are passed over.</summary>
internal readonly ref partial struct VoxelSlab(
    Voxel[] voxels, VoxelGrid size, DirtyChunks dirty, BrushStamp brush, AdjustStroke? stroke, int zStart, int zEnd)
{
    /// <summary>
    /// Spans the whole model, not just the slab, so indices are those of the model and nothing here
    /// stops a write to another slab's layer.
    /// </summary>
    private readonly Span<Voxel> m_voxels = voxels;
    private readonly VoxelGrid m_size = size;
    private readonly DirtyChunks m_dirty = dirty;
    private readonly BrushStamp m_brush = brush;
    private readonly AdjustStroke? m_stroke = stroke;
    private readonly int m_zStart = zStart, m_zEnd = zEnd;

    /// <summary>
    /// Types without a case are passed over silently.
    /// </summary>
    internal void Apply(in PendingVoxelOperation op)
    {
        switch (op.operationType)
        {
            case OpType.SET_COLOR:
                if (Holds(op.arrayPos))
                    Set(IndexOf(op.arrayPos), op.arrayPos, Voxel.Solid(op.aColor.ToColour32()));
                break;
            case OpType.SET_COLOR_NO_OVERWRITE:
                if (Holds(op.arrayPos))
                    Add(IndexOf(op.arrayPos), op.arrayPos, Voxel.Solid(op.aColor.ToColour32()));
                break;
            case OpType.REMOVE_VOXEL:
                if (Holds(op.arrayPos))
                    Remove(IndexOf(op.arrayPos), op.arrayPos);
                break;
            case OpType.PAINT_VOXEL:
                if (Holds(op.arrayPos))
                    Paint(IndexOf(op.arrayPos), op.arrayPos, op.aColor, op.colorBlendIntensity);
                break;
            case OpType.SET_COLOR_SAMPLE:
                AddSample(op.arrayPosFloat, op.aColor, op.threshold, op.colorBlendIntensity);
                break;
            case OpType.REMOVE_WITH_SAMPLE:
                RemoveSample(op.arrayPosFloat, op.threshold);
                break;
            case OpType.APPLY_BRUSH:
            case OpType.REMOVE_BRUSH:
            case OpType.ADJ_COL_BRUSH:
                Stamp(op);
                break;
            case OpType.ADD_BOX:
            case OpType.PAINT_BOX:
            case OpType.REMOVE_BOX:
                ChangeBox(op);
                break;
            case OpType.ADD_SPHERE:
            case OpType.PAINT_SPHERE:
            case OpType.REMOVE_SPHERE:
                ChangeSphere(op);
                break;
            case OpType.ADJUST_ALL_COLORS:
                // Here arrayPos is no place: it carries the changes of brightness, saturation and
                // hue.
                AdjustAll(op.arrayPos);
                break;
        }
    }

    /// <summary>
    /// As uint, -1 becomes 4294967295, so one comparison refuses both ends of x and y. For z the
    /// limits are the slab's, so a place in the model but in another layer is refused too.
    /// </summary>
    private bool Holds((int x, int y, int z) p) =>
        (uint)p.x < (uint)m_size.X && (uint)p.y < (uint)m_size.Y && p.z >= m_zStart && p.z < m_zEnd;

    private int IndexOf((int x, int y, int z) p) => m_size.IndexOf(p.x, p.y, p.z);

    /// <summary>
    /// Expects an index and a place that belong together and have passed Holds. It marks even if
    /// the voxel stays the same, so callers that may have nothing to do test first.
    /// </summary>
    private void Set(int index, (int x, int y, int z) p, Voxel voxel)
    {
        m_voxels[index] = voxel;
        m_dirty.Mark(p.x, p.y, p.z);
    }

    private void Add(int index, (int x, int y, int z) p, Voxel voxel)
    {
        if (!m_voxels[index].Active)
            Set(index, p, voxel);
    }

    /// <summary>The colour stays behind.</summary>
    private void Remove(int index, (int x, int y, int z) p)
    {
        if (m_voxels[index].Active)
            Set(index, p, m_voxels[index] with { State = VoxelState.Inactive });
    }

    /// <summary>
    /// Blends into active voxels only; an inactive one is neither written nor marked.
    /// </summary>
    private void Paint(int index, (int x, int y, int z) p, Vector4 colour, float blend)
    {
        Voxel old = m_voxels[index];
        if (old.Active)
            Set(index, p, old with { Color = ColourMath.Blend(old.Color.ToVector(), colour, blend).ToColour32() });
    }
}
