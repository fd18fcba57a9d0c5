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

    [Authored] public ThrusterVFX[] m_thrusters = [];

    private AudioSource? m_thrusterSound;

    protected override bool IsGrounded => m_carController.IsGrounded;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_thrusterSound = MakeSound(ToySounds.Thruster, isLoop: true);
    }

    protected override void GroundJump() => m_networkView!.Call(nameof(OnFirstJumpRPC), To.All);

    [RemoteCall]
    private void OnFirstJumpRPC(Sender sender)
    {
        if (!IsFromDriver(sender))
            return;
        m_myBody.AddForce(Vector3.UnitY * m_jumpSpeed, ForceMode.VelocityChange);
        PlayJumpSound();
    }

    protected override void OnModeChanged(bool isDrone)
    {
        foreach (ThrusterVFX thruster in m_thrusters)
        {
            if (isDrone)
                thruster.Play();
            else
                thruster.Stop();
        }
        if (isDrone)
        {
            m_thrusterSound.OrNull()?.Play();
            m_myBody.AddForce(Vector3.UnitY * m_liftOffSpeed, ForceMode.VelocityChange);
        }
        else
        {
            m_thrusterSound.OrNull()?.Stop();
        }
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
        foreach (ThrusterVFX thruster in m_thrusters)
            thruster.SetThrust(Input.Up);
        if (m_thrusterSound.OrNull() is { } sound)
            sound.Volume = MathF.Abs(Input.Up) * 0.8f + 0.1f;
    }

    protected override void TurnInAir() => m_myBody.AddLocalTorque(new Vector3(0, k_turn * Input.Yaw, 0), ForceMode.Acceleration);
}
