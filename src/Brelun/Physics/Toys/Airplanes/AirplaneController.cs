using Platform.Xr;
using static Brelun.Physics.Aircraft;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>
/// Gives the pilot's sticks to engines and flaps, on every peer alike. The engine's switch is the pilot's own and
/// travels as a call.
/// </summary>
public sealed class AirplaneController : NetworkObject, I_KeyDriven
{
    private const float k_deadZone = 0.1f;

    /// <summary>Adds one channel's input to another one.</summary>
    public readonly record struct ChannelMix(AircraftChannel from, AircraftChannel to, float rate);

    [Authored(optional: true)] public ChannelMix[] m_mixings = [];

    public KeyGroup Keys { get; } = new("Airplane",
        ToyKeys.ForwardBack("Faster, slower", PadAxis.LeftAlong),
        ToyKeys.Turn("Turn", PadAxis.LeftAcross),
        ToyKeys.HigherLower("Nose up, down", PadAxis.RightPulled),
        ToyKeys.Sideways("Roll", PadAxis.RightAcross),
        ToyKeys.Act("Engine on, off", GamepadButtons.B)) { Icon = Icons.Airplane };

    private readonly float[] m_inputs = new float[(int)AircraftChannel.GEAR + 1];
    private readonly float[] m_channels = new float[(int)AircraftChannel.GEAR + 1];
    private InputSocket m_inputSocket = null!;
    private Aircraft m_aircraft = null!;
    private Engine[] m_engines = [];
    private ControlSurface[] m_surfaces = [];

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_aircraft = Get<Aircraft>()!;
        m_engines = [.. SceneObject.GetAllBelow<Engine>()];
        m_surfaces = [.. SceneObject.GetAllBelow<Wing>().SelectMany(wing => wing.m_surfaces)];
        foreach (InputCodeAxis axis in (ReadOnlySpan<InputCodeAxis>)[InputCodeAxis.L_HORIZ, InputCodeAxis.L_VERT, InputCodeAxis.R_HORIZ, InputCodeAxis.R_VERT])
            m_inputSocket.RegisterAxisUse(axis, transmitToOthers: true, k_deadZone);
        m_inputSocket.RegisterKeyUse(InputCodeKey.B_R_RIGHT, transmitToOthers: false);
    }

    [Notice]
    private void InputConnectedEvent() => SwitchEngines(true);

    [Notice]
    private void InputDisconnectedEvent() => SwitchEngines(false);

    protected override void OnPhysicsStep()
    {
        ReadInputs();
        foreach (Engine engine in m_engines)
            engine.SetThrottle(m_channels[(int)AircraftChannel.THROTTLE]);
        foreach (ControlSurface surface in m_surfaces)
            surface.SetInput(m_channels[(int)surface.m_channel]);
        if (IsNetworkViewMine && m_inputSocket.GetKeyPress(InputCodeKey.B_R_RIGHT))
            m_networkView!.Call(nameof(OnEngineRPC), To.All, Array.Exists(m_engines, engine => !engine.IsRunning));
        LimitSpeed();
    }

    [RemoteCall]
    private void OnEngineRPC(bool isRunning, Sender sender)
    {
        if (IsFromOwner(sender))
            SwitchEngines(isRunning);
    }

    private void ReadInputs()
    {
        m_inputs[(int)AircraftChannel.THROTTLE] = -m_inputSocket.GetAxis(InputCodeAxis.L_VERT);
        m_inputs[(int)AircraftChannel.RUDDER] = m_inputSocket.GetAxis(InputCodeAxis.L_HORIZ);
        m_inputs[(int)AircraftChannel.ELEVATOR] = m_inputSocket.GetAxis(InputCodeAxis.R_VERT);
        m_inputs[(int)AircraftChannel.AILERON] = m_inputs[(int)AircraftChannel.AILERON_L] = m_inputs[(int)AircraftChannel.AILERON_R] = m_inputSocket.GetAxis(InputCodeAxis.R_HORIZ);
        m_inputs.CopyTo(m_channels, 0);
        foreach (ChannelMix mix in m_mixings)
            m_channels[(int)mix.to] += m_inputs[(int)mix.from] * mix.rate;
    }

    private void SwitchEngines(bool areRunning)
    {
        foreach (Engine engine in m_engines)
        {
            if (areRunning)
                engine.StartEngine();
            else
                engine.StopEngine();
        }
    }

    private void LimitSpeed()
    {
        RigidBody body = m_aircraft.Body;
        if (!body.IsKinematic && body.Velocity.Length() > m_aircraft.m_terminalSpeed)
            body.Velocity = Vector3.Normalize(body.Velocity) * m_aircraft.m_terminalSpeed;
    }
}
