/*
 * Places the voxels of the brush in the model and sends each to AddSample, RemoveSample or Cover,
 * depending on the type of edit. Only adjusting needs a second step, EndPress, since how much of a
 * voxel is covered is known only after the last brush voxel.
 */
using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.VoxelEngine;

internal readonly ref partial struct VoxelSlab
{
    /// <summary>Makes one sample of every solid voxel of the brush.</summary>
    private void Stamp(in PendingVoxelOperation op)
    {
        Vector3 right = op.brushRotation.Rotate(Vector3.UnitX) * op.brushScale;
        Vector3 up = op.brushRotation.Rotate(Vector3.UnitY) * op.brushScale;
        Vector3 forward = op.brushRotation.Rotate(Vector3.UnitZ) * op.brushScale;
        ReadOnlySpan<Vector3> offsets = m_brush.Offsets;
        ReadOnlySpan<Vector4> colours = m_brush.Colours;
        List<int>? covered = op.operationType == OpType.ADJ_COL_BRUSH ? Pool<List<int>>.Rent() : null;
        for (int i = 0; i < offsets.Length; i++)
        {
            Vector3 offset = offsets[i];
            Vector3 place = op.arrayPosFloat + right * offset.X + up * offset.Y + forward * offset.Z;
            // A sample concerns layer (int)Z and the one above. For a slab of layers 8 to 15, a Z
            // of 7.3 is kept for its upper layer, while 6.9 and 16.2 are skipped. One at 15.5 is
            // handled by this slab and the next.
            if ((int)place.Z + 1 < m_zStart || (int)place.Z >= m_zEnd)
                continue;
            switch (op.operationType)
            {
                case OpType.APPLY_BRUSH:
                    Vector4 colour = m_brush.BlendMode == ColorBlendMode.MULTIPLY ? colours[i] * op.aColor : colours[i];
                    AddSample(place, colour, op.threshold, op.colorBlendIntensity);
                    break;
                case OpType.REMOVE_BRUSH:
                    RemoveSample(place, op.threshold);
                    break;
                default:
                    Cover(place, covered!);
                    break;
            }
        }
        if (covered is null)
            return;
        EndPress(covered, op.arrayPos);
        // EndPress has emptied the list, so the next renter doesn't find old indices in it.
        Pool<List<int>>.Return(covered);
    }
}
