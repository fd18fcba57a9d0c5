namespace Brelun.Physics;

/// <summary>Engine, brakes and steering of a toy car. Its toy tells it in each physics step what the driver wants.</summary>
public sealed class CarController : Component
{
    /// <summary>Share of its top speed that the car reaches backwards.</summary>
    private const float k_reverse = 0.4f;

    /// <summary>Metres a second below which the pedal changes the direction.</summary>
    private const float k_standing = 0.05f;

    /// <summary>Share of the brake that slows it while nobody presses a pedal.</summary>
    private const float k_rolling = 0.33f;

    /// <summary>Seconds that the speed which the driver has asked for so far may be ahead of the car's own.</summary>
    private const float k_lead = 0.16f;

    private const float k_steeringSpeed = 180;

    /// <summary>Front left, front right, rear left, rear right.</summary>
    [Authored] public WheelCollider[] m_wheels = [];

    /// <summary>The wheels that are seen.</summary>
    [Authored] public SceneObject[] m_wheelModels = [];

    /// <summary>Newton metres of the engine, of all wheels together.</summary>
    [Authored(optional: true)] public float m_engineTorque = 0.01f;

    [Authored(optional: true)] public float m_brakeTorque = 0.02f;

    /// <summary>Metres a second that it goes at most.</summary>
    [Authored(optional: true)] public float m_topSpeed = 0.8f;

    /// <summary>
    /// How hard it speeds up at full pedal, in metres a second squared. The engine is stronger: so a tap goes a short
    /// way, uphill too.
    /// </summary>
    [Authored(optional: true)] public float m_pickUp = 0.9f;

    private RigidBody m_body = null!;
    private float m_askedSpeed;

    /// <summary>Degrees that the wheels turn at full lock.</summary>
    public float SteeringAngle { get; set; } = 15;

    /// <summary>1 forwards, -1 backwards. On other peers it is the driver's.</summary>
    public int Direction { get; set; } = 1;

    /// <summary>The handbrake holds the rear wheels, which then slide.</summary>
    public bool HasHandbrake { get; set; }

    /// <summary>The wheels look straight ahead. The steering takes a moment to come back to the middle.</summary>
    internal bool IsStraight => m_wheels[0].SteerAngle == 0 && m_wheels[1].SteerAngle == 0;

    public bool IsGrounded => Array.Exists(m_wheels, wheel => wheel.IsGrounded);
    public bool IsOnRearWheels => m_wheels[2].IsGrounded || m_wheels[3].IsGrounded;

    protected override void OnCreated()
    {
        m_body = SceneObject.GetAbove<RigidBody>()!;
        m_body.Stirred += () => IsIdle = false;
    }

    /// <summary>Makes the car larger. Wheels keep their place and size by themselves; what carries and drives them does not.</summary>
    public void ScaleBy(float factor)
    {
        float cube = factor * factor * factor;
        (m_engineTorque, m_brakeTorque) = (m_engineTorque * cube, m_brakeTorque * cube);
        (m_topSpeed, m_pickUp) = (m_topSpeed * factor, m_pickUp * factor);
        foreach (WheelCollider wheel in m_wheels)
            wheel.Mass *= factor;
    }

    /// <summary>Lets the brakes hold the car, as nobody drives.</summary>
    public void Park() => Apply(0, m_brakeTorque, 0);

    /// <param name="pedal">-1 to 1. Against the motion it brakes.</param>
    /// <param name="choosesDirection">Not on peers that only follow.</param>
    public void Drive(float pedal, float steering, float power, bool choosesDirection)
    {
        float speed = Vector3.Dot(m_body.Velocity, m_body.Rotation.Rotate(Vector3.UnitZ));
        if (choosesDirection && pedal * Direction < 0 && speed * Direction < k_standing)
            Direction = -Direction;
        float gas = pedal * Direction, angle = steering * SteeringAngle;
        if (gas > 0)
            Apply(Accelerate(speed * Direction, gas, power) * Direction, 0, angle);
        else
            Apply(0, gas < 0 ? -gas * m_brakeTorque : k_rolling * m_brakeTorque, angle);
    }

    /// <summary>Torque by which the car follows the speed that is asked of it, which rises evenly.</summary>
    private float Accelerate(float speed, float gas, float power)
    {
        float limit = gas * power * (Direction > 0 ? m_topSpeed : m_topSpeed * k_reverse);
        float pickUp = m_pickUp * gas * power, lead = m_pickUp * k_lead;
        m_askedSpeed = MathF.Min(MathF.Max(m_askedSpeed, speed) + pickUp * World.Clock.Delta, MathF.Min(speed + lead, limit));
        return m_engineTorque * power * Scalar.Clamp01(2 * (m_askedSpeed - speed) / lead);
    }

    private void Apply(float motor, float brake, float angle)
    {
        for (int i = 0; i < m_wheels.Length; i++)
        {
            WheelCollider wheel = m_wheels[i];
            wheel.MotorTorque = motor / m_wheels.Length;
            wheel.BrakeTorque = (HasHandbrake && i >= 2 ? m_brakeTorque : brake) / m_wheels.Length;
            if (i < 2)
                wheel.SteerAngle = Scalar.MoveTowards(wheel.SteerAngle, angle, k_steeringSpeed * World.Clock.Delta);
        }
    }

    protected override void OnLateFrame()
    {
        ShowWheels();
        IsIdle = true;
    }

    internal void ShowWheels()
    {
        for (int i = 0; i < m_wheelModels.Length; i++)
        {
            m_wheels[i].GetLocalPose(out Vector3 position, out Quaternion rotation);
            m_wheelModels[i].Transform.SetLocalPose(position, rotation);
        }
    }
}
