using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>What is kept before the scene is cleared or replaced, and before the program ends.</summary>
public sealed partial class KeptScenes
{
    /// <summary>Seconds for which the program stays at most until the others have what was drawn last.</summary>
    private const double k_longestSharing = 3;

    private bool m_isAsking;

    /// <summary>When the program ends although the others may lack something; null while nobody ends it.</summary>
    private double? m_endOfSharing;

    /// <summary>
    /// Keeps the scene for whoever is about to clear or to replace it, and then goes on. If what stands there can't be
    /// written, its user decides.
    /// </summary>
    internal void LetGo(Action then)
    {
        if (GameManager.Instance.GetStage() is not { State.HasUnsavedWork: true } stage
            || Record(stage) is not { State.HasUnsavedWork: true } scene || Write(scene) is not { } whyNot)
        {
            then();
            return;
        }
        m_isAsking = true;
        PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog("Can't keep your scene", $"{whyNot}<br>Shall it go all the same?",
            "Yes", "No", UIManager.Instance.m_confirmIconPrefab, UIManager.Instance.m_cancelIconPrefab, () => End(then), () => End(null));

        void End(Action? answer)
        {
            m_isAsking = false;
            answer?.Invoke();
        }
    }

    /// <summary>Ends the program once the scene is kept, and shared. Who closes the window again, though a question stands there, goes at once.</summary>
    public void Quit()
    {
        if (m_isAsking)
        {
            GameManager.Instance.ExitApp();
            return;
        }
        if (m_endOfSharing is not null)
        {
            m_endOfSharing = 0;
        }
        else
        {
            // What was done last counts, and reaches the others, when its editor closes.
            ServiceManager.Instance.DisconnectFromAllServices();
            if (HasCompany)
                m_endOfSharing = World.Clock.UnscaledTime + k_longestSharing;
        }
        QuitOnceShared();
    }

    private static bool HasCompany => NetManager.Instance.IsOnline && World.Current.Room.Players.Count > 1;

    private void QuitOnceShared()
    {
        const float betweenLooks = 0.05f;
        if (World.Clock.UnscaledTime < m_endOfSharing && GameManager.Instance.GetStage() is { } stage && UnheardWork.FindUnsent(stage).Any())
        {
            Cancel(QuitOnceShared);
            After(betweenLooks, QuitOnceShared);
            return;
        }
        m_endOfSharing = null;
        LetGo(GameManager.Instance.ExitApp);
    }

    /// <summary>Keeps the scene as the program ends. What others go on with is no loss for who has only looked on.</summary>
    internal void KeepForNextTime()
    {
        if (GameManager.Instance.GetStage() is { } stage)
        {
            bool goesOn = HasCompany && !NetManager.Instance.IsHost;
            KeptScene? scene = stage.State is { HasUnsavedWork: true } or { SavedName: not null } ? Record(stage) : null;
            if (goesOn && !HasWorked(stage))
                Empty(k_now);
            else if (scene is { State.HasUnsavedWork: true })
                Write(stage, scene);
            else if (scene is not null)
                NoteSaved(scene);
        }
        PersistenceManager.Instance.FinishWrites();
    }

    [Notice]
    private void OnSceneIsBeingCleared()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        RememberClearing(stage);
        // Also what others have loaded: its user may want it back.
        if (!IsSafe(stage.State) && Record(stage) is { } scene)
            Write(stage, scene);
        Keep(stage, scene: null, k_latest);
        m_lost.LetGo(scene: null);
    }
}
