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
    private const float k_airTurn = 12;

    /// <summary>As a drone: degrees at full stick, radians a second, metres a second squared, share a second.</summary>
    private const float k_maxAngle = 40, k_yawSpeed = 2.6f, k_thrust = 1.3f, k_drag = 1.4f;

    [Authored(optional: true)] public float m_boostSteerAngle = 8;

    /// <summary>Metres a second squared.</summary>
    [Authored(optional: true)] public float m_boostThrust = 1.2f;

    /// <summary>Metres a second: where the stick points, and up.</summary>
    [Authored(optional: true)] public Vector2 m_jumpSpeed = new(0.6f, 1);

    private readonly Cooldown m_leavingGround = new();
    private KickerAction? m_kick;

    protected override bool IsGrounded => !m_leavingGround.IsOnCooldown() && m_carController.IsOnRearWheels;
    protected override float SteeringAngle => !Input.HasHandbrake && Input.Boosts ? m_boostSteerAngle : base.SteeringAngle;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_kick = SceneObject.GetBelow<KickerAction>();
        if (!m_kick.IsAlive())
            Log.Error("can't find kicker");
    }

    protected override void OnPhysicsStep()
    {
        if (m_kick.OrNull() is { } kick && kick.IsKicking())
        {
            if (IsGrounded)
                kick.StopKicking();
            else
                KickAhead();
        }
        if (Input.Boosts && m_inputSocket.IsConnected())
            m_myBody.AddForce(Forward * (m_boostThrust * (IsGrounded ? 0.75f : 1)), ForceMode.Acceleration);
        base.OnPhysicsStep();
    }

    public override void ScaleTo(float newScale, float deltaScale)
    {
        base.ScaleTo(newScale, deltaScale);
        m_jumpSpeed *= MathF.Sqrt(deltaScale);
    }

    protected override void GroundJump()
    {
        var stick = new Vector3(Input.Yaw, 0, Input.Up);
        Vector3 direction = stick.Length() > k_leastStick ? GameUtils.MakeCamRelative(stick) : Vector3.Zero;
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
        m_myBody.AddForce(direction * m_jumpSpeed.X + m_myBody.Rotation.Rotate(Vector3.UnitY) * m_jumpSpeed.Y, ForceMode.VelocityChange);
        m_myBody.AddTorque(Vector3.Cross(Vector3.UnitY, direction) * k_roll, ForceMode.VelocityChange);
        KickAhead();
        PlayJumpSound();
    }

    protected override void OnModeChanged(bool isDrone)
    {
        SetThrusters(isDrone);
        if (isDrone)
            m_myBody.AddForce(Vector3.UnitY * (m_jumpSpeed.Y / 2), ForceMode.VelocityChange);
    }

    protected override void Fly()
    {
        float time = World.Clock.Delta;
        Vector3 forward = (Forward with { Y = 0 }).NormalisedOrZero();
        Quaternion heading = Rotation.AngleAxis(Input.Yaw * k_yawSpeed * time * Scalar.k_radToDeg, Vector3.UnitY) * Rotation.LookRotation(forward);
        Quaternion wanted = heading * Rotation.FromEuler(-Input.Pitch * k_maxAngle, 0, -Input.Roll * k_maxAngle);
        m_myBody.AngularVelocity = TurnTo(wanted) * k_airTurn + Vector3.UnitY * (Input.Yaw * k_yawSpeed);
        m_myBody.Velocity -= m_myBody.Velocity * MathF.Min(k_drag * time, 1);
        Vector3 up = m_myBody.Rotation.Rotate(Vector3.UnitY);
        // It leans into its way: what carries it pushes it sideways too.
        m_myBody.AddForce(up * (k_thrust * Input.Up) + (up with { Y = 0 }) * k_thrust * 2 - m_physics.GetGravity(), ForceMode.Acceleration);
        ThrustWith(Input.Up);
    }

    protected override void TurnInAir() =>
        m_myBody.AddLocalTorque(new Vector3(Input.Up, Input.Yaw, -Input.Roll) * (k_airTurn * 5), ForceMode.Acceleration);

    /// <summary>About which axis, and roughly how far in radians.</summary>
    private Vector3 TurnTo(Quaternion wanted)
    {
        Quaternion turn = wanted * m_myBody.Rotation.Inverse();
        return new Vector3(turn.X, turn.Y, turn.Z) * (turn.W < 0 ? -2 : 2);
    }

    private Vector3 Forward => m_myBody.Rotation.Rotate(Vector3.UnitZ);

    private void KickAhead()
    {
        Vector3 way = m_myBody.Velocity * new Vector3(1, 0.2f, 1);
        m_kick.OrNull()?.KickWithDirection(way.Length() > 0.01f ? way : Vector3.UnitY, timeDelay: -1);
    }
}
