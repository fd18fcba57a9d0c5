namespace Brelun.Physics;

/// <summary>Flies alongside, and falls back to another pass every few seconds.</summary>
public sealed class VelocityCam : AircraftCamera
{
    /// <summary>Metres at scale 1. Nearer to the airplane it would be inside.</summary>
    private const float k_nearest = 0.3f;

    /// <summary>Seconds. Hemmed in, no other place is better.</summary>
    private const float k_leastTime = 0.5f;

    /// <summary>Those from below are for airplanes near the ceiling.</summary>
    private static readonly Vector3[] s_sides =
        [new(1, 1, 1), new(-1, 1, 1), new(1, 1, -1), new(-1, 1, -1), new(1, -1, 1), new(-1, -1, 1), new(1, -1, -1), new(-1, -1, -1)];

    [Authored(optional: true)] public Vector3 StartOffset = new(0.5f, 0.25f, 0.9f);
    [Authored(optional: true)] public float ResetTimeSeconds = 8;

    private Vector3 m_currentPosition, m_velocity;
    private float m_currentTime;

    protected override void OnCameraEnabled()
    {
        Transform plane = TargetAeroplane.Transform;
        Vector3 ahead = plane.Forward with { Y = 0 };
        Quaternion heading = Rotation.LookRotation(ahead == default ? Vector3.UnitZ : ahead);
        m_currentPosition = s_sides.Select(side => plane.Position + heading.Rotate(StartOffset * side * TargetAeroplane.Scale)).MinBy(FindHidden);
        m_velocity = TargetAeroplane.Body.Velocity with { Y = 0 } * 0.8f;
        m_currentTime = 0;
    }

    public override Pose Find(Vector2 look, float delta)
    {
        m_currentTime += delta;
        if (m_currentTime > ResetTimeSeconds)
            OnCameraEnabled();
        m_currentPosition += m_velocity * delta;
        Vector3 plane = TargetAeroplane.Transform.Position, reach = FindReach(m_currentPosition);
        if (m_currentTime > k_leastTime && reach.Length() < k_nearest * TargetAeroplane.Scale)
        {
            OnCameraEnabled();
            reach = FindReach(m_currentPosition);
        }
        return LookAt(HomeRoom.KeepInside(World, plane + reach), plane, look);
    }

    /// <summary>From the airplane towards a place, as far as walls let it.</summary>
    private Vector3 FindReach(Vector3 place)
    {
        Vector3 plane = TargetAeroplane.Transform.Position, way = place - plane;
        float length = way.Length(), reach = FollowingView.FindReach(new Ray(plane, way.NormalisedOrZero()), length);
        return reach == length ? way : way.NormalisedOrZero() * reach;
    }

    /// <summary>How much of the way to a place is behind walls.</summary>
    private float FindHidden(Vector3 place) => Vector3.Distance(TargetAeroplane.Transform.Position + FindReach(place), place) is > 0.001f and var hidden ? hidden : 0;
}
