namespace Brelun.VoxelEngine;

/// <summary>
/// Which chunks look different after voxels changed. A voxel also shapes the border of its neighbours, those across
/// an edge or corner included.
/// </summary>
[AnyThread]
public sealed class DirtyChunks
{
    private readonly byte[] m_isDirty;
    private readonly VoxelGrid m_chunks;
    private readonly Axis m_x, m_y, m_z;

    /// <param name="reachDown">How far a voxel reaches into chunks below it: 1, or 2 where normals are averaged.</param>
    public DirtyChunks(VoxelGrid size, VoxelGrid chunkSize, int reachDown = 1)
    {
        m_x = new Axis(size.X, chunkSize.X, reachDown);
        m_y = new Axis(size.Y, chunkSize.Y, reachDown);
        m_z = new Axis(size.Z, chunkSize.Z, reachDown);
        m_chunks = size.CutInto(chunkSize);
        m_isDirty = new byte[m_chunks.Count];
    }

    public bool this[int i, int j, int k] => m_isDirty[m_chunks.IndexOf(i, j, k)] != 0;

    public bool Any => m_isDirty.AsSpan().ContainsAnyExcept((byte)0);

    /// <summary>Adds the chunks that another one has marked. Both belong to the same model.</summary>
    public void Add(DirtyChunks other)
    {
        for (int i = 0; i < m_isDirty.Length; i++)
            m_isDirty[i] |= other.m_isDirty[i];
    }

    public void MarkAll() => m_isDirty.AsSpan().Fill(1);

    /// <summary>Coordinates are trusted.</summary>
    public void Mark(int x, int y, int z) => MarkBox(x, y, z, x, y, z);

    /// <summary>Marks the chunks of a box. Both corners belong to it and lie inside the model.</summary>
    public void MarkBox(int x0, int y0, int z0, int x1, int y1, int z1)
    {
        (int firstX, int lastX, int lastY, int lastZ) = (m_x.First[x0], m_x.Last[x1], m_y.Last[y1], m_z.Last[z1]);
        for (int k = m_z.First[z0]; k <= lastZ; k++)
            for (int j = m_y.First[y0]; j <= lastY; j++)
                for (int i = firstX; i <= lastX; i++)
                {
                    // Writing again would only take the memory from the other threads.
                    ref byte mark = ref m_isDirty[m_chunks.IndexOf(i, j, k)];
                    if (mark == 0)
                        mark = 1;
                }
    }

    /// <summary>The first and last chunk that a voxel at each coordinate belongs to or borders on.</summary>
    private readonly struct Axis
    {
        internal readonly int[] First, Last;

        internal Axis(int size, int chunkSize, int reachDown)
        {
            (First, Last) = (new int[size], new int[size]);
            for (int i = 0; i < size; i++)
                (First[i], Last[i]) = (Math.Max(i - reachDown, 0) / chunkSize, Math.Min(i + 1, size - 1) / chunkSize);
        }
    }
}
