using Brelun.VoxelEngine;
using Platform.Text;

namespace Brelun.Content;

/// <summary>A page of Chinese letters takes 100 MB. What there is no memory for stays in the scene, and shows once there is.</summary>
public sealed partial class TextNetworkObject
{
    private const float k_betweenTries = 10;

    /// <summary>Letters of a short text. Longer ones that others write are made beside the scene.</summary>
    private const int k_short = 100;

    /// <summary>Corners a second of one text that others go on changing: each time the graphics device gets all of them.</summary>
    private const float k_pace = 2e6f;

    private FileMemory.Share? m_memory;
    private Task? m_writing;
    private bool m_isWaiting;
    private int m_frameOfBuild = -1;
    private double m_restsUntil;

    /// <summary>Others' long texts wait for their turn, or for memory.</summary>
    internal bool IsShown => m_memory is not null && !m_isWaiting && m_writing is null;

    /// <summary>What the local user writes is shown at once. Of what others change within a frame or while it waits, only the last is built.</summary>
    private void Rebuild()
    {
        bool isFromOthers = Get<PropertyClass>()?.ChangedByOthers >= World.Clock.UnscaledTime;
        if (!isFromOthers && World.Service<Handiwork>().IsWorkingOn(GetNetworkViewId()))
            Build();
        else if (!m_isWaiting && (m_text.Value.Length > k_short || m_frameOfBuild == World.Clock.Frame || m_writing is not null || !TryBuild()))
            WaitForTurn();
    }

    private bool TryBuild() => World.Service<TextBudget>().TryBuild(World.Clock.Frame, Build);

    private void WaitForTurn()
    {
        m_isWaiting = true;
        After((float)Math.Max(0, m_restsUntil - World.Clock.Time), BuildInTurn);
    }

    private void BuildInTurn()
    {
        if (m_writing is not null || !(m_text.Value.Length > k_short ? TryWrite() : TryBuild()))
            WaitForTurn();
    }

    private bool TryWrite()
    {
        BrelunTextModel model = m_myTextModel!;
        Dress(model);
        (string words, TextStyle style) = (m_text.Value, model.Style);
        m_writing = World.Service<TextBudget>().TryWrite(() => World.Background.Run(this, () => new WrittenText(words, style), ShowWritten));
        m_isWaiting = m_writing is null;
        return !m_isWaiting;
    }

    /// <summary>Shows letters that were made beside the scene. Others may have written more meanwhile: that has its turn, too.</summary>
    private void ShowWritten(WrittenText written)
    {
        bool isOld = m_isWaiting;
        World.Service<TextMeshGenerator>().Use(written);
        Show(written.Text);
        if (isOld)
            WaitForTurn();
    }

    /// <summary>Builds the letters if there is memory for them; what the local user writes is always shown.</summary>
    private void ShowLetters(BrelunTextModel model, string words)
    {
        m_memory?.Dispose();
        Cancel(Rebuild);
        Cancel(BuildInTurn);
        if (m_writing is not null)
            World.Background.Forget(this, m_writing);
        m_writing = null;
        m_isWaiting = false;
        m_frameOfBuild = World.Clock.Frame;
        model.SetTextData(words);
        FileMemory pot = World.Service<TextBudget>().Pot;
        long corners = model.CountCorners(), size = VoxelMemory.ForMesh(corners);
        m_restsUntil = World.Clock.Time + corners / k_pace;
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
