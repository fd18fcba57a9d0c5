namespace Brelun.Physics;

/// <summary>
/// Out of a wall alone the solver pushes a toy by itself. Between wall, boards and floor, which push in different ways, it
/// would shake for ever: after a while it stands upright where the nearest room for it is. What merely leans between things and
/// shakes there goes to sleep.
/// </summary>
internal sealed class ToyRescue : Component
{
    private const float k_timeBetweenLooks = 0.5f;

    /// <summary>So many looks in a row have to find a toy stuck until it is freed.</summary>
    private const int k_patience = 3;

    /// <summary>Metres that a stuck toy is in something at least: what only touches is never in so deep.</summary>
    private const float k_deep = 0.003f;

    /// <summary>Metres within which a toy touches something: what shakes touches now this and now that.</summary>
    private const float k_touch = 0.005f;
    private const float k_step = 0.05f, k_farthestRescue = 2, k_margin = 0.01f, k_rise = 0.3f, k_drop = 3;
    private const int k_directions = 16;

    /// <summary>Metres, and parts of a turn, that a toy may move from one look to the next and still be in the same place.</summary>
    private const float k_samePlace = 0.004f, k_sameTurn = 0.03f;

    /// <summary>Metres that a toy reaches from its middle at most.</summary>
    private const float k_largestToy = 1;

    private readonly Collider?[] m_found = new Collider?[4];
    private Collider[] m_colliders = [];
    private PhysicsComponent m_physics = null!;
    private NetView m_view = null!;
    private InputSocket? m_socket;
    private int m_timesStuck, m_timesThere;
    private Pose m_before;
    private bool m_isFree;

    protected override void OnStart()
    {
        (m_physics, m_view, m_socket) = (Get<PhysicsComponent>()!, Get<NetView>()!, Get<InputSocket>());
        m_colliders = [.. SceneObject.GetAllBelow<Collider>().Where(collider => !collider.IsTrigger)];
        After(k_timeBetweenLooks, Look);
    }

    private void Look()
    {
        After(k_timeBetweenLooks, Look);
        RigidBody body = m_physics.GetRigidBody();
        if (m_isFree && body.IsSleeping || body.IsKinematic || m_physics.IsTempAsleep || m_physics.IsPartOfGroup || !m_view.IsMine)
        {
            m_timesThere = 0;
            return;
        }
        bool isMovedByNobody = !body.IsSleeping && m_socket.OrNull()?.IsConnected() != true;
        m_isFree = !IsStuck(isMovedByNobody);
        if (m_isFree && isMovedByNobody && ShakesInPlace(body))
            m_physics.Sleep();
        m_timesStuck = m_isFree ? 0 : m_timesStuck + 1;
        if (m_timesStuck < k_patience)
            return;
        m_timesStuck = 0;
        if (FindRoom() is { } place)
            m_physics.PutDownLocal(place);
    }

    private bool ShakesInPlace(RigidBody body)
    {
        var now = new Pose(body.Position, body.Rotation);
        bool isThere = Vector3.Distance(now.Position, m_before.Position) < k_samePlace
            && MathF.Abs(Quaternion.Dot(now.Rotation, m_before.Rotation)) > MathF.Cos(k_sameTurn);
        (m_before, m_timesThere) = (now, isThere ? m_timesThere + 1 : 0);
        if (m_timesThere < k_patience)
            return false;
        // What it leans on may go before the next look: then it must fall.
        m_timesThere = 0;
        return true;
    }

    /// <param name="isMovedByNobody">And yet it moves: held between two pieces of the room, it shakes.</param>
    private bool IsStuck(bool isMovedByNobody)
    {
        SceneObject? first = null;
        foreach (Collider collider in m_colliders)
        {
            if (!collider.IsAlive() || !collider.SceneObject.IsActiveInHierarchy)
                continue;
            if (FindSolids(collider, -k_deep, Layers.k_room) > 0)
                return true;
            for (int i = isMovedByNobody ? FindSolids(collider, k_touch, 1 << Layers.SpatialMapping) : 0; i-- > 0;)
            {
                // What was scanned lies where the same pieces are.
                if (m_found[i] is not BoxCollider { SceneObject: var piece })
                    continue;
                first ??= piece;
                if (piece != first)
                    return true;
            }
        }
        return false;
    }

    private int FindSolids(Collider collider, float growth, int layers)
    {
        Transform place = collider.Transform;
        Vector3 scale = place.WorldScale;
        return collider switch
        {
            BoxCollider box => World.Physics.OverlapBox(place.ToWorldPoint(box.Center),
                Vector3.Max(box.Size * scale / 2 + new Vector3(growth), default), place.Rotation, m_found, layers, triggers: false),
            SphereCollider ball => World.Physics.OverlapSphere(place.ToWorldPoint(ball.Center), ball.Radius * scale.X + growth, m_found, layers, triggers: false),
            _ => 0,
        };
    }

    private Pose? FindRoom()
    {
        if (SceneObject.UnturnedColliderBounds(Collider.s_isSolid) is not { } solid)
            return null;
        // So large a toy is in a wall wherever it stands, and to look for room would take long.
        if (MathF.Max(solid.Extents.X, solid.Extents.Z) > k_largestToy)
            return null;
        Vector3 middle = solid.Center - Transform.Position, half = solid.Extents + new Vector3(k_margin, 0, k_margin);
        Quaternion rotation = Rotation.FromEuler(0, Transform.Rotation.ToEuler().Y, 0);
        bool hasWalls = HomeRoom.HasWalls(World);
        for (float way = k_step; way <= k_farthestRescue; way += k_step)
            for (int i = 0; i < k_directions; i++)
            {
                Vector3 place = Transform.Position + Rotation.FromEuler(0, 360f * i / k_directions, 0).Rotate(Vector3.UnitZ) * way + Vector3.UnitY * k_rise;
                var down = new Ray(place + rotation.Rotate(middle), -Vector3.UnitY);
                if (hasWalls && !HomeRoom.Inside.Contains(down.Origin))
                    continue;
                if (World.Physics.BoxCast(down, half, rotation, k_rise + k_drop, out RayHit ground, Layers.k_solid, triggers: false, IsOther)
                    && ground.Distance > 0 && IsLevel(down.At(ground.Distance), half, rotation))
                    return new Pose(place - Vector3.UnitY * ground.Distance, rotation);
            }
        return null;
    }

    /// <summary>Whether a toy would stand level at a place: on the edge of a board it would rock, and fall.</summary>
    private bool IsLevel(Vector3 middle, Vector3 half, Quaternion rotation)
    {
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = rotation.Rotate(new Vector3((i % 2 - 0.5f) * half.X, -half.Y, (i / 2 - 0.5f) * half.Z));
            if (!World.Physics.Raycast(new Ray(middle + corner + Vector3.UnitY * k_margin, -Vector3.UnitY), 2 * k_margin, out _, Layers.k_solid,
                triggers: false, IsOther))
                return false;
        }
        return true;
    }

    private bool IsOther(Collider collider) => !collider.SceneObject.IsBelow(SceneObject);
}
