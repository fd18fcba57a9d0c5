using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>An animal to ride: it goes where the rider's stick points, seen from the rider.</summary>
public abstract class AnimalToy : NetworkObject, I_KeyDriven
{
    protected const float k_timeToKick = 0.25f;

    private const float k_leastTrigger = 0.15f;

    private Transform? m_cam;
    private GamepadButtons m_jump;

    public KeyGroup Keys { get; }

    protected InputSocket m_inputSocket { get; private set; } = null!;
    protected AnimalController m_animal { get; private set; } = null!;
    protected KickerAction? m_kick { get; private set; }

    /// <param name="attack">What it does to what is before it.</param>
    /// <param name="fly">The button that lets it take off.</param>
    protected AnimalToy(string name, string icon, string attack, GamepadButtons fly) => Keys = new KeyGroup(name,
        ToyKeys.ForwardBack("Walk, step back", PadAxis.LeftAlong),
        ToyKeys.Turn("Turn", PadAxis.LeftAcross),
        new KeyUse(DeskState.Driving, "Jump; twice: fly", Platform.Input.Key.Space) { Steers = (keys, pad) => pad.Buttons |= ChooseJump(keys, fly) },
        ToyKeys.HigherLower("Higher, lower", PadAxis.Pedals),
        ToyKeys.Boost("Gallop", GamepadButtons.X),
        ToyKeys.Act(attack, GamepadButtons.B)) { Icon = icon, WayOut = "Get off" };

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_animal = Get<AnimalController>()!;
        m_kick = SceneObject.GetBelow<KickerAction>();
        if (!m_kick.IsAlive())
            Log.Error("can't find kicker");
        m_inputSocket.RegisterAxisUse(InputCodeAxis.L_HORIZ, transmitToOthers: true, deadZone: 0.1f);
        m_inputSocket.RegisterAxisUse(InputCodeAxis.L_VERT, transmitToOthers: true, deadZone: 0.1f);
        m_inputSocket.RegisterAxisUse(InputCodeAxis.TRIGGER, transmitToOthers: true, deadZone: 0.01f);
        m_inputSocket.RegisterKeyUse(InputCodeKey.B_R_LEFT, transmitToOthers: true);
    }

    /// <summary>The rider's head, which all peers know.</summary>
    [Notice]
    private void InputConnectedEvent()
    {
        m_cam = GetOwnerPlayer()?.Transform;
        m_animal.SetRidden(true);
    }

    [Notice]
    private void InputDisconnectedEvent()
    {
        m_cam = null;
        m_animal.SetRidden(false);
    }

    protected override void OnPhysicsStep()
    {
        if (!m_inputSocket.IsConnected() || m_animal.IsHeld)
            return;
        Vector3 direction = FindDirection();
        m_animal.Move(direction);
        m_animal.Sprints = m_inputSocket.GetKey(InputCodeKey.B_R_LEFT);
        float trigger = m_inputSocket.GetAxis(InputCodeAxis.TRIGGER);
        m_animal.Climb = MathF.Abs(trigger) > k_leastTrigger ? trigger : 0;
        ReadKeys(direction);
        m_animal.Step();
    }

    void I_KeyDriven.Repair() => m_animal.EndFlight();

    /// <summary>Jumps, flights and attacks.</summary>
    protected abstract void ReadKeys(Vector3 direction);

    /// <summary>The same as long as the key is held.</summary>
    private GamepadButtons ChooseJump(KeyUse key, GamepadButtons fly) =>
        key.WentDown ? m_jump = m_animal.IsInAir ? fly : GamepadButtons.A : m_jump;

    private Vector3 FindDirection()
    {
        var stick = new Vector3(m_inputSocket.GetAxis(InputCodeAxis.L_HORIZ), 0, -m_inputSocket.GetAxis(InputCodeAxis.L_VERT));
        return m_cam.OrNull() is { } eyes ? GameUtils.MakeCamRelative(stick, eyes) : stick;
    }
}
