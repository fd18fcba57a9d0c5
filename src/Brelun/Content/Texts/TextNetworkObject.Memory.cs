using Brelun.VoxelEngine;
using Platform.Jobs;

namespace Brelun.Content;

/// <summary>A page of Chinese letters takes 100 MB. What there is no memory for stays in the scene, and shows once there is.</summary>
public sealed partial class TextNetworkObject
{
    private const float k_betweenTries = 10;

    private FileMemory.Share? m_memory;

    /// <summary>What the local user writes is always shown.</summary>
    private void ShowLetters(BrelunTextModel model)
    {
        m_memory?.Dispose();
        Cancel(Rebuild);
        model.SetTextData(m_text.Value);
        model.Rebuild();
        FileMemory pot = World.Service<TextMemory>().Pot;
        long size = VoxelMemory.ForMesh(model.CornerCount);
        m_memory = World.Service<Handiwork>().HasWorkedOn(GetNetworkViewId()) ? pot.Count(size) : pot.TryTake(size);
        if (m_memory is not null)
            return;
        model.SetTextData("");
        model.Rebuild();
        FloatingTextManager.Instance.OrNull()?.Display("Too large for this scene, and left out:<br>a long text");
        After(k_betweenTries, Rebuild);
    }
}
