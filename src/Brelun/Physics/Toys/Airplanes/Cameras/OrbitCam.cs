namespace Brelun.Physics;

/// <summary>A view from behind the airplane, or from wherever the user turns it.</summary>
public sealed class OrbitCam : AircraftCamera
{
    [Authored(optional: true)] public float CameraZOffset = 0.95f;

    /// <summary>Degrees that it looks down.</summary>
    [Authored(optional: true)] public float m_tilt = 14;

    /// <summary>
    /// Metres above open country at which the airplane is low, and no longer low: then the view looks down on its
    /// shadow, by which one sees how high it is.
    /// </summary>
    private const float k_low = 0.9f, k_high = 1.3f;

    /// <summary>
    /// Degrees that the view looks down more when the airplane is low, degrees that it turns below the airplane, and
    /// how much farther away it is.
    /// </summary>
    private const float k_lowTilt = 9, k_lowTurn = 7, k_lowDistance = 0.25f;

    /// <summary>Share of the way in a second by which the view changes when the airplane comes low.</summary>
    private const float k_sinking = 2;

    private FollowingView m_view = null!;
    private float m_lowness;

    protected override void OnCreated()
    {
        base.OnCreated();
        OnCameraEnabled();
    }

    protected override void OnCameraEnabled() => m_view = new FollowingView(TargetAeroplane.SceneObject) { Tilt = m_tilt };

    public override Pose Find(Vector2 look, float delta)
    {
        float height = TargetAeroplane.Transform.Position.Y / TargetAeroplane.Scale;
        float wanted = HomeRoom.HasWalls(World) || TargetAeroplane.IsOnWheels ? 0 : 1 - Scalar.InverseLerp(k_low, k_high, height);
        m_lowness = Scalar.Lerp(m_lowness, wanted, 1 - MathF.Exp(-k_sinking * delta));
        m_view.Distance = (CameraZOffset + k_lowDistance * m_lowness) * TargetAeroplane.Scale;
        m_view.Tilt = m_tilt + k_lowTilt * m_lowness;
        Pose pose = m_view.Find(look, delta);
        return pose with { Rotation = pose.Rotation * Rotation.FromEuler(k_lowTurn * m_lowness, 0, 0) };
    }
}
