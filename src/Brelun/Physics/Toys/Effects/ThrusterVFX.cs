namespace Brelun.Physics;

/// <summary>
/// Shows the thrust by two flames, of which that one burns which pushes: the upper one while it lowers the toy. Few
/// toys ever burn any, so they are made with the first thrust.
/// </summary>
public sealed class ThrusterVFX : Component
{
    /// <summary>Specks a second of a thruster that only hovers.</summary>
    private const float k_idleRate = 10;

    /// <summary>Makes one flame, along its z axis.</summary>
    [Authored] public Template m_particlePrefab = null!;

    private ParticleSystem? m_up, m_down;
    private float m_maxRate, m_maxSpeed;

    [Agreed] public void Play() => SetThrust(0);

    public void Stop()
    {
        m_up.OrNull()?.Stop();
        m_down.OrNull()?.Stop();
    }

    /// <param name="thrust">-1 to 1.</param>
    public void SetThrust(float thrust)
    {
        if (!m_up.IsAlive() || !m_down.IsAlive())
        {
            (m_up, m_down) = (MakeFlame(90), MakeFlame(-90));
            (m_maxRate, m_maxSpeed) = (m_up.Rate, m_up.StartSpeed);
        }
        (ParticleSystem burning, ParticleSystem other) = thrust >= 0 ? (m_up, m_down) : (m_down, m_up);
        other.Stop();
        burning.Play();
        burning.Rate = MathF.Min(MathF.Abs(thrust) * m_maxRate + k_idleRate, m_maxRate);
        burning.StartSpeed = MathF.Max(MathF.Abs(thrust), 0.3f) * m_maxSpeed;
    }

    private ParticleSystem MakeFlame(float tilt)
    {
        SceneObject flame = World.Instantiate(m_particlePrefab, SceneObject);
        flame.Transform.SetLocalPose(Vector3.Zero, Rotation.FromEuler(tilt, 0, 0));
        var particles = flame.Get<ParticleSystem>()!;
        particles.Stop();
        return particles;
    }
}
