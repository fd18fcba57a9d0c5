namespace Brelun.Physics;

/// <summary>The exhaust of a jet: as long and as dense as it is strong.</summary>
public sealed class ParticleThrustJetController : Component
{
    private const float k_faintest = 0.02f;

    private ParticleSystem m_particleSystem = null!;
    private float m_maxSpeed, m_maxEmission;

    /// <summary>How hard it pushes now, from 0 to 1.</summary>
    public float m_currentThrust { get; private set; }

    protected override void OnCreated()
    {
        m_particleSystem = Get<ParticleSystem>()!;
        (m_maxSpeed, m_maxEmission) = (m_particleSystem.StartSpeed, m_particleSystem.Rate);
        m_particleSystem.Stop();
    }

    public void SetThrust(float thrust)
    {
        m_currentThrust = Scalar.Clamp01(MathF.Abs(thrust));
        if (m_currentThrust < k_faintest)
        {
            m_particleSystem.Stop();
            return;
        }
        m_particleSystem.Play();
        m_particleSystem.Rate = m_currentThrust * m_maxEmission;
        m_particleSystem.StartSpeed = m_currentThrust * m_maxSpeed;
    }
}
