using Platform.Input;
using Platform.Xr;

namespace Brelun.Physics;

/// <summary>Engine, smoke and wheels.</summary>
public sealed partial class AirplaneController : I_KeyDriven
{
    /// <summary>Speed, height and angle at which a standing airplane is thrown, in cruising speeds, metres and degrees.</summary>
    private const float k_throwSpeed = 2.2f, k_throwHeight = 0.08f, k_throwAngle = 25;

    /// <summary>Keys that airplanes send to others: all send the same, whatever they have.</summary>
    private const GamepadButtons k_switches = GamepadButtons.A | GamepadButtons.B | GamepadButtons.X | GamepadButtons.Y;

    private KeyGroup? m_flyingKeys, m_hoveringKeys;

    KeyGroup I_KeyDriven.Keys => IsHovering && m_targetGearInput == 0 ? m_hoveringKeys ??= MakeHoveringKeys() : m_flyingKeys ??= MakeFlyingKeys();

    /// <summary>Starts the engines again, for an airplane that was put back. Its wheels are out by then.</summary>
    void I_KeyDriven.Repair()
    {
        if (Array.Exists(m_engines, engine => !engine.IsRunning))
            m_networkView!.Call(nameof(OnEngineRPC), To.All, true);
    }

    private KeyGroup MakeFlyingKeys()
    {
        List<KeyUse> uses =
        [
            HasEngine ? ToyKeys.ForwardBack("Faster, slower", PadAxis.LeftAlong) : ToyKeys.Jump("Throw it", GamepadButtons.A),
            ToyKeys.Turn("Turn", PadAxis.LeftAcross),
            ToyKeys.HigherLower("Nose up, down", PadAxis.RightPulled),
            ToyKeys.Sideways("Roll", PadAxis.RightAcross),
        ];
        AddSwitches(uses, !CanHover ? "Wheels in, out" : "Nozzles down");
        return new KeyGroup(!CanHover ? "Airplane" : "Jump jet", [.. uses]) { Icon = Icons.Airplane };
    }

    private KeyGroup MakeHoveringKeys()
    {
        List<KeyUse> uses =
        [
            ToyKeys.ForwardBack("Forward, back", PadAxis.RightAlong),
            ToyKeys.Turn("Turn", PadAxis.LeftAcross),
            ToyKeys.HigherLower("Higher, lower", PadAxis.LeftAlong),
            ToyKeys.Sideways("Sideways", PadAxis.RightAcross),
        ];
        AddSwitches(uses, "Nozzles back: fly");
        return new KeyGroup("Jump jet", [.. uses]) { Icon = Icons.Airplane };
    }

    private void AddSwitches(List<KeyUse> uses, string gear)
    {
        if (m_smokeEmitters.Length > 0)
            uses.Add(ToyKeys.Switch("Smoke", GamepadButtons.X, () => m_smokeOn));
        if (HasEngine)
            uses.Add(ToyKeys.Act("Engine on, off", GamepadButtons.B));
        if (m_hasGear)
            uses.Add(ToyKeys.Change(gear, GamepadButtons.Y));
        uses.Add(new KeyUse(DeskState.Driving, "Another view", Key.C) { Steers = (_, pad) => pad.Buttons |= GamepadButtons.RightStick, PadNames = ["RS"] });
    }

    private void ReadSwitches()
    {
        if (m_inputSocket.GetKeyPress(GamepadButtons.B))
            m_networkView!.Call(nameof(OnEngineRPC), To.All, Array.Exists(m_engines, engine => !engine.IsRunning));
        if (m_inputSocket.GetKeyPress(GamepadButtons.X))
            m_networkView!.Call(nameof(OnSmokeRPC), To.All, !m_smokeOn);
        // Wheels that carry it stay out; nozzles may turn anywhere.
        if (m_inputSocket.GetKeyPress(GamepadButtons.Y) && m_hasGear && (!m_aircraft.IsOnWheels || CanHover))
            SetGearValue(1 - m_targetGearInput);
        if (!HasEngine && m_aircraft.IsStill && m_inputSocket.GetKeyPress(GamepadButtons.A))
            ThrowIt();
    }

    /// <summary>Throws the airplane as a hand would, which its pilot doesn't have free.</summary>
    private void ThrowIt()
    {
        float scale = m_aircraft.Scale;
        Transform.SetPose(Transform.Position + Vector3.UnitY * (k_throwHeight * scale), Transform.Rotation * Rotation.FromEuler(-k_throwAngle, 0, 0));
        m_aircraft.Body.Velocity = Transform.Forward * (k_throwSpeed * m_balance.m_cruise * scale);
    }

    private void SetGearValue(int target)
    {
        if (target != m_targetGearInput)
            m_networkView!.Call(nameof(OnGear), To.All, target);
    }

    /// <summary>Puts the wheels out at once: a place to stand is as high as they need.</summary>
    internal void PutWheelsOut()
    {
        if (!m_hasGear)
            return;
        SetGearValue(0);
        m_gearInput = 0;
        m_gear.OrNull()?.IsDown(false);
    }

    /// <summary>Moves the wheels on their way in or out. Every peer does so by itself.</summary>
    private void MoveGear()
    {
        if (m_gearInput == m_targetGearInput)
            return;
        m_aircraft.WakeParts();
        m_gearInput = Scalar.MoveTowards(m_gearInput, m_targetGearInput, k_gearSpeed * World.Clock.Delta);
        if (m_gearInput is 0 or 1)
            m_gear.OrNull()?.IsDown(m_gearInput == 1);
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

    [RemoteCall(ForNewcomers = true)]
    private void OnEngineRPC(bool isRunning, Sender sender)
    {
        if (IsFromOwner(sender))
            SwitchEngines(isRunning);
    }

    [RemoteCall(ForNewcomers = true)]
    private void OnSmokeRPC(bool isOn, Sender sender)
    {
        if (IsFromOwner(sender))
            SwitchSmoke(isOn);
    }

    private void SwitchSmoke(bool isOn)
    {
        m_smokeOn = isOn;
        foreach (SmokeEmitter emitter in m_smokeEmitters)
            emitter.SetEmission(isOn);
    }

    [RemoteCall(ForNewcomers = true)]
    private void OnGear(int target, Sender sender)
    {
        if (!IsFromOwner(sender) || target is not (0 or 1))
            return;
        m_targetGearInput = target;
        m_aircraft.WakeParts();
    }

    /// <summary>Tells a newcomer what the switches say. They hear of the driver too, which starts the engines.</summary>
    protected override void TellNewcomer(Player newcomer)
    {
        m_networkView!.RPC_Player(nameof(OnEngineRPC), newcomer, Array.Exists(m_engines, engine => engine.IsRunning));
        m_networkView.RPC_Player(nameof(OnSmokeRPC), newcomer, m_smokeOn);
        m_networkView.RPC_Player(nameof(OnGear), newcomer, m_targetGearInput);
    }
}
