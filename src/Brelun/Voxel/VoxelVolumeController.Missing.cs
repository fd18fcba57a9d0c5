namespace Brelun.VoxelEngine;

/// <summary>Where a scene has no memory for a model, nothing of it shows; it stays in the scene, for others and when that is saved.</summary>
public sealed partial class VoxelVolumeController
{
    private const float k_betweenTries = 10;

    /// <summary>Seconds in which further models without memory join: one text names them all.</summary>
    private const float k_gathering = 1;

    private bool m_isMissed;

    /// <summary>Whether the model may be drawn in. Who did so while it is left out, or edited by another, would draw over what it is.</summary>
    internal bool MayBeEdited => !IsLeftOut && !IsEditedByAnother;

    private bool IsLeftOut { get; set; }

    private void Miss()
    {
        if (!m_isMissed)
        {
            World.Service<VoxelMemory>().Missed.Add(GameUtils.NameOf(SceneObject));
            After(k_gathering, TellOfMissed);
        }
        m_isMissed = true;
        Cancel(TryAgain);
        After(k_betweenTries, TryAgain);
    }

    /// <summary>Tries again to show what found no memory: others may have gone meanwhile.</summary>
    private void TryAgain()
    {
        if (IsLeftOut)
            OnPropertiesChanged([]);
        else if (World.Service<VoxelMemory>().Pot.Left > VoxelMemory.k_worthATry)
            m_myVolume.UpdateAllChunks(immediate: false);
        else
            After(k_betweenTries, TryAgain);
    }

    private void TellOfMissed()
    {
        List<string> missed = World.Service<VoxelMemory>().Missed;
        if (missed.Count == 0)
            return;
        string others = missed.Count switch { 1 => "", 2 => " and another one", _ => $" and {missed.Count - 1} others" };
        FloatingTextManager.Instance.OrNull()?.Display($"Too large for this scene, and left out:<br>{missed[0]}{others}");
        missed.Clear();
    }
}
