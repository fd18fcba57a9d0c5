namespace Brelun.Physics;

/// <summary>The pilot's eyes.</summary>
public sealed class CockpitCam : AircraftCamera
{
    private const float k_lens = 68;

    /// <summary>Most that the picture reaches up and down, a metre away: in an upright window one would look down through the hull.</summary>
    private const float k_highestView = 0.95f;

    /// <summary>Dials and levers, which would stand out of small airplanes.</summary>
    [Authored] public SceneObject m_inside = null!;

    /// <summary>Metres from which on things are seen: beyond the front of the head that it looks out of. The dials are not much farther away.</summary>
    public override float? Near => 0.0095f;

    protected override void OnCameraEnabled() => m_inside.SetActive(true);
    protected override void OnCameraDisabled() => m_inside.SetActive(false);

    public override Pose Find(Vector2 look, float delta)
    {
        FieldOfView = MathF.Min(k_lens, 2 * MathF.Atan(k_highestView / GameCamera.main.Upright) * Scalar.k_radToDeg);
        return new Pose(Transform.Position, Transform.Rotation * Rotation.FromEuler(-look.Y, look.X, 0));
    }
}
