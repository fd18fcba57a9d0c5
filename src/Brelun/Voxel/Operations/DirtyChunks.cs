namespace Brelun.VoxelEngine;

/// <summary>
/// Which chunks look different after voxels changed. A voxel also shapes the border of its neighbours, those across
/// an edge or corner included. Several threads may mark at once.
/// </summary>
public sealed class DirtyChunks
{
    private readonly byte[] m_isDirty;
    private readonly Axis m_x, m_y, m_z;

    /// <param name="reachDown">How far a voxel reaches into chunks below it: 1, or 2 where normals are averaged.</param>
    public DirtyChunks(VoxelGrid size, VoxelGrid chunkSize, int reachDown = 1)
    {
        m_x = new Axis(size.X, chunkSize.X, reachDown);
        m_y = new Axis(size.Y, chunkSize.Y, reachDown);
        m_z = new Axis(size.Z, chunkSize.Z, reachDown);
        m_isDirty = new byte[m_x.Chunks * m_y.Chunks * m_z.Chunks];
    }

    public bool this[int i, int j, int k] => m_isDirty[i + m_x.Chunks * (j + m_y.Chunks * k)] != 0;

    public bool Any => m_isDirty.AsSpan().ContainsAnyExcept((byte)0);

    /// <summary>Both belong to the same model.</summary>
    public void Add(DirtyChunks other)
    {
        for (int i = 0; i < m_isDirty.Length; i++)
            m_isDirty[i] |= other.m_isDirty[i];
    }

    public void MarkAll() => m_isDirty.AsSpan().Fill(1);

    /// <summary>Coordinates are trusted.</summary>
    public void Mark(int x, int y, int z)
    {
        (int x0, int x1) = (m_x.First[x], m_x.Last[x]);
        (int y0, int y1) = (m_y.First[y], m_y.Last[y]);
        (int z0, int z1) = (m_z.First[z], m_z.Last[z]);
        if (x0 == x1 && y0 == y1 && z0 == z1)
            m_isDirty[x0 + m_x.Chunks * (y0 + m_y.Chunks * z0)] = 1;
        else
            MarkChunks(x0, x1, y0, y1, z0, z1);
    }

    /// <summary>Both corners belong to the box and lie inside the model.</summary>
    public void MarkBox(int x0, int y0, int z0, int x1, int y1, int z1) =>
        MarkChunks(m_x.First[x0], m_x.Last[x1], m_y.First[y0], m_y.Last[y1], m_z.First[z0], m_z.Last[z1]);

    private void MarkChunks(int x0, int x1, int y0, int y1, int z0, int z1)
    {
        for (int k = z0; k <= z1; k++)
            for (int j = y0; j <= y1; j++)
                m_isDirty.AsSpan(x0 + m_x.Chunks * (j + m_y.Chunks * k), x1 - x0 + 1).Fill(1);
    }

    /// <summary>The first and last chunk that a voxel at each coordinate belongs to or borders on.</summary>
    private readonly struct Axis
    {
        internal readonly int[] First, Last;
        internal readonly int Chunks;

        internal Axis(int size, int chunkSize, int reachDown)
        {
            Chunks = (size + chunkSize - 1) / chunkSize;
            (First, Last) = (new int[size], new int[size]);
            for (int i = 0; i < size; i++)
                (First[i], Last[i]) = (Math.Max(i - reachDown, 0) / chunkSize, Math.Min(i + 1, size - 1) / chunkSize);
        }
    }
}
