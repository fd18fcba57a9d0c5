using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>What is kept before the scene is cleared or replaced, and before the program ends.</summary>
public sealed partial class KeptScenes
{
    private bool m_isAsking;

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

    /// <summary>Ends the program once the scene is kept. Who closes the window again, though a question stands there, goes at once.</summary>
    public void Quit()
    {
        if (m_isAsking)
            GameManager.Instance.ExitApp();
        else
            LetGo(GameManager.Instance.ExitApp);
    }

    /// <summary>Keeps the scene as the program ends. What others go on with is no loss for who has only looked on.</summary>
    internal void KeepForNextTime()
    {
        if (GameManager.Instance.GetStage() is { } stage)
        {
            bool goesOn = NetManager.Instance is { IsOnline: true, IsHost: false } && World.Room.Players.Count > 1;
            KeptScene? scene = stage.State.HasUnsavedWork ? Record(stage) : null;
            if (goesOn && !HasWorked(stage))
                Empty(k_now);
            else if (scene is { State.HasUnsavedWork: true })
                Write(stage, scene);
        }
        PersistenceManager.Instance.FinishWrites();
    }

    [Notice]
    private void OnSceneIsBeingCleared()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        RememberClearing(stage);
        Keep(stage, stage.State.HasUnsavedWork ? Record(stage) : null, k_latest);
        m_lost.LetGo(scene: null);
    }
}
