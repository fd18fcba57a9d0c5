namespace Brelun.Physics;

/// <summary>A view that flies alongside the airplane, and falls back to another pass every few seconds.</summary>
public sealed class VelocityCam : AircraftCamera
{
    /// <summary>Metres at scale 1. Nearer to the airplane it would be inside, and from farther away one hardly sees it.</summary>
    private const float k_nearestView = 0.3f, k_farthestView = 2;

    /// <summary>How fast it rises and sinks with the airplane, as a share in a second: else only sky would be behind a climbing one.</summary>
    private const float k_rising = 3;

    /// <summary>Seconds that the view stays at a place at least: hemmed in, no other one is better.</summary>
    private const float k_leastTime = 0.5f;

    /// <summary>Sides of the airplane from which it is seen. Those from below are for airplanes near the ceiling.</summary>
    private static readonly Vector3[] s_sides =
        [new(1, 1, 1), new(-1, 1, 1), new(1, 1, -1), new(-1, 1, -1), new(1, -1, 1), new(-1, -1, 1), new(1, -1, -1), new(-1, -1, -1)];

    [Authored(optional: true)] public Vector3 StartOffset = new(0.5f, 0.25f, 0.9f);
    [Authored(optional: true)] public float ResetTimeSeconds = 8;

    private Vector3 m_currentPosition, m_velocity;
    private float m_currentTime, m_above;

    protected override void OnCameraEnabled()
    {
        Transform plane = TargetAeroplane.Transform;
        Vector3 ahead = plane.Forward with { Y = 0 };
        Quaternion heading = Rotation.LookRotation(ahead == default ? Vector3.UnitZ : ahead);
        m_currentPosition = s_sides.Select(side => plane.Position + heading.Rotate(StartOffset * side * TargetAeroplane.Scale)).MinBy(FindHidden);
        m_above = m_currentPosition.Y - plane.Position.Y;
        m_velocity = TargetAeroplane.Body.Velocity with { Y = 0 } * 0.8f;
        m_currentTime = 0;
    }

    public override Pose Find(Vector2 look, float delta)
    {
        m_currentTime += delta;
        if (m_currentTime > ResetTimeSeconds)
            OnCameraEnabled();
        Vector3 plane = TargetAeroplane.Transform.Position;
        m_currentPosition += m_velocity * delta;
        m_currentPosition.Y = Scalar.Lerp(m_currentPosition.Y, plane.Y + m_above, 1 - MathF.Exp(-k_rising * delta));
        Vector3 reach = FindReach(m_currentPosition);
        if (m_currentTime > k_leastTime && reach.Length() / TargetAeroplane.Scale is < k_nearestView or > k_farthestView)
        {
            OnCameraEnabled();
            reach = FindReach(m_currentPosition);
        }
        return LookAt(HomeRoom.KeepInside(World, plane + reach), plane, look);
    }

    /// <summary>How far a place can be from the airplane in its direction, as walls let it.</summary>
    private Vector3 FindReach(Vector3 place)
    {
        Vector3 plane = TargetAeroplane.Transform.Position, way = place - plane;
        float length = way.Length(), reach = FollowingView.FindReach(new Ray(plane, way.NormalisedOrZero()), length);
        return reach == length ? way : way.NormalisedOrZero() * reach;
    }

    /// <summary>How much of the way to a place is behind walls or other things.</summary>
    private float FindHidden(Vector3 place)
    {
        Vector3 plane = TargetAeroplane.Transform.Position, way = place - plane;
        float length = way.Length(), seen = FindReach(place).Length();
        if (World.Physics.Raycast(new Ray(plane, way.NormalisedOrZero()), seen, out RayHit other, Layers.k_things, triggers: false,
            part => !part.SceneObject.IsBelow(TargetAeroplane.SceneObject)))
            seen = other.Distance;
        return length - seen is > 0.001f and var hidden ? hidden : 0;
    }
}
