namespace Brelun.Physics;

/// <summary>
/// Carries its airplane by the air that meets it, section by section. It reaches along its x axis, its chord along z.
/// </summary>
public sealed class Wing : Component
{
    /// <summary>Lift acts at a quarter of the chord.</summary>
    private const float k_liftLine = 0.25f;

    [Authored] public Aerofoil Aerofoil = Aerofoil.s_cambered;

    /// <summary>Metres, at scale 1.</summary>
    [Authored(optional: true)] public float m_span = 0.3f, m_chord = 0.05f;

    [Authored(optional: true)] public int SectionCount = 6;

    /// <summary>Toys are far too heavy for real air at the speed of a room.</summary>
    [Authored(optional: true)] public float liftMult = 1, dragMult = 1;

    [Authored(optional: true)] public ControlSurface[] m_surfaces = [];

    private Aircraft m_aircraft = null!;

    protected override void OnCreated() => m_aircraft = SceneObject.GetAbove<Aircraft>()!;

    /// <summary>Adds what the air does to the wing at the present motion.</summary>
    internal void Push(ref AirMotion airplane)
    {
        // The wing as the solver has it now; what is drawn may lag behind.
        Quaternion toNow = airplane.Rotation * m_aircraft.Transform.Rotation.Inverse(), rotation = toNow * Transform.Rotation;
        Vector3 middle = airplane.Position + toNow.Rotate(Transform.Position - m_aircraft.Transform.Position);
        Vector3 right = rotation.Rotate(Vector3.UnitX), up = rotation.Rotate(Vector3.UnitY), forward = rotation.Rotate(Vector3.UnitZ);
        float scale = Transform.WorldScale.X, chord = m_chord * scale;
        for (int i = 0; i < SectionCount; i++)
        {
            float place = (i + 0.5f) / SectionCount * 2 - 1;
            Vector3 lift = middle + right * (place * m_span * scale / 2) + forward * (chord * k_liftLine);
            Push(ref airplane, lift, up, forward, right, chord * m_span * scale / SectionCount, TurnAt(place));
        }
    }

    private void Push(ref AirMotion airplane, Vector3 place, Vector3 up, Vector3 forward, Vector3 right, float area, float turn)
    {
        Vector3 motion = airplane.VelocityAt(place);
        motion -= right * Vector3.Dot(right, motion);
        float speed = motion.Length();
        if (speed < 0.01f)
            return;
        motion /= speed;
        float angle = MathF.Atan2(-Vector3.Dot(up, motion), Vector3.Dot(forward, motion)) * Scalar.k_radToDeg + turn;
        float mach = m_aircraft.GetMachNumber(speed), pressure = 0.5f * m_aircraft.m_airDensity * (1 - 0.7f * mach * mach) * speed * speed * area;
        float lift = liftMult * pressure * Aerofoil.CL.At(angle) / MathF.Sqrt(1 - mach * mach), drag = dragMult * pressure * Aerofoil.CD.At(angle);
        airplane.Push(Vector3.Cross(motion, right) * lift - motion * drag, place);
    }

    /// <summary>What a flap adds to the angle of the sections before it.</summary>
    private float TurnAt(float place)
    {
        float turn = 0;
        foreach (ControlSurface surface in m_surfaces)
            if (place >= surface.m_from && place <= surface.m_to)
                turn += surface.CurrentDeflection * surface.HingeDistanceFromTrailingEdge;
        return turn;
    }
}
