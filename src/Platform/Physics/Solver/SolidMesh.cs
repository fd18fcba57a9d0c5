/*
 * Puts a triangle mesh into the solver's tree as a single proxy and works out its contacts itself.
 * The constructor reserves six contact ids, computes the world box and only then adds the proxy.
 * Touch brings a part into the mesh's own axes, visits the triangles near it, and the visitor
 * registers what it finds in world space. Pose is read from the body's data each time, but the box
 * is stored, so Refresh has to follow when the body is set elsewhere. Touch changes no field of
 * the mesh, as it may run on any thread.
 */
using Jitter2.Collision;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>
/// A triangle mesh in the solver: one entry however many triangles it has, so that standing on a dense one costs only
/// the few below the toy, and moving it costs nothing.
/// </summary>
internal sealed class SolidMesh : IDynamicTreeProxy, IUpdatableBoundingBox
{
    /// <summary>One group of contacts for each of the six ways that a surface can face.</summary>
    private const int k_sides = 6;

    private readonly Solid m_body;
    private readonly TriangleTree m_triangles;
    private readonly SharpEdges m_edges;
    /// <summary>
    /// Signed, and in solver units for each unit of the mesh. Dividing by it leads back to the
    /// coordinates in which the triangles are stored.
    /// </summary>
    private readonly Vector3 m_scale;
    /// <summary>
    /// First of six ids in a row; Side gives the offset from it.
    /// </summary>
    private readonly ulong m_ids;

    internal SolidMesh(Collider collider, Solid body, Vector3 place, Quaternion turn)
    {
        Collider = collider;
        Layer = collider.SceneObject.Layer;
        Place = place;
        Turn = turn;
        m_body = body;
        m_triangles = collider.Triangles!;
        m_edges = m_triangles.Edges;
        m_scale = collider.SignedScale * Units.k_perMetre;
        (m_ids, _) = Jitter2.World.RequestId(k_sides);
        // The tree needs a box when the proxy is added. NodePtr is still -1 here, so this computes
        // the box and leaves the tree alone.
        Refresh();
        m_body.World.DynamicTree.AddProxy(this, m_body.MotionType != MotionType.Static);
    }

    internal Collider Collider { get; }
    internal int Layer { get; }
    internal Solid Body => m_body;
    internal Vector3 Place { get; }
    internal Quaternion Turn { get; }

    public int SetIndex { get; set; } = -1;
    /// <summary>
    /// Below zero while the tree doesn't hold the mesh, which Refresh checks before it updates the
    /// tree.
    /// </summary>
    public int NodePtr { get; set; } = -1;
    public JVector Velocity => m_body.Velocity;
    public JBoundingBox WorldBoundingBox { get; private set; }

    /// <summary>
    /// One comparison checks both ends, because the subtraction is unsigned: if the first id is
    /// 100, then 105 gives 5 and passes, while 99 wraps round to a huge number and fails.
    /// </summary>
    internal bool Owns(ulong id) => id - m_ids < k_sides;

    internal void Remove() => m_body.World.DynamicTree.RemoveProxy(this);

    /// <summary>Brings its box up to date after its body was set elsewhere.</summary>
    internal void Refresh()
    {
        UpdateWorldBoundingBox();
        if (NodePtr >= 0)
            m_body.World.DynamicTree.Update(this);
    }

    public void UpdateWorldBoundingBox(float dt = 0)
    {
        (Vector3 place, Quaternion turn) = Pose;
        Bounds box = m_triangles.Bounds.Placed(place, turn, m_scale);
        WorldBoundingBox = new JBoundingBox(box.Min.ToJitter(), box.Max.ToJitter());
    }

    /// <summary>Where the mesh stands, in solver units.</summary>
    private (Vector3 Place, Quaternion Turn) Pose
    {
        get
        {
            ref RigidBodyData data = ref m_body.Data;
            Quaternion turn = data.Orientation.Plain();
            // The solver's bodies have their origin at the centre of mass, but Place counts from
            // the object's origin. Without a carrier there is no such shift.
            Vector3 center = m_body.Tag is RigidBody carrier ? carrier.CenterNow : Vector3.Zero;
            return (data.Position.Plain() + turn.Rotate((Place - center) * Units.k_perMetre), turn * Turn);
        }
    }

    /// <summary>Finds where a part touches the surface and tells the solver.</summary>
    [AnyThread]
    internal void Touch(SolidPart part)
    {
        Solid other = part.RigidBody!;
        if (other.MotionType != MotionType.Dynamic || other == m_body || m_body.Tag is RigidBody { IsLed: true })
            return;
        (Vector3 place, Quaternion turn) = Pose;
        Quaternion back = Quaternion.Conjugate(turn);
        JQuaternion localTurn = (back * other.Orientation.Plain()).ToJitter();
        JVector localPlace = back.Rotate(other.Position.Plain() - place).ToJitter();
        ref RigidBodyData data = ref other.Data;
        // How far the part moves relative to the mesh in one run, in the mesh's axes. It stays
        // zero without continuous detection, and that also switches off the sweep in the visitor.
        Vector3 way = other.EnableCcd ? back.Rotate((data.Velocity + data.DeltaVelocity - m_body.Velocity).Plain()) * Collider.World.Physics.PartTime : Vector3.Zero;
        part.CalculateBoundingBox(localTurn, localPlace, out JBoundingBox box);
        // The box is stretched along the way, then divided into the mesh's stored coordinates. A
        // negative scale swaps the ends: 2 and 4 over -20 become -0.1 and -0.2, so they are sorted
        // again below.
        Vector3 a = (box.Min.Plain() + Vector3.Min(way, Vector3.Zero)) / m_scale, b = (box.Max.Plain() + Vector3.Max(way, Vector3.Zero)) / m_scale;
        var visitor = new ContactVisitor(this, part, localTurn, localPlace, way.ToJitter(), place, turn);
        m_triangles.Visit(Bounds.FromMinMax(Vector3.Min(a, b), Vector3.Max(a, b)), ref visitor);
    }

    private readonly struct ContactVisitor(SolidMesh mesh, SolidPart part, JQuaternion turn, JVector place, JVector way, Vector3 meshPlace,
        Quaternion meshTurn) : I_TriangleVisitor
    {
        public bool Visit(in Triangle triangle, int index)
        {
            TriangleSupport support = triangle.Scaled(mesh.m_scale);
            // Normals are divided by the scale, not multiplied, to stay upright on unevenly
            // stretched faces: at scale (2, 1, 1) the normal (1, 1, 0) becomes (0.5, 1, 0), still
            // square to the stretched edge (2, -1, 0).
            Vector3 face = Vector3.Normalize(triangle.Normal / mesh.m_scale);
            if (NarrowPhase.MprEpa(support, part, turn, place, out JVector onMesh, out JVector onPart, out JVector normal, out _))
            {
                // Faces are solid from the front only: a normal that points behind the face gives
                // no contact.
                if (Vector3.Dot(normal.Plain(), face) <= 0)
                    return false;
                // Away from the edges that m_edges knows, the face's own normal replaces the one
                // found against the lone triangle, which could tilt at a seam between flat
                // neighbours and catch a sliding part.
                if (!mesh.m_edges.IsAt(triangle, index, onMesh.Plain() / mesh.m_scale))
                    (onMesh, onPart, normal) = AgainstFace(triangle.A * mesh.m_scale, face);
                Touch(support, onMesh, onPart, normal);
            }
            else if (way != default && Vector3.Dot(way.Plain(), face) < 0
                && NarrowPhase.Sweep(support, part, turn, place, way, out onMesh, out _, out normal, out float moment)
                && moment <= 1 && Vector3.Dot(normal.Plain(), face) > 0)
            {
                // A fast part will be there before the next look: the solver lets it come just that far.
                bool isEdge = mesh.m_edges.IsAt(triangle, index, onMesh.Plain() / mesh.m_scale);
                // Taking the touching point back along the way gives where the part's point is
                // now, so the contact holds a gap: a way of 3 units and a moment of 0.5 leave 1.5.
                Register(onMesh, onMesh - way * moment, isEdge ? normal : face.ToJitter());
            }
            return false;
        }

        /// <summary>How deep the part is below the plane of the face.</summary>
        private (JVector OnMesh, JVector OnPart, JVector Normal) AgainstFace(Vector3 corner, Vector3 face)
        {
            // SupportMap works in the part's own axes, so the direction into the face is turned
            // back into them first.
            part.SupportMap((-Quaternion.Conjugate(turn.Plain()).Rotate(face)).ToJitter(), out JVector deepest);
            Vector3 point = turn.Plain().Rotate(deepest.Plain()) + place.Plain();
            // Moves the point along the normal onto the plane: 0.1 below it, the dot product is
            // 0.1 and lifts it by just that.
            return ((point + face * Vector3.Dot(corner - point, face)).ToJitter(), point.ToJitter(), face.ToJitter());
        }

        private void Touch(in TriangleSupport support, JVector onMesh, JVector onPart, JVector normal)
        {
            CollisionManifold manifold = default;
            // Widens the one point into several, so that a flat part rests on an area. The
            // triangle is already in the mesh's axes and needs no turn or place.
            manifold.BuildManifold(support, part, JQuaternion.Identity, turn, default, place, onMesh, onPart, normal);
            for (int i = 0; i < manifold.Count; i++)
                Register(manifold.ManifoldA[i], manifold.ManifoldB[i], normal);
        }

        /// <summary>
        /// Triangles that face the same main way share an id, so a part keeps its group of contacts
        /// as it slides from one to the next.
        /// </summary>
        private void Register(JVector onMesh, JVector onPart, JVector normal) =>
            mesh.m_body.World.RegisterContact(mesh.m_ids + Side(normal), part.ShapeId, mesh.m_body, part.RigidBody!,
                ToWorld(onMesh), ToWorld(onPart), meshTurn.Rotate(normal.Plain()).ToJitter());

        private JVector ToWorld(JVector local) => (meshPlace + meshTurn.Rotate(local.Plain())).ToJitter();

        private static ulong Side(JVector normal)
        {
            Vector3 n = normal.Plain();
            int axis = n.LongestAxis();
            // Two ids for each axis, the odd one for the negative way: (0.1, -0.9, 0.2) is longest
            // along y, axis 1, and gives 3.
            return (ulong)(axis * 2 + (n[axis] < 0 ? 1 : 0));
        }
    }
}
