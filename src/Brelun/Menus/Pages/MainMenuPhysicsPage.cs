/*
 * Shows the physics of the room and lets its master choose quality and gravity. Toggles and slider
 * only pass the wish to PhysicsManager. The figures are written by PhysicsChangedSetLabels, which
 * listens for changed settings and also runs when the page opens, so changes from elsewhere appear
 * too. The listener lives from OnStart to OnDestroyed, and both must name the same method.
 */
using System.Globalization;
using Brelun.Physics;

namespace Brelun.Menus;

/// <summary>Quality of the room's physics, and its gravity.</summary>
public sealed class MainMenuPhysicsPage : RoomMasterPage, I_UiLayout<MainMenuPhysicsPage>
{
    [Authored] public UIToggleGroup m_qualityToggleGroup = null!;
    [Authored] public UISlider3D m_gravitySlider = null!;
    [Authored] public UIText3D m_timeStepText = null!, m_sleepThreshText = null!, m_contactOffsetText = null!;
    [Authored] public UIText3D m_solverIterText = null!, m_velocityIterText = null!;

    public static void Layout(MainMenuPhysicsPage page, Ui ui) => page.LayoutForMaster(ui, "Only the room master can<br>change the physics.", () =>
    {
        page.m_qualityToggleGroup = ui.Choice(page.QualityPressed, "Low", "Medium", "High", "Mega");
        page.m_gravitySlider = ui.Slider("Gravity", PhysicsManager.k_weakestToChoose, PhysicsManager.k_strongestToChoose, 0.05f,
            page.GravityIntensitySliderChanged, "times normal");
        // These figures only fill the space until PhysicsChangedSetLabels writes the real ones.
        page.m_timeStepText = AddFigure(ui, "Timestep: 0.005", "seconds between two steps");
        page.m_sleepThreshText = AddFigure(ui, "Sleep T: 0.005", "slower things come to rest");
        page.m_contactOffsetText = AddFigure(ui, "Contact off: 0.001", "metres seen as touching");
        page.m_solverIterText = AddFigure(ui, "Solver Iterations: 20", "more: piles stand firmer");
        page.m_velocityIterText = AddFigure(ui, "Velocity Iterations: 10", "more: things bounce truer");
    });

    /// <param name="meaning">For who never wrote an engine.</param>
    private static UIText3D AddFigure(Ui ui, string figure, string meaning) => ui.Entry(figure, meaning);

    protected override void OnStart()
    {
        base.OnStart();
        // It stays registered while the page is closed. Changes are skipped then, and OnEnabled
        // catches up.
        PhysicsManager.Instance.AddOnSettingsChangedListener(PhysicsChangedSetLabels);
    }

    protected override void OnDestroyed()
    {
        // The manager may be gone before the page, hence OrNull. If it lives on, it must not keep
        // calling a destroyed page.
        PhysicsManager.Instance.OrNull()?.RemoveOnSettingsChangedListener(PhysicsChangedSetLabels);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PhysicsChangedSetLabels();
    }

    /// <summary>
    /// With a new master the mark is taken away, until a change of settings or the next opening
    /// sets it from the current level.
    /// </summary>
    [Notice]
    protected override void OnMasterClientChanged()
    {
        base.OnMasterClientChanged();
        m_qualityToggleGroup.ClearAllToggleVisuals();
    }

    [Notice]
    private void OnLocalPlayerDespawned() => m_qualityToggleGroup.ClearAllToggleVisuals();

    /// <summary>
    /// The index of the toggle is the level itself: 0 for Low up to 3 for Mega. Reordering the
    /// words in Layout would change what they choose.
    /// </summary>
    private void QualityPressed() => PhysicsManager.Instance.SetToQuality(m_qualityToggleGroup.GetActiveToggleIndex());

    private void GravityIntensitySliderChanged()
    {
        // Whoever may not change the room moves only the slider; its value goes no further.
        if (MayChange)
            PhysicsManager.Instance.SetGravityMagnitude(m_gravitySlider.GetValue());
    }

    private void PhysicsChangedSetLabels()
    {
        if (!SceneObject.IsActive)
            return;
        PhysicsManager physics = PhysicsManager.Instance;
        PhysicsSpace space = World.Physics;
        m_timeStepText.SetText($"Timestep: {Text(physics.GetTimestep())}");
        m_sleepThreshText.SetText($"Sleep T: {Text(space.SleepThreshold)}");
        m_contactOffsetText.SetText($"Contact off: {Text(space.ContactOffset)}");
        m_solverIterText.SetText($"Solver Iterations: {space.SolverIterations}");
        m_velocityIterText.SetText($"Velocity Iterations: {space.VelocityIterations}");
        m_gravitySlider.SetValueVisual(physics.GetGravityMagnitude());
        // A level below zero has no toggle, so none stays marked.
        if (physics.GetCurrentQualityLevel() is var level && level >= 0)
            m_qualityToggleGroup.SetToggleVisualByIndex(level);
        else
            m_qualityToggleGroup.ClearAllToggleVisuals();
    }

    /// <summary>
    /// Gives at most five decimals without trailing zeros: 0.005 stays "0.005", 1 becomes "1" and
    /// 0.000004 becomes "0". The invariant culture keeps the point, whatever the language of the
    /// system.
    /// </summary>
    private static string Text(float value) => ((decimal)value).ToString("0.#####", CultureInfo.InvariantCulture);
}
