namespace Brelun.Physics;

/// <summary>The pilot's eyes.</summary>
public sealed class CockpitCam : AircraftCamera
{
    /// <summary>Dials and levers, which would stand out of small airplanes.</summary>
    [Authored] public SceneObject m_inside = null!;

    /// <summary>Beyond the front of the head that it looks out of; the dials are not much farther away.</summary>
    public override float? Near => 0.0105f;

    protected override void OnCameraEnabled() => m_inside.SetActive(true);
    protected override void OnCameraDisabled() => m_inside.SetActive(false);

    public override Pose Find(Vector2 look, float delta) =>
        new(Transform.Position, Transform.Rotation * Rotation.FromEuler(-look.Y, look.X, 0));
}
