/*
 * Adjusts the colours under a brush in two steps: Stamp calls Cover for each brush voxel near the
 * slab, then EndPress once. Cover adds up weights in the stroke's Covered, and EndPress recolours
 * the voxels whose change beats Strongest, up to eight at a time through AdjustLanes. Whether a
 * voxel is recoloured or passed over, its Covered goes back to zero for the next press.
 */
using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

internal readonly ref partial struct VoxelSlab
{
    private void Cover(Vector3 place, List<int> covered)
    {
        Cell cell = CellAround(place);
        for (int rest = cell.Lanes; rest != 0; rest &= rest - 1)
        {
            int lane = BitOperations.TrailingZeroCount(rest), index = cell.First + StepTo(lane);
            // Just outside of the model, weights are less than nothing.
            float weight = Scalar.Clamp01(cell.Weights[lane]);
            if (weight == 0 || !m_voxels[index].Active)
                continue;
            ref float part = ref m_stroke!.Covered[index];
            // Zero means not yet met in this press, so a voxel enters the list once even if
            // several brush voxels cover it.
            if (part == 0)
                covered.Add(index);
            part += weight;
        }
    }

    private void EndPress(List<int> covered, (int brightness, int saturation, int hue) change)
    {
        float strength = Math.Abs(change.brightness - 100) + Math.Abs(change.saturation - 100) + Math.Abs(change.hue);
        Span<int> lanes = stackalloc int[8];
        int count = 0;
        foreach (int index in covered)
        {
            ref float part = ref m_stroke!.Covered[index];
            part = MathF.Min(part, 1);
            // A brightness of 120 alone has a strength of 20. Half covered, a voxel gets 10; a
            // later press at 0.4 gives 8 and is skipped, while one at 1 gives 20 and is worked out
            // again from the colour before the stroke.
            if (part * strength <= m_stroke.Strongest[index])
            {
                part = 0;
                continue;
            }
            m_stroke.Strongest[index] = part * strength;
            lanes[count++] = index;
            if (count == lanes.Length)
                AdjustLanes(lanes, change);
            count %= lanes.Length;
        }
        AdjustLanes(lanes[..count], change);
        covered.Clear();
    }

    private void AdjustLanes(ReadOnlySpan<int> indices, (int brightness, int saturation, int hue) change)
    {
        Span<uint> before = stackalloc uint[Vector256<uint>.Count];
        Span<float> parts = stackalloc float[Vector256<float>.Count];
        for (int i = 0; i < indices.Length; i++)
        {
            before[i] = m_stroke!.Before[indices[i]].Color.Packed;
            parts[i] = m_stroke.Covered[indices[i]];
            m_stroke.Covered[indices[i]] = 0;
        }
        ColourLanes colours = ColourLanes.From(Vector256.Create(before));
        Vector256<uint> after = colours.Towards(Adjusted(colours, change), Vector256.Create(parts)).ToColours();
        for (int i = 0; i < indices.Length; i++)
        {
            // Turns the index back into coordinates: in a model 10 wide and 5 high, 137 is x 7 in
            // row 13, thus y 3 and z 2.
            int index = indices[i], row = index / m_size.X;
            Set(index, (index % m_size.X, row % m_size.Y, row / m_size.Y), Voxel.Solid(Colour32.Unpack(after.GetElement(i))));
        }
    }
}
