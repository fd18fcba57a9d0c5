/*
 * Builds the marker's object tree: two discs, the grid, a label, and on the root the collider and
 * the components that let a user take hold of it. AddTo hands the parts to the StageCenterMarker,
 * which afterwards only switches them on and off. Neither disc is hidden here, so LockMarker or
 * UnlockMarker has to be called to choose one.
 */
using Brelun.Physics;

namespace Brelun.Manipulation;

public sealed partial class StageCenterMarker
{
    /// <summary>Metres that the marker lies above the floor, in which the grid would flicker.</summary>
    private const float k_aboveFloor = 0.002f;

    /// <summary>Colour of the locked marker, which is there for who looks for it.</summary>
    private static readonly Colour s_trace = UiStyle.s_body with { A = 0.12f };

    /// <summary>
    /// Shared by the unlocked disc and the collider, so that the area to grab matches the disc that
    /// is seen.
    /// </summary>
    private const float k_unlockedDiameter = 0.12f;

    /// <summary>Where the marker's label stands: above and behind it, so that it hides nothing from who looks down.</summary>
    private static readonly Vector3 s_label = new(0, 0.1f, 0.12f);

    internal static StageCenterMarker AddTo(BuildScope scope)
    {
        SceneObject root = scope.Child("Center marker");
        SceneObject locked = AddDisc(scope, root, "Locked", 0.06f, s_trace);
        SceneObject unlocked = AddDisc(scope, root, "Unlocked", k_unlockedDiameter, UiStyle.s_honey);
        SceneObject grid = GLGrid.AddTo(scope, root, new Vector3(0, k_aboveFloor, 0));
        SceneObject label = scope.Child("Label", s_label, parent: root);
        label.Add<UIText3D>(text =>
        {
            text.m_text = "Room centre";
            text.m_size = 0.025f;
            text.m_plateColor = UiStyle.s_ink;
        });
        label.Add<BillboardLerped>();
        // Hidden until a pointer enters the marker.
        label.SetActive(false);
        root.Layer = Layers.UI;
        root.Add<BoxCollider>(box => box.Size = new Vector3(k_unlockedDiameter, 0.01f, k_unlockedDiameter));
        // Has to be on the same object as the StageCenterMarker, which looks it up there to
        // register itself.
        root.Add<InteractibleStage>(interactible => (interactible.m_snappingSupport, interactible.m_scaleSupport) = (false, false));
        return root.Add<StageCenterMarker>(marker =>
        {
            marker.m_lockedModel = locked;
            marker.m_unlockedModel = unlocked;
            marker.m_myGrid = grid;
            marker.m_sceneCenterLabel = label;
            marker.m_grabHandlePrefab = SceneCenterGrabHandleWindow.Template;
        });
    }

    private static SceneObject AddDisc(BuildScope scope, SceneObject root, string name, float diameter, Colour colour)
    {
        SceneObject disc = scope.Child(name, parent: root);
        disc.Transform.LocalScale = new Vector3(diameter, 0.002f, diameter);
        disc.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = Primitives.Cylinder;
            // Only a colour with alpha below 1 is drawn as transparent, such as s_trace with its
            // 0.12.
            renderer.Material = new Material(Shading.Interface, colour) { IsTransparent = colour.A < 1 };
        });
        return disc;
    }
}
