using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>
/// Flies a toy that hovers. The right stick leans it, and it goes where it leans; the left one turns, raises and lowers
/// it. Up is where its gravity doesn't pull.
/// </summary>
public sealed class DroneController : Component
{
    /// <summary>Share of a wrong angle that goes in a second.</summary>
    private const float k_balance = 12;

    /// <summary>How many times as strongly as it leans it is pushed sideways by what carries it.</summary>
    private const float k_push = 2;

    [Authored(optional: true)] public ThrusterVFX[] m_thrusters = [];

    /// <summary>Degrees that it leans at full stick.</summary>
    [Authored(optional: true)] public float m_maxAngle = 65;

    /// <summary>Times 25 degrees a second.</summary>
    [Authored(optional: true)] public float m_yawSensitivity = 6;

    /// <summary>Share of its speed that it loses in a second.</summary>
    [Authored(optional: true)] public float m_artificialDragMult = 1.4f;

    /// <summary>How hard it speeds up at full stick, in metres a second squared.</summary>
    [Authored(optional: true)] public float m_thrusterAccel = 1.3f;

    /// <summary>Leaves its attitude to physics.</summary>
    [Authored(optional: true)] public bool m_acroMode;

    private RigidBody m_myBody = null!;
    private InputSocket m_inputSocket = null!;
    private PhysicsComponent m_physics = null!;
    private Thrusters m_flames = null!;

    public bool IsOn { get; private set; }

    protected override void OnCreated()
    {
        m_myBody = Get<RigidBody>()!;
        m_inputSocket = Get<InputSocket>()!;
        m_physics = Get<PhysicsComponent>()!;
        foreach (InputCodeAxis axis in (ReadOnlySpan<InputCodeAxis>)[InputCodeAxis.L_HORIZ, InputCodeAxis.L_VERT, InputCodeAxis.R_HORIZ, InputCodeAxis.R_VERT])
            m_inputSocket.RegisterAxisUse(axis, transmitToOthers: true, deadZone: 0.01f);
        m_flames = new Thrusters(m_thrusters, Transform);
    }

    /// <summary>Switches the engines. It flies as long as they are on.</summary>
    public void SetEngines(bool areOn)
    {
        if (areOn == IsOn)
            return;
        (IsOn, IsIdle) = (areOn, false);
        m_flames.Switch(areOn);
    }

    public void ScaleBy(float factor) => m_thrusterAccel *= MathF.Sqrt(factor);

    protected override void OnPhysicsStep()
    {
        IsIdle = !IsOn;
        if (IsIdle || m_myBody.IsKinematic || m_myBody.IsSleeping && !m_inputSocket.IsConnected())
            return;
        Vector3 up = m_physics.GetUpDirection();
        if (!m_acroMode)
            Lean(up);
        m_myBody.Velocity -= m_myBody.Velocity * MathF.Min(m_artificialDragMult * World.Clock.Delta, 1);
        float thrust = -m_inputSocket.GetAxis(InputCodeAxis.L_VERT);
        Vector3 ownUp = m_myBody.Rotation.Rotate(Vector3.UnitY);
        Vector3 push = ownUp * thrust + ownUp.ProjectOnPlane(up) * k_push;
        m_myBody.AddForce(push * m_thrusterAccel - m_physics.GetGravity(), ForceMode.Acceleration);
        m_flames.Push(thrust);
    }

    private void Lean(Vector3 up)
    {
        float turn = m_inputSocket.GetAxis(InputCodeAxis.L_HORIZ) * m_yawSensitivity * 25;
        float pitch = Shape(m_inputSocket.GetAxis(InputCodeAxis.R_VERT)), roll = Shape(m_inputSocket.GetAxis(InputCodeAxis.R_HORIZ));
        Quaternion rotation = m_myBody.Rotation;
        Vector3 forward = rotation.Rotate(Vector3.UnitZ).ProjectOnPlane(up).NormalisedOrZero();
        Quaternion wanted = Rotation.LookRotation(forward, up) * Rotation.FromEuler(-pitch * m_maxAngle, 0, -roll * m_maxAngle);
        Quaternion way = wanted * rotation.Inverse();
        // About which axis, and roughly how far in radians.
        Vector3 axis = new Vector3(way.X, way.Y, way.Z) * (way.W < 0 ? -2 : 2);
        m_myBody.AngularVelocity = axis * k_balance + up * (turn * Scalar.k_degToRad);
    }

    /// <summary>Makes a stick finer around its middle.</summary>
    private static float Shape(float stick) => stick * MathF.Abs(stick);
}
