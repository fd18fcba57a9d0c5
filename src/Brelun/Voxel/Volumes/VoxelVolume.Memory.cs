namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolume
{
    private FileMemory.Share? m_memory;

    /// <summary>Takes memory before the model gets these measures. False when the scene has none left for that.</summary>
    internal bool TryMakeRoom(VoxelGrid size, VoxelGrid chunkSize, int frames)
    {
        long wanted = VoxelMemory.For(size, chunkSize, frames);
        if (m_memory?.Bytes == wanted)
            return true;
        FileMemory pot = World.Service<VoxelMemory>().Pot;
        bool isMadeHere = IsDrawnHere || (NumFrames >= Math.Max(frames, 1) && Size == size && ChunkSize == chunkSize);
        FileMemory.Share? before = m_memory;
        before?.Dispose();
        m_memory = isMadeHere ? pot.Count(wanted) : pot.TryTake(wanted);
        if (m_memory is not null)
            return true;
        m_memory = before is null ? null : pot.Count(before.Bytes);
        return false;
    }
}
