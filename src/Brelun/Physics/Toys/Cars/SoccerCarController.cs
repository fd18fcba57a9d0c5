using Platform.Xr;

namespace Brelun.Physics;

/// <summary>
/// A car to play ball with. It jumps where the stick points, rolls over, and kicks whatever it meets until it lands. In
/// the air its sticks hold it at an angle.
/// </summary>
public sealed class SoccerCarController : CarToy
{
    private const float k_timeToLeaveGround = 0.2f;
    private const float k_leastStick = 0.1f;
    private const float k_roll = 9;
    private const float k_airTurn = 60;

    [Authored(optional: true)] public float m_boostSteerAngle = 8;

    /// <summary>How hard the boost pushes, in metres a second squared.</summary>
    [Authored(optional: true)] public float m_boostThrust = 1.2f;

    /// <summary>How fast it jumps where the stick points, and up, in metres a second.</summary>
    [Authored(optional: true)] public Vector2 m_jumpSpeed = new(0.6f, 1);

    private readonly Cooldown m_leavingGround = new();
    private DroneController m_droneController = null!;
    private KickerAction? m_kick;
    private float m_scale = 1;
    private Quaternion m_beforeJumpRotation;

    /// <summary>It has begun to fall after its last jump.</summary>
    private bool m_comesDown = true;

    /// <summary>Direction against the car's gravity.</summary>
    private Vector3 m_up = Vector3.UnitY;

    protected override bool IsGrounded => !m_leavingGround.IsOnCooldown() && m_carController.IsOnRearWheels;
    protected override float SteeringAngle => !Input.HasHandbrake && Input.Boosts ? m_boostSteerAngle : base.SteeringAngle;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_droneController = Get<DroneController>()!;
        m_kick = SceneObject.GetBelow<KickerAction>();
        if (!m_kick.IsAlive())
            Log.Error("can't find kicker");
    }

    protected override void OnPhysicsStep()
    {
        m_up = m_physics.GetUpDirection();
        if (Input.Boosts && m_inputSocket.IsConnected())
            m_myBody.AddForce(Forward * (m_boostThrust * (IsGrounded ? 0.75f : 1)), ForceMode.Acceleration);
        base.OnPhysicsStep();
        if (m_kick.OrNull() is not { } kick || !kick.IsKicking())
            return;
        if (IsGrounded || Lies)
        {
            kick.StopKicking();
            return;
        }
        KickAhead();
        IsIdle = false;
    }

    public override void ScaleTo(float newScale, float deltaScale)
    {
        base.ScaleTo(newScale, deltaScale);
        m_scale = newScale;
        m_jumpSpeed *= MathF.Sqrt(deltaScale);
        m_droneController.ScaleBy(deltaScale);
    }

    /// <summary>Its keys in the air: its boost pushes it there, too. That of others only drives their wheels.</summary>
    protected override KeyUse[] MakeOwnKeys(bool inAir) => inAir ? [ToyKeys.Boost("Boost", GamepadButtons.LeftBumper)] : [];

    protected override void GroundJump()
    {
        var stick = new Vector3(Input.Yaw, 0, Input.Up);
        // From below, what is farther away is seen lower.
        if (Vector3.Dot(m_up, GameCamera.main.Transform.Forward) >= 0)
            stick.Z = -stick.Z;
        Vector3 direction = Vector3.Zero;
        if (stick.Length() > k_leastStick)
            direction = Rotation.FromTo(Vector3.UnitY, m_up).Rotate(GameUtils.MakeCamRelative(stick));
        m_networkView!.Call(nameof(OnFirstJumpRPC), To.All, GameUtils.WorldToStage(direction));
    }

    [RemoteCall]
    private void OnFirstJumpRPC(Vector3 stageDirection, Sender sender)
    {
        if (!IsFromOwner(sender) || !stageDirection.IsFinite())
            return;
        Vector3 direction = GameUtils.StageToWorld(stageDirection);
        if (direction.LengthSquared() > 1)
            direction = Vector3.Normalize(direction);
        m_leavingGround.StartCooldown(k_timeToLeaveGround);
        m_comesDown = false;
        m_beforeJumpRotation = m_myBody.Rotation;
        m_myBody.AddForce(direction * m_jumpSpeed.X + m_myBody.Rotation.Rotate(Vector3.UnitY) * m_jumpSpeed.Y, ForceMode.VelocityChange);
        m_myBody.AddTorque(Vector3.Cross(m_up, direction) * k_roll, ForceMode.VelocityChange);
        KickAhead();
        BeginJump();
    }

    protected override void OnModeChanged(bool isDrone)
    {
        m_droneController.SetEngines(isDrone);
        if (!isDrone)
            return;
        // Half rolled over, it would fly on in another direction.
        if (IsNetworkViewMine && m_kick.OrNull()?.IsKicking() == true)
        {
            m_myBody.MoveRotation(m_beforeJumpRotation);
            m_myBody.AngularVelocity = default;
        }
        LiftOff(m_up, m_jumpSpeed.Y / 2);
    }

    /// <summary>Does nothing: its drone controller flies it.</summary>
    protected override void Fly() { }

    protected override void TurnInAir()
    {
        // It rolls over as long as a jump takes it up. From then on it turns, also while it stands on its nose.
        m_comesDown |= m_kick.OrNull()?.IsKicking() != true || Vector3.Dot(m_myBody.Velocity, m_up) < 0;
        if (m_comesDown)
            TurnWheelsDown();
        m_myBody.AddLocalTorque(new Vector3(Input.Up, Input.Yaw, -Input.Roll) * k_airTurn, ForceMode.Acceleration);
        // Gravity grows with the size, and would keep large cars on the ground.
        m_myBody.AddForce(m_physics.GetGravity() * (1 / MathF.Sqrt(m_scale) - 1), ForceMode.Acceleration);
    }

    private Vector3 Forward => m_myBody.Rotation.Rotate(Vector3.UnitZ);

    private void KickAhead()
    {
        Vector3 way = m_myBody.Velocity * new Vector3(1, 0.2f, 1);
        m_kick.OrNull()?.KickWithDirection(way.Length() > 0.01f ? way : Vector3.UnitY, timeDelay: -1);
    }
}
