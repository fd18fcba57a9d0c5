/*
 * Switches the walls around the stage on and off and sets their size with three sliders. The stage
 * owns the size: RefreshUI copies it to the controls, and the handlers send it back through
 * SetSize, which asks whether the user may change it. The boundary and the floor grid are visible
 * only while the page is enabled.
 */
namespace Brelun.Menus;

/// <summary>Walls around the scene and their size.</summary>
public sealed class MainMenuWallsPage : RoomMasterPage, I_UiLayout<MainMenuWallsPage>
{
    /// <summary>Seconds in which the stage takes over a size that is under way.</summary>
    private const float k_refreshDelay = 0.2f;

    /// <summary>
    /// A size that isn't positive means that there are no walls: RefreshUI tests X, and -1 fails
    /// that test.
    /// </summary>
    private static readonly Vector3 s_noWalls = new(-1);

    [Authored] public UISlider3D m_lengthSlider = null!, m_widthSlider = null!, m_heightSlider = null!;
    [Authored] public UIToggle3D m_onToggle = null!;

    public static void Layout(MainMenuWallsPage page, Ui ui) => page.LayoutForMaster(ui, "Only the room master can<br>change the walls.", () =>
    {
        page.m_onToggle = ui.Toggle("Walls around the scene", page.OnTogglePressed);
        page.m_lengthSlider = page.AddSide(ui, "Length");
        page.m_widthSlider = page.AddSide(ui, "Width");
        page.m_heightSlider = page.AddSide(ui, "Height");
    });

    private UISlider3D AddSide(Ui ui, string name) => ui.Slider(name, StageBoundary.k_minSize, StageBoundary.k_maxSize, 0.5f, OnSliderChanged, "metres");

    /// <summary>
    /// X is the width, Y the height and Z the length. Width 4, height 3 and length 6 give (4, 3,
    /// 6), and RefreshUI must take them apart in the same order.
    /// </summary>
    private Vector3 SliderSize => new(m_widthSlider.GetValue(), m_heightSlider.GetValue(), m_lengthSlider.GetValue());

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowBoundary(true);
        RefreshUI();
        // Looks a second time, since a size that was under way at the opening may have arrived by
        // then.
        After(k_refreshDelay, RefreshUI);
    }

    protected override void OnDisabled() => ShowBoundary(false);

    [Notice]
    protected override void OnMasterClientChanged()
    {
        RefreshUI();
        base.OnMasterClientChanged();
    }

    private static void ShowBoundary(bool isShown)
    {
        // Also runs when the page is disabled, at a time when the manager or the stage may be gone
        // already.
        if (GameManager.Instance.OrNull()?.GetStage() is not { } stage)
            return;
        stage.SetBoundaryVisibility(isShown);
        stage.SetFloorGridVisibility(isShown);
    }

    /// <summary>Shows the present size, and never writes it back.</summary>
    private void RefreshUI()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        Vector3 size = stage.GetBoundarySize();
        SetElementsVisibility(size.X > 0);
        // Leaves the sliders alone when there are no walls. They keep their last values, which
        // OnTogglePressed uses when the walls are switched on again.
        if (size.X <= 0)
            return;
        m_lengthSlider.SetValueVisual(size.Z);
        m_widthSlider.SetValueVisual(size.X);
        m_heightSlider.SetValueVisual(size.Y);
    }

    private void SetElementsVisibility(bool hasWalls)
    {
        m_onToggle.SetToggleVisual(hasWalls);
        m_lengthSlider.SceneObject.SetActive(hasWalls);
        m_widthSlider.SceneObject.SetActive(hasWalls);
        m_heightSlider.SceneObject.SetActive(hasWalls);
    }

    private void OnTogglePressed()
    {
        SetElementsVisibility(m_onToggle.IsToggled());
        SetSize(m_onToggle.IsToggled() ? SliderSize : s_noWalls);
    }

    private void OnSliderChanged() => SetSize(SliderSize);

    private static void SetSize(Vector3 size)
    {
        // The switch and the sliders both write through here, so this one check covers them.
        if (MayChange)
            GameManager.Instance.GetStage()?.SetBoundarySize(size);
    }
}
