using static Brelun.Physics.Aircraft;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>
/// Gives the pilot's sticks to engines, nozzles and flaps, on every peer alike. Switches are the pilot's own and travel
/// as calls.
/// </summary>
public sealed partial class AirplaneController : NetworkObject
{
    private const float k_deadZone = 0.1f;

    /// <summary>Part of their way that wheels and nozzles go in a second.</summary>
    private const float k_gearSpeed = 0.5f;

    /// <summary>Adds one channel's input to another one.</summary>
    public readonly record struct ChannelMix(AircraftChannel from, AircraftChannel to, float rate);

    [Authored(optional: true)] public ChannelMix[] m_mixings = [];

    /// <summary>Whether its wheels can be drawn in.</summary>
    [Authored(optional: true)] public bool m_hasGear;

    private readonly float[] m_inputs = new float[(int)AircraftChannel.GEAR + 1];
    private readonly float[] m_mixes = new float[(int)AircraftChannel.GEAR + 1];
    private InputSocket m_inputSocket = null!;
    private Aircraft m_aircraft = null!;
    private Balance m_balance = null!;
    private HoverBalance? m_hoverBalance;
    private LandingGear? m_gear;
    private Engine[] m_engines = [];
    private ThrustNozzle[] m_thrusters = [];
    private AircraftControlSurface[] m_surfaces = [];
    private SmokeEmitter[] m_smokeEmitters = [];
    private WheelBrake[] m_brakes = [];

    /// <summary>How the sticks stand, for what moves along with them.</summary>
    public float m_rollInput, m_pitchInput, m_yawInput, m_throttleInput;

    /// <summary>0 with its wheels out, 1 with its wheels in.</summary>
    public float m_gearInput { get; private set; }

    public bool m_smokeOn { get; private set; }

    /// <summary>The airplane can stand in the air: the nozzles of a jump jet, which go with its wheels, point down.</summary>
    public bool IsHovering => CanHover && m_gearInput < 0.5f;

    private bool CanHover => m_hoverBalance.IsAlive();
    private bool HasEngine => m_engines.Length > 0;

    private int m_targetGearInput;

    /// <summary>
    /// The airplane waits for the first gas since its pilot came or it was put back: one that lies on other toys shall
    /// not fly off by itself.
    /// </summary>
    private bool m_waits;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_aircraft = Get<Aircraft>()!;
        m_aircraft.RestChanged += rests => IsIdle = rests;
        m_balance = Get<Balance>()!;
        m_hoverBalance = Get<HoverBalance>();
        m_gear = SceneObject.GetBelow<LandingGear>();
        m_engines = [.. SceneObject.GetAllBelow<Engine>()];
        m_thrusters = [.. SceneObject.GetAllBelow<ThrustNozzle>()];
        m_surfaces = [.. SceneObject.GetAllBelow<AircraftControlSurface>()];
        m_smokeEmitters = [.. SceneObject.GetAllBelow<SmokeEmitter>().Where(smoke => smoke is not ContrailEmitter)];
        m_brakes = [.. SceneObject.GetAllBelow<WheelBrake>()];
        foreach (AircraftControlSurface surface in m_surfaces)
            if (surface.m_channel == AircraftChannel.NONE)
                Log.Warning($"Invalid channel on control surface {surface}");
        foreach (InputCodeAxis axis in (ReadOnlySpan<InputCodeAxis>)[InputCodeAxis.L_HORIZ, InputCodeAxis.L_VERT, InputCodeAxis.R_HORIZ, InputCodeAxis.R_VERT])
            m_inputSocket.RegisterAxisUse(axis, transmitToOthers: true, k_deadZone);
        m_inputSocket.RegisterButtons(k_switches | (m_flyingKeys = MakeFlyingKeys()).Buttons);
    }

    [Notice]
    private void InputConnectedEvent()
    {
        // Jump jets only hover without gas, and latecomers find them at that.
        m_waits = !IsHovering;
        SwitchEngines(true);
    }

    [Notice]
    private void InputDisconnectedEvent() => SwitchEngines(false);

    /// <summary>Begins anew, as whoever brings the airplane back does.</summary>
    [Notice]
    private void OnPutElsewhere()
    {
        // Where little pulls it down, it would fly off before its wheels touch the table.
        m_waits = !IsHovering;
        SwitchSmoke(false);
    }

    protected override void OnPhysicsStep()
    {
        ReadInputs();
        if (IsNetworkViewMine)
            ReadSwitches();
        MoveGear();
        m_waits &= !GivesGas && !IsFlying;
        bool isParked = IsParked;
        foreach (WheelBrake brake in m_brakes)
            brake.Controller.SetManualInputButtonPressed(isParked);
        foreach (ThrustNozzle nozzle in m_thrusters)
            nozzle.SetThrust(Value(nozzle.m_channel));
        foreach (Engine engine in m_engines)
        {
            engine.SetThrottle(isParked ? -1 : m_inputs[(int)AircraftChannel.THROTTLE] + m_mixes[(int)AircraftChannel.THROTTLE]);
            engine.SetThrustVectorInput(ValueForVectoring(engine.m_horizontalVectoring.channel), ValueForVectoring(engine.m_verticalVectoring.channel));
        }
        foreach (AircraftControlSurface surface in m_surfaces)
            surface.Controller.SetManualInputMinusOneToOne(surface.m_channel == AircraftChannel.THROTTLE ? 0 : Value(surface.m_channel));
        if (!m_aircraft.Body.IsKinematic && !m_aircraft.Body.IsSleeping && !(IsHovering ? isParked : m_aircraft.IsStill && !GivesGas))
            KeepBalance();
        LimitSpeed();
    }

    [Agreed]
    public float GetInputValueForChannel(AircraftChannel channel) => m_inputs[(int)channel];
    [Agreed]
    public float GetMixValueForChannel(AircraftChannel channel) => m_mixes[(int)channel];

    private float Value(AircraftChannel channel) => m_inputs[(int)channel] + m_mixes[(int)channel];

    private float ValueForVectoring(AircraftChannel channel) =>
        channel is AircraftChannel.THROTTLE or AircraftChannel.AILERON_L or AircraftChannel.AILERON_R ? 0 : Value(channel);

    /// <summary>The airplane stands still on its wheels as long as nobody gives gas, also after a landing.</summary>
    private bool IsParked => !GivesGas && (m_waits || m_aircraft.IsOnWheels);

    /// <summary>The airplane is fast enough to fly, as when its pilot came in the air.</summary>
    private bool IsFlying => Vector3.Dot(m_aircraft.Body.Velocity, Transform.Forward) > m_balance.m_cruise * m_aircraft.Scale / 2;

    private bool GivesGas => m_inputs[(int)AircraftChannel.THROTTLE] > 0 || IsHovering && (m_pitchInput, m_rollInput) != (0, 0);

    private void ReadInputs()
    {
        m_inputs[(int)AircraftChannel.THROTTLE] = m_throttleInput = -m_inputSocket.GetAxis(InputCodeAxis.L_VERT);
        m_inputs[(int)AircraftChannel.RUDDER] = m_yawInput = m_inputSocket.GetAxis(InputCodeAxis.L_HORIZ);
        m_inputs[(int)AircraftChannel.ELEVATOR] = m_pitchInput = m_inputSocket.GetAxis(InputCodeAxis.R_VERT);
        m_rollInput = m_inputSocket.GetAxis(InputCodeAxis.R_HORIZ);
        m_inputs[(int)AircraftChannel.AILERON] = m_inputs[(int)AircraftChannel.AILERON_L] = m_inputs[(int)AircraftChannel.AILERON_R] = m_rollInput;
        m_inputs[(int)AircraftChannel.GEAR] = m_gearInput;
        Array.Clear(m_mixes);
        foreach (ChannelMix mix in m_mixings)
            m_mixes[(int)mix.to] += m_inputs[(int)mix.from] * mix.rate;
    }

    private void KeepBalance()
    {
        if (IsHovering)
            m_hoverBalance!.Hold(
                m_inputs[(int)AircraftChannel.RUDDER], m_inputs[(int)AircraftChannel.AILERON], -m_inputs[(int)AircraftChannel.ELEVATOR],
                Array.Exists(m_engines, engine => engine.IsRunning));
        else
            m_balance.Hold(new Balance.Wish(
                m_inputs[(int)AircraftChannel.RUDDER], m_inputs[(int)AircraftChannel.AILERON], m_inputs[(int)AircraftChannel.ELEVATOR],
                m_inputs[(int)AircraftChannel.THROTTLE], Array.Exists(m_engines, engine => engine.IsRunning), m_aircraft.IsOnWheels, m_inputSocket.IsConnected()));
    }

    private void LimitSpeed()
    {
        RigidBody body = m_aircraft.Body;
        if (!body.IsKinematic && body.Velocity.Length() > m_aircraft.m_terminalSpeed)
            body.Velocity = Vector3.Normalize(body.Velocity) * m_aircraft.m_terminalSpeed;
    }
}
