/*
 * Shows the state of the edited thing and turns presses and slider moves into calls on m_owner,
 * the service. RefreshUI is the central path: it reads the service again, enables or disables
 * controls, and lets ShowPhysics fill those that need a body. Tabs are switched through
 * OnTabPressed, whether by the user or by Open. SetOwner must come before the other calls, since
 * almost all of them read m_owner. Each frame the pointer and the balance preview follow the
 * thing.
 */
namespace Brelun.PhysicsEditor;

/// <summary>
/// The window of <see cref="PhysicsEditorService"/>. Four things are there for everybody: on or off, weight, bounce and
/// gravity. The rest unfolds beside them.
/// </summary>
public sealed partial class PhysicsEditorServiceEditPanel : UIWindow3D
{
    /// <summary>
    /// The values are indexes into m_tabs and the tab buttons, so the order has to match the one in
    /// Layout.
    /// </summary>
    private enum Tab { Motion, Balance, Surface, Field }

    /// <summary>The ways to collide in the order of the choices, of which the best is the slowest.</summary>
    private static readonly CollisionQuality[] s_collisionModes =
        [CollisionQuality.Discrete, CollisionQuality.Continuous, CollisionQuality.ContinuousSpeculative, CollisionQuality.ContinuousDynamic];

    /// <summary>
    /// A label's index is stored as the combine mode, so changing the order changes what existing
    /// materials mean.
    /// </summary>
    private static readonly string[] s_combineModes = ["Average", "Multiply", "Minimize", "Maximize"];

    private PhysicsEditorService m_owner = null!;

    private Tab OpenTab => (Tab)m_tabButtons.GetActiveToggleIndex();

    public void SetOwner(PhysicsEditorService owner)
    {
        // Set before Open, which leads to RefreshGravitationTab and reads the owner there.
        m_owner = owner;
        // Surface is the one tab that works without physics, and at this point nothing is being
        // edited yet.
        Open(Tab.Surface);
    }

    [Agreed]
    public Beacon? GetDragHandleBeacon() => Get<InteractibleWindowDragHandle>()?.GetBeacon();

    public void RefreshUI()
    {
        bool isEnabled = m_owner.GetPhysicsEnabledState(), isFrozen = m_owner.GetIsFrozen();
        m_body.SetWide(m_advancedToggle.IsToggled());
        m_enabledToggle.SetToggleVisual(isEnabled);
        m_enabledToggle.SetButtonText(!isEnabled ? "Physics are Off" : isFrozen ? "Physics are Frozen" : "Physics Active");
        // These need a body. The bounce slider is left out because the material can be changed
        // without one.
        foreach (UIElement3D element in (ReadOnlySpan<UIElement3D>)[m_massInputField, m_lighterButton, m_heavierButton, m_gravitySlider])
            element.SetInteractionEnabled(isEnabled);
        foreach (Tab tab in (ReadOnlySpan<Tab>)[Tab.Motion, Tab.Balance, Tab.Field])
            m_tabButtons.m_togglesToPreregister[(int)tab].SetInteractionEnabled(isEnabled);
        // Without physics the controls that need them keep their old values, and an open Motion,
        // Balance or Field tab gives way to Surface, since its button has just been disabled.
        if (isEnabled)
            ShowPhysics(isFrozen);
        else if (OpenTab != Tab.Surface)
            Open(Tab.Surface);
        // Read in either case, as the material is there with physics on or off.
        m_bouncynessSlider.SetValueVisual(m_owner.GetMaterialBouncyness());
        m_dynFrictionSlider.SetValueVisual(m_owner.GetMaterialDynamicFriction());
        m_statFrictionSlider.SetValueVisual(m_owner.GetMaterialStaticFriction());
        m_bounceCombineGroup.SetToggleVisualByIndex(m_owner.GetMaterialBounceCombine());
        m_frictionCombineGroup.SetToggleVisualByIndex(m_owner.GetMaterialFrictionCombine());
    }

    /// <summary>The thing has another size, and another weight with it.</summary>
    public void ModelHasBeenScaled() => UpdateScaleDependentProperties();

    public void UpdateScaleDependentProperties()
    {
        // Without physics the getter answers 1, which would look like a real weight, so the field
        // is left alone.
        if (m_owner.GetPhysicsEnabledState())
            m_massInputField.SetNumericValue(m_owner.GetMassAtCurrentScale());
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (UIToggleGroup group in (ReadOnlySpan<UIToggleGroup>)[m_tabButtons, m_collisionToggleGroup, m_bounceCombineGroup, m_frictionCombineGroup])
            group.ForceInitialize();
    }

    protected override void OnFrame()
    {
        // Covers the time before SetOwner as well as an owner that has gone; the lines below call
        // the owner without a check.
        if (!m_owner.IsAlive())
            return;
        m_laserPointer.PointAt(m_owner.GetNearestPoint(m_laserPointer.Transform.Position));
        m_balance.Follow(m_owner.GetEditObjectRotation(), m_owner.GetCenterOfGravityWorldPos());
    }

    private void ShowPhysics(bool isFrozen)
    {
        m_frozenToggle.SetToggleVisual(isFrozen);
        // Turns the mode back into its place among the choices, the reverse of
        // CollisionToggleGroupChanged: Continuous gives 1, "Medium".
        m_collisionToggleGroup.SetToggleVisualByIndex(Array.IndexOf(s_collisionModes, m_owner.GetCollisionDetectionMode()));
        m_gravitySlider.SetValueVisual(m_owner.GetGravityMultiplier());
        UpdateScaleDependentProperties();
        m_angularDragSlider.SetValueVisual(m_owner.GetUnscaledAngularDrag());
        m_dragSlider.SetValueVisual(m_owner.GetUnscaledDrag());
        ShowCenterOfGravity();
        RefreshPinConstraints();
        RefreshGravitationTab();
    }

    private void Open(Tab tab)
    {
        m_tabButtons.SetToggleVisualByIndex((int)tab);
        // Runs the same step as a press by the user, since that is where the contents are switched
        // to match the button.
        OnTabPressed();
    }

    private void OnTabPressed()
    {
        foreach ((int index, SceneObject content) in m_tabs.Index())
            content.SetActive(index == (int)OpenTab);
        // The open tab decides whether the field is displayed in the room, so this must run after
        // each switch, also when leaving the Field tab.
        RefreshGravitationTab();
    }

    private void ClosePressed()
    {
        // The scan reports back to this panel when it gets a result, so it is cancelled before the
        // session is ended.
        m_balance.CancelScan();
        m_owner.QuitServiceRequest();
    }

    private void AdvancedPressed() => RefreshUI();
    /// <summary>
    /// Needs no refresh of its own: the service schedules one once the physics are attached or
    /// taken away.
    /// </summary>
    private void EnabledPressed() => m_owner.SetPhysicsEnabledState(m_enabledToggle.IsToggled());

    private void FrozenPressed()
    {
        m_owner.SetIsFrozen(m_frozenToggle.IsToggled());
        // The text of the enabled toggle also depends on being frozen, so more than this one
        // toggle has to be shown again.
        RefreshUI();
    }

    private void GravityMultiplierChanged() => m_owner.SetGravityMultiplier(m_gravitySlider.GetValue());
    private void DragSliderChanged() => m_owner.SetUnscaledDrag(m_dragSlider.GetValue());
    private void AngularDragSliderChanged() => m_owner.SetUnscaledAngularDrag(m_angularDragSlider.GetValue());
    /// <summary>
    /// The index goes through the array and is not cast, because the order of the choices is the
    /// panel's own.
    /// </summary>
    private void CollisionToggleGroupChanged() => m_owner.SetCollisionDetectionMode(s_collisionModes[m_collisionToggleGroup.GetActiveToggleIndex()]);
    private void BouncynessChanged() => m_owner.SetMaterialBouncyness(m_bouncynessSlider.GetValue());
    private void DynamicFrictionChanged() => m_owner.SetMaterialDynamicFriction(m_dynFrictionSlider.GetValue());
    private void StaticFrictionChanged() => m_owner.SetMaterialStaticFriction(m_statFrictionSlider.GetValue());
    private void BounceCombineToggleGroupChanged() => m_owner.SetMaterialBounceCombine(m_bounceCombineGroup.GetActiveToggleIndex());
    private void FrictionCombineToggleGroupChanged() => m_owner.SetMaterialFrictionCombine(m_frictionCombineGroup.GetActiveToggleIndex());
}
