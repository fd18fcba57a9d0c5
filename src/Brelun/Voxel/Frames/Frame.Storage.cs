namespace Brelun.VoxelEngine;

public partial class Frame
{
    /// <summary>The voxels, only there while somebody needs them, or after they were changed. <see cref="VoxelArray"/> makes them.</summary>
    private Voxel[]? m_voxels;

    /// <summary>The block that holds just these voxels. Without one, voxels that aren't there are empty.</summary>
    private byte[]? m_packed;

    private bool m_hasSize;

    /// <summary>What jobs and other readers work on: the preview while there is one.</summary>
    internal Voxel[]? GetActiveVoxelArray() => m_voxelPreviewArray ?? VoxelArray;

    /// <summary>The voxels, for whoever may also write to them.</summary>
    internal Voxel[]? VoxelArray
    {
        get
        {
            if (m_packed is null)
                return ReadVoxels();
            Voxel[] voxels = ReadVoxels()!;
            m_packed = null;
            // Meshes are being made of them.
            return m_voxels = voxels == m_voxelMeshingBuffer ? [.. voxels] : voxels;
        }
    }

    public long GetMemoryUse() => m_hasSize ? (long)Size.Count * System.Runtime.CompilerServices.Unsafe.SizeOf<Voxel>() : 0;

    private Voxel[]? ReadVoxels() => m_voxels ?? (m_hasSize ? m_voxels = Unpack() : null);

    private Voxel[] Unpack()
    {
        try
        {
            return m_packed is null ? new Voxel[Size.Count] : FrameBlob.Decompress(m_packed, Size, m_serializationFormat);
        }
        catch (InvalidDataException e)
        {
            Log.Error("A voxel frame can't be read", e);
            return new Voxel[Size.Count];
        }
    }

    /// <summary>Frees the voxels if a block holds them, too, and nobody works on them.</summary>
    private void LetGoOfVoxels()
    {
        if (m_packed is not null && !m_beingEdited && !IsUsingPreviewBuffer && !HasOperationsLeft)
            m_voxels = null;
    }

    /// <summary>Whether anything is to be seen, once all edits are applied.</summary>
    public bool HasVoxels()
    {
        ApplyAllPendingOperations();
        return Array.Exists(ReadVoxels() ?? [], voxel => voxel.Active);
    }

    /// <summary>Whether it has voxels, as <see cref="HasVoxels"/> says, or edits that wait and will bring some.</summary>
    internal bool MayHaveVoxels => HasOperationsLeft || HasVoxels();

    /// <summary>What the voxels hold then is left to the caller, unless cleared.</summary>
    internal void Resize(VoxelGrid size, bool clearMemory)
    {
        ForgetDecoding();
        FinishCurrentOperations();
        ForceCompleteAllChunks();
        // Chunks and marks belong to a size.
        if (size != Size)
        {
            DestroyAllChunks();
            m_packed = null;
        }
        Size = size;
        AllocVoxelArray(clearMemory);
    }

    /// <summary>Lets go of voxels that no longer fit the size. New memory comes only when something is in it.</summary>
    private void AllocVoxelArray(bool clearMemory)
    {
        int needed = Size.Count;
        bool fits = m_voxels is { } old && (ParentVolume.GetMinimizeMemoryReallocation() ? old.Length >= needed : old.Length == needed);
        if (clearMemory || !fits)
            m_voxels = null;
        if (clearMemory)
            m_packed = null;
        (m_hasSize, m_isAsleep) = (true, false);
        (m_voxelMeshingBuffer, m_voxelPreviewArray, m_ownBlock) = (null, null, null);
        EndAdjusting();
    }

    /// <summary>Takes the array over and shows it at once; a preview is dropped.</summary>
    private protected void ReplaceVoxels(Voxel[] voxels)
    {
        StopUsingPreviewBuffer();
        (m_voxels, m_packed) = (voxels, null);
        EndAdjusting();
        NoteChanged();
        UpdateAllChunks(immediate: true);
    }

    /// <summary>Makes the frame anew: empty, or with the voxels of another one.</summary>
    internal void GenerateNewFrame(VoxelGrid size, Frame? source)
    {
        Resize(size, clearMemory: true);
        if (source is null)
            return;
        m_packed = source.m_packed;
        if (m_packed is null)
            m_voxels = source.m_voxels?[..Size.Count];
        CreateChunks(onlyAllocate: false);
    }

    public void GenerateBasic(FillMode fillMode)
    {
        Resize(Size, clearMemory: true);
        Voxel empty = new(VoxelState.Inactive, new Colour32(0, 0, 0)), white = Voxel.Solid(Colour32.White);
        Voxel[] voxels = VoxelArray!;
        Array.Fill(voxels, fillMode == FillMode.AllVoxels ? white : empty);
        if (fillMode == FillMode.BaseOnly)
            for (int z = 0; z < Size.Z; z++)
                voxels.AsSpan(Size.IndexOf(0, 0, z), Size.X).Fill(white);
        NoteChanged();
    }

    /// <summary>Makes hidden voxels solid.</summary>
    internal void Rebuild()
    {
        foreach (ref Voxel voxel in VoxelArray.AsSpan())
            if (voxel.State == VoxelState.Hidden)
                voxel = voxel with { State = VoxelState.Active };
        NoteChanged();
        Marks.MarkAll();
    }

    public Voxel? GetVoxelAtArrayPosition(int x, int y, int z) =>
        ReadVoxels() is { } voxels && Size.Contains(x, y, z) ? voxels[Size.IndexOf(x, y, z)] : null;

    public bool GetVoxelExistsAtArrayPosition(int x, int y, int z) => GetVoxelAtArrayPosition(x, y, z) is { Active: true };

    public Voxel? GetVoxelAtWorldPosition(Vector3 point)
    {
        VoxelPoint at = GetVoxelArrayPosition(point);
        return GetVoxelAtArrayPosition(at.X, at.Y, at.Z);
    }

    /// <summary>The mixed colour of the solid voxels around a point between voxels.</summary>
    public Voxel? SampleVoxelsFromFloatArrayPosition(float x, float y, float z)
    {
        (int ix, int iy, int iz) = ((int)x, (int)y, (int)z);
        Vector3 fraction = new(x - ix, y - iy, z - iz);
        (Vector4 sum, float weights) = (default, 0);
        for (int i = 0; i < 8; i++)
        {
            (int dx, int dy, int dz) = (i & 1, i >> 1 & 1, i >> 2);
            if (GetVoxelAtArrayPosition(ix + dx, iy + dy, iz + dz) is not { Active: true } voxel)
                continue;
            float weight = (dx == 0 ? 1 - fraction.X : fraction.X) * (dy == 0 ? 1 - fraction.Y : fraction.Y) * (dz == 0 ? 1 - fraction.Z : fraction.Z);
            sum += voxel.Color.ToVector() * weight;
            weights += weight;
        }
        if (!(weights > 0))
            return null;
        sum /= weights;
        sum.W = 1;
        return Voxel.Solid(sum.ToColour32());
    }

    /// <summary>Writes into the preview while there is one.</summary>
    public void SetVoxelAtArrayPosition(int x, int y, int z, Voxel voxel)
    {
        if (GetActiveVoxelArray() is not { } voxels || !Size.Contains(x, y, z))
            return;
        m_hasData = true;
        voxels[Size.IndexOf(x, y, z)] = voxel;
        if (!IsUsingPreviewBuffer)
            NoteChanged();
        MarkChunksAround(x, y, z, x, y, z);
    }

    /// <summary>The cell that holds a world point; it may lie outside of the model.</summary>
    public Vector3 GetVoxelPosition(Vector3 point)
    {
        Vector3 local = Transform.ToLocalPoint(point) / ParentVolume.VoxelSize;
        return new Vector3(MathF.Floor(local.X), MathF.Floor(local.Y), MathF.Floor(local.Z));
    }

    public VoxelPoint GetVoxelArrayPosition(Vector3 point) => new(GetVoxelPosition(point));

    /// <summary>The centre of a voxel in the world.</summary>
    public Vector3 GetVoxelWorldPosition(int x, int y, int z) =>
        Transform.ToWorldPoint(new Vector3(x + 0.5f, y + 0.5f, z + 0.5f) * ParentVolume.VoxelSize);

    public void UpdatePivot() => Transform.LocalPosition = -ParentVolume.Pivot;
}
