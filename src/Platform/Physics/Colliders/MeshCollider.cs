using Jitter2.Collision.Shapes;

namespace Platform.Physics;

/// <summary>
/// The hull of a mesh, or the mesh itself, which dynamic bodies can't carry. Set the mesh again after changing it.
/// </summary>
public sealed class MeshCollider : Collider
{
    /// <summary>Part of the largest scale up to which another one counts as flat.</summary>
    private const float k_flat = 1e-7f;

    private Mesh? m_mesh;
    private bool m_isConvex;

    /// <summary>The box around the mesh in the object's frame.</summary>
    private Bounds m_box;

    public Mesh? Mesh
    {
        get => m_mesh;
        set
        {
            m_mesh = value;
            NoteChanged();
        }
    }

    public bool IsConvex
    {
        get => m_isConvex;
        set
        {
            if (m_isConvex == value)
                return;
            m_isConvex = value;
            NoteChanged();
        }
    }

    private protected override RigidBodyShape? MakeShape(Vector3 scale)
    {
        Triangles = null;
        if (m_mesh is null || m_mesh.IsDestroyed)
            return null;
        if (m_isConvex)
        {
            Hull hull = World.Physics.Baked.Hull(m_mesh);
            m_box = hull.Bounds;
            return hull.At(SignedScale);
        }
        // Flattened to nothing it has no sides to touch.
        if (Vector3.LessThanOrEqualAny(scale, new Vector3(scale.LargestComponent() * k_flat)))
            return null;
        Triangles = World.Physics.Baked.Triangles(m_mesh);
        m_box = Triangles.Bounds;
        return null;
    }

    private protected override Bounds BoxAt(Vector3 place, Quaternion turn) =>
        Convex is null && Triangles is null ? base.BoxAt(place, turn) : m_box.Placed(place, turn, SignedScale);

    private protected override Vector3 ClosestLocal(Vector3 local) =>
        Triangles is null ? base.ClosestLocal(local) : Triangles.ClosestPoint(local, SignedScale);

    private protected override bool HitsLocal(Ray ray, float length, out Vector3 normal, out float distance)
    {
        if (Triangles is null)
            return base.HitsLocal(ray, length, out normal, out distance);
        normal = default;
        distance = 0;
        // The direction keeps its stretched length, so distances stay metres.
        if (!Triangles.Raycast(ray.Origin / SignedScale, ray.Direction / SignedScale, length, out TriangleHit hit))
            return false;
        normal = Vector3.Normalize(hit.Normal / SignedScale);
        distance = hit.Distance;
        return true;
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (MeshCollider)source;
        Mesh = original.Mesh;
        IsConvex = original.IsConvex;
    }
}
