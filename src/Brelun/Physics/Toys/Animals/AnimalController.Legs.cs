namespace Brelun.Physics;

/// <summary>How its legs, wings and head move.</summary>
public sealed partial class AnimalController
{
    // Degrees.
    private const float k_legSwing = 32, k_beat = 32, k_strike = 65, k_nod = 4, k_lunge = 22;

    private const float k_beatsASecond = 2.2f;
    private const float k_timeToStrike = 0.5f;

    /// <summary>Metres that a leg goes for each radian that the animal turns on the spot.</summary>
    private const float k_turningCircle = 0.04f;

    /// <summary>Metres a second at which its legs stand still.</summary>
    private const float k_slowest = 0.002f;

    /// <summary>Front left, front right, hind left, hind right. Each turns about its upper end.</summary>
    [Authored] public SceneObject[] m_legs = [];

    /// <summary>The left and the right wing. They beat in the air.</summary>
    [Authored(optional: true)] public SceneObject[] m_wings = [];

    [Authored(optional: true)] public SceneObject? m_head;

    /// <summary>Way of one full swing of the legs.</summary>
    [Authored(optional: true)] public float m_stride = 0.11f;

    private float m_way;
    private float m_struckFor = k_timeToStrike;

    /// <summary>Lets the animal strike with its forelegs.</summary>
    public void Attack() => (m_struckFor, IsIdle) = (0, false);

    protected override void OnLateFrame()
    {
        float time = World.Clock.FrameDelta;
        m_struckFor = MathF.Min(m_struckFor + time, k_timeToStrike);
        float strike = MathF.Sin(m_struckFor / k_timeToStrike * MathF.PI);

        Vector3 velocity = m_body.IsKinematic ? default : m_body.Velocity, spin = m_body.IsKinematic ? default : m_body.AngularVelocity;
        Quaternion rotation = m_body.Rotation;
        float speed = Vector3.Dot(velocity, rotation.Rotate(Vector3.UnitZ))
            + MathF.Abs(Vector3.Dot(spin, rotation.Rotate(Vector3.UnitY))) * k_turningCircle * m_size;
        IsIdle = MathF.Abs(speed) < k_slowest * m_size && m_struckFor >= k_timeToStrike && !IsFlying;
        m_way = Scalar.Repeat(m_way + speed * time / m_stride, 1);
        MoveLegs(speed, strike);

        float beat = IsFlying ? k_beat * MathF.Sin((float)(World.Clock.Time * k_beatsASecond % 1) * MathF.Tau) : -k_beat * strike / 2;
        for (int i = 0; i < m_wings.Length; i++)
            m_wings[i].Transform.LocalEuler = new Vector3(0, 0, i == 0 ? -beat : beat);
        if (m_head.IsAlive())
            m_head.Transform.LocalEuler = new Vector3(k_nod * MathF.Sin(m_way * MathF.Tau) + k_lunge * strike, 0, 0);
    }

    private void MoveLegs(float speed, float strike)
    {
        float swing = k_legSwing * Math.Clamp(MathF.Abs(speed) / m_walkSpeed, 0, 1);
        bool gallops = MathF.Abs(speed) > (m_walkSpeed + m_sprintSpeed) / 2;
        for (int i = 0; i < m_legs.Length; i++)
        {
            // Legs across from each other swing together; in a gallop the pairs do.
            float phase = gallops ? i / 2 * 0.5f + i % 2 * 0.08f : (i / 2 + i) % 2 * 0.5f;
            float angle = swing * MathF.Sin((m_way + phase) * MathF.Tau);
            m_legs[i].Transform.LocalEuler = new Vector3(i < 2 ? Scalar.Lerp(angle, -k_strike, strike) : angle, 0, 0);
        }
    }
}
