namespace Brelun.Menus;

/// <summary>Lets the user move the middle of the stage as long as the page is open.</summary>
public sealed class MainMenuRoomCenterPage : UIPage3D, I_UiLayout<MainMenuRoomCenterPage>
{
    private const float k_timeToReposition = 4;

    /// <summary>The marker must stay this much below eyes and menu.</summary>
    private const float k_belowEyes = 0.1f;

    private static readonly Vector3 s_besidePage = new(0, -0.75f, 0);

    [Authored] public LaserPointerArrow m_arrowPointer = null!;
    [Authored] public UIButton3D m_moveCloserButton = null!;

    private readonly Cooldown m_myRepositionCooldown = new();

    public static void Layout(MainMenuRoomCenterPage page, Ui ui)
    {
        ui.Text("Take the marker by its handle<br>and move the whole scene.", lines: 2);
        page.m_moveCloserButton = ui.Button("Move closer", Icons.Centre, page.MoveMarkerCloser);
        page.m_arrowPointer = ui.PointerArrow();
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
            MoveMarkerCloser();
        m_arrowPointer.PointAt(stage.GetMarkerHandlePosition());
    }

    private void MoveMarkerCloser()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        Vector3 target = Transform.Position + s_besidePage + Transform.Right * 0.5f;
        stage.MoveMarkerTo(target, manualRotation: false, Quaternion.Identity);
        FloatingTextManager.Instance.ShowBreadcrumb(m_moveCloserButton.Transform.Position, target, speed: 2, scale: 3);
    }
}
