namespace Platform.Physics;

/// <summary>
/// A shape that can be found by queries and, on layers that collide, touched by bodies. It belongs to the nearest
/// <see cref="RigidBody"/> at or above it.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>Never solid: found by queries, and reports what enters it.</summary>
    public bool IsTrigger { get; set; }

    public PhysicMaterial? Material { get; set; }

    public RigidBody? Body => SceneObject.GetAbove<RigidBody>();

    /// <summary>World box with the present transform.</summary>
    public abstract Bounds WorldBounds { get; }

    /// <summary>The nearest point on or in the shape; the point itself when it lies inside.</summary>
    public virtual Vector3 ClosestPoint(Vector3 point) => WorldBounds.ClosestPoint(point);

    /// <summary>A ray against this collider alone.</summary>
    public virtual bool Raycast(Ray ray, float length, out RayHit hit)
    {
        hit = default;
        return false;
    }
}

public sealed class BoxCollider : Collider
{
    public Vector3 Center { get; set; }
    public Vector3 Size { get; set; } = Vector3.One;
    public override Bounds WorldBounds => Bounds.FromSize(Center, Size).Transformed(Transform.ToWorld);
}

public sealed class SphereCollider : Collider
{
    public Vector3 Center { get; set; }
    public float Radius { get; set; } = 0.5f;
    public override Bounds WorldBounds => new Bounds(Center, new Vector3(Radius)).Transformed(Transform.ToWorld);
}

/// <summary>Along the local y axis.</summary>
public sealed class CapsuleCollider : Collider
{
    public Vector3 Center { get; set; }
    public float Radius { get; set; } = 0.5f;

    /// <summary>Over all, with both round ends.</summary>
    public float Height { get; set; } = 2;

    public override Bounds WorldBounds =>
        new Bounds(Center, new Vector3(Radius, Height / 2, Radius)).Transformed(Transform.ToWorld);
}

/// <summary>A convex hull, or the mesh itself, which dynamic bodies can't carry.</summary>
public sealed class MeshCollider : Collider
{
    public Mesh? Mesh { get; set; }
    public bool IsConvex { get; set; }
    public override Bounds WorldBounds => (Mesh?.Bounds ?? default).Transformed(Transform.ToWorld);
}
