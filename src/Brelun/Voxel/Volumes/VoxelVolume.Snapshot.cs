/*
 * Turns the model into a SerializedVoxelVolume and loads it from one. Snapshot joins the present
 * settings with frames that are already compressed. LoadFromSerializedVolume converts the record,
 * checks its measures, reserves memory, lets TakeSettings rebuild the model if anything differs,
 * and then reads the frames. Both checks come before the first change, so a refused record leaves
 * settings and voxels as they were.
 */
namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolume
{
    private const int k_serializedDataVersion = 2;
    internal const int k_mostFrames = 100;
    private const int k_mostChunks = 20_000;
    /// <summary>
    /// Counts all frames together: eight of the largest volume, or more of a smaller one, up to
    /// k_mostFrames.
    /// </summary>
    private const long k_mostVoxels = 8L * VoxelGrid.k_largestVolume;

    internal SerializedVoxelVolume Snapshot(IEnumerable<byte[]> frames) => new()
    {
        voxelSize = VoxelSize,
        xSize = XSize,
        ySize = YSize,
        zSize = ZSize,
        xChunkSize = ChunkSize.X,
        yChunkSize = ChunkSize.Y,
        zChunkSize = ChunkSize.Z,
        meshingMode = (int)MeshingMode,
        collisionMode = (int)m_collisionMode,
        pivot = Pivot,
        versionNumber = k_serializedDataVersion,
        compressedFrames = [.. frames],
        selfShading = SelfShadingIntensity,
    };

    /// <summary>
    /// A version 1 record gets a self shading of 0.2, whatever it held, and becomes version 2;
    /// other versions pass unchanged.
    /// </summary>
    public static SerializedVoxelVolume PerformDataModelConversion(SerializedVoxelVolume serializedVolume)
    {
        if (serializedVolume.versionNumber == 1)
            (serializedVolume.selfShading, serializedVolume.versionNumber) = (0.2f, k_serializedDataVersion);
        return serializedVolume;
    }

    /// <summary>Whether a model of these measures may be built; they come from files, peers and the web.</summary>
    internal static bool AreReasonable(VoxelGrid size, VoxelGrid chunkSize, float voxelSize, int frames)
    {
        // The chunk sides are checked before CutInto uses them. NaN fails the comparison with 0,
        // and IsFinite stops infinity. The voxel product is a long, so that many frames can't
        // overflow it.
        if (size.IsReasonable && chunkSize is { X: >= 1, Y: >= 1, Z: >= 1 } && size.CutInto(chunkSize).Count <= k_mostChunks
            && voxelSize > 0 && float.IsFinite(voxelSize) && frames <= k_mostFrames && (long)size.Count * frames <= k_mostVoxels)
            return true;
        Log.Warning($"Refused a voxel model of {size}, chunks {chunkSize}, voxels of {voxelSize} and {frames} frames");
        return false;
    }

    public void LoadFromSerializedVolume(SerializedVoxelVolume serializedVolume, bool useThreading)
    {
        SerializedVoxelVolume record = PerformDataModelConversion(serializedVolume);
        VoxelGrid size = new(record.xSize, record.ySize, record.zSize), chunkSize = new(record.xChunkSize, record.yChunkSize, record.zChunkSize);
        // TryMakeRoom is asked last because on success it has already taken the memory for the new
        // measures.
        if (!AreReasonable(size, chunkSize, record.voxelSize, record.compressedFrames.Count) || !TryMakeRoom(size, chunkSize, record.compressedFrames.Count))
            return;
        // Surplus frames don't count as a difference: with 3 frames here and 2 in the record,
        // frames 0 and 1 are read and frame 2 stays. If all is the same, the chunks are not
        // created anew.
        bool isSame = NumFrames > 0 && NumFrames >= record.compressedFrames.Count && Size == size && VoxelSize == record.voxelSize
            && ChunkSize == chunkSize && Pivot == record.pivot
            && MeshingMode == (MeshingMode)record.meshingMode && m_collisionMode == (CollisionMode)record.collisionMode
            && Scalar.Approximately(SelfShadingIntensity, record.selfShading);
        if (!isSame)
            TakeSettings(record, size, chunkSize);
        for (int i = 0; i < record.compressedFrames.Count; i++)
            Frames[i].FromCompressedByteArray(record.compressedFrames[i], useThreading);
    }

    private void TakeSettings(SerializedVoxelVolume record, VoxelGrid size, VoxelGrid chunkSize)
    {
        (VoxelSize, ChunkSize, Pivot, SelfShadingIntensity) = (record.voxelSize, chunkSize, record.pivot, record.selfShading);
        (MeshingMode, m_collisionMode) = ((MeshingMode)record.meshingMode, (CollisionMode)record.collisionMode);
        if (Size != size)
            UpdateCurrentFrameSize(size.X, size.Y, size.Z, clearData: false);
        // Adds only what is missing, so that the caller can index each frame of the record: with 1
        // here and 3 there, frames 1 and 2.
        for (int i = NumFrames; i < record.compressedFrames.Count; i++)
            AddFrame(i);
        UpdatePivot();
        // Comes last, when settings, size and frames are in place. Allocating is enough, as the
        // caller reads the voxels in next.
        CreateChunks(onlyAllocate: true);
    }
}
