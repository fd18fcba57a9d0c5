namespace Brelun.Physics;

/// <summary>A view from behind the airplane, or from wherever the user turns it.</summary>
public sealed class OrbitCam : AircraftCamera
{
    [Authored(optional: true)] public float CameraZOffset = 0.95f;

    /// <summary>Degrees that it looks down.</summary>
    [Authored(optional: true)] public float m_tilt = 14;

    private FollowingView m_view = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        OnCameraEnabled();
    }

    protected override void OnCameraEnabled() => m_view = new FollowingView(TargetAeroplane.SceneObject) { Tilt = m_tilt };

    public override Pose Find(Vector2 look, float delta)
    {
        m_view.Distance = CameraZOffset * TargetAeroplane.Scale;
        return m_view.Find(look, delta);
    }
}
