/*
 * Edits mark chunks, and UpdateChunks turns the marks into one round of mesh jobs. It copies the
 * voxels, takes over and clears the marks, sets the count of pending chunks and starts a job for
 * each. Every chunk reports to OnChunkFinished, and the last report ends the round: status,
 * colliders, flat image and word to the volume. Marks made meanwhile belong to a later round. An
 * immediate update forces running jobs to their end on the spot.
 */
namespace Brelun.VoxelEngine;

/// <summary>The grid of chunks. Only marked ones are meshed anew, from a copy of the voxels, while edits go on.</summary>
public partial class Frame
{
    private const float k_longestMeshing = 60;

    private VoxelGrid m_chunkSize = new(16, 16, 16);
    private VoxelGrid m_grid;
    private Chunk[]? m_chunks;
    /// <summary>
    /// Null means that nothing is marked; the set is made on first use through Marks.
    /// </summary>
    private DirtyChunks? m_marks;
    private Voxel[]? m_voxelMeshingBuffer;
    private int m_chunksPendingCount;
    private float m_debugPendingTimeout;

    /// <summary>
    /// Looked up by name on each use, so the frame's object must keep a child called "Chunks".
    /// </summary>
    private SceneObject ChunkContainer => SceneObject.FindChild("Chunks")!;

    public int GetTriangleCount() => m_chunks?.Sum(chunk => chunk.GetTriangleCount()) ?? 0;

    /// <summary>The mesh of the first chunk, which for small models is the only one.</summary>
    public Mesh? GetMeshFromChunks() => m_chunks?[0].GetMesh();

    /// <summary>
    /// Builds the grid anew. Operations and jobs are ended first, because destroyed chunks no
    /// longer report. With onlyAllocate the chunks stay without meshes until the caller marks and
    /// updates them.
    /// </summary>
    public void CreateChunks(bool onlyAllocate)
    {
        if (!m_hasSize || m_isAsleep)
            return;
        FinishCurrentOperations();
        ForceCompleteAllChunks();
        DestroyColliders(destroyMeshColliders: true, destroyBasicColliders: true);
        DestroyAllChunks();
        // Kept as a copy, so that marks and jobs go by the size this grid was cut with until the
        // next call.
        m_chunkSize = ParentVolume.ChunkSize;
        m_grid = Size.CutInto(m_chunkSize);
        m_chunks = new Chunk[m_grid.Count];
        for (int i = 0; i < m_chunks.Length; i++)
            m_chunks[i] = new Chunk(this, PositionOf(i), ChunkContainer);
        SetCollisionLayer(ParentVolume.ChunkLayer);
        EvaluateCollisionMode();
        if (!onlyAllocate)
            UpdateAllChunks(immediate: true);
    }

    /// <summary>
    /// Counts x fastest, then y, then z. In a grid of 3 x 2 x 2, chunk 10 gives 10 % 3 = 1, 10 / 3
    /// % 2 = 1 and 10 / 6 = 1.
    /// </summary>
    private VoxelPoint PositionOf(int chunk) =>
        new(chunk % m_grid.X, chunk / m_grid.X % m_grid.Y, chunk / (m_grid.X * m_grid.Y));

    /// <summary>
    /// Drops the marks too, so whoever wants the next chunks meshed has to mark them after this
    /// call.
    /// </summary>
    public void DestroyAllChunks()
    {
        foreach (Chunk chunk in m_chunks ?? [])
            chunk.AboutToBeDestroyed();
        m_chunks = null;
        ClearChunkUpdateList();
    }

    /// <summary>Takes the meshes away; the voxels stay.</summary>
    public void ClearAllChunks()
    {
        // Without its own block the frame can't take an incoming one for known, so
        // FromCompressedByteArray decodes it even if it is the same.
        m_ownBlock = null;
        if (Status == FrameStatus.ProcessingChunks)
            ForceComplete();
        ClearChunkUpdateList();
        foreach (Chunk chunk in m_chunks ?? [])
            chunk.ClearMesh();
    }

    public void UpdateAllChunks(bool immediate)
    {
        if (!m_hasData || !m_hasSize)
            return;
        Marks.MarkAll();
        UpdateChunks(immediate);
    }

    /// <summary>Begins to mesh the marked chunks. While others are meshed the marks wait.</summary>
    public void UpdateChunks(bool immediate)
    {
        // The marks stay in these cases. A decoding that is under way marks all chunks and updates
        // them itself when it ends.
        if (!HasMarkedChunks || !m_hasSize || m_isAsleep || m_decompressFramesTask is not null)
            return;
        if (m_chunks is null)
        {
            CreateChunks(onlyAllocate: true);
            // Needed again, since CreateChunks has just dropped the marks.
            Marks.MarkAll();
        }
        if (Status == FrameStatus.ProcessingChunks)
        {
            if (!immediate)
                return;
            ForceCompleteAllChunks();
        }
        // Has to follow the forced end above, which may have hidden the chunks behind a flat
        // image.
        EnsureNoImagePresentAndChunksVisible();
        TakeSnapshot();
        // The list is fixed before the marks are cleared, and both happen before the jobs start,
        // so edits from here on make fresh marks.
        Chunk[] marked = [.. m_chunks!.Where(chunk => Marks[chunk.Id.X, chunk.Id.Y, chunk.Id.Z])];
        ClearChunkUpdateList();
        Status = FrameStatus.ProcessingChunks;
        // Set before the first job starts, because each report counts this down and the one that
        // reaches zero ends the round.
        m_chunksPendingCount = marked.Length;
        m_debugPendingTimeout = k_longestMeshing;
        ParentVolume.FrameIsProcessing(this);
        foreach (Chunk chunk in marked)
            chunk.GenerateMeshWithJobSystem(NewMeshJob(chunk));
        if (immediate)
            ForceCompleteAllChunks();
    }

    /// <summary>Copies the voxels for those who mesh them. The copy is kept between strokes, so that a stroke allocates nothing.</summary>
    private void TakeSnapshot()
    {
        // The preview, if there is one, goes before the stored voxels, so the meshes show a stroke
        // before it is applied.
        Voxel[] voxels = m_voxelPreviewArray ?? ReadVoxels()!;
        // Whoever writes to these takes a copy.
        if (m_packed is not null && !m_beingEdited && !IsUsingPreviewBuffer)
        {
            m_voxelMeshingBuffer = voxels;
            return;
        }
        // The buffer is only replaced when too small and may be longer than the model. It can
        // start uninitialised, as the copy below fills all of the first Size.Count voxels.
        if (m_voxelMeshingBuffer is null || m_voxelMeshingBuffer.Length < Size.Count)
            m_voxelMeshingBuffer = GC.AllocateUninitializedArray<Voxel>(Size.Count);
        voxels.AsSpan(0, Size.Count).CopyTo(m_voxelMeshingBuffer);
    }

    /// <summary>Makes empty memory for a copy of all voxels on a worker, since new memory is slow when it is first written to.</summary>
    private protected void PrepareCopy(Action<Voxel[]> take)
    {
        // Read before the worker starts. The model may have another size when the memory arrives,
        // so takers have to check its length.
        int length = Size.Count;
        World.Background.Run(this, () =>
        {
            Voxel[] fresh = GC.AllocateUninitializedArray<Voxel>(length);
            Array.Clear(fresh);
            return fresh;
        }, take);
    }

    private GenMeshJob NewMeshJob(Chunk chunk)
    {
        VoxelPoint first = chunk.First;
        // Chunks at the far sides may be cut short: where the model is 26 long and the chunk of 12
        // starts at 24, its size is min(26 - 24, 12) = 2.
        return new GenMeshJob
        {
            Voxels = m_voxelMeshingBuffer!,
            ModelSize = Size,
            Offset = first,
            Size = new VoxelGrid(
                Math.Min(Size.X - first.X, m_chunkSize.X), Math.Min(Size.Y - first.Y, m_chunkSize.Y), Math.Min(Size.Z - first.Z, m_chunkSize.Z)),
            VoxelSize = ParentVolume.VoxelSize,
            OverlapAmount = ParentVolume.OverlapAmount,
            SelfShadeIntensity = ParentVolume.SelfShadingIntensity,
            Mode = ParentVolume.MeshingMode,
            Pot = ParentVolume.IsDrawnHere ? null : World.Service<VoxelMemory>().Pot,
        };
    }

    private void ForceCompleteAllChunks()
    {
        foreach (Chunk chunk in m_chunks ?? [])
            chunk.ForceMeshJobComplete();
    }

    internal void OnChunkFinished()
    {
        if (--m_chunksPendingCount > 0)
            return;
        // Outside editing the buffer may be the stored array itself or a copy as large as the
        // model, so it isn't held on to.
        if (!m_beingEdited)
            m_voxelMeshingBuffer = null;
        Status = FrameStatus.Ready;
        // Basic colliders were skipped while chunks were pending, so the mode is evaluated again
        // now.
        EvaluateCollisionMode();
        if (m_is2DImage && !m_beingEdited)
            GenerateImageAndHideChunks();
        LetGoOfVoxels();
        ParentVolume.FrameIsReady(this);
    }

    private void WatchMeshing()
    {
        m_debugPendingTimeout -= World.Clock.Delta;
        if (m_debugPendingTimeout >= 0)
            return;
        Log.Error("Why are we still in processing chunks state?, it's been a whole minute");
        // Starts the wait anew, so that the error comes once a minute and not on every call. The
        // jobs are left running.
        m_debugPendingTimeout = k_longestMeshing;
    }

    /// <summary>New marks for the chunks of this frame. Averaged normals also take in the voxel after next.</summary>
    private DirtyChunks NewDirtyChunks() => new(Size, m_chunkSize, ParentVolume.MeshingMode == MeshingMode.Smooth ? 2 : 1);

    private DirtyChunks Marks => m_marks ??= NewDirtyChunks();

    /// <summary>
    /// Asks the field, because reading Marks would create a set and make the answer true.
    /// </summary>
    private bool HasMarkedChunks => m_marks is not null;

    private void ClearChunkUpdateList() => m_marks = null;

    /// <summary>
    /// Both corners belong to the box. They may lie outside the model and are clamped: with Size.X
    /// 15, x from -1 to 16 becomes 0 to 14.
    /// </summary>
    private void MarkChunksAround(int x0, int y0, int z0, int x1, int y1, int z1) => Marks.MarkBox(
        Math.Max(x0, 0), Math.Max(y0, 0), Math.Max(z0, 0),
        Math.Min(x1, Size.X - 1), Math.Min(y1, Size.Y - 1), Math.Min(z1, Size.Z - 1));

    public virtual void SetBeingEdited(bool isEdited)
    {
        bool ends = m_beingEdited && !isEdited;
        m_beingEdited = isEdited;
        if (isEdited)
        {
            EnsureNoImagePresentAndChunksVisible();
            EvaluateCollisionMode();
            // The memory arrives later: it is taken only if editing still goes on and TakeSnapshot
            // hasn't made a buffer by then.
            PrepareCopy(copy => m_voxelMeshingBuffer ??= m_beingEdited ? copy : null);
        }
        // Colliders and flat pictures, which editors do without, come back with the meshes.
        if (!ends)
            return;
        m_sparePreview = null;
        // m_beingEdited is already false here, so OnChunkFinished brings back colliders and image
        // at the end of this round.
        UpdateAllChunks(immediate: false);
    }

    public void UpdateMaterial()
    {
        foreach (Chunk chunk in m_chunks ?? [])
            chunk.UpdateChunkMaterial();
        // The flat image still shows the old material and has to be made again.
        if (m_image.IsAlive())
            GenerateImageAndHideChunks();
    }
}
