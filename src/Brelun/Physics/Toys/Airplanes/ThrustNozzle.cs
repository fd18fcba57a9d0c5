namespace Brelun.Physics;

/// <summary>A small jet that pushes along its z axis as its channel says.</summary>
public sealed class ThrustNozzle : AircraftAttachment
{
    [Authored(optional: true)] public Aircraft.AircraftChannel m_channel;
    [Authored(optional: true)] public bool m_invertInput;

    /// <summary>Newtons of full thrust, at scale 1.</summary>
    [Authored(optional: true)] public float m_maxThurst = 0.02f;

    /// <summary>Blows out of its other end too.</summary>
    [Authored(optional: true)] public bool m_bidirectional;

    [Authored(optional: true)] public Curve m_inputCurve = Curve.Linear;
    [Authored(optional: true)] public ParticleThrustJetController? m_jetParticles, m_jetParticlesOpposite;

    /// <summary>How strongly it pushes, from -1 to 1.</summary>
    public float m_currentThrust { get; private set; }

    public void SetThrust(float input)
    {
        if (m_invertInput)
            input = -input;
        float thrust = MathF.Sign(input) * m_inputCurve.At(MathF.Min(MathF.Abs(input), 1));
        m_currentThrust = m_bidirectional ? thrust : MathF.Max(thrust, 0);
        m_jetParticles.OrNull()?.SetThrust(MathF.Max(m_currentThrust, 0));
        m_jetParticlesOpposite.OrNull()?.SetThrust(MathF.Max(-m_currentThrust, 0));
    }

    protected override void OnPhysicsStep()
    {
        RigidBody body = Aircraft.Body;
        if (m_currentThrust != 0 && !body.IsKinematic)
            body.AddForceAt(Transform.Forward * (m_maxThurst * m_currentThrust * Aircraft.Scale * Aircraft.Scale), Transform.Position);
    }
}
