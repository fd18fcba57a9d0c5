namespace Brelun.Physics;

/// <summary>Keeps a jump jet level on its nozzles. It leans to where its pilot wants to go, and comes to rest when nobody does.</summary>
public sealed class HoverBalance : Component
{
    /// <summary>How fast it comes upright, holds its turning, and brakes along and up: shares in a second.</summary>
    private const float k_righting = 5, k_grip = 300, k_braking = 1.6f, k_brakingUpDown = 10;

    /// <summary>Degrees that it leans at full stick, and degrees a second that it turns.</summary>
    private const float k_lean = 14, k_turn = 100;

    private Aircraft m_aircraft = null!;

    protected override void OnCreated() => m_aircraft = Get<Aircraft>()!;

    internal void Hold(float turn, float sideways, float ahead, bool isRunning)
    {
        Vector3 up = -m_aircraft.Physics.GetGravity().NormalisedOrZero();
        if (!isRunning || up == Vector3.Zero)
            return;
        RigidBody body = m_aircraft.Body;
        Vector3 forward = body.Rotation.Rotate(Vector3.UnitZ).ProjectOnPlane(up).NormalisedOrZero(), right = Vector3.Cross(up, forward);
        Vector3 wanted = (up + (forward * ahead + right * sideways) * MathF.Tan(k_lean * Scalar.k_degToRad)).NormalisedOrZero();
        Vector3 turning = Vector3.Cross(body.Rotation.Rotate(Vector3.UnitY), wanted) * k_righting + up * (turn * k_turn * Scalar.k_degToRad);
        m_aircraft.Steering = new Steering(turning, k_grip);
        Vector3 rise = body.Velocity.ProjectOn(up);
        body.AddForce((rise - body.Velocity) * k_braking - rise * k_brakingUpDown, ForceMode.Acceleration);
    }
}
