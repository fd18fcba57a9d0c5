/*
 * Unlocks the stage's marker when the page starts, keeps it low enough and points an arrow at it
 * while the page runs, and locks it on Done. Until then the room is scanned with its mesh hidden
 * and the floor has no collision. Without a stage those steps are skipped, yet Done still moves
 * the window on.
 */
namespace Brelun.Menus;

/// <summary>Lets the user put the middle of the stage on the floor.</summary>
public sealed class StartupPlacementPage : UIPage3D, I_UiLayout<StartupPlacementPage>
{
    private const float k_belowPage = 0.6f;
    private const float k_highestBelowEyes = 0.4f;

    [Authored] public LaserPointerArrow m_arrowPointer = null!;
    [Authored] public StartupPlacementWindow m_window = null!;

    public static void Layout(StartupPlacementPage page, Ui ui)
    {
        ui.Text("Put the marker on the floor,<br>where your scene shall stand.", lines: 2);
        ui.MainButton("Done", Icons.Confirm, page.OnDoneButtonPressed);
        ui.LeadsOn(page.OnDoneButtonPressed);
        page.m_arrowPointer = ui.PointerArrow();
    }

    protected override void OnStart()
    {
        base.OnStart();
        StartupPlacementWindow.EnableSpatialMapping(isMeshVisible: false);
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        PositionMarker(stage);
        stage.UnlockMarker(searchForFloorAtStart: true);
        stage.SetFloorGridVisibility(false);
        stage.SetFloorCollision(false);
    }

    protected override void OnFrame()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        // With eyes at 1.6 the limit is 1.2: a marker at 1.3 goes back below the page, unless the
        // user is moving it.
        if (stage.GetMarkerPosition().Y > GameCamera.main.Transform.Position.Y - k_highestBelowEyes && !stage.IsMarkerBeingMoved())
            PositionMarker(stage);
        m_arrowPointer.PointAt(stage.GetMarkerHandlePosition());
    }

    /// <summary>
    /// Takes only the page's turn about the vertical, so a tilted page doesn't tilt the marker.
    /// </summary>
    private void PositionMarker(Stage stage) => stage.MoveMarkerTo(
        Transform.Position - Vector3.UnitY * k_belowPage, manualRotation: true, Rotation.FromEuler(0, Transform.Euler.Y, 0));

    private void OnDoneButtonPressed()
    {
        // Outside the stage check, because OnStart begins the scan even without a stage.
        StartupPlacementWindow.DisableSpatialMapping();
        if (GameManager.Instance.GetStage() is { } stage)
        {
            stage.SetFloorCollision(true);
            stage.SetFloorGridVisibility(false);
            stage.LockMarker();
        }
        m_window.EvaluateNextStep();
    }
}
