using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>A collider as an entry of the query tree.</summary>
internal sealed class ColliderProxy(Collider collider) : IDynamicTreeProxy, IRayCastable, ISweepTestable
{
    /// <summary>Metres by which its box in the tree is larger on each side: most moves then cost nothing.</summary>
    private const float k_margin = 0.01f;

    private object? m_shape;
    private Vector3 m_scale;
    private Vector3 m_place;
    private Quaternion m_turn;

    /// <summary>How far it reaches from its place to the farthest corner of the box.</summary>
    private float m_reach;

    internal Collider Collider { get; } = collider;

    /// <summary>It already waits to be brought up to date.</summary>
    internal bool IsQueued { get; set; }

    internal bool IsListed { get; set; }

    /// <summary>Layer of the tree that it is in.</summary>
    internal int Layer { get; set; }

    public int SetIndex { get; set; } = -1;
    public int NodePtr { get; set; } = -1;
    public JVector Velocity => default;
    public JBoundingBox WorldBoundingBox { get; private set; }

    /// <summary>Answers whether the collider has left its box, which is then another one.</summary>
    internal bool Refresh()
    {
        Collider.Refresh();
        if (IsUpToDate)
            return false;
        Bounds box = Collider.WorldBounds;
        (m_shape, m_scale, m_place, m_turn) = (Collider.Shape, Collider.SignedScale, Collider.Place, Collider.Turn);
        m_reach = Vector3.Distance(box.Center, m_place) + box.Extents.Length();
        WorldBoundingBox = box.Grown(k_margin).ToUnits();
        return true;
    }

    /// <summary>The box still holds the collider.</summary>
    internal bool IsUpToDate => Collider.Shape == m_shape && Collider.SignedScale == m_scale && IsNear();

    /// <summary>Whether no point of the shape is farther than the margin from where it was.</summary>
    private bool IsNear()
    {
        float turn = MathF.Min((Collider.Turn - m_turn).Length(), (Collider.Turn + m_turn).Length());
        return Vector3.Distance(Collider.Place, m_place) + 2 * turn * m_reach < k_margin;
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
