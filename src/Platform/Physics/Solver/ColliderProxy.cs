using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>A collider as an entry of the query tree.</summary>
internal sealed class ColliderProxy(Collider collider) : IDynamicTreeProxy, IRayCastable, ISweepTestable
{
    internal Collider Collider { get; } = collider;

    /// <summary>Already waits to be brought up to date.</summary>
    internal bool IsQueued { get; set; }

    internal bool IsListed { get; set; }

    public int SetIndex { get; set; } = -1;
    public int NodePtr { get; set; } = -1;
    public JVector Velocity => default;
    public JBoundingBox WorldBoundingBox { get; private set; }

    internal void Refresh()
    {
        Collider.Refresh();
        WorldBoundingBox = Collider.WorldBounds.ToUnits();
    }

    public bool RayCast(in JVector origin, in JVector direction, out JVector normal, out float lambda)
    {
        // The tree is asked with a direction of one metre, so the factor is metres too.
        var ray = new Ray(origin.ToMetres(), direction.ToMetres());
        bool hits = Collider.Hits(ray, float.PositiveInfinity, out Vector3 n, out lambda);
        normal = n.ToJitter();
        return hits;
    }

    public bool Sweep<T>(in T support, in JQuaternion orientation, in JVector position, in JVector sweep,
        out JVector pointA, out JVector pointB, out JVector normal, out float lambda) where T : ISupportMappable =>
        Collider.Sweep(support, orientation, position, sweep, Collider.World.Physics.SweepLength, out pointA, out pointB, out normal, out lambda);
}
