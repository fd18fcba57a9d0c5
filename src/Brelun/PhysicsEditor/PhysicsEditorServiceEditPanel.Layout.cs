/*
 * Builds the panel's controls and wires each to its handler. Template makes the window and calls
 * Layout, which lays out the main settings first and then the four advanced tabs through
 * AddMotion, AddBalance, AddSurface and AddField. Along the way it fills the authored fields that
 * the rest of the class reads. Several choices are known only by their index, so the order of the
 * labels here has to agree with the enums and arrays they are matched to.
 */
using Brelun.Physics;
using Platform.Text;

namespace Brelun.PhysicsEditor;

public sealed partial class PhysicsEditorServiceEditPanel
{
    private const float k_width = 0.156f, k_wideWidth = 0.352f, k_wideHeight = 0.252f;
    private const float k_previewWidth = 0.06f, k_previewHeight = 0.072f, k_axisName = 0.006f, k_turnLabel = 0.07f;

    /// <summary>What everybody sets has larger letters and longer sliders. Then the column is as high as the wide window.</summary>
    private const float k_larger = 1.2f;

    /// <summary>Step of anything that is set between nothing and much.</summary>
    private const float k_step = 0.1f;

    /// <summary>The most that can be set: gravity in times normal, and drag. Fields have limits of their own.</summary>
    private const float k_strongestGravity = 2, k_mostDrag = 5;

    /// <summary>
    /// The order gives the index in the slider and toggle arrays: X is 0, Y is 1, Z is 2.
    /// PinConstraintsChanged and ShowCenterOfGravity count on it.
    /// </summary>
    private static readonly string[] s_axes = ["X", "Y", "Z"];

    [Authored] private UIWindowBody m_body = null!;
    [Authored] private LaserPointerArrow m_laserPointer = null!;
    [Authored] private UIToggle3D m_enabledToggle = null!, m_advancedToggle = null!, m_frozenToggle = null!;
    [Authored] private UIInputTextField m_massInputField = null!;
    [Authored] private UIButton3D m_lighterButton = null!, m_heavierButton = null!;
    [Authored] private UISlider3D m_bouncynessSlider = null!, m_gravitySlider = null!;
    [Authored] private UIToggleGroup m_tabButtons = null!;
    /// <summary>
    /// Indexed by the value of Tab; OnTabPressed shows the one whose index equals OpenTab.
    /// </summary>
    [Authored] private SceneObject[] m_tabs = null!;

    [Authored] private UISlider3D m_dragSlider = null!, m_angularDragSlider = null!;
    [Authored] private UIToggleGroup m_collisionToggleGroup = null!;

    [Authored] private BalanceView m_balance = null!;
    [Authored] private UIToggle3D m_pinContraintToggle = null!;

    // One for each axis.
    [Authored] private UISlider3D[] m_centerOfGravitySliders = null!;
    /// <summary>
    /// On means that turning about the axis is allowed, the opposite of the block flags that the
    /// service takes.
    /// </summary>
    [Authored] private UIToggle3D[] m_pinRotationAllowToggles = null!;

    [Authored] private SceneObject m_pinEnabledContent = null!;

    [Authored] private UISlider3D m_statFrictionSlider = null!, m_dynFrictionSlider = null!;
    [Authored] private UIToggleGroup m_bounceCombineGroup = null!, m_frictionCombineGroup = null!;

    [Authored] private UIPopupChoice m_gravitationType = null!, m_gravDirection = null!, m_gravForceType = null!;
    [Authored] private SceneObject m_gravDirectionContent = null!, m_gravitationalContent = null!;
    [Authored] private UIToggle3D m_antigravityToggle = null!;
    [Authored] private UISlider3D m_gravReachSlider = null!, m_gravStrengthSlider = null!, m_gravDragSlider = null!, m_gravAngularDragSlider = null!;

    /// <summary>
    /// The fields marked null! get their values when this callback runs Layout, so Layout must
    /// assign each control that the handlers and RefreshUI use.
    /// </summary>
    internal static readonly Template Template = Ui.Window<PhysicsEditorServiceEditPanel>("Physics", theme: 1, (panel, ui) => panel.Layout(ui));

    private void Layout(Ui ui)
    {
        ui.Frame("Edit Physics", k_width, ClosePressed, TooltipID.PHYSICS_EDITOR);
        // The wide size is for the advanced settings; RefreshUI switches to it through SetWide
        // when the Advanced toggle is on.
        m_body = ui.Widens(k_wideWidth, k_wideHeight);
        ui.Gap(UiStyle.k_betweenGroups);
        ui.Group("Main settings", () =>
        {
            // The text is only a start: RefreshUI replaces it with Off, Frozen or Active.
            m_enabledToggle = ui.Toggle("Physics are Off", EnabledPressed);
            ui.Gap();
            ui.Caption("Weight", "kg");
            ui.Row(() =>
            {
                // The sign is all that StepMass uses of its argument: below zero it looks for a
                // smaller mass, above zero for a larger one.
                m_lighterButton = ui.IconButton(Icons.Minus, "Lighter", () => StepMass(-1));
                // Takes decimals with up to three places. The lower limit is negative, so a typed
                // -5 lies within the range, and MassInputChanged can turn it into 5 and tell the
                // user why.
                m_massInputField = ui.TextField("", MassInputChanged);
                (m_massInputField.m_contentType, m_massInputField.m_mostDecimals) = (UIInputTextField.CONTENT_TYPE.DECIMAL, 3);
                (m_massInputField.m_minValue, m_massInputField.m_maxValue, m_massInputField.m_isReplacedByTyping) = (-k_mostMass, k_mostMass, true);
                m_massInputField.m_text.m_alignment = TextJustify.Center;
                m_heavierButton = ui.IconButton(Icons.Plus, "Heavier", () => StepMass(1));
            });
            ui.Gap();
            // Belongs to the material, so RefreshUI does not disable it with the other main
            // settings when physics are off.
            m_bouncynessSlider = ui.Slider("Bounce", 0, 1, k_step, BouncynessChanged);
            ui.Gap();
            // Runs from 0, no gravity, to 2, twice the normal, with 1 in the middle.
            m_gravitySlider = ui.Slider("Gravity", 0, k_strongestGravity, k_step, GravityMultiplierChanged, "times normal");
            ui.Gap();
            m_advancedToggle = ui.Toggle("Advanced", AdvancedPressed);
        }, scale: k_larger);
        // Has to come after the main group, whose callback assigns m_advancedToggle; before that
        // the field is still null.
        m_body.Follow(m_advancedToggle.SceneObject, down: true);
        ui.Unfolding("Advanced settings", () =>
        {
            // The labels must stand in the order of the Tab enum, because OpenTab casts the index
            // of the active button to it.
            m_tabButtons = ui.Choice(OnTabPressed, "Motion", "Balance", "Surface", "Field");
            // The groups share one place, and OnTabPressed makes one of them active at a time.
            // Their order has to match the labels above: "Surface" is third in both, index 2.
            ui.Stack(() => m_tabs =
            [
                ui.Group("Motion", () => AddMotion(ui)),
                ui.Group("Balance", () => AddBalance(ui)),
                ui.Group("Surface", () => AddSurface(ui)),
                ui.Group("Field", () => AddField(ui)),
            ]);
        });
        m_laserPointer = ui.PointerArrow();
    }

    private void AddMotion(Ui ui)
    {
        m_frozenToggle = ui.Toggle("Frozen", FrozenPressed);
        ui.Gap();
        m_dragSlider = ui.Slider("Air drag", 0, k_mostDrag, k_step, DragSliderChanged);
        ui.Gap();
        m_angularDragSlider = ui.Slider("Spin drag", 0, k_mostDrag, k_step, AngularDragSliderChanged);
        ui.Gap();
        ui.Text("Collision quality");
        // Four labels for the four entries of s_collisionModes, matched by place: "Mega" is index
        // 3 and chooses ContinuousDynamic. A new label needs an entry there, or the lookup runs
        // past the end.
        m_collisionToggleGroup = ui.Choice(CollisionToggleGroupChanged, "Low", "Medium", "High", "Mega");
    }

    private void AddBalance(Ui ui)
    {
        ui.Row(() =>
        {
            ui.Column(k_previewWidth, () => m_balance = BalanceView.Add(ui, k_previewHeight));
            // One slider for each axis, with 0.5 as the middle. A step of 0.01 here becomes 0.02
            // on the service's scale from -1 to 1.
            ui.Column(() => m_centerOfGravitySliders = Array.ConvertAll(s_axes, axis => ui.LineSlider(axis, k_axisName, 0, 1, 0.01f, CenterOfGravityChanged)));
        });
        ui.Button("Reset the centre", Icons.Reset, ResetCenterOfGravityPressed);
        ui.Gap();
        m_pinContraintToggle = ui.Toggle("Pinned in the air", PinConstraintsChanged);
        // Kept in a field because RefreshPinConstraints shows this group only while the thing is
        // pinned.
        m_pinEnabledContent = ui.Group("Turning", () => ui.Row(() =>
        {
            ui.Label("May turn about", k_turnLabel);
            // The three latches and the pin toggle share one handler, which reads all four and
            // sends them together.
            m_pinRotationAllowToggles = Array.ConvertAll(s_axes, axis => ui.Latch(axis, null, PinConstraintsChanged));
        }));
    }

    private void AddSurface(Ui ui)
    {
        m_statFrictionSlider = ui.Slider("Grip at rest", 0, 1, k_step, StaticFrictionChanged);
        ui.Gap();
        m_dynFrictionSlider = ui.Slider("Grip while sliding", 0, 1, k_step, DynamicFrictionChanged);
        ui.Gap();
        ui.Text("Bounce, where two things touch");
        // Both combine groups use the same labels, and the index of the chosen one is itself the
        // mode that goes to the material.
        m_bounceCombineGroup = ui.Choice(BounceCombineToggleGroupChanged, s_combineModes);
        ui.Text("Grip, where two things touch");
        m_frictionCombineGroup = ui.Choice(FrictionCombineToggleGroupChanged, s_combineModes);
    }

    private void AddField(Ui ui)
    {
        ui.Row(() =>
        {
            ui.Column(() =>
            {
                ui.Text("Field around it");
                // "None", "Sphere" and "Flat" are cast by index to ForceField_Type, so a label
                // added or moved here needs the same change in the enum.
                m_gravitationType = ui.PopupChoice(GravitationTypeChanged, "None", "Sphere", "Flat");
            });
            // Its own group, apart from the type popup, so that it can be hidden for fields that
            // aren't flat while the type can still be changed.
            m_gravDirectionContent = ui.Group("Direction", () =>
            {
                ui.Text("Towards");
                // Cast by index to ForceField_Orientation, which ties the order of these six
                // labels to that enum.
                m_gravDirection = ui.PopupChoice(GravitationDirectionChanged, "Up", "Down", "Left", "Right", "Forward", "Back");
            });
        });
        // Holds what only matters once there is a field. The type popup stays outside, or a thing
        // without a field could never be given one here.
        m_gravitationalContent = ui.Group("Field", () =>
        {
            ui.Row(() =>
            {
                ui.Column(() =>
                {
                    ui.Text("Force");
                    m_gravForceType = ui.PopupChoice(GravitationForceTypeChanged, "Gravitational", "Constant");
                });
                ui.Column(() =>
                {
                    ui.Text("Pushes away");
                    m_antigravityToggle = ui.Toggle("Antigravity", AntigravityPressed);
                });
            });
            ui.Row(() =>
            {
                // Starts at one step, 0.1, and not at 0 as the strength does, so a field always
                // has some reach; "None" is the way to take it away.
                m_gravReachSlider = ui.Slider("Reach", k_step, ForceField.k_farthestReach, k_step, GravitationalReachChanged, "m");
                m_gravStrengthSlider = ui.Slider("Strength", 0, ForceField.k_mostStrength, k_step, GravitationalStrengthChanged);
            });
            ui.Row(() =>
            {
                // The field's own drag, limited by ForceField, and not the thing's air drag from
                // the Motion tab, which ends at k_mostDrag.
                m_gravDragSlider = ui.Slider("Drag", 0, ForceField.k_mostDrag, k_step, GravitationalDragChanged);
                m_gravAngularDragSlider = ui.Slider("Spin drag", 0, ForceField.k_mostDrag, k_step, GravitationalAngularDragChanged);
            });
        });
    }
}
