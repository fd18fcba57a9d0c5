namespace Brelun.Physics;

/// <summary>
/// Carries its airplane by the air that meets it, section by section. It reaches from its object along the x axis, its
/// chord lies along z. All lengths are those at scale 1.
/// </summary>
public sealed class Wing : AircraftAttachment
{
    /// <summary>How far before the middle of the chord the lift acts, as a share of the chord.</summary>
    private const float k_liftLine = 0.25f;

    /// <summary>Degrees at which the air leaves a flat plate.</summary>
    private const float k_plateStalls = 15;

    /// <summary>Shape of the wing. Without one it is a flat plate.</summary>
    [Authored(optional: true)] public Aerofoil? Aerofoil = Aerofoil.s_cambered;

    [Authored(optional: true)] public int SectionCount = 4;

    /// <summary>Way from the root to the tip. Negative for a left wing.</summary>
    [Authored(optional: true)] public float m_span = 0.15f;

    /// <summary>Depth of the wing at its root.</summary>
    [Authored(optional: true)] public float m_chord = 0.05f;

    /// <summary>The tip's chord as a share of the root's.</summary>
    [Authored(optional: true)] public float WingTipWidthZeroToOne = 1;

    /// <summary>How far ahead the tip's middle is.</summary>
    [Authored(optional: true)] public float WingTipSweep;

    /// <summary>Degrees by which the tip looks down.</summary>
    [Authored(optional: true)] public float WingTipAngle;

    /// <summary>Drag of a flat plate.</summary>
    [Authored(optional: true)] public float CDOverride = 0.045f;

    /// <summary>How many times the lift and drag of real air it has: toys are far too heavy for that at the speed of a room.</summary>
    [Authored(optional: true)] public float liftMult = 1, dragMult = 1;

    private Section[] m_sections = [];
    private ControlSurface? m_flap;
    private ControlSurfaceAllMoving? m_tilt;

    // In the airplane's frame.
    private Vector3 m_right, m_up, m_forward;

    /// <summary>Degrees, in the last physics step.</summary>
    public float AngleOfAttackAtRoot { get; private set; }

    /// <summary>Square metres, at scale 1.</summary>
    public float WingArea => MathF.Abs(m_span) * m_chord * (1 + WingTipWidthZeroToOne) / 2;

    /// <param name="Turn">Degrees, from its twist.</param>
    /// <param name="Share">Of the way from the root to the tip.</param>
    private readonly record struct Section(Vector3 Place, float Area, float Chord, float Turn, float Share);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_flap = Get<ControlSurface>();
        m_tilt = Get<ControlSurfaceAllMoving>();
    }

    /// <summary>Measures it at the airplane's present size.</summary>
    internal void Measure(float scale)
    {
        Transform plane = Aircraft.Transform;
        Quaternion turn = plane.Rotation.Inverse() * Transform.Rotation;
        Vector3 root = plane.Rotation.Inverse().Rotate(Transform.Position - plane.Position);
        (m_right, m_up, m_forward) = (turn.Rotate(Vector3.UnitX), turn.Rotate(Vector3.UnitY), turn.Rotate(Vector3.UnitZ));
        m_sections = new Section[SectionCount];
        for (int i = 0; i < SectionCount; i++)
        {
            float share = (i + 0.5f) / SectionCount, chord = m_chord * Scalar.Lerp(1, WingTipWidthZeroToOne, share) * scale;
            Vector3 lift = root + m_right * (m_span * share * scale) + m_forward * (WingTipSweep * share * scale + chord * k_liftLine);
            m_sections[i] = new Section(lift, chord * MathF.Abs(m_span) * scale / SectionCount, chord, -WingTipAngle * share, share);
        }
    }

    /// <summary>Adds what the air does to the wing at the present motion.</summary>
    internal void Push(ref AirMotion airplane)
    {
        float tilt = m_tilt.OrNull()?.CurrentDeflection ?? 0;
        ControlSurface? flap = m_flap.OrNull();
        for (int i = 0; i < m_sections.Length; i++)
        {
            ref readonly Section section = ref m_sections[i];
            Vector3 motion = airplane.VelocityAt(section.Place);
            motion -= m_right * Vector3.Dot(m_right, motion);
            float speed = motion.Length();
            if (speed < 0.01f)
                continue;
            motion /= speed;
            float angle = MathF.Atan2(-Vector3.Dot(m_up, motion), Vector3.Dot(m_forward, motion)) * Scalar.k_radToDeg + section.Turn + tilt;
            if (i == 0)
                AngleOfAttackAtRoot = angle;
            angle += flap is null ? 0 : flap.TurnAt(section.Share);
            float mach = Aircraft.GetMachNumber(speed), thinning = MathF.Sqrt(1 - mach * mach);
            float pressure = 0.5f * Aircraft.m_airDensity * (1 - 0.7f * mach * mach) * speed * speed * section.Area;
            (float lift, float drag, float pitch) = Aerofoil is { } foil
                ? (liftMult * foil.CL.At(angle) / thinning, dragMult * foil.CD.At(angle), foil.CM.At(angle))
                : (liftMult * LiftOfPlate(angle) / thinning, dragMult * CDOverride, 0);
            airplane.Push((Vector3.Cross(motion, m_right) * lift - motion * drag) * pressure, section.Place);
            airplane.Turn(m_right * (-pitch * liftMult * pressure * section.Chord));
        }
    }

    /// <summary>Lift of a flat plate by its angle to the air: steep until the air leaves it, then like any board's, never without limit.</summary>
    internal static float LiftOfPlate(float angle)
    {
        float radians = angle * Scalar.k_degToRad;
        return MathF.Abs(angle) <= k_plateStalls ? MathF.Tau * radians : MathF.Sin(2 * radians);
    }
}
