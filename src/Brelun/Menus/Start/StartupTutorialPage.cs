namespace Brelun.Menus;

/// <summary>Offers a short tutorial and tells its steps, each beside a thing to try it on.</summary>
public sealed class StartupTutorialPage : UIPage3D, I_UiLayout<StartupTutorialPage>
{
    private const string k_item = "RuntimeAssets/dat/items/tutorial_item";

    [Authored] public TooltipID[] m_tutorialSteps = [TooltipID.TUTORIAL_MOVE, TooltipID.TUTORIAL_RESIZE, TooltipID.TUTORIAL_REMOVE];
    [Authored] public SceneObject m_askPanel = null!, m_tutorial_panel = null!, m_recordButton = null!;
    [Authored] public UIText3D m_arrowTooltipText = null!;
    [Authored] public VideoTooltip m_videoPlayer = null!;
    [Authored] private UIButton3D m_replayButton = null!;
    [Authored] public UIToggle3D m_dontAskToggle = null!;
    [Authored] public LaserPointerArrow m_laserPointer = null!;
    [Authored] public StartupPlacementWindow m_window = null!;

    /// <summary>Height of the picture in the place of the clip that a "Yes" brings.</summary>
    private const float k_pictureHeight = 0.1335f;

    /// <summary>Where the thing to try stands: beside the window, over the table.</summary>
    private static readonly Vector3 s_itemBesideWindow = new(0.28f, -0.02f, 0.4f);

    /// <summary>Metres from its place within which the thing to try is at hand. Farther away it may well be out of sight.</summary>
    private const float k_reach = 0.5f;

    /// <summary>Seconds for reading the praise before the next step.</summary>
    private const float k_timeToNextStep = 3;

    private SceneObject? m_spawnedTutorialItem;
    private bool m_wasHeld;

    /// <summary>Scale of the thing when the step began.</summary>
    private float m_scaleBefore;

    /// <summary>The present step is done.</summary>
    private bool m_isDone;

    private int m_currentTutorialStep;
    private int m_stepsDone;

    public static void Layout(StartupTutorialPage page, Ui ui)
    {
        ui.Stack(() =>
        {
            page.m_askPanel = ui.Group("Question", () =>
            {
                ui.Picture(k_pictureHeight, "photos/take.png");
                ui.Text("Shall I show you how to take things?");
                ui.Answers(page.OnYesPressed, page.OnNoPressed);
                ui.Row(() =>
                {
                    ui.MainButton("Yes", Icons.Confirm, page.OnYesPressed);
                    ui.MainButton("No", Icons.Close, page.OnNoPressed);
                });
                ui.Gap();
                ui.Row(() =>
                {
                    page.m_dontAskToggle = ui.Toggle("Don't ask again", () => { });
                    page.m_recordButton = ui.IconButton(Icons.Recording, "Record a video", () => page.m_window.OnRecordPressed()).SceneObject;
                });
            });
            page.m_tutorial_panel = ui.Group("Step", () =>
            {
                ui.LeadsOn(page.EvaluateNextTutorialStep, page.EndTutorial);
                page.m_videoPlayer = ui.Place(VideoPlayerScreen.s_height).Add<VideoTooltip>(video => video.m_tooltipID = page.m_tutorialSteps[0]);
                ui.Gap();
                page.m_arrowTooltipText = ui.Text("", lines: 3);
                ui.Row(() =>
                {
                    page.m_replayButton = ui.MainButton("Replay", Icons.Replay, page.OnReplayVideoPressed);
                    // Also while the clip plays: nobody has to sit through it.
                    ui.MainButton("Next", Icons.Next, page.EvaluateNextTutorialStep);
                });
            });
        });
        page.m_laserPointer = ui.PointerArrow();
    }

    protected override void OnCreated()
    {
        m_laserPointer.SceneObject.SetActive(false);
        m_videoPlayer.SetOnVideoStopCallback(() => m_replayButton.SetInteractionEnabled(true));
    }

    protected override void OnFrame()
    {
        NoteSuccess();
        if (!m_laserPointer.SceneObject.IsActive)
            return;
        if (m_spawnedTutorialItem.OrNull() is { IsActive: true } item)
            m_laserPointer.PointAt(item.Transform.Position);
        else
            m_laserPointer.SceneObject.SetActive(false);
    }

    private void NoteSuccess()
    {
        if (m_isDone || m_currentTutorialStep == 0 || !m_spawnedTutorialItem.IsHeld() || !HasDone(m_tutorialSteps[m_currentTutorialStep - 1]))
            return;
        m_isDone = true;
        m_stepsDone++;
        SetTitle("Well done!");
        m_arrowTooltipText.SetText(m_currentTutorialStep < m_tutorialSteps.Length ? "There is more to try." : "The other toys are waiting.");
        After(k_timeToNextStep, EvaluateNextTutorialStep);
    }

    private bool HasDone(TooltipID step)
    {
        if (m_spawnedTutorialItem.OrNull()?.Get<Interactible>() is not { } thing)
            return step == TooltipID.TUTORIAL_REMOVE;
        // With a swing or without.
        bool isLetGo = m_wasHeld && !thing.IsInHand;
        m_wasHeld = thing.IsInHand;
        return isLetGo && (step == TooltipID.TUTORIAL_MOVE || step == TooltipID.TUTORIAL_RESIZE && !Scalar.Approximately(thing.m_currentScale, m_scaleBefore));
    }

    private void OnYesPressed()
    {
        StoreWhetherToAsk();
        m_askPanel.SetActive(false);
        m_tutorial_panel.SetActive(true);
        if (!GameSettings.Instance.GetPlayModeEnabled())
            GameSettings.Instance.SetEnablePlayMode(true);
        EvaluateNextTutorialStep();
    }

    private void OnNoPressed()
    {
        StoreWhetherToAsk();
        m_window.EvaluateNextStep();
    }

    /// <summary>Notes the wish not to be asked again, which holds whatever the answer.</summary>
    private void StoreWhetherToAsk()
    {
        if (m_dontAskToggle.IsToggled())
            GameSettings.Instance.SetPreferenceTutorialAtStart(false);
    }

    private void EndTutorial()
    {
        m_currentTutorialStep = m_tutorialSteps.Length;
        EvaluateNextTutorialStep();
    }

    private void EvaluateNextTutorialStep()
    {
        Cancel(EvaluateNextTutorialStep);
        DeskControls.Instance.OrNull()?.TeachesSize =
            m_currentTutorialStep < m_tutorialSteps.Length && m_tutorialSteps[m_currentTutorialStep] == TooltipID.TUTORIAL_RESIZE;
        if (m_currentTutorialStep >= m_tutorialSteps.Length)
        {
            if (m_stepsDone > 0)
                GameSettings.Instance.SetPreferenceTutorialAtStart(false);
            // It is nobody's work: the first scene takes its place.
            if (m_spawnedTutorialItem.OrNull() is { } item)
                NetManager.Instance.DestroyNetworkObject(item);
            m_window.EvaluateNextStep();
            return;
        }
        EnsureItemIsSpawned();
        (m_isDone, m_wasHeld, m_scaleBefore) = (false, false, m_spawnedTutorialItem.OrNull()?.Get<Interactible>()?.m_currentScale ?? 1);
        TooltipID topic = m_tutorialSteps[m_currentTutorialStep++];
        m_replayButton.SetInteractionEnabled(false);
        m_videoPlayer.ChangeTooltip(topic);
        Tooltip? step = GameSettings.Instance.GetTooltip(topic);
        SetTitle(step?.GetTitle() ?? "");
        m_arrowTooltipText.Tell(step?.GetTooltipText() ?? "");
    }

    private void OnReplayVideoPressed()
    {
        m_replayButton.SetInteractionEnabled(false);
        m_videoPlayer.RestartVideo();
    }

    private Quaternion FacingTheUser => Rotation.FromEuler(0, Transform.Euler.Y + 180, 0);

    /// <summary>Whether the thing is still there: who has thrown it away, as the first step says, needs another for the next.</summary>
    private bool IsAtHand(Vector3 place) => m_spawnedTutorialItem.OrNull() is { IsActive: true } item
        && (item.Get<Interactible>() is { IsInHand: true } || Vector3.Distance(item.Transform.Position, place) < k_reach);

    private void EnsureItemIsSpawned()
    {
        Vector3 place = Transform.ToWorldPoint(s_itemBesideWindow);
        if (GameManager.Instance.GetStage() is not { } stage || IsAtHand(place))
            return;
        // Without the shipped item the step is told all the same.
        if (FileStorageManager.Instance.LoadFromResources<DataSave>(k_item) is not { } save)
            return;
        if (m_spawnedTutorialItem.OrNull() is { IsActive: true } thrown)
            NetManager.Instance.DestroyNetworkObject(thrown);
        var works = World.Service<Handiwork>();
        works.IsMakingForPractice = true;
        m_spawnedTutorialItem = ItemManager.Instance.Spawn(
            save.persistentData, save.binaryDataRepository,
            GameUtils.WorldToStagePoint(place), GameUtils.WorldToStageRotation(FacingTheUser), stage.GetNetworkViewId());
        works.IsMakingForPractice = false;
        m_laserPointer.SceneObject.SetActive(m_spawnedTutorialItem.IsAlive());
    }
}
