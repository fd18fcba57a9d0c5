/*
 * Supplies the default arrow: the template's callback gives a renderer the mesh from MakeArrow and
 * a white material, which OnCreated then tints.
 */
namespace Brelun.Sharing;

public sealed partial class MainToyFinder
{
    private static readonly Template s_arrow = new("Toy arrow", scope => scope.Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = MakeArrow();
        renderer.Material = new Material(Shading.Unlit, Colour.White);
        renderer.CastsShadows = false;
    }));

    /// <summary>A flat arrowhead, seen from both sides.</summary>
    private static Mesh MakeArrow()
    {
        const float length = 0.05f, width = 0.018f, notch = 0.012f;
        var builder = new MeshBuilder();
        // The tip must lie towards +z, the axis that PointTo turns to the toy.
        Vector3 tip = new(0, 0, length), left = new(-width, 0, 0), right = new(width, 0, 0), middle = new(0, 0, notch);
        builder.AddFace(middle, left, tip, right);
        // The same corners in reverse order face the other way.
        builder.AddFace(middle, right, tip, left);
        return builder.ToMesh("Arrow");
    }
}
