/*
 * Builds the palm touchpad: a child disc that carries the collider, and on the root the component
 * that measures touches against it.
 */
namespace Brelun.Xr;

public sealed partial class VirtualHandTouchpad
{
    private const float k_radius = 0.0145f;
    private const float k_thickness = 0.004f;

    internal static readonly Template Template = new("Palm touchpad", scope =>
    {
        SceneObject disc = scope.Child("Disc");
        // The cylinder's own radius is 0.5, so 0.029 makes it 0.0145.
        disc.Transform.LocalScale = new Vector3(2 * k_radius, k_thickness, 2 * k_radius);
        disc.Layer = Layers.PhysicsIgnoreLayer;
        MeshCollider cylinder = disc.Add<MeshCollider>(collider => (collider.Mesh, collider.IsConvex, collider.IsTrigger) = (Primitives.Cylinder, true, true));
        scope.Add<VirtualHandTouchpad>(touchpad => touchpad.m_cylinderCollider = cylinder);
    });
}
