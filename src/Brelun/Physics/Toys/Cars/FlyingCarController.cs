namespace Brelun.Physics;

/// <summary>In the air it hovers on four thrusters.</summary>
public sealed class FlyingCarController : CarToy
{
    /// <summary>Accelerations: metres, or radians, a second squared at full deflection.</summary>
    private const float k_lift = 1.4f, k_turn = 60;

    /// <summary>Shares of its motion that it loses in a second.</summary>
    private const float k_drag = 1.4f, k_angularDrag = 8;

    /// <summary>With the stick let go it comes back onto an even keel.</summary>
    private const float k_righting = 40;

    /// <summary>Metres a second.</summary>
    [Authored(optional: true)] public float m_jumpSpeed = 1.2f, m_liftOffSpeed = 0.8f;

    protected override bool IsGrounded => m_carController.IsGrounded;

    protected override void GroundJump() => m_networkView!.Call(nameof(OnFirstJumpRPC), To.All);

    [RemoteCall]
    private void OnFirstJumpRPC(Sender sender)
    {
        if (!IsFromOwner(sender))
            return;
        m_myBody.AddForce(Vector3.UnitY * m_jumpSpeed, ForceMode.VelocityChange);
        PlayJumpSound();
    }

    protected override void OnModeChanged(bool isDrone)
    {
        SetThrusters(isDrone);
        if (isDrone)
            m_myBody.AddForce(Vector3.UnitY * m_liftOffSpeed, ForceMode.VelocityChange);
    }

    protected override void Fly()
    {
        float time = World.Clock.Delta;
        Vector3 up = m_myBody.Rotation.Rotate(Vector3.UnitY);
        m_myBody.AngularVelocity -= m_myBody.AngularVelocity * MathF.Min(k_angularDrag * time, 1);
        m_myBody.AddLocalTorque(new Vector3(-Input.Pitch, Input.Yaw, -Input.Roll) * k_turn, ForceMode.Acceleration);
        if (Input.Pitch == 0 && Input.Roll == 0)
            m_myBody.AddTorque(Vector3.Cross(up, Vector3.UnitY) * k_righting, ForceMode.Acceleration);
        m_myBody.Velocity -= m_myBody.Velocity * MathF.Min(k_drag * time, 1);
        m_myBody.AddForce(up * (k_lift * Input.Up) - m_physics.GetGravity(), ForceMode.Acceleration);
        ThrustWith(Input.Up);
    }

    protected override void TurnInAir() => m_myBody.AddLocalTorque(new Vector3(0, k_turn * Input.Yaw, 0), ForceMode.Acceleration);
}
