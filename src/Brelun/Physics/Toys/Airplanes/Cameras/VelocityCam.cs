namespace Brelun.Physics;

/// <summary>Flies alongside, and falls back to another pass every few seconds.</summary>
public sealed class VelocityCam : AircraftCamera
{
    [Authored(optional: true)] public Vector3 StartOffset = new(0.5f, 0.25f, 0.9f);
    [Authored(optional: true)] public float ResetTimeSeconds = 8;

    private Vector3 m_currentPosition, m_velocity;
    private float m_currentTime;

    protected override void OnCameraEnabled()
    {
        Transform plane = TargetAeroplane.Transform;
        Vector3 ahead = plane.Forward with { Y = 0 };
        m_currentPosition = plane.Position + Rotation.LookRotation(ahead == default ? Vector3.UnitZ : ahead).Rotate(StartOffset * TargetAeroplane.Scale);
        m_velocity = TargetAeroplane.Body.Velocity with { Y = 0 } * 0.8f;
        m_currentTime = 0;
    }

    public override Pose Find(Vector2 look, float delta)
    {
        m_currentTime += delta;
        if (m_currentTime > ResetTimeSeconds)
            OnCameraEnabled();
        m_currentPosition += m_velocity * delta;
        Vector3 plane = TargetAeroplane.Transform.Position, way = m_currentPosition - plane;
        var back = new Ray(plane, way.NormalisedOrZero());
        return LookAt(back.At(FollowingView.FindReach(back, way.Length())), plane, look);
    }
}
