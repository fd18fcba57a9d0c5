/*
 * Gives a widget a simple mesh, matching colliders and a size. OnCreated makes sure that there is
 * a renderer, and OnStart calls UpdateData, which does the rest and tells the owner. Whoever
 * changes the fields later has to call UpdateData again.
 */
namespace Brelun.UI;

/// <summary>A widget's shape that is a box, a ball or another simple body of a set size.</summary>
[Agreed]
public sealed class UIButton3DModelPrimitive : UI3DModel
{
    [Authored(optional: true)] public PrimitiveType m_primitive = PrimitiveType.Cube;
    [Authored(optional: true)] public float m_width = 0.07f, m_height = 0.03f, m_depth = 0.03f;
    [Authored(optional: true)] public bool m_useOnlyBoxColliders;

    protected override void OnCreated()
    {
        if (Get<MeshRenderer>() is null)
            SceneObject.Add<MeshRenderer>();
        // Comes after the renderer is there, because the base looks for it.
        base.OnCreated();
    }

    protected override void OnStart()
    {
        UpdateData();
        base.OnStart();
    }

    public void UpdateData()
    {
        // Old colliders go at once, so that repeated calls don't pile them up.
        foreach (Collider old in SceneObject.GetAll<Collider>())
            old.DestroyNow();
        Mesh mesh = MeshOf(m_primitive);
        Get<MeshRenderer>()!.Mesh = mesh;
        if (m_useOnlyBoxColliders)
            SceneObject.Add<BoxCollider>(box => (box.Center, box.Size) = (mesh.Bounds.Center, mesh.Bounds.Size));
        else
            AddCollider(mesh);
        // The size is only a scale on the object: mesh and box bounds stay in the mesh's own
        // units.
        Transform.LocalScale = new Vector3(m_width, m_height, m_depth);
        GetOwner().OrNull()?.On3DModelChanged();
    }

    private void AddCollider(Mesh mesh)
    {
        switch (m_primitive)
        {
            case PrimitiveType.Cube:
                SceneObject.Add<BoxCollider>();
                break;
            case PrimitiveType.Sphere:
                SceneObject.Add<SphereCollider>();
                break;
            case PrimitiveType.Capsule or PrimitiveType.Cylinder:
                SceneObject.Add<CapsuleCollider>();
                break;
            default:
                // Plane and Quad end here and take the mesh itself as their collider.
                SceneObject.Add<MeshCollider>(collider => collider.Mesh = mesh);
                break;
        }
    }

    /// <summary>
    /// Cube, like a value outside the enum, falls through to the box.
    /// </summary>
    private static Mesh MeshOf(PrimitiveType kind) => kind switch
    {
        PrimitiveType.Sphere => Primitives.Sphere,
        PrimitiveType.Capsule => Primitives.Capsule,
        PrimitiveType.Cylinder => Primitives.Cylinder,
        PrimitiveType.Plane => Primitives.Plane,
        PrimitiveType.Quad => Primitives.Quad,
        _ => Primitives.Box,
    };

    public enum PrimitiveType { Sphere, Capsule, Cylinder, Cube, Plane, Quad }
}
