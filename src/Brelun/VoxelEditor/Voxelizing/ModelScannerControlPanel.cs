/*
 * Turns the user's choices into a grid and a scan request for the owning service. A change of the
 * slider or of the object's scale runs OnBudgetSliderChanged, which works out the cells, shows
 * them and passes them to the owner. ScanPressed sends the budget, the toggles and the colour, and
 * the owner reports back through the progress and statistics methods. SetOwner has to come before
 * RefreshUI or any press, and ConfigureForSourceObject picks the solid or the flat set of controls
 * that Style then refers to.
 */
using Brelun.Content;
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>The window of <see cref="ModelScanningService"/>. The grid round the thing follows the slider at once.</summary>
public sealed partial class ModelScannerControlPanel : UIWindow3D
{
    /// <summary>
    /// Voxels in one step of the slider: 32 on the slider is a budget of 32768.
    /// </summary>
    private const int k_budgetUnit = 1024;

    /// <summary>Thousands of voxels for flat things, when the slider stands beyond their end.</summary>
    private const int k_flatBudget = 128;


    private const string k_skinned = "- Animated 3D models are not supported<br><br>", k_licence = "- This model's license does not<br>allow derivative work";

    private ModelScanningService m_owner = null!;
    /// <summary>
    /// Result of the last OnBudgetSliderChanged, kept for GetGridParameters; all zero before the
    /// first.
    /// </summary>
    private int m_currentSizeX, m_currentSizeY, m_currentSizeZ;
    private float m_currentVoxelSize;

    /// <summary>The choice of the surface that is shown. Flat things have no collider to choose: theirs takes the whole row.</summary>
    private MeshingModeSelect Style => m_solidLooks.IsActive ? m_solidStyle : m_flatStyle;

    public void SetOwner(ModelScanningService owner) => m_owner = owner;

    public void ConfigureForSourceObject(bool is2D)
    {
        int most = is2D ? m_maxBudget2d : m_maxBudget3d;
        // Done before the end is lowered, so that a value beyond it becomes 128 and not the end
        // itself. For a flat thing with an end of 256, 1000 turns into 128 while 200 stays.
        if (m_budgetSlider.GetValue() > most)
            m_budgetSlider.SetValueVisual(k_flatBudget);
        m_budgetSlider.SetMaxValue(most);
        m_solidLooks.SetActive(!is2D);
        m_flatStyle.SceneObject.SetActive(is2D);
        // Only after the groups have been switched: Style chooses by whether m_solidLooks is
        // active, and would otherwise name the control of the previous object.
        Style.SetToMode(!is2D);
        if (!is2D)
            m_colliderModeSelect.SetCollisionModeVisual(CollisionMode.MeshColliderConvex);
        OnDismissWarningsPressed();
    }

    public void DisplayWarnings(bool licenseWarning, bool skinnedRenderWarning)
    {
        bool areThere = licenseWarning || skinnedRenderWarning;
        m_warningsButton.SetActive(areThere);
        m_warningsText.SetText((skinnedRenderWarning ? k_skinned : "") + (licenseWarning ? k_licence : ""));
        if (areThere)
            OnShowWarningsPressed();
        else
            OnDismissWarningsPressed();
    }

    public void OnShowWarningsPressed() => ShowWarnings(true);
    public void OnDismissWarningsPressed() => ShowWarnings(false);

    public CollisionMode GetCollisionMode() => m_solidLooks.IsActive ? m_colliderModeSelect.GetCollisionMode() : CollisionMode.BasicBox;

    public void RefreshUI()
    {
        OnBudgetSliderChanged();
        Style.SetMeshingMode(m_owner.GetMeshingMode());
        // The service keeps a strength, the control only on or off: anything not close to 0 shows
        // as on.
        Style.SetSelfShading(!Scalar.Approximately(m_owner.GetSelfShading(), 0));
        RefreshScanInside();
    }

    /// <summary>
    /// The budget is an upper wish for the whole box; the scanner splits it by the model's
    /// dimensions into cells along each axis and one voxel size. Figures of an earlier result no
    /// longer fit the new grid, so they are cleared at the end.
    /// </summary>
    public void OnBudgetSliderChanged()
    {
        Vector3 size = m_owner.GetTargetModelDimensions(out float longest);
        SceneObjectVoxelScanner.CalculateSizesForBudget(GetVoxelBudget(), longest, size, out m_currentSizeX, out m_currentSizeY, out m_currentSizeZ,
            out m_currentVoxelSize);
        m_gridSizeText.SetText($"X: {m_currentSizeX} Y: {m_currentSizeY} Z: {m_currentSizeZ}");
        // Sizes are in metres: 0.0125 is shown as "12.5000 mm". The invariant culture keeps the
        // decimal point in any language.
        m_voxelSizeText.SetText(FormattableString.Invariant($"Unit size: {m_currentVoxelSize * 1000:0.0000} mm"));
        m_owner.OnGridParametersChanged(m_currentVoxelSize, m_currentSizeX, m_currentSizeY, m_currentSizeZ);
        ClearVoxelStats();
    }

    public void OnScannedObjectScaleChanged() => OnBudgetSliderChanged();

    /// <summary>
    /// The cast comes before the product, so a slider at 32.9 counts as 32 and the budget is a
    /// multiple of 1024.
    /// </summary>
    public int GetVoxelBudget() => (int)m_budgetSlider.GetValue() * k_budgetUnit;

    [Agreed]
    public (float VoxelSize, int X, int Y, int Z) GetGridParameters() => (m_currentVoxelSize, m_currentSizeX, m_currentSizeY, m_currentSizeZ);

    public void RefreshScanInside() => m_colorPickerPopup.SceneObject.SetActive(m_scanInsideToggle.IsToggled());

    public void ScanPressed() => m_owner.BeginScan(GetVoxelBudget(), m_subsampleToggle.IsToggled(), m_scanInsideToggle.IsToggled(), m_colorPickerPopup.GetColor());
    public void CancelPressed() => m_owner.CancelScanRequest();
    public void ClosePressed() => m_owner.QuitServiceRequest();

    public void UpdateScanProgess(float progress) => m_progress.SetProgress(progress, FormattableString.Invariant($"{progress * 100:0.0} %"));

    /// <summary>
    /// False shows the progress page, and then also empties the bar and the old figures so that a
    /// new scan doesn't begin with those of the last.
    /// </summary>
    public void SetScanMenuEnabled(bool isEnabled)
    {
        m_scanEnabledContent.SetActive(isEnabled);
        m_scanDisabledContent.SetActive(!isEnabled);
        if (isEnabled)
            return;
        m_progress.SetProgress(0, "");
        ClearVoxelStats();
    }

    public void SetSourceStats(int triangles, long memory) => m_sourceStatsText.SetText(Describe(triangles, memory));
    public void SetVoxelStats(int triangles, long memory) => m_voxelStatsText.SetText(Describe(triangles, memory));
    public void ClearVoxelStats() => m_voxelStatsText.SetText("Voxelize first");

    /// <summary>
    /// Looks among inactive objects too, so the bar is found while the window is hidden.
    /// </summary>
    public Beacon? GetDragHandleBeacon() => SceneObject.GetBelow<InteractibleWindowDragHandle>(inactiveToo: true)?.GetBeacon();

    protected override void OnCreated()
    {
        base.OnCreated();
        m_colliderModeSelect.EnableBallCollider(false);
        m_budgetSlider.SetValueVisual(k_firstVoxels);
    }

    protected override void OnFrame()
    {
        // Without a living owner there is no position to ask for, and the arrow keeps its last
        // aim.
        if (m_owner.IsAlive())
            m_laserPointer.PointAt(m_owner.GetEditObjectPosition());
    }

    /// <summary>
    /// Triangles are cut to whole thousands by integer division, so 1999 gives 1K and 999 gives 0K.
    /// Memory comes in bytes: 1572864 gives 1.5 MB.
    /// </summary>
    private static string Describe(int triangles, long memory) =>
        FormattableString.Invariant($"Polys: {triangles / 1000}K  -  Memory: {memory / 1048576f:0.##} MB");

    private void ShowWarnings(bool areShown)
    {
        m_warningsDialog.SetActive(areShown);
        m_scanDialog.SetActive(!areShown);
    }

    private void ScanInsidePressed()
    {
        RefreshScanInside();
        ClearVoxelStats();
        if (m_scanInsideToggle.IsToggled())
            FloatingTextManager.Instance.OrNull()?.Display("- BETA -", m_scanInsideToggle.Transform.Position);
    }

    private void OnColliderChanged() => m_colliderModeSelect.WarnOfExactCollider();
    /// <summary>
    /// Style is read at the time of the event, so one handler serves both the solid and the flat
    /// control.
    /// </summary>
    private void OnMeshingChanged() => m_owner.SetMeshingMode(Style.GetMeshingMode());
    private void OnSelfShadingToggleChanged() => m_owner.SetSelfShading(Style.GetSelfShadingIntensity());
}
