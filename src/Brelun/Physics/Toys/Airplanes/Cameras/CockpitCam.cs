namespace Brelun.Physics;

/// <summary>The pilot's eyes.</summary>
public sealed class CockpitCam : AircraftCamera
{
    public override Pose Find(Vector2 look, float delta) =>
        new(Transform.Position, Transform.Rotation * Rotation.FromEuler(-look.Y, look.X, 0));
}
