using Jitter2.LinearMath;

namespace Platform.Physics;

public sealed partial class WheelCollider
{
    /// <summary>All that can carry it near by. Nothing is moved during a step, so it is asked for once, not in every run of the solver.</summary>
    private readonly List<Collider> m_near = [];

    private Bounds m_nearBox;
    private int m_nearStep = -1;
    private Stance m_stance;

    internal Mounting Seat { get; private set; }

    /// <summary>Before the first run of the solver in a step. Answers the place.</summary>
    internal Vector3 TakeSeat()
    {
        (Vector3 place, Quaternion turn) = m_body!.PlaceOf(Transform, Center);
        turn *= Rotation.FromEuler(0, SteerAngle, 0);
        float scale = MathF.Abs(Transform.WorldScale.Y);
        Seat = new Mounting(place - m_body.CenterNow, turn.Rotate(Vector3.UnitY), turn.Rotate(Vector3.UnitZ),
            WorldRadius, SuspensionDistance * scale, ForceApplicationPointDistance * scale);
        return Seat.Place;
    }

    /// <summary>
    /// Finds what is below it in this run of the solver. No collider moves meanwhile and it writes to itself alone, so many
    /// wheels may look at once. Answers whether it stands on another body.
    /// </summary>
    internal bool LookDown()
    {
        (Vector3 top, Quaternion turn) = m_body!.NowOf(Seat.Place);
        Vector3 up = turn.Rotate(Seat.Up);
        RayHit hit = FindGround(new Ray(top + up * Seat.Radius, -up), Seat.Travel + 2 * Seat.Radius);
        m_stance = new Stance(hit, up, turn.Rotate(Seat.Ahead));
        return hit.Collider?.Footing.Carrier is not null;
    }

    /// <summary>What a ray from the top of the wheel meets first.</summary>
    private RayHit FindGround(Ray ray, float length)
    {
        Vector3 end = ray.At(length);
        var way = Bounds.FromMinMax(Vector3.Min(ray.Origin, end), Vector3.Max(ray.Origin, end));
        JBoundingBox box = way.ToUnits();
        if (m_nearStep != World.Physics.StepCount || !(m_nearBox.Contains(way.Min) && m_nearBox.Contains(way.Max)))
            LookAround(way.Grown(Seat.Radius));
        RayHit hit = default;
        foreach (Collider collider in m_near)
            if (!JBoundingBox.Disjoint(collider.Proxy.WorldBoundingBox, box) && collider.Hits(ray, length, out Vector3 normal, out float distance))
                (hit, length) = (new RayHit(collider, ray.At(distance), normal, distance), distance);
        return hit;
    }

    private void LookAround(Bounds reach)
    {
        m_near.Clear();
        World.Physics.FindNearAtOnce(reach, World.Physics.Layers.TouchedBy(SceneObject.Layer), m_near);
        m_near.RemoveAll(m_isNoGround);
        (m_nearBox, m_nearStep) = (reach, World.Physics.StepCount);
    }

    /// <summary>How it sits on the body, which stays the same through a step. In the body's axes, from its centre of mass.</summary>
    /// <param name="Travel">How far it can hang down.</param>
    /// <param name="Grip">How far above the ground the tyre's forces act.</param>
    internal readonly record struct Mounting(Vector3 Place, Vector3 Up, Vector3 Ahead, float Radius, float Travel, float Grip);

    /// <param name="Hit">Without a collider while it hangs in the air.</param>
    private readonly record struct Stance(RayHit Hit, Vector3 Up, Vector3 Ahead);

    private bool IsNoGround(Collider collider) => !collider.IsAlive() || !collider.Footing.IsSolid || collider.Footing.Carrier == m_body;
}
