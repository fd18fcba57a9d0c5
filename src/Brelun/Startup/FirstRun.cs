using Brelun.Keeping;
using Brelun.Menus;

namespace Brelun.Startup;

/// <summary>From the ready local player to the main menu and the first scene.</summary>
internal sealed class FirstRun : Component, I_FirstRun
{
    private const string k_layoutsFolder = "RuntimeAssets/dat/layouts/";
    private const float k_anchorBelowEyes = 0.2f;
    private const float k_farthestAnchor = 20;

    private bool m_hasGoneThroughStartupWindow;
    private bool m_hadFirstSceneAtHome;

    /// <summary>A kept scene comes back into the room that was just entered, behind the first window.</summary>
    private bool m_isPutBack;

    private SceneObject? m_currentPlacementWindow;

    /// <summary>
    /// The first window comes with the stage and stays until it is done: no menu flashes up before it or takes its place,
    /// as when somebody else loads a scene.
    /// </summary>
    public bool IsStartingUp => !m_hasGoneThroughStartupWindow || m_currentPlacementWindow.IsAlive();

    /// <summary>Called each time the local player is ready on a stage.</summary>
    public void StageIsReady()
    {
        // What people made in a room waits for nobody's answer.
        m_isPutBack = NetManager.Instance.IsOnline && GameManager.Instance.GetStage() is { } stage && KeptScenes.Instance.PutBack(stage);
        ShowFirstWindow();
    }

    /// <summary>Shows the window that is there before the menu. Its pages come once a run.</summary>
    private void ShowFirstWindow()
    {
        bool showPlacement = !m_hasGoneThroughStartupWindow && !HasUsableAnchor();
        bool showTutorial = !m_hasGoneThroughStartupWindow && GameSettings.Instance.GetPreferenceTutorialAtStart();
        m_hasGoneThroughStartupWindow = true;
        if (UIManager.Instance.m_startupPlacementPrefab is not { } template)
        {
            StartupWindowDone();
            return;
        }
        m_currentPlacementWindow = UIManager.Instance.MakeElement(template);
        m_currentPlacementWindow.Get<StartupPlacementWindow>()!.ConfigureWith(showPlacement, shouldShowMappingPage: false, showTutorial);
        // Without a page to show the window is done already.
        if (m_currentPlacementWindow.IsAlive())
            PlayerManager.Instance.GetLocalPlayer()?.ShowModalUI(m_currentPlacementWindow, null, autoRotation: true, fastTracking: false, keepInView: false);
    }

    /// <summary>The first window has nothing more to show.</summary>
    public void StartupWindowDone()
    {
        if (m_currentPlacementWindow.OrNull() is { } window)
        {
            PlayerManager.Instance.GetLocalPlayer()?.StopShowingUI(window);
            window.Destroy();
            m_currentPlacementWindow = null;
        }
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        if (UIManager.Instance.GetMainMenu() is { } menu)
            ShowFirstPage(menu);
        if (GameManager.Instance.GetStage() is { } stage)
            FillStage(stage);
    }

    /// <summary>Shows the first page of the menu. Who comes from another room finds it as it was, unless there is something to read.</summary>
    private static void ShowFirstPage(MainMenuWindow menu)
    {
        if (NetManager.Instance.Missed is not null)
            menu.OpenMultiplayer();
        else if (!menu.m_pagesCentralWindow.GetCurrentActivePage().IsAlive())
            menu.ShowWelcomePage();
    }

    /// <summary>Fills the stage with the first scene: at home once a run, and in every room whose first member this is.</summary>
    private void FillStage(Stage stage)
    {
        bool isHome = !NetManager.Instance.IsOnline;
        bool isPutBack = m_isPutBack || KeptScenes.Instance.PutBack(stage), hadFirstScene = isHome && m_hadFirstSceneAtHome;
        m_hadFirstSceneAtHome |= isHome;
        m_isPutBack = false;
        string scene = DeviceManager.Instance.GetDeviceConfiguration().defaultScene;
        if (isPutBack || hadFirstScene || !NetManager.Instance.IsMasterClient || scene.Length == 0
            || World.Shipped.FindResource(k_layoutsFolder + scene) is not { } file)
            return;
        stage.LoadStageFromDataSave(FileStorageManager.Deserialize<DataSave>(file), loadFast: true);
        stage.TellOfFirstScene();
    }

    /// <summary>The others were gone before they could tell of their scene.</summary>
    [Notice]
    private void OnSceneIsForgotten()
    {
        if (GameManager.Instance.GetStage() is { } stage && stage.GetItemCount() == 0)
            FillStage(stage);
    }

    /// <summary>An anchor of an earlier run may belong to another room or to somebody lying down.</summary>
    private bool HasUsableAnchor()
    {
        if (GameManager.Instance.GetStage() is not { } stage || !stage.HasSpatialAnchor(out Vector3 anchor))
            return false;
        Vector3 eye = GameCamera.main.Transform.Position;
        if (anchor.Y <= eye.Y - k_anchorBelowEyes && Vector3.Distance(anchor, eye) <= k_farthestAnchor)
            return true;
        Log.Warning("we found a persisted anchor, but it was either too far away or above us");
        return false;
    }
}
