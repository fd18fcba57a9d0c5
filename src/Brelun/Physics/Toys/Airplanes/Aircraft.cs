namespace Brelun.Physics;

/// <summary>The air around an airplane toy, and what all its parts share.</summary>
public sealed partial class Aircraft : Component, I_InteractibleExtension
{
    private const float k_density = 1.05f;
    private const float k_speedOfSound = 343;
    private const int k_airSteps = 10;

    /// <summary>Metres a second of wind that leave a standing airplane asleep: the weakest wind with its gusts.</summary>
    private const float k_calm = 0.126f;

    /// <summary>Seconds in which flaps come back to the middle and sounds to their end.</summary>
    private const float k_timeToRest = 1;

    /// <summary>Metres a second below which an airplane rests: its wheels can't be heard then.</summary>
    private const float k_resting = 0.02f;

    /// <summary>Metres a second over the ground from which on an airplane that stood is thrown, and glides.</summary>
    private const float k_thrown = 0.5f;

    public enum AircraftChannel
    {
        NONE = 0, THROTTLE = 1, RUDDER = 2, AILERON = 3, ELEVATOR = 4, AUX1 = 5, AUX2 = 6, AUX3 = 7, AUX4 = 8, AILERON_L = 9, AILERON_R = 10, GEAR = 11,
    }

    /// <summary>Inertia in place of the one that follows from the colliders: for a kilogram at scale 1.</summary>
    [Authored(optional: true)] public Vector3? InertiaTensor;

    [Authored(optional: true)] public bool AircraftEnabledAtStart = true;

    private Wing[] m_wings = [];
    private Engine[] m_engines = [];
    private AircraftControlSurface[] m_surfaces = [];
    private WheelCollider[] m_wheels = [];
    private InputSocket? m_inputSocket;
    private bool m_isMeasured;
    private float m_stillFor;
    private bool m_rests;

    /// <summary>It stood until now. What takes away its ground lets it fall straight down, and not glide off the table.</summary>
    private bool m_drops;

    /// <summary>Tells when nobody flies it and it lies still, or when that is over: its parts have nothing to do meanwhile.</summary>
    internal event Action<bool>? RestChanged;

    public RigidBody Body { get; private set; } = null!;
    public PhysicsComponent Physics { get; private set; } = null!;

    public float Scale { get; private set; } = 1;

    /// <summary>Density of the air, thinner for large toys, so that all sizes fly alike.</summary>
    public float m_airDensity { get; private set; } = k_density;

    /// <summary>Metres a second that it goes at most.</summary>
    public float m_terminalSpeed { get; private set; } = SpeedLimitAt(1);

    /// <summary>How the air passes it, in the world.</summary>
    public Vector3 Airspeed { get; private set; }

    /// <summary>What the airplane's balance wants of its turning in the next physics step.</summary>
    internal Steering Steering { get; set; }

    public bool IsOnWheels => Array.Exists(m_wheels, wheel => wheel.IsGrounded);

    protected override void OnCreated()
    {
        Body = Get<RigidBody>()!;
        Physics = Get<PhysicsComponent>()!;
        m_wings = [.. SceneObject.GetAllBelow<Wing>()];
        m_engines = [.. SceneObject.GetAllBelow<Engine>()];
        m_surfaces = [.. SceneObject.GetAllBelow<AircraftControlSurface>()];
        m_wheels = [.. SceneObject.GetAllBelow<WheelCollider>()];
        m_inputSocket = Get<InputSocket>();
        Body.Stirred += () => IsIdle = false;
        Get<Interactible>()!.RegisterExtension(this);
        FindCameras();
    }

    protected override void OnStart()
    {
        if (InertiaTensor is { } tensor && !Physics.IsOverridingIntertiaTensor())
            Physics.SetInertiaTensorOverride(tensor * Body.Mass * Scale * Scale);
        EnableControl(AircraftEnabledAtStart);
    }

    /// <summary>Lets flaps, legs and stick follow their inputs, or not.</summary>
    public void EnableControl(bool isOn)
    {
        foreach (AircraftAttachment part in SceneObject.GetAllBelow<AircraftAttachment>(inactiveToo: true))
            part.Controllable = isOn;
    }

    protected override void OnPhysicsStep()
    {
        Rest(m_stillFor > k_timeToRest);
        m_stillFor = IsLeftAlone ? m_stillFor + World.Clock.Delta : 0;
        if (!m_rests)
            foreach (AircraftControlSurface surface in m_surfaces)
                surface.Deflect();
        if (Body.IsKinematic || Physics.IsPartOfGroup)
        {
            m_drops = false;
            return;
        }
        Vector3 wind = WindManager.Instance.OrNull()?.GetWindAt(Body.Position) ?? default;
        IsIdle = m_rests && wind == Vector3.Zero;
        bool isCalm = wind.Length() < k_calm;
        if (Body.IsSleeping)
        {
            if (isCalm || Physics.IsTempAsleep)
                return;
            Body.WakeUp();
        }
        Airspeed = Body.Velocity - wind;
        m_drops = isCalm && !IsDriven && (m_rests || m_drops && (Body.Velocity with { Y = 0 }).Length() < k_thrown);
        if (m_drops || isCalm && IsStill && Steering.Grip == 0)
            return;
        if (!m_isMeasured)
            Measure();
        var motion = new AirMotion(Body, wind);
        for (int i = 0; i < k_airSteps; i++)
        {
            foreach (Wing wing in m_wings)
                wing.Push(ref motion);
            motion.Advance(World.Clock.Delta / k_airSteps, Steering);
        }
        motion.Apply();
        Steering = default;
    }

    /// <summary>It hardly moves. Air that is met so slowly carries nothing, but its pushes would keep the airplane awake for good.</summary>
    internal bool IsStill => Body.Velocity.Length() < 0.1f && Body.AngularVelocity.Length() < 0.3f;

    private bool IsLeftAlone => Body.Velocity.Length() < k_resting && !IsDriven;

    private bool IsDriven => m_inputSocket.OrNull()?.IsConnected() == true || Array.Exists(m_engines, engine => engine.IsRunning);

    /// <summary>Lets the parts work again, as the wind rises or one of them has something to do.</summary>
    internal void WakeParts()
    {
        (m_stillFor, IsIdle) = (0, false);
        Rest(false);
    }

    private void Rest(bool rests)
    {
        if (m_rests == rests)
            return;
        m_rests = rests;
        RestChanged?.Invoke(rests);
    }

    public void ScaleTo(float newScale, float deltaScale)
    {
        WakeParts();
        (Scale, m_airDensity, m_terminalSpeed) = (newScale, k_density / (newScale * newScale), SpeedLimitAt(newScale));
        m_isMeasured = false;
        foreach (WheelCollider wheel in m_wheels)
            (wheel.Mass, wheel.Spring, wheel.Damper) = (wheel.Mass * deltaScale, wheel.Spring * deltaScale, wheel.Damper * deltaScale);
    }

    private void Measure()
    {
        m_isMeasured = true;
        foreach (Wing wing in m_wings)
            wing.Measure(Scale);
    }

    /// <summary>The speed as a part of that of sound, and always below it.</summary>
    public float GetMachNumber(float speed) => MathF.Min(CalculateUnscaledVelocity(speed) / k_speedOfSound, 0.9f);

    /// <summary>How fast the airplane would be at its full size.</summary>
    public float CalculateUnscaledVelocity(float speed) => speed / MathF.Sqrt(Scale);

    [Agreed] public float GetScale() => Scale;

    private static float SpeedLimitAt(float scale) => 161.56006f * MathF.Sqrt(scale) - 2.3120103f;
}
