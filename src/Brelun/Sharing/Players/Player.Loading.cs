namespace Brelun.Sharing;

/// <summary>While the master loads a scene, a window asks the others for a moment. It waits only as long as something comes, and they may close it.</summary>
public sealed partial class Player
{
    /// <summary>Seconds in which nothing comes, after which the wait for a scene ends.</summary>
    private const double k_patience = 8;

    /// <summary>Seconds between two such windows, however many scenes one player announces.</summary>
    private const double k_timeBetweenWindows = 20;

    /// <summary>Players who announced a scene that never came.</summary>
    private readonly HashSet<int> m_idleLoaders = [];

    private SceneObject? m_loadingScreen;

    /// <summary>The menu comes back after the wait. Who had closed it when somebody else loads a scene finds none afterwards.</summary>
    private bool m_returnsToMenu;

    /// <summary>All things of the scene are here, and only have to settle.</summary>
    private bool m_isSceneWhole;

    private int m_sceneLoader;
    private int m_thingsThere;
    private double m_lastNews, m_lastWindow = double.NegativeInfinity;

    [Authored] private Template m_loadingPrefab = null!;

    /// <summary>The master loads a scene, and not all of it may be here, whether the user looks at the window or not.</summary>
    internal bool AwaitsScene { get; private set; }

    /// <summary>Tells all others that a scene is loading. Sent on the peer that loads it, to every player: so each user hears of it from their own.</summary>
    [Notice]
    private void OnStageIsLoading()
    {
        m_networkView!.Call(nameof(OnPrepareForStageRPC), To.All);
        NetManager.Instance.SendRPCsNow();
    }

    [Notice]
    private void OnSceneHasCome() => m_networkView!.Call(nameof(OnSceneIsWholeRPC), To.All);

    [Notice]
    private void OnStageFinishedLoading() => m_networkView!.Call(nameof(OnStageLoadCompRPC), To.All);

    [RemoteCall(OnlyFromMaster = true)]
    private void OnPrepareForStageRPC(Sender sender)
    {
        if (!m_isLocal || AwaitsScene || m_idleLoaders.Contains(sender.PlayerNumber))
            return;
        bool isSoon = sender.PlayerNumber == m_sceneLoader && World.Clock.Time < m_lastWindow + k_timeBetweenWindows;
        (AwaitsScene, m_isSceneWhole, m_sceneLoader, m_lastNews) = (true, false, sender.PlayerNumber, World.Clock.Time);
        After(0, FollowLoading);
        if (isSoon)
            return;
        m_lastWindow = World.Clock.Time;
        m_returnsToMenu = IsShowingUI() || sender.PlayerNumber == World.Room.LocalPlayer.Number;
        m_loadingScreen = UIManager.Instance.MakeElement(m_loadingPrefab);
        WayOut.AddTo(m_loadingScreen, WayOutOf.Question, () => CloseLoadingScreen());
        ShowModalUI(m_loadingScreen, null, autoRotation: true, fastTracking: true, keepInView: true);
    }

    [RemoteCall(OnlyFromMaster = true)]
    private void OnSceneIsWholeRPC() => m_isSceneWhole = true;

    [RemoteCall(OnlyFromMaster = true)]
    private void OnStageLoadCompRPC()
    {
        if (m_isLocal)
            StopAwaitingScene();
    }

    /// <summary>Ends the wait for a scene if the old master has left in the middle of a load: nobody else would.</summary>
    [Notice]
    private void OnMasterClientChanged()
    {
        // Word of who has left comes after that of the new master.
        if (m_isLocal && StopAwaitingScene())
            After(0, TellIfLoaderLeft);
    }

    private void TellIfLoaderLeft()
    {
        if (World.Room.FindPlayer(m_sceneLoader) is null)
            TellOfGaps("who was loading it has left");
    }

    private void FollowLoading()
    {
        int things = GameManager.Instance.GetStage()?.GetChildrenCount() ?? 0;
        if (things != m_thingsThere)
            (m_thingsThere, m_lastNews) = (things, World.Clock.Time);
        if (World.Clock.Time < m_lastNews + k_patience)
        {
            After(1, FollowLoading);
            return;
        }
        m_idleLoaders.Add(m_sceneLoader);
        StopAwaitingScene();
        TellOfGaps("nothing more comes");
    }

    private void TellOfGaps(string why)
    {
        if (!m_isSceneWhole)
            FloatingTextManager.Instance.OrNull()?.Display($"The scene may lack things:<br>{why}");
    }

    private bool StopAwaitingScene()
    {
        bool hasAwaited = AwaitsScene;
        AwaitsScene = false;
        Cancel(FollowLoading);
        CloseLoadingScreen();
        return hasAwaited;
    }

    private bool CloseLoadingScreen()
    {
        if (m_loadingScreen.OrNull() is not { } window)
            return false;
        m_loadingScreen = null;
        StopShowingUI(window);
        window.Destroy();
        if (m_returnsToMenu)
            MainMenuManager.Instance.OrNull()?.ShowMainMenuInFrontOfPlayer(force: false);
        return true;
    }
}
