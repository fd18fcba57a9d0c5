using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>Goes through the cells of a model that a ray passes, from near to far. All of it in voxels.</summary>
internal struct VoxelWalk
{
    private readonly Vector3 m_direction;
    private readonly VoxelGrid m_size;
    private readonly float m_start, m_end;

    /// <summary>Places on the ray where it crosses into the next cell along each axis.</summary>
    private Vector3 m_next;

    private Vector3 m_cell;
    private bool m_hasBegun;

    /// <param name="direction">Of any length: distances are multiples of it.</param>
    internal VoxelWalk(Vector3 origin, Vector3 direction, VoxelGrid size)
    {
        (m_direction, m_size, m_start, m_end) = (direction, size, 0, float.MaxValue);
        int entryAxis = -1;
        for (int axis = 0; axis < 3; axis++)
        {
            float length = size.ToVector()[axis];
            if (MathF.Abs(direction[axis]) < 1e-9f)
            {
                if (origin[axis] < 0 || origin[axis] >= length)
                    m_end = -1;
                continue;
            }
            float first = -origin[axis] / direction[axis], second = (length - origin[axis]) / direction[axis];
            if (MathF.Min(first, second) > m_start)
                (m_start, entryAxis) = (MathF.Min(first, second), axis);
            m_end = MathF.Min(m_end, MathF.Max(first, second));
        }
        Vector3 entry = origin + direction * m_start, cell = default, next = default;
        for (int axis = 0; axis < 3; axis++)
        {
            // Rounding must not put the first cell outside.
            float last = size.ToVector()[axis] - 1;
            float at = axis == entryAxis ? direction[axis] > 0 ? 0 : last : Math.Clamp(MathF.Floor(entry[axis]), 0, last);
            cell = cell.With(axis, at);
            next = next.With(axis, MathF.Abs(direction[axis]) < 1e-9f ? float.MaxValue : (at + (direction[axis] > 0 ? 1 : 0) - origin[axis]) / direction[axis]);
        }
        (m_cell, m_next, Distance) = (cell, next, m_start);
        if (entryAxis >= 0)
            Normal = Axes.Along(entryAxis, -MathF.Sign(direction[entryAxis]));
    }

    /// <summary>Where the ray comes into the present cell.</summary>
    internal float Distance { get; private set; }

    /// <summary>Direction of the face that it comes through; none where it began.</summary>
    internal Vector3 Normal { get; private set; }

    internal readonly VoxelPoint Cell => new(m_cell);

    internal readonly int Index => m_size.IndexOf((int)m_cell.X, (int)m_cell.Y, (int)m_cell.Z);

    /// <summary>Goes on to the next voxel. False at the end: distance and normal then tell where the ray leaves the model.</summary>
    internal bool MoveNext()
    {
        if (!m_hasBegun)
        {
            m_hasBegun = true;
            return m_start < m_end;
        }
        int axis = m_next.X <= m_next.Y && m_next.X <= m_next.Z ? 0 : m_next.Y <= m_next.Z ? 1 : 2;
        float step = MathF.Sign(m_direction[axis]);
        Distance = m_next[axis];
        Normal = Axes.Along(axis, -step);
        m_cell += Axes.Along(axis, step);
        m_next += Axes.Along(axis, step / m_direction[axis]);
        return m_cell[axis] >= 0 && m_cell[axis] < m_size.ToVector()[axis];
    }
}
