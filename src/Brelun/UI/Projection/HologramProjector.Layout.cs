/*
 * Builds the projector's objects and the beam's mesh for a template. AddTo nests the beam in a
 * projector object and hands it to the component as m_myCone, inactive until StartProjecting
 * switches it on.
 */
namespace Brelun.UI;

public sealed partial class HologramProjector
{
    private const float k_strength = 0.12f;

    /// <summary>Adds a projector with its beam to a template.</summary>
    internal static HologramProjector AddTo(BuildScope scope, SceneObject parent)
    {
        SceneObject projector = scope.Child("Projector", parent: parent);
        // The mesh opens along y; the quarter turn lays that along the forward axis, which OnFrame
        // aims at the window.
        SceneObject cone = scope.Child("Beam", rotation: Rotation.FromEuler(90, 0, 0), parent: projector);
        cone.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = s_pyramid.Value;
            renderer.Material = new Material(Shading.Hologram, UiStyle.s_periwinkle.WithAlpha(k_strength)) { IsTransparent = true, IsDoubleSided = true };
            renderer.CastsShadows = false;
        });
        cone.SetActive(false);
        return projector.Add<HologramProjector>(p => p.m_myCone = cone);
    }

    /// <summary>
    /// One mesh serves all projectors, so size belongs in the beam's scale and not in the vertices.
    /// </summary>
    private static readonly Lazy<Mesh> s_pyramid = new(MakePyramid);

    /// <summary>Four sides that fade towards the window, so that its face stays clear.</summary>
    private static Mesh MakePyramid()
    {
        Vector3[] corners = [new(-0.5f, 1, -0.5f), new(0.5f, 1, -0.5f), new(0.5f, 1, 0.5f), new(-0.5f, 1, 0.5f)];
        var mesh = new Mesh("Beam")
        {
            Vertices = [Vector3.Zero, .. corners],
            Colours = [Colour32.White, .. corners.Select(_ => Colour32.White with { A = 0 })],
            SubMeshes = [[0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 1]],
        };
        mesh.RecalculateNormals();
        return mesh;
    }
}
