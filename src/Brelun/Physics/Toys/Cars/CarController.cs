namespace Brelun.Physics;

/// <summary>Engine, brakes and steering of a toy car. Its toy tells it in each physics step what the driver wants.</summary>
public sealed class CarController : Component
{
    /// <summary>Backwards it reaches this share of its top speed.</summary>
    private const float k_reverse = 0.4f;

    /// <summary>Metres a second below which the pedal changes the direction.</summary>
    private const float k_standing = 0.05f;

    /// <summary>Share of the brake that slows it while nobody presses a pedal.</summary>
    private const float k_rolling = 0.04f;

    private const float k_steeringSpeed = 180;

    /// <summary>Front left, front right, rear left, rear right.</summary>
    [Authored] public WheelCollider[] m_wheels = [];

    /// <summary>What is seen of them.</summary>
    [Authored] public SceneObject[] m_wheelModels = [];

    /// <summary>Newton metres, of all wheels together.</summary>
    [Authored(optional: true)] public float m_engineTorque = 0.01f;

    [Authored(optional: true)] public float m_brakeTorque = 0.02f;

    /// <summary>Metres a second.</summary>
    [Authored(optional: true)] public float m_topSpeed = 1.2f;

    private RigidBody m_body = null!;

    /// <summary>At full lock, in degrees.</summary>
    public float SteeringAngle { get; set; } = 15;

    /// <summary>1 forwards, -1 backwards. On other peers it is the driver's.</summary>
    public int Direction { get; set; } = 1;

    public bool IsGrounded => Array.Exists(m_wheels, wheel => wheel.IsGrounded);
    public bool IsOnRearWheels => m_wheels[2].IsGrounded || m_wheels[3].IsGrounded;

    protected override void OnCreated() => m_body = SceneObject.GetAbove<RigidBody>()!;

    /// <summary>Wheels keep their place and size by themselves; what carries and drives them does not.</summary>
    public void ScaleBy(float factor)
    {
        float cube = factor * factor * factor;
        (m_engineTorque, m_brakeTorque, m_topSpeed) = (m_engineTorque * cube, m_brakeTorque * cube, m_topSpeed * factor);
        foreach (WheelCollider wheel in m_wheels)
            (wheel.Mass, wheel.Spring, wheel.Damper) = (wheel.Mass * factor, wheel.Spring * factor, wheel.Damper * MathF.Sqrt(factor));
    }

    /// <summary>Nobody drives: the brakes hold it.</summary>
    public void Park() => Apply(0, m_brakeTorque, 0);

    /// <param name="pedal">-1 to 1. Against the motion it brakes.</param>
    /// <param name="choosesDirection">Not on peers that only follow.</param>
    public void Drive(float pedal, float steering, float power, bool choosesDirection)
    {
        float speed = Vector3.Dot(m_body.Velocity, m_body.Rotation.Rotate(Vector3.UnitZ));
        if (choosesDirection && pedal * Direction < 0 && speed * Direction < k_standing)
            Direction = -Direction;
        float limit = Direction > 0 ? m_topSpeed : m_topSpeed * k_reverse;
        bool brakes = pedal * Direction < 0;
        float motor = brakes ? 0 : pedal * m_engineTorque * power * Math.Clamp(1 - speed * Direction / (limit * power), 0, 1);
        Apply(motor, brakes ? MathF.Abs(pedal) * m_brakeTorque : pedal == 0 ? k_rolling * m_brakeTorque : 0, steering * SteeringAngle);
    }

    private void Apply(float motor, float brake, float angle)
    {
        for (int i = 0; i < m_wheels.Length; i++)
        {
            WheelCollider wheel = m_wheels[i];
            wheel.MotorTorque = motor / m_wheels.Length;
            wheel.BrakeTorque = brake / m_wheels.Length;
            if (i < 2)
                wheel.SteerAngle = Scalar.MoveTowards(wheel.SteerAngle, angle, k_steeringSpeed * World.Clock.Delta);
        }
    }

    protected override void OnLateFrame()
    {
        if (m_body.IsSleeping)
            return;
        for (int i = 0; i < m_wheelModels.Length; i++)
        {
            m_wheels[i].GetWorldPose(out Vector3 position, out Quaternion rotation);
            m_wheelModels[i].Transform.SetPose(position, rotation);
        }
    }
}
