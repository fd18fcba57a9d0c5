namespace Brelun.VoxelEngine;

/// <summary>The lines through the points of a grid, along its three axes. They are numbered: first those along x, then y, then z.</summary>
/// <param name="Start">The first point.</param>
/// <param name="Step">From point to point.</param>
internal readonly record struct ScanLines(Vector3 Start, Vector3 Step, VoxelGrid Points)
{
    private int AlongX => Points.Y * Points.Z;
    private int AlongY => Points.X * Points.Z;

    internal int Count => AlongX + AlongY + Points.X * Points.Y;

    internal float LengthAlong(int axis) => Points.ToVector()[axis] * Step[axis];

    internal (Vector3 Start, Vector3 Direction, float Step, float Length) this[int line]
    {
        get
        {
            (int axis, Vector3 offset, Vector3 direction) =
                line < AlongX ? (0, new Vector3(0, line % Points.Y, line / Points.Y), Vector3.UnitX)
                : (line -= AlongX) < AlongY ? (1, new Vector3(line % Points.X, 0, line / Points.X), Vector3.UnitY)
                : (2, new Vector3((line -= AlongY) % Points.X, line / Points.X, 0), Vector3.UnitZ);
            return (Start + offset * Step, direction, Step[axis], LengthAlong(axis));
        }
    }

    /// <summary>The line along an axis that runs through a point.</summary>
    internal int Through(int x, int y, int z, int axis) => axis switch
    {
        0 => y + z * Points.Y,
        1 => AlongX + x + z * Points.X,
        _ => AlongX + AlongY + x + y * Points.X,
    };
}
