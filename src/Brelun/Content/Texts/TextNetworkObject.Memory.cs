using Brelun.VoxelEngine;
using Platform.Jobs;

namespace Brelun.Content;

/// <summary>A page of Chinese letters takes 100 MB. What there is no memory for stays in the scene, and shows once there is.</summary>
public sealed partial class TextNetworkObject
{
    private const float k_betweenTries = 10;

    /// <summary>In letters. Longer ones that others write wait for their turn.</summary>
    private const int k_short = 100;

    private FileMemory.Share? m_memory;
    private bool m_isWaiting;
    private int m_frameOfBuild = -1;

    /// <summary>Others' long texts wait for their turn, or for memory.</summary>
    internal bool IsShown => m_memory is not null && !m_isWaiting;

    /// <summary>What the local user writes is shown at once. Of what others change within a frame or while it waits, only the last is built.</summary>
    private void Rebuild()
    {
        if (World.Service<Handiwork>().IsWorkingOn(GetNetworkViewId()) || m_text.Value.Length <= k_short && m_frameOfBuild != World.Clock.Frame)
            Build();
        else if (!m_isWaiting)
            WaitForTurn();
    }

    private void WaitForTurn()
    {
        m_isWaiting = true;
        After(0, BuildInTurn);
    }

    private void BuildInTurn()
    {
        if (!World.Service<TextMemory>().TryBuild(World.Clock.Frame, Build))
            WaitForTurn();
    }

    /// <summary>What the local user writes is always shown.</summary>
    private void ShowLetters(BrelunTextModel model)
    {
        m_memory?.Dispose();
        Cancel(Rebuild);
        Cancel(BuildInTurn);
        m_isWaiting = false;
        m_frameOfBuild = World.Clock.Frame;
        model.SetTextData(m_text.Value);
        FileMemory pot = World.Service<TextMemory>().Pot;
        long size = VoxelMemory.ForMesh(model.CountCorners());
        m_memory = World.Service<Handiwork>().HasWorkedOn(GetNetworkViewId()) ? pot.Count(size) : pot.TryTake(size);
        if (m_memory is null)
        {
            model.SetTextData("");
            FloatingTextManager.Instance.OrNull()?.Display("Too large for this scene, and left out:<br>a long text");
            After(k_betweenTries, Rebuild);
        }
        model.Rebuild();
    }
}
