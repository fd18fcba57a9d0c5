/*
 * Recolours the slab's active voxels eight at a time, one to a vector lane, and finishes the
 * remainder singly through the same Repaint.
 */
using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

internal readonly ref partial struct VoxelSlab
{
    private void AdjustAll((int brightness, int saturation, int hue) change)
    {
        Span<Voxel> voxels = m_voxels[(m_size.X * m_size.Y * m_zStart)..(m_size.X * m_size.Y * m_zEnd)];
        for (; voxels.Length >= 8; voxels = voxels[8..])
        {
            Span<Voxel> v = voxels[..8];
            Repaint(v, Vector256.Create(
                v[0].Color.Packed, v[1].Color.Packed, v[2].Color.Packed, v[3].Color.Packed,
                v[4].Color.Packed, v[5].Color.Packed, v[6].Color.Packed, v[7].Color.Packed), change);
        }
        // At most seven are left, 3 of 11 for instance. The one colour fills all lanes, and
        // Repaint reads just lane 0.
        for (; voxels.Length > 0; voxels = voxels[1..])
            Repaint(voxels[..1], Vector256.Create(voxels[0].Color.Packed), change);
        m_dirty.MarkAll();
    }

    private static void Repaint(Span<Voxel> voxels, Vector256<uint> colours, (int brightness, int saturation, int hue) change)
    {
        colours = Adjusted(ColourLanes.From(colours), change).ToColours();
        // Inactive voxels keep their old colour, though their lanes were computed as well.
        for (int i = 0; i < voxels.Length; i++)
            if (voxels[i].State != VoxelState.Inactive)
                voxels[i] = voxels[i] with { Color = Colour32.Unpack(colours.GetElement(i)) };
    }

    /// <summary>
    /// Percent and degrees become parts of one: (50, -20, 90) gives 0.5, -0.2 and 0.25.
    /// </summary>
    private static ColourLanes Adjusted(in ColourLanes colours, (int brightness, int saturation, int hue) change) =>
        colours.Adjusted(change.brightness / 100f, change.saturation / 100f, change.hue / 360f);
}
