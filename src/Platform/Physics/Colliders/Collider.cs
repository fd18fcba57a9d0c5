using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// A shape that can be found by queries and, on layers that collide, touched by bodies. It belongs to the nearest
/// <see cref="RigidBody"/> at or above it.
/// </summary>
public abstract partial class Collider : Component
{
    /// <summary>Tells what bodies touch from mere triggers.</summary>
    public static readonly Predicate<Collider> s_isSolid = static collider => !collider.IsTrigger;

    /// <summary>Flat shapes are given this much, in metres.</summary>
    internal const float k_thinnest = 0.0001f;

    private bool m_isTrigger;
    private bool m_isShapeStale = true;

    /// <summary>Its place or size is beyond all numbers that count.</summary>
    private bool m_isAstray;

    private uint m_stamp;

    private protected Collider()
    {
        Proxy = new ColliderProxy(this);
        Footing = new Footing(this);
    }

    /// <summary>Never solid: found by queries, and reports what enters it.</summary>
    public bool IsTrigger
    {
        get => m_isTrigger;
        set
        {
            if (m_isTrigger == value)
                return;
            m_isTrigger = value;
            NoteChanged();
        }
    }

    public PhysicMaterial? Material { get; set; }

    public RigidBody? Body
    {
        get
        {
            for (SceneObject? o = SceneObject; o is not null; o = o.Parent)
                if (o.Get<RigidBody>() is { IsEnabled: true } body)
                    return body;
            return null;
        }
    }

    /// <summary>World box with the present transform.</summary>
    public Bounds WorldBounds
    {
        get
        {
            Refresh();
            return BoxAt(Place, Turn);
        }
    }

    /// <summary>The world box that it would have if everything were turned about a point.</summary>
    public Bounds BoundsTurned(Vector3 about, Quaternion turn)
    {
        Refresh();
        return BoxAt(about + turn.Rotate(Place - about), turn * Turn);
    }

    /// <summary>The nearest point on or in the shape; the point itself when it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        Refresh();
        Vector3 local = Turn.Inverse().Rotate(point - Place);
        return Place + Turn.Rotate(ClosestLocal(local));
    }

    /// <summary>A ray against this collider alone. One that starts inside a solid shape passes.</summary>
    public bool Raycast(Ray ray, float length, out RayHit hit)
    {
        Refresh();
        if (length > 0 && Hits(ray, length, out Vector3 normal, out float distance))
        {
            hit = new RayHit(this, ray.At(distance), normal, distance);
            return true;
        }
        hit = default;
        return false;
    }

    /// <summary>Its place in the tree of things to be found.</summary>
    internal ColliderProxy Proxy { get; }

    /// <summary>Where the shape's own middle is, and how it is turned.</summary>
    internal Vector3 Place { get; private set; }

    internal Quaternion Turn { get; private set; } = Quaternion.Identity;

    /// <summary>Its shape in solver units at the present scale; null for a mesh that is not convex.</summary>
    internal RigidBodyShape? Convex { get; private set; }

    /// <summary>Its triangles in the object's frame, if it is a mesh that is not convex.</summary>
    internal TriangleTree? Triangles { get; private protected set; }

    /// <summary>The convex shapes by which others touch it, and where the middle of each is from its own, in metres.</summary>
    internal virtual (RigidBodyShape Shape, Vector3 Place)[] Pieces => Convex is null ? [] : [(Convex, Vector3.Zero)];

    /// <summary>What it is found and touched by, convex or made of triangles: another object after every change.</summary>
    internal object? Shape => Convex ?? (object?)Triangles;

    /// <summary>The world scale that the shape has.</summary>
    internal Vector3 SignedScale { get; private set; }

    /// <summary>Its middle in the object's frame.</summary>
    internal virtual Vector3 LocalCenter => Vector3.Zero;

    /// <summary>The shape at this scale, which has no negative part.</summary>
    private protected abstract RigidBodyShape? MakeShape(Vector3 scale);

    private protected virtual Vector3 ClosestLocal(Vector3 local)
    {
        if (Convex is null)
            return local;
        JQuaternion none = JQuaternion.Identity;
        JVector point = local.ToUnits();
        return NarrowPhase.Distance(Convex, SupportPrimitives.CreatePoint(), none, point, out JVector nearest, out _, out _, out _)
            ? nearest.ToMetres()
            : local;
    }

    /// <summary>Normal and distance of the nearest hit within the length.</summary>
    private protected virtual bool HitsLocal(Ray ray, float length, out Vector3 normal, out float distance)
    {
        normal = default;
        distance = 0;
        if (Convex is null || !Convex.LocalRayCast(ray.Origin.ToUnits(), ray.Direction.ToUnits(), out JVector n, out distance))
            return false;
        normal = n.Plain();
        return distance > 0 && distance <= length;
    }

    /// <summary>The same for what others touch of it, in its own frame.</summary>
    private protected virtual bool HitsPieces(Ray ray, float length, out Vector3 normal, out float distance) => HitsLocal(ray, length, out normal, out distance);

    /// <param name="isTouched">Whether only that counts which others touch.</param>
    internal bool Hits(Ray ray, float length, out Vector3 normal, out float distance, bool isTouched = false)
    {
        Quaternion back = Turn.Inverse();
        var local = new Ray(back.Rotate(ray.Origin - Place), back.Rotate(ray.Direction));
        try
        {
            bool hits = isTouched ? HitsPieces(local, length, out normal, out distance) : HitsLocal(local, length, out normal, out distance);
            normal = Turn.Rotate(normal);
            return hits;
        }
        catch (Exception e)
        {
            // Wheels and hands ask again and again.
            World.Physics.Failed.Note(this, e);
            (normal, distance) = (default, 0);
            return false;
        }
    }

    /// <summary>Takes its shape away until it is given another one.</summary>
    internal void Dissolve()
    {
        (Convex, Triangles) = (null, null);
        Footing.Settle();
        NoteMoved();
    }

    private protected virtual Bounds BoxAt(Vector3 place, Quaternion turn)
    {
        if (Convex is null)
            return new Bounds(place, Vector3.Zero);
        Convex.CalculateBoundingBox(turn.ToJitter(), place.ToUnits(), out JBoundingBox box);
        return Bounds.FromMinMax(box.Min.ToMetres(), box.Max.ToMetres());
    }

    /// <summary>
    /// Takes over the present place and turn; several threads may do so for different colliders. False where <see cref="Refresh"/> has to look at it: it has
    /// left its box in the tree or is another one.
    /// </summary>
    internal bool Follow()
    {
        uint stamp = Transform.Stamp;
        if (m_isShapeStale || Transform.WorldScale != SignedScale)
            return false;
        Vector3 place = Transform.ToWorldPoint(LocalCenter);
        if (!place.IsInReach())
            return false;
        (m_stamp, Place, Turn) = (stamp, place, Transform.Rotation);
        return Proxy.IsUpToDate;
    }

    /// <summary>Brings shape and place up to the present transform.</summary>
    internal void Refresh()
    {
        uint stamp = Transform.Stamp;
        bool hasMoved = stamp != m_stamp;
        if (!hasMoved && !m_isShapeStale)
            return;
        m_stamp = stamp;
        Vector3 scale = Transform.WorldScale, place = Transform.ToWorldPoint(LocalCenter);
        if (!scale.IsMeasure() || !place.IsInReach())
        {
            // It stays what and where it was. Told once: somebody may move it on out there.
            if (hasMoved && !m_isAstray)
                this.Refuses("pose");
            m_isAstray = true;
            return;
        }
        m_isAstray = false;
        if (m_isShapeStale || scale != SignedScale)
            Reshape(scale);
        Turn = Transform.Rotation;
        Place = place;
    }

    private void Reshape(Vector3 scale)
    {
        m_isShapeStale = false;
        SignedScale = scale;
        Convex = MakeShape(Vector3.Abs(scale));
        if (!BoxAt(Vector3.Zero, Quaternion.Identity).Extents.IsInReach())
        {
            this.Refuses("size");
            (Convex, Triangles) = (null, null);
        }
    }

    /// <summary>Gives the shape another measure, in the object's own units.</summary>
    private protected void Change(ref Vector3 measure, Vector3 value, [CallerMemberName] string what = "")
    {
        if (measure == value || !(value.IsMeasure() || this.Refuses(what)))
            return;
        measure = value;
        NoteChanged();
    }

    private protected void Change(ref float measure, float value, [CallerMemberName] string what = "")
    {
        if (measure == value || !(new Vector3(value).IsMeasure() || this.Refuses(what)))
            return;
        measure = value;
        NoteChanged();
    }

    /// <summary>Notes that its size, mesh or kind has changed.</summary>
    private protected void NoteChanged()
    {
        m_isShapeStale = true;
        NoteMoved();
    }

    protected override void OnEnabled()
    {
        Transform.Moved += NoteMoved;
        World.Physics.Add(this);
    }

    protected override void OnDisabled()
    {
        Transform.Moved -= NoteMoved;
        World.Physics.Remove(this);
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (Collider)source;
        IsTrigger = original.IsTrigger;
        Material = original.Material;
    }

    /// <summary>What it has in the solver.</summary>
    internal Footing Footing { get; }

    private void NoteMoved(List<Collider>? into = null)
    {
        if (SceneObject is null || !IsActing)
            return;
        if (into is null)
            World.Physics.NoteMoved(this);
        else
            into.Add(this);
    }
}
