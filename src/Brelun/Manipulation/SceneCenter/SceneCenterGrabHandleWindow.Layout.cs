/*
 * Builds the template of the handle window: a ball with a ring to grab, a marker with a nose, and
 * the pointer arrow. The builder fills the authored fields on which OnCreated and OnFrame in the
 * rest of the class rely. The marker is a child of the window, so a drag carries it along, and
 * PlacePreviewMarker has to set it back on the ground in each frame.
 */
namespace Brelun.Manipulation;

public sealed partial class SceneCenterGrabHandleWindow
{
    private const float k_handleRadius = 0.03f;
    private const float k_markerRadius = 0.12f;

    private static readonly Material s_handle = new(Shading.Lit, UiStyle.s_ivory) { Roughness = 0.5f };
    private static readonly Material s_marker = new(Shading.Unlit, UiStyle.s_honey);

    private static readonly Lazy<Mesh> s_handleMesh = MeshBuilder.DrawLater("Handle", builder =>
    {
        Solids.AddBall(builder, new Vector3(k_handleRadius), Vector3.Zero, 16);
        Solids.AddRing(builder, k_handleRadius * 1.4f, 0.004f, Vector3.Zero, Quaternion.Identity, sides: 32);
    });

    /// <summary>A ring, and a nose that shows where the scene's front is.</summary>
    private static readonly Lazy<Mesh> s_markerMesh = MeshBuilder.DrawLater("Marker", builder =>
    {
        Solids.AddRing(builder, k_markerRadius, 0.006f, Vector3.Zero, Quaternion.Identity, sides: 40);
        // A cone turned from Y to Z: its base sits on the ring at 0.12, and its tip reaches 0.12 +
        // 0.05 = 0.17.
        Solids.AddLathe(builder, [new(0, 0), new(0.02f, 0), new(0, 0.05f)], Vector3.UnitZ * k_markerRadius, Rotation.FromTo(Vector3.UnitY, Vector3.UnitZ));
    });

    internal static readonly Template Template = Ui.Window<SceneCenterGrabHandleWindow>("Scene center handle", theme: 1, (window, ui) =>
    {
        SceneObject handle = Add(window, "Model", s_handleMesh.Value, s_handle);
        handle.Layer = Layers.StaticObj;
        // The radius of 0.045 also covers the ring at 0.042. Being a trigger, it is passed over by
        // the window's own downward rays, which leave triggers out.
        handle.Add<SphereCollider>(ball => (ball.Radius, ball.IsTrigger) = (k_handleRadius * 1.5f, true));
        window.m_previewMarker = Add(window, "Preview marker", s_markerMesh.Value, s_marker);
        window.m_arrowPointer = ui.PointerArrow();
        window.m_myHandleInteractible = window.SceneObject.Add<Interactible>(interactible =>
        {
            interactible.m_isNetworked = interactible.m_transformWithRigidbody = false;
            interactible.m_scaleSupport = interactible.m_snappingSupport = interactible.m_hasMenu = false;
        });
    });

    private static SceneObject Add(SceneCenterGrabHandleWindow window, string name, Mesh mesh, Material material)
    {
        SceneObject part = window.World.CreateObject(name, window.SceneObject);
        part.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (mesh, material));
        return part;
    }
}
