namespace Brelun.Physics;

/// <summary>A ball that sounds when it is hit and never flies faster than one can follow.</summary>
public sealed class Ball_RealtimeNetwork : NetworkObject, I_ContactListener
{
    private const float k_leastVolume = 0.2f;

    /// <summary>Share of its weight that holds it back as it rolls: so it stays on what is nearly level, as the roof of a car.</summary>
    private const float k_rolling = 0.025f;

    /// <summary>Inertia of a ball, for its mass and the square of its radius.</summary>
    private const float k_inertia = 0.4f;

    /// <summary>Metres a second up to which a ball lies still.</summary>
    private const float k_leastWay = 0.001f;

    /// <summary>Metres a second that the ball goes at most.</summary>
    [Authored(optional: true)] public float terminalSpeed = 1;

    private RigidBody m_rigid = null!;
    private PhysicsComponent m_physics = null!;
    private AudioSource? m_kickSound;
    private bool m_lies;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_rigid = Get<RigidBody>()!;
        m_physics = Get<PhysicsComponent>()!;
        m_rigid.Stirred += () => IsIdle = false;
        m_kickSound = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, ToySounds.Kick, loop: false, dopplerLevel: 1);
    }

    protected override void OnPhysicsStep()
    {
        LimitSpeed();
        // By its way, not its spin: a ball that only slides shall begin to roll.
        float way = MathF.Max(m_rigid.Velocity.Length(), k_leastWay);
        float rolling = m_lies ? k_rolling * m_physics.GetGravity().Length() / (k_inertia * way) : 0;
        m_rigid.AngularDrag = m_physics.GetUnscaledAngularDrag() + rolling;
        m_lies = false;
        IsIdle = way == k_leastWay;
    }

    public void OnContactStay(in Contact contact) => m_lies = true;

    public void OnContactEnd(in Contact contact)
    {
        LimitSpeed();
        float speed = m_rigid.Velocity.Length();
        if (m_rigid.IsKinematic || speed < 0.05f || m_kickSound.OrNull() is not { } sound)
            return;
        sound.Volume = MathF.Min(speed / terminalSpeed + k_leastVolume, 1);
        sound.Play();
    }

    private void LimitSpeed()
    {
        if (!m_rigid.IsKinematic && m_rigid.Velocity.Length() > terminalSpeed)
            m_rigid.Velocity = Vector3.Normalize(m_rigid.Velocity) * terminalSpeed;
    }
}
