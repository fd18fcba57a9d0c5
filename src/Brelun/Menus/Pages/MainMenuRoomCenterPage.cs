namespace Brelun.Menus;

/// <summary>Lets the user move the middle of the stage as long as the page is open.</summary>
public sealed class MainMenuRoomCenterPage : UIPage3D, I_UiLayout<MainMenuRoomCenterPage>
{
    private const float k_timeToReposition = 4;

    /// <summary>Metres that the marker must stay below eyes and menu.</summary>
    private const float k_belowEyes = 0.1f;

    private static readonly Vector3 s_besidePage = new(0, -0.75f, 0);

    [Authored] public LaserPointerArrow m_arrowPointer = null!;
    [Authored] public UIButton3D m_moveCloserButton = null!;

    private readonly Cooldown m_myRepositionCooldown = new();

    public static void Layout(MainMenuRoomCenterPage page, Ui ui)
    {
        ui.Text("Take the marker by its handle<br>and move the whole scene.", lines: 2);
        page.m_moveCloserButton = ui.PurposeButton("Move closer", "Brings the marker to you", Icons.Centre, page.OnMoveCloserPressed);
        StageFigure.Add(ui);
        page.m_arrowPointer = ui.PointerArrow();
        // From behind the figure.
        page.m_arrowPointer.Transform.LocalPosition = new Vector3(0, -0.03f, 0);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        stage.UnlockMarker(searchForFloorAtStart: false);
        stage.SetFloorGridVisibility(true);
        m_myRepositionCooldown.StartCooldown(k_timeToReposition);
    }

    protected override void OnDisabled()
    {
        if (GameManager.Instance.OrNull()?.GetStage() is not { } stage)
            return;
        stage.LockMarker();
        stage.SetFloorGridVisibility(false);
    }

    protected override void OnFrame()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        float highest = MathF.Min(GameCamera.main.Transform.Position.Y, Transform.Position.Y) - k_belowEyes;
        if (stage.GetMarkerPosition().Y > highest && !stage.IsMarkerBeingMoved() && !m_myRepositionCooldown.IsOnCooldown())
            MoveMarkerCloser(stage);
        m_arrowPointer.PointAt(stage.GetMarkerHandlePosition());
    }

    /// <summary>
    /// Brings the marker to the user. One at the user's feet is only pointed out: the scene moves along with it, and
    /// would fall off its table.
    /// </summary>
    private void OnMoveCloserPressed()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        if (DistanceToUser(stage.GetMarkerPosition()) > DistanceToUser(PlaceBesidePage))
            MoveMarkerCloser(stage);
        else
            ShowWayTo(stage.GetMarkerPosition());
    }

    private Vector3 PlaceBesidePage => Transform.Position + s_besidePage + Transform.Right * 0.5f;

    private static float DistanceToUser(Vector3 place) => ((place - GameCamera.main.Transform.Position) with { Y = 0 }).Length();

    private void MoveMarkerCloser(Stage stage)
    {
        // On the ground where it stands, but never above the page.
        Vector3 target = PlaceBesidePage;
        target.Y = MathF.Min(target.Y, stage.Transform.Position.Y);
        stage.MoveMarkerTo(target, manualRotation: false, Quaternion.Identity);
        ShowWayTo(target);
    }

    private void ShowWayTo(Vector3 place) =>
        FloatingTextManager.Instance.ShowBreadcrumb(m_moveCloserButton.Transform.Position, place, speed: 2, scale: 3);
}
