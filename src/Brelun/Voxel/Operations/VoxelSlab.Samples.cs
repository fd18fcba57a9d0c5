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
            if (m_voxels[corner.Index].Active)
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
        int count = 0;
        for (int n = 0; n < 8; n++)
        {
            float weight = ((n & 1) == 0 ? 1 - fx : fx) * ((n & 2) == 0 ? 1 - fy : fy) * ((n & 4) == 0 ? 1 - fz : fz);
            (int x, int y, int z) point = (x + (n & 1), y + (n >> 1 & 1), z + (n >> 2));
            if (weight != 0 && Holds(point))
                into[count++] = new Corner(IndexOf(point), point, weight);
        }
        return into[..count];
    }
}
