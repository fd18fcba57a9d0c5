/*
 * Builds the gravity tool's tree of objects and describes its panel. Build stores the parts in the
 * authored fields, from which OnCreated takes the arrow's scale, the apple's starting place and
 * its RigidBody. The panel is not in that tree: OnCreated makes it from s_panel and finds the
 * slider in it.
 */
namespace Brelun.Physics;

public sealed partial class GravityTool
{
    private const float k_step = 0.1f;

    /// <summary>Scale of the panel, which is read from where one sees the whole tool.</summary>
    private const float k_panelScale = 2;

    private static readonly Template s_panel = Ui.Window<UIWindow3D>("Room gravity", theme: 1, (_, ui) =>
    {
        ui.Frame("Gravity", 0.15f);
        // The callback is empty because OnCreated adds OnSliderValueChanged to the slider itself.
        ui.Slider("Strength", PhysicsManager.k_weakestToChoose, PhysicsManager.k_strongestToChoose, k_step, () => { }, "times normal");
    });

    private SceneObject m_controlPanel = null!;
    private UISlider3D m_slider = null!;

    /// <summary>Where the panel stands: above the tool.</summary>
    [Authored] private Transform m_controlPanelTransform = null!;

    [Authored] private Transform m_arrowTransform = null!;
    [Authored] private SceneObject m_apple = null!;

    [Template("Tools/GravityTool")]
    private static void Build(BuildScope scope)
    {
        SceneObject model = ToolParts.AddBase<GravityTool>(scope, "gravitystand", new Vector3(0.164f, 0.0195f, 0.164f));
        model.Add<BoxCollider>(box => (box.Center, box.Size) = (new Vector3(-0.054f, 0.11f, 0.02f), new Vector3(0.012f, 0.2f, 0.012f)));
        var tool = scope.Root.Get<GravityTool>()!;
        tool.m_controlPanelTransform = scope.Child("Panel place", new Vector3(0, 0.34f, 0)).Transform;
        SceneObject arrow = scope.Child("Arrow", new Vector3(0.06f, 0.112f, 0.026f), parent: model);
        // The mesh is turned on a child of its own, so that SyncValues can set the arrow's
        // rotation without undoing these -90 degrees.
        ToolParts.Show(scope.Child("Shape", rotation: Rotation.FromEuler(-90, 0, 0), parent: arrow), "gravityarrow");
        tool.m_arrowTransform = arrow.Transform;
        tool.m_apple = scope.Child("Apple", new Vector3(0.0125f, 0.16f, 0.009f), parent: model);
        // AddBase puts the model on the static layer, but the apple below it has a body and falls.
        tool.m_apple.Layer = Layers.DynamicObj;
        ToolParts.Show(tool.m_apple, "apple");
        tool.m_apple.Add<SphereCollider>(ball => ball.Radius = 0.021f);
        tool.m_apple.Add<RigidBody>(body => (body.Mass, body.IsInterpolated) = (0.1f, true));
    }
}
