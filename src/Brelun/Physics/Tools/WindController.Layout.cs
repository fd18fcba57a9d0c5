namespace Brelun.Physics;

public sealed partial class WindController
{
    private static readonly Vector3 s_hub = new(0, 0.135f, 0);

    /// <summary>Where the display is: on the box at the back of the foot.</summary>
    private static readonly Pose s_display = new(new Vector3(0, 0.0323f, -0.062f), Rotation.FromEuler(30, 0, 0));

    /// <summary>The part that turns with the wind. The foot stays as it stands.</summary>
    [Authored] private SceneObject m_modelParent = null!;

    [Authored] private SceneObject m_blades = null!;

    /// <summary>The gusts, seen while somebody operates the fan.</summary>
    [Authored] private SceneObject m_vfxParent = null!;

    [Authored] private UIText3D m_textMesh = null!;

    [Template("Tools/WindGenerator")]
    private static void Build(BuildScope scope)
    {
        SceneObject model = ToolParts.AddBase<WindController>(scope, "windfoot", new Vector3(0.12f, 0.019f, 0.12f));
        scope.Child("Noise", s_hub, parent: scope.Child("VFX")).Add<NoiseCubes>();
        SceneObject head = scope.Child("Fan", s_hub, parent: model), blades = scope.Child("Blades", parent: head);
        ToolParts.Show(head, "windhead");
        ToolParts.Show(blades, "windblades");
        model.Add<BoxCollider>(box => (box.Center, box.Size) = (s_hub, new Vector3(0.155f, 0.155f, 0.04f)));
        SceneObject display = scope.Child("Display", s_display.Position, s_display.Rotation, model);
        var controller = scope.Root.Get<WindController>()!;
        (controller.m_modelParent, controller.m_blades, controller.m_vfxParent) = (head, blades, scope.Root.FindChild("VFX")!);
        controller.m_textMesh = display.Add<UIText3D>(text => (text.m_size, text.m_depth) = (0.005f, UiStyle.k_letterDepth));
    }
}
