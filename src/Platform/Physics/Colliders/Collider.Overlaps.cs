/*
 * Tests a convex body, resting or moving, against this collider as it was last refreshed; neither
 * test calls Refresh. A convex collider takes one narrow phase call in world space. For a triangle
 * mesh, the body is brought into the collider's unturned frame, LocalBox picks the triangles near
 * it, and a visitor tests each of those. Sweep then turns the nearest hit back into world space.
 */
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>Tests of the shape against a convex body in solver units.</summary>
public abstract partial class Collider
{
    internal bool Overlaps<T>(in T body, in JQuaternion turn, in JVector place) where T : ISupportMappable
    {
        if (Convex is not null)
            return NarrowPhase.Overlap(Convex, body, Turn.ToJitter(), turn, Place.ToUnits(), place);
        if (Triangles is null)
            return false;
        ToLocal(turn, place, out JQuaternion localTurn, out JVector localPlace);
        var visitor = new OverlapVisitor<T>(body, localTurn, localPlace, SignedScale);
        return Triangles.Visit(LocalBox(body, localTurn, localPlace, default), ref visitor);
    }

    /// <summary>
    /// The part is a multiple of way. The longest only stretches the box in which triangles are
    /// sought: way 2 and longest 3 reach 6 units. The part found isn't compared with it.
    /// </summary>
    internal bool Sweep<T>(in T body, in JQuaternion turn, in JVector place, in JVector way, float longest,
        out JVector pointA, out JVector pointB, out JVector normal, out float part) where T : ISupportMappable
    {
        if (Convex is not null)
            return NarrowPhase.Sweep(body, Convex, turn, Turn.ToJitter(), place, Place.ToUnits(), way, default, out pointA, out pointB, out normal, out part);
        pointA = pointB = normal = default;
        part = 0;
        if (Triangles is null)
            return false;
        ToLocal(turn, place, out JQuaternion localTurn, out JVector localPlace);
        JVector localWay = Turn.Inverse().Rotate(way.Plain()).ToJitter();
        var visitor = new SweepVisitor<T>(body, localTurn, localPlace, localWay, SignedScale);
        Triangles.Visit(LocalBox(body, localTurn, localPlace, localWay * longest), ref visitor);
        if (!visitor.Hit)
            return false;
        part = visitor.Part;
        pointA = pointB = (Place + Turn.Rotate(visitor.Point.ToMetres())).ToUnits();
        // The visitor sweeps triangle against body, the convex branch body against collider; the
        // sign makes both normals point alike.
        normal = -Turn.Rotate(visitor.Normal.Plain()).ToJitter();
        return true;
    }

    private void ToLocal(in JQuaternion turn, in JVector place, out JQuaternion localTurn, out JVector localPlace)
    {
        Quaternion back = Turn.Inverse();
        localTurn = (back * turn.Plain()).ToJitter();
        // Takes away place and turn but not scale: the result is still in solver units, and the
        // triangles are scaled up to meet it.
        localPlace = back.Rotate(place.Plain() - Place * Units.k_perMetre).ToJitter();
    }

    /// <summary>Where the body is and goes, in the unscaled frame of the triangles.</summary>
    private Bounds LocalBox<T>(in T body, in JQuaternion turn, in JVector place, in JVector way) where T : ISupportMappable
    {
        Jitter2.Collision.Shapes.ShapeHelper.CalculateBoundingBox(body, turn, place, out JBoundingBox box);
        Vector3 scale = SignedScale * Units.k_perMetre;
        // The box covers start and end of the way. A negative scale swaps its limits, so they are
        // sorted again: 2 to 4 over -2 gives -1 and -2.
        Vector3 a = (box.Min + JVector.Min(way, default)).Plain() / scale, b = (box.Max + JVector.Max(way, default)).Plain() / scale;
        return Bounds.FromMinMax(Vector3.Min(a, b), Vector3.Max(a, b));
    }

    private readonly ref struct OverlapVisitor<T>(in T body, JQuaternion turn, JVector place, Vector3 scale) : I_TriangleVisitor
        where T : ISupportMappable
    {
        /// <summary>
        /// Refers to the caller's body without copying it, so the visitor can't outlive that call.
        /// </summary>
        private readonly ref readonly T m_body = ref body;

        public bool Visit(in Triangle triangle, int index) =>
            NarrowPhase.Overlap(triangle.Scaled(scale * Units.k_perMetre), m_body, turn, place);
    }

    private ref struct SweepVisitor<T>(in T body, JQuaternion turn, JVector place, JVector way, Vector3 scale) : I_TriangleVisitor
        where T : ISupportMappable
    {
        private readonly ref readonly T m_body = ref body;

        internal bool Hit;
        internal float Part = float.PositiveInfinity;
        internal JVector Point;
        internal JVector Normal;

        public bool Visit(in Triangle triangle, int index)
        {
            // Part starts at infinity, so the first hit counts; after that only a strictly earlier
            // one replaces it.
            if (NarrowPhase.Sweep(triangle.Scaled(scale * Units.k_perMetre), m_body, turn, place, way, out JVector point, out _, out JVector normal,
                out float part) && part < Part)
            {
                Hit = true;
                (Part, Point, Normal) = (part, point, normal);
            }
            // False even after a hit, since a later triangle may be struck sooner.
            return false;
        }
    }
}
