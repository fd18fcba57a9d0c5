using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.VoxelEngine;

internal readonly ref partial struct VoxelSlab
{
    private void Stamp(in PendingVoxelOperation op)
    {
        Vector3 right = op.brushRotation.Rotate(Vector3.UnitX) * op.brushScale;
        Vector3 up = op.brushRotation.Rotate(Vector3.UnitY) * op.brushScale;
        Vector3 forward = op.brushRotation.Rotate(Vector3.UnitZ) * op.brushScale;
        Vector3[] offsets = m_brush.Offsets;
        for (int i = 0; i < offsets.Length; i++)
        {
            Vector3 offset = offsets[i];
            Vector3 place = op.arrayPosFloat + right * offset.X + up * offset.Y + forward * offset.Z;
            if (place.Z + 1 < m_zStart || place.Z >= m_zEnd)
                continue;
            switch (op.operationType)
            {
                case OpType.APPLY_BRUSH:
                    Vector4 colour = m_brush.BlendMode == ColorBlendMode.MULTIPLY ? m_brush.Colours[i] * op.aColor : m_brush.Colours[i];
                    AddSample(place, colour, op.threshold, op.colorBlendIntensity);
                    break;
                case OpType.REMOVE_BRUSH:
                    RemoveSample(place, op.threshold);
                    break;
                default:
                    AdjustSample(place, op.arrayPos);
                    break;
            }
        }
    }

    /// <summary>Colours what is there; fills empty corners that carry enough of the sample.</summary>
    private void AddSample(Vector3 place, Vector4 colour, float threshold, float blend)
    {
        Voxel solid = Voxel.Solid(colour.ToColour32());
        foreach (ref readonly Corner corner in Corners(place, stackalloc Corner[8]))
        {
            float weight = corner.Weight * blend;
            Voxel old = m_voxels[corner.Index];
            // Strokes pass over what they have just drawn most of the time.
            if (old == solid)
                continue;
            if (old.Active)
                Paint(corner.Index, corner.Point, colour, weight);
            else if (weight >= threshold)
                Set(corner.Index, corner.Point, solid);
        }
    }

    private void RemoveSample(Vector3 place, float threshold)
    {
        foreach (ref readonly Corner corner in Corners(place, stackalloc Corner[8]))
            if (corner.Weight >= threshold)
                Remove(corner.Index, corner.Point);
    }

    private void AdjustSample(Vector3 place, (int brightness, int saturation, int hue) change)
    {
        foreach (ref readonly Corner corner in Corners(place, stackalloc Corner[8]))
        {
            if (!m_voxels[corner.Index].Active)
                continue;
            Vector4 old = m_voxels[corner.Index].Color.ToVector();
            Paint(corner.Index, corner.Point, Adjusted(old, change), corner.Weight);
        }
    }

    private void AdjustAll((int brightness, int saturation, int hue) change)
    {
        Span<Voxel> voxels = m_voxels[(m_size.X * m_size.Y * m_zStart)..(m_size.X * m_size.Y * m_zEnd)];
        // Neighbours often share a colour.
        (Colour32 from, Colour32 to) = (default, Adjusted(default(Colour32).ToVector(), change).ToColour32());
        foreach (ref Voxel voxel in voxels)
        {
            if (voxel.State == VoxelState.Inactive)
                continue;
            if (voxel.Color != from)
                (from, to) = (voxel.Color, Adjusted(voxel.Color.ToVector(), change).ToColour32());
            voxel = voxel with { Color = to };
        }
        m_dirty.MarkAll();
    }

    private static Vector4 Adjusted(Vector4 colour, (int brightness, int saturation, int hue) change) =>
        ColourMath.Adjust(colour, change.brightness / 100f, change.saturation / 100f, change.hue / 360f);

    private readonly record struct Corner(int Index, (int x, int y, int z) Point, float Weight);

    /// <summary>The voxels around a place that lie in the slab and weigh anything.</summary>
    private ReadOnlySpan<Corner> Corners(Vector3 place, Span<Corner> into)
    {
        (int x, int y, int z) = ((int)place.X, (int)place.Y, (int)place.Z);
        (float fx, float fy, float fz) = (place.X - x, place.Y - y, place.Z - z);
        bool isInside = x >= 0 && x + 1 < m_size.X && y >= 0 && y + 1 < m_size.Y && z >= m_zStart && z + 1 < m_zEnd;
        int first = m_size.IndexOf(x, y, z), count = 0;
        for (int k = 0; k < 2; k++)
        {
            float wz = k == 0 ? 1 - fz : fz;
            for (int j = 0; j < 2 && wz != 0; j++)
            {
                float wy = wz * (j == 0 ? 1 - fy : fy);
                int row = first + m_size.X * (j + m_size.Y * k);
                for (int i = 0; i < 2 && wy != 0; i++)
                {
                    float weight = wy * (i == 0 ? 1 - fx : fx);
                    (int x, int y, int z) point = (x + i, y + j, z + k);
                    if (weight != 0 && (isInside || Holds(point)))
                        into[count++] = new Corner(row + i, point, weight);
                }
            }
        }
        return into[..count];
    }
}
