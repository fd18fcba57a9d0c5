namespace Brelun.Physics;

/// <summary>A car that hovers in the air on four thrusters.</summary>
public sealed class FlyingCarController : CarToy
{
    /// <summary>Radians a second squared at full deflection.</summary>
    private const float k_turn = 60;

    /// <summary>Shares of its motion that it loses in a second.</summary>
    private const float k_drag = 1.4f, k_angularDrag = 8;

    /// <summary>How strongly the car comes back onto an even keel: only a full stick turns it over.</summary>
    private const float k_righting = 40;

    /// <summary>How many times as strongly as it leans the car is pushed sideways by what carries it: so it goes where it leans.</summary>
    private const float k_push = 2;

    [Authored(optional: true)] public ThrusterVFX[] m_thrusters = [];

    /// <summary>How fast it jumps and lifts off, in metres a second.</summary>
    [Authored(optional: true)] public float m_jumpSpeed = 1.2f, m_liftOffSpeed = 0.8f;

    /// <summary>How hard it rises at full deflection, in metres a second squared.</summary>
    [Authored(optional: true)] public float m_lift = 1.4f;

    private Thrusters m_flames = null!;

    protected override bool IsGrounded => m_carController.IsGrounded;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_flames = new Thrusters(m_thrusters, Transform);
    }

    /// <summary>Makes the car larger or smaller. Gravity follows the size too: so it jumps as high as it is long.</summary>
    public override void ScaleTo(float newScale, float deltaScale)
    {
        base.ScaleTo(newScale, deltaScale);
        (m_jumpSpeed, m_liftOffSpeed, m_lift) = (m_jumpSpeed * deltaScale, m_liftOffSpeed * deltaScale, m_lift * deltaScale);
    }

    protected override void GroundJump() => m_networkView!.Call(nameof(OnFirstJumpRPC), To.All);

    [RemoteCall]
    private void OnFirstJumpRPC(Sender sender)
    {
        if (!IsFromOwner(sender))
            return;
        m_myBody.AddForce(Vector3.UnitY * m_jumpSpeed, ForceMode.VelocityChange);
        BeginJump();
    }

    protected override void OnModeChanged(bool isDrone)
    {
        m_flames.Switch(isDrone);
        if (isDrone)
            LiftOff(Vector3.UnitY, m_liftOffSpeed);
    }

    protected override void Fly()
    {
        float time = World.Clock.Delta;
        Vector3 up = m_myBody.Rotation.Rotate(Vector3.UnitY);
        m_myBody.AngularVelocity -= m_myBody.AngularVelocity * MathF.Min(k_angularDrag * time, 1);
        m_myBody.AddLocalTorque(k_turn * new Vector3(-Input.Pitch, Input.Yaw, -Input.Roll) + k_righting * FindLean(Vector3.UnitY), ForceMode.Acceleration);
        m_myBody.Velocity -= m_myBody.Velocity * MathF.Min(k_drag * time, 1);
        m_myBody.AddForce((up * Input.Up + (up with { Y = 0 }) * k_push) * m_lift - m_physics.GetGravity(), ForceMode.Acceleration);
        m_flames.Push(Input.Up);
    }

    protected override void TurnInAir()
    {
        TurnWheelsDown();
        m_myBody.AddLocalTorque(new Vector3(0, k_turn * Input.Yaw, 0), ForceMode.Acceleration);
    }
}
