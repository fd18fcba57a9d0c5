/*
 * Adds, paints or removes the voxels of a box or a ball. ChangeBox and ChangeSphere clip the shape
 * to the slab's layers and the model's rows, and hand each row along x to ChangeRow. That one
 * clips x itself, changes the voxels and marks the stretch it touched.
 */
using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.VoxelEngine;

internal readonly ref partial struct VoxelSlab
{
    /// <summary>
    /// Both corners are included, and the one in arrayPosFloat must be the lower: x from 5 to 3
    /// changes nothing.
    /// </summary>
    private void ChangeBox(in PendingVoxelOperation op)
    {
        (int x0, int y0, int z0) = ((int)op.arrayPosFloat.X, (int)op.arrayPosFloat.Y, (int)op.arrayPosFloat.Z);
        (int x1, int y1, int z1) = op.arrayPos;
        Change kind = op.operationType switch { OpType.ADD_BOX => Change.Add, OpType.PAINT_BOX => Change.Paint, _ => Change.Remove };
        Colour32 colour = op.aColor.ToColour32();
        for (int z = Math.Max(z0, m_zStart); z <= Math.Min(z1, m_zEnd - 1); z++)
            for (int y = Math.Max(y0, 0); y <= Math.Min(y1, m_size.Y - 1); y++)
                ChangeRow(kind, x0, x1, y, z, colour);
    }

    private void ChangeSphere(in PendingVoxelOperation op)
    {
        (int x, int y, int z) centre = op.arrayPos;
        float radius = op.threshold;
        // Turns away NaN along with negative radii; a radius of 0 still changes the centre.
        if (!(radius >= 0))
            return;
        Change kind = op.operationType switch { OpType.ADD_SPHERE => Change.Add, OpType.PAINT_SPHERE => Change.Paint, _ => Change.Remove };
        Colour32 colour = op.aColor.ToColour32();
        // Bounded before the cast to int, yet long enough to reach any voxel of the model.
        int reach = (int)MathF.Min(radius, m_size.X + m_size.Y + m_size.Z + MathF.Abs(centre.x) + MathF.Abs(centre.y) + MathF.Abs(centre.z));
        for (int z = Math.Max(centre.z - reach, m_zStart); z <= Math.Min(centre.z + reach, m_zEnd - 1); z++)
            for (int y = Math.Max(centre.y - reach, 0); y <= Math.Min(centre.y + reach, m_size.Y - 1); y++)
            {
                // What is left for x: radius 2.5, one layer and one row off, gives 6.25 - 1 - 1 =
                // 4.25, so half is 2.
                float rest = radius * radius - (float)(z - centre.z) * (z - centre.z) - (float)(y - centre.y) * (y - centre.y);
                if (rest < 0)
                    continue;
                int half = (int)MathF.Sqrt(rest);
                ChangeRow(kind, centre.x - half, centre.x + half, y, z, colour);
            }
    }

    private enum Change { Add, Paint, Remove }

    /// <summary>Changes one row along x; y and z are trusted.</summary>
    private void ChangeRow(Change kind, int x0, int x1, int y, int z, Colour32 colour)
    {
        x0 = Math.Max(x0, 0);
        x1 = Math.Min(x1, m_size.X - 1);
        if (x0 > x1)
            return;
        Span<Voxel> row = m_voxels.Slice(m_size.IndexOf(x0, y, z), x1 - x0 + 1);
        (int first, int last) = (-1, -1);
        for (int i = 0; i < row.Length; i++)
        {
            // Add skips active voxels; Paint and Remove skip inactive ones.
            if (row[i].Active == (kind == Change.Add))
                continue;
            row[i] = kind == Change.Remove ? row[i] with { State = VoxelState.Inactive } : Voxel.Solid(colour);
            if (first < 0)
                first = i;
            last = i;
        }
        // Offsets count from the clipped x0: with x0 = 4, changes at 2 and 5 mark 6 to 9.
        if (first >= 0)
            m_dirty.MarkBox(x0 + first, y, z, x0 + last, y, z);
    }
}
