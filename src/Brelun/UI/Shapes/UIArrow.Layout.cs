/*
 * Builds the arrow's object tree and hands its two movable parts to the component, which sets
 * their length later. The thickness lies in the shaft's x and y scale, so a change of length
 * leaves it alone.
 */
namespace Brelun.UI;

public sealed partial class UIArrow
{
    private const float k_thickness = 0.0025f, k_headRadius = 0.006f;

    /// <summary>Length of the head beyond the arrow's own.</summary>
    internal const float k_headLength = 0.018f;

    private static readonly Mesh s_head = MakeHead();

    public static readonly Template Template = new("Arrow", scope =>
    {
        var material = new Material(Shading.Unlit, UiStyle.s_periwinkle);
        SceneObject shaft = scope.Child("Shaft"), head = scope.Child("Head");
        shaft.Transform.LocalScale = new Vector3(k_thickness, k_thickness, 1);
        SceneObject rod = scope.World.CreateObject("Rod", shaft);
        // Puts the rod's middle at half the shaft's z scale: at a scale of 0.25 it lies at 0.125,
        // so the rod grows from the origin.
        rod.Transform.LocalPosition = new Vector3(0, 0, 0.5f);
        Show(rod, Primitives.Box);
        Show(head, s_head);
        scope.Add<UIArrow>(arrow => (arrow.m_shaft, arrow.m_head) = (shaft, head));

        void Show(SceneObject part, Mesh mesh) => part.Add<MeshRenderer>(renderer =>
        {
            (renderer.Mesh, renderer.Material) = (mesh, material);
            renderer.CastsShadows = renderer.ReceivesShadows = false;
        });
    });

    private static Mesh MakeHead()
    {
        var builder = new MeshBuilder();
        // The profile runs from the base's middle to its rim and on to the tip; the turn lays the
        // axis along z.
        Solids.AddLathe(builder, [new(0, 0), new(k_headRadius, 0), new(0, k_headLength)], default, Rotation.FromEuler(90, 0, 0));
        return builder.ToMesh("Arrow head");
    }
}
