namespace Platform.Physics;

public sealed partial class WheelCollider
{
    /// <summary>Cosine of the steepest ground to which the distance is measured again: along it a little way is a long one.</summary>
    private const float k_steepest = 0.1f;

    /// <summary>Metres by which ground has moved for certain.</summary>
    private const float k_moved = 0.001f;

    private Ray m_ray;
    private Bounds m_way;
    private Vector3 m_ahead;

    /// <summary>Where it stands on the ground. Without a collider while it hangs in the air.</summary>
    private RayHit m_hit;

    /// <summary>Where its ground was when the body fell asleep; null while that is awake.</summary>
    private Vector3? m_parkedOn;

    internal Mounting Seat { get; private set; }

    /// <summary>Whether the ground of a sleeping body is gone, or elsewhere. They don't touch, so nothing else tells it.</summary>
    internal bool HasLostGround()
    {
        if (Ground is null)
            return false;
        if (!Ground.IsAlive() || !Ground.IsEnabled)
            return true;
        m_parkedOn ??= Ground.Transform.Position;
        return Vector3.Distance(m_parkedOn.Value, Ground.Transform.Position) > k_moved;
    }

    /// <summary>Takes over how the wheel sits on its body, before the first run of the solver in a step, and answers its place.</summary>
    internal Vector3 TakeSeat()
    {
        (Vector3 place, Quaternion turn) = m_body!.PlaceOf(Transform, Center);
        turn *= Rotation.FromEuler(0, SteerAngle, 0);
        float scale = MathF.Abs(Transform.WorldScale.Y);
        Seat = new Mounting(place - m_body.CenterNow, turn.Rotate(Vector3.UnitY), turn.Rotate(Vector3.UnitZ),
            WorldRadius, SuspensionDistance * scale, ForceApplicationPointDistance * scale,
            World.Physics.Layers.TouchedBy(SceneObject.Layer));
        return Seat.Place;
    }

    /// <summary>The way on which it looks for ground in this run of the solver.</summary>
    internal Bounds LookAhead()
    {
        (Vector3 top, Quaternion turn) = m_body!.NowOf(Seat.Place);
        Vector3 up = turn.Rotate(Seat.Up);
        m_ray = new Ray(top + up * Seat.Radius, -up);
        Vector3 end = m_ray.At(Length);
        m_ahead = turn.Rotate(Seat.Ahead);
        return m_way = Bounds.FromMinMax(Vector3.Min(m_ray.Origin, end), Vector3.Max(m_ray.Origin, end));
    }

    /// <summary>
    /// Finds what is below it. No collider moves meanwhile and it writes to itself alone, so many wheels may look at once.
    /// Answers whether it stands on another body.
    /// </summary>
    internal bool LookDown(WheelGround ground)
    {
        m_hit = ground.Find(m_ray, Length, m_way, Seat.Mask);
        return m_hit.Collider?.Footing.Carrier is not null;
    }

    /// <summary>Measures anew how far away the ground is that it has found already, when nothing else can have changed.</summary>
    internal bool LookAgain()
    {
        LookAhead();
        if (m_hit.Collider is null)
            return false;
        float slope = Vector3.Dot(m_ray.Direction, m_hit.Normal);
        if (slope < -k_steepest)
        {
            float distance = Math.Clamp(Vector3.Dot(m_hit.Point - m_ray.Origin, m_hit.Normal) / slope, 0, Length);
            m_hit = m_hit with { Point = m_ray.At(distance), Distance = distance };
        }
        return m_hit.Collider.Footing.Carrier is not null;
    }

    private float Length => Seat.Travel + 2 * Seat.Radius;

    /// <summary>How it sits on the body, which stays the same through a step. In the body's axes, from its centre of mass.</summary>
    /// <param name="Travel">How far it can hang down.</param>
    /// <param name="Grip">How far above the ground the tyre's forces act.</param>
    /// <param name="Mask">The layers that carry it.</param>
    internal readonly record struct Mounting(Vector3 Place, Vector3 Up, Vector3 Ahead, float Radius, float Travel, float Grip, int Mask);
}
