namespace Brelun.Physics;

/// <summary>A ball that sounds when it is hit and never flies faster than one can follow.</summary>
public sealed class Ball_RealtimeNetwork : NetworkObject, I_ContactListener
{
    private const float k_leastVolume = 0.2f;

    /// <summary>Metres a second.</summary>
    [Authored(optional: true)] public float terminalSpeed = 1;

    private RigidBody m_rigid = null!;
    private AudioSource? m_kickSound;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_rigid = Get<RigidBody>()!;
        m_kickSound = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, ToySounds.Kick, loop: false, dopplerLevel: 1);
    }

    protected override void OnPhysicsStep() => LimitSpeed();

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
