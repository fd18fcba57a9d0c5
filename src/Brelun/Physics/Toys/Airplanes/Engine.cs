namespace Brelun.Physics;

/// <summary>Pulls its airplane along its own z axis: a propeller, or a jet.</summary>
public sealed partial class Engine : AircraftAttachment
{
    public enum EngineState { Off = 0, Starting = 1, Running = 2 }

    /// <summary>What part of its force is left, in percent, by the speed through the air at scale 1, in knots.</summary>
    [Authored(optional: true)] public Curve PercentageForceAppliedVSAirspeedKTS = new((0, 150), (2.5f, 100), (6, 30));

    [Authored(optional: true)] public float IdleRPM = 400, MaxRPM = 2800;

    /// <summary>Newtons at full power, at scale 1.</summary>
    [Authored(optional: true)] public float ForceAtMaxRPM = 0.25f;

    /// <summary>The middle of the stick gives just what carries the airplane, by all engines together.</summary>
    [Authored(optional: true)] public bool m_setForceForHovering;

    [Authored(optional: true)] public ThrustVector m_verticalVectoring, m_horizontalVectoring;

    /// <summary>How much is added to its force when the stick is all the way ahead, as a share.</summary>
    [Authored(optional: true)] public float m_afterburner;

    /// <summary>Percent by which the turning of the thrust is finer around the middle of the stick.</summary>
    [Authored(optional: true)] public float m_thrustVectoringExpo = 15;

    private Quaternion m_initialRotation;
    private float m_throttle;

    /// <summary>A channel that turns the thrust by so much at most.</summary>
    public readonly record struct ThrustVector(Aircraft.AircraftChannel channel, float maxDegrees);

    public EngineState CurrentEngineState { get; private set; }
    public bool IsRunning => CurrentEngineState != EngineState.Off;
    public float CurrentRPM => CurrentEngineState switch
    {
        EngineState.Off => 0,
        EngineState.Starting => IdleRPM,
        _ => IdleRPM + m_throttle * (MaxRPM - IdleRPM),
    };

    [Agreed] public float GetRPM() => CurrentRPM;

    private bool BurnsAfter => m_afterburner > 0 && m_throttle > 0.95f;

    /// <summary>Newtons, in the last physics step.</summary>
    public Vector3 Thrust { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_initialRotation = Transform.LocalRotation;
        MakeSounds();
    }

    /// <summary>Starts the engine at once.</summary>
    public void StartEngine() => Start(EngineState.Running);

    /// <summary>Starts the engine, which idles until the sound of its starting is over.</summary>
    [Agreed]
    public void StartEngineRealistically() => Start(EngineState.Starting);

    public void StopEngine()
    {
        CurrentEngineState = EngineState.Off;
        Thrust = default;
    }

    /// <param name="throttle">-1 to 1, as the stick stands: in the middle it gives half its power, or just what hovers.</param>
    public void SetThrottle(float throttle)
    {
        float lever = Math.Clamp((throttle + 1) / 2, 0, 1);
        m_throttle = !m_setForceForHovering ? lever : lever < 0.5f ? lever * 2 / 3 : (lever - 0.5f) * 4 / 3 + 1 / 3f;
    }

    public void SetThrustVectorInput(float horizontal, float vertical)
    {
        if (m_horizontalVectoring.maxDegrees == 0 && m_verticalVectoring.maxDegrees == 0)
            return;
        Transform.LocalRotation = m_initialRotation
            * Rotation.AngleAxis(Shape(horizontal) * m_horizontalVectoring.maxDegrees, Vector3.UnitY)
            * Rotation.AngleAxis(Shape(vertical) * m_verticalVectoring.maxDegrees, Vector3.UnitX);
    }

    /// <summary>This engine's part of the force that carries the airplane.</summary>
    public float GetHoverForce() => Aircraft.Physics.GetGravity().Length() * Aircraft.Body.Mass / EngineCount;

    private int EngineCount => Aircraft.SceneObject.GetAllBelow<Engine>().Count();

    protected override void OnPhysicsStep()
    {
        RigidBody body = Aircraft.Body;
        if (CurrentEngineState != EngineState.Running || body.IsKinematic)
            return;
        if (m_throttle > 0 && !Aircraft.IsOnWheels)
            body.WakeUp();
        Vector3 direction = (body.Rotation * Aircraft.Transform.Rotation.Inverse()).Rotate(Transform.Forward);
        // Air that comes from the side, or from behind, takes no force from it.
        float scale = Aircraft.Scale, knots = MathF.Max(Vector3.Dot(Aircraft.Airspeed, direction), 0) / scale * Conversions.MetersPerSecondToKnots;
        float most = (m_setForceForHovering ? GetHoverForce() : ForceAtMaxRPM * scale * scale) * PercentageForceAppliedVSAirspeedKTS.At(knots) * 0.01f;
        Thrust = direction * (m_throttle * most * (BurnsAfter ? 1 + m_afterburner : 1));
        // Through the middle: the pilot shall not have to answer each change of power.
        body.AddForce(Thrust, wakes: m_throttle > 0);
    }

    private void Start(EngineState state)
    {
        if (CurrentEngineState != EngineState.Off)
            return;
        CurrentEngineState = state;
        Aircraft.WakeParts();
        m_engineStart.OrNull()?.Play();
    }

    private float Shape(float input) => GameUtils.expo(Math.Clamp(input, -1, 1), m_thrustVectoringExpo, 5);
}
