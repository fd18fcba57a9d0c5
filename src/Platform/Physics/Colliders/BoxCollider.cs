/*
 * Builds one box for queries and, when Solids is filled, smaller boxes that others touch in its
 * place. The setters mark the shape stale; the next Refresh leads to MakeShape, which fills
 * m_half, m_pieces and m_shapes together for one scale. Rays and nearest points are worked out
 * from those halves, in an unturned frame with the box's middle at the origin.
 */
using Jitter2.Collision.Shapes;

namespace Platform.Physics;

public sealed class BoxCollider : Collider
{
    private Vector3 m_half;

    /// <summary>Half of the size of each solid part and where its middle is from that of the box, at the present scale.</summary>
    private Bounds[] m_pieces = [];

    private (RigidBodyShape, Vector3)[] m_shapes = [];

    /// <summary>
    /// A new centre needs a new shape too, since m_pieces holds offsets from it.
    /// </summary>
    public Vector3 Center { get; set => Change(ref field, value); }

    public Vector3 Size { get; set => Change(ref field, value); } = Vector3.One;

    /// <summary>What others touch of it, in the object's own frame; none for the whole box. Queries find that all the same.</summary>
    public IReadOnlyList<Bounds> Solids
    {
        get;
        set
        {
            // Only assignment marks the shape stale; altering the list in place doesn't.
            field = value;
            NoteChanged();
        }
    } = [];

    internal override Vector3 LocalCenter => Center;
    internal override (RigidBodyShape Shape, Vector3 Place)[] Pieces => Solids is [] ? base.Pieces : m_shapes;

    private protected override RigidBodyShape MakeShape(Vector3 scale)
    {
        m_half = Vector3.Abs(Size * scale) / 2;
        // Centres take the signed scale, so a mirrored object mirrors its pieces: at -2 on x, a
        // solid 1 right of Center lands at -2.
        m_pieces = [.. Solids.Select(solid => new Bounds((solid.Center - Center) * SignedScale, solid.Extents * scale))];
        m_shapes = Array.ConvertAll(m_pieces, static piece => ((RigidBodyShape)MakeBox(piece.Extents), piece.Center));
        return MakeBox(m_half);
    }

    private static BoxShape MakeBox(Vector3 half) => new(Vector3.Max(half * 2, new Vector3(k_thinnest)).ToUnits());

    private protected override Vector3 ClosestLocal(Vector3 local) => Vector3.Clamp(local, -m_half, m_half);

    private protected override bool HitsLocal(Ray ray, float length, out Vector3 normal, out float distance) => Hits(ray, m_half, length, out normal, out distance);

    private protected override bool HitsPieces(Ray ray, float length, out Vector3 normal, out float distance)
    {
        if (m_pieces is [])
            return HitsLocal(ray, length, out normal, out distance);
        (normal, distance) = (default, length);
        bool isHit = false;
        // Each hit shortens the length for the rest, so the nearest wins: hits at 5 and 3 within
        // 10 take distance from 10 to 5 to 3.
        foreach (Bounds piece in m_pieces)
            if (Hits(ray with { Origin = ray.Origin - piece.Center }, piece.Extents, distance, out Vector3 side, out float way))
                (isHit, normal, distance) = (true, side, way);
        return isHit;
    }

    /// <summary>
    /// Keeps the last entry (near) and first exit (far) over three pairs of faces. From x = -3
    /// along +x with half 1, they are 2 and 4, and the normal is -x.
    /// </summary>
    private static bool Hits(Ray ray, Vector3 box, float length, out Vector3 normal, out float distance)
    {
        normal = default;
        distance = 0;
        float near = float.NegativeInfinity, far = float.PositiveInfinity;
        int side = 0;
        for (int i = 0; i < 3; i++)
        {
            float origin = ray.Origin[i], direction = ray.Direction[i], half = box[i];
            // Dividing by almost nothing could give infinity or NaN; a parallel ray only has to
            // run between the faces.
            if (MathF.Abs(direction) < 1e-9f)
            {
                if (MathF.Abs(origin) > half)
                    return false;
                continue;
            }
            float a = (-half - origin) / direction, b = (half - origin) / direction;
            float enter = MathF.Min(a, b);
            if (enter > near)
            {
                near = enter;
                side = i;
            }
            far = MathF.Min(far, MathF.Max(a, b));
        }
        // A negative near means that the ray starts inside or beyond the box.
        if (near > far || near < 0 || near > length)
            return false;
        distance = near;
        normal = Axes.Along(side, -MathF.Sign(ray.Direction[side]));
        return true;
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (BoxCollider)source;
        Center = original.Center;
        Size = original.Size;
        Solids = original.Solids;
    }
}
