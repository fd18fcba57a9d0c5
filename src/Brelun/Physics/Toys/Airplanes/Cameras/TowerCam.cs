namespace Brelun.Physics;

/// <summary>A view from where the user stands, through a glass that brings the airplane nearer.</summary>
public sealed class TowerCam : AircraftCamera
{
    /// <summary>Metres around the airplane that fill the view.</summary>
    private const float k_seen = 1.3f;

    private const float k_narrowest = 12, k_widest = 60;

    public override Pose Find(Vector2 look, float delta)
    {
        Vector3 head = GameCamera.Head.Position, plane = TargetAeroplane.Transform.Position;
        float seen = k_seen * TargetAeroplane.Scale / MathF.Max(Vector3.Distance(head, plane), 0.1f);
        FieldOfView = Math.Clamp(2 * MathF.Atan(seen / 2) * Scalar.k_radToDeg, k_narrowest, k_widest);
        return LookAt(head, plane, look);
    }
}
