using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>
/// Where a collider stands in the solver: as a part of the body that carries it, on a fixed body of its own, or
/// nowhere.
/// </summary>
internal sealed class Footing(Collider collider)
{
    private object? m_shape;
    private int m_layer;

    /// <summary>Where it sits on the body that carries it.</summary>
    private (Vector3 Place, Quaternion Turn) m_seat;

    /// <summary>The step before which it was set on the ground where it is.</summary>
    private int m_standsSince;

    internal Collider Collider { get; } = collider;

    internal bool IsSolid => m_shape is not null && Carrier is not { IsWaiting: true };

    /// <summary>The body that carries this one. Null while it stands by itself or isn't solid.</summary>
    internal RigidBody? Carrier { get; private set; }

    internal Solid? Ground { get; private set; }

    /// <summary>The collider as convex parts, while it is solid and no triangle mesh. Most have one.</summary>
    internal SolidPart[] Parts { get; private set; } = [];

    internal SolidMesh? Mesh { get; private set; }

    /// <summary>The colliders with which the table of contacts has an entry.</summary>
    internal List<Collider> Touched { get; } = [];

    /// <summary>It was set on the ground just now, so things that lie there have to be looked at again: see <see cref="RigidBody.HasShifted"/>.</summary>
    internal bool HasShifted => Space.StepCount - m_standsSince < 2;

    /// <summary>It already waits to be looked at before the next step.</summary>
    internal bool IsQueued { get; set; }

    private PhysicsSpace Space => Collider.World.Physics;

    /// <summary>Brings the solver in line with what the collider is now.</summary>
    internal void Settle()
    {
        if (!Collider.IsActing || !Collider.IsAlive())
        {
            Lift();
            return;
        }
        Collider.Refresh();
        object? shape = Collider.Shape;
        int layer = Collider.SceneObject.Layer;
        if (shape is null || Collider.IsTrigger || !Space.Layers.TouchesAny(layer))
        {
            Lift();
            return;
        }
        RigidBody? carrier = Collider.Body;
        if (shape is TriangleTree && carrier is { IsKinematic: false })
        {
            Lift();
            return;
        }
        if (m_shape is not null && shape != m_shape && carrier is { IsInHand: true } && carrier == Carrier)
            Space.Bypasses.Note(carrier);
        bool isSame = shape == m_shape && layer == m_layer && carrier == Carrier;
        if (!isSame)
        {
            Lift();
            Space.News.AddEverywhere();
        }
        (m_shape, m_layer, Carrier) = (shape, layer, carrier);
        if (carrier is null)
        {
            StandOnGround();
            return;
        }
        StandOn(carrier);
        if (!isSame)
            Space.Crowd.Note(carrier);
    }

    /// <summary>Takes it out of the solver; what leaned on it wakes.</summary>
    internal void Lift()
    {
        if (m_shape is null)
            return;
        Space.Contacts.Forget(Collider);
        Space.News.AddEverywhere();
        Mesh?.Remove();
        if (Carrier is not null)
            Carrier.Drop(this);
        else
            Space.Solver.Remove(Ground!);
        (m_shape, Carrier, Ground, Parts, Mesh) = (null, null, null, [], null);
    }

    private void StandOnGround()
    {
        bool isNew = Ground is null;
        m_standsSince = Space.StepCount;
        Ground ??= Space.Solver.CreateRigidBody();
        Ground.Orientation = Collider.Turn.ToJitter();
        Ground.Position = Collider.Place.ToUnits();
        if (!isNew)
        {
            Mesh?.Refresh();
            return;
        }
        Ground.Tag = Collider;
        Ground.MotionType = MotionType.Static;
        if (m_shape is RigidBodyShape)
            foreach (SolidPart part in Parts = MakeParts(default, Quaternion.Identity))
                Ground.AddShape(part, MassInertiaUpdateMode.Preserve);
        else
            Mesh = new SolidMesh(Collider, Ground, default, Quaternion.Identity);
    }

    private void StandOn(RigidBody carrier)
    {
        (Vector3 place, Quaternion turn) = carrier.PlaceOf(Collider.Transform, Collider.LocalCenter);
        // A broken pose is told of by the collider.
        if (!place.IsInReach())
            place = Vector3.Zero;
        bool isThere = Parts.Length > 0 || Mesh is not null;
        if (isThere && m_seat == (place, turn))
            return;
        if (isThere)
        {
            Mesh?.Remove();
            carrier.Drop(this);
        }
        m_seat = (place, turn);
        if (m_shape is RigidBodyShape)
            Parts = MakeParts(place, turn);
        else
            Mesh = new SolidMesh(Collider, carrier.Solid!, place, turn);
        carrier.Carry(this);
    }

    private SolidPart[] MakeParts(Vector3 place, Quaternion turn) =>
        Array.ConvertAll(Collider.Pieces, piece => new SolidPart(Collider, piece.Shape, place + turn.Rotate(piece.Place), turn));
}
