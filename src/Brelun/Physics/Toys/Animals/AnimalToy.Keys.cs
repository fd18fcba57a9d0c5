using Platform.Input;
using Platform.Xr;

namespace Brelun.Physics;

/// <summary>How an animal is ridden with keys: these don't point from the rider, but turn the animal and walk it ahead.</summary>
public abstract partial class AnimalToy
{
    /// <summary>Part of a full stick that a key turns, so that the animal turns less than a quarter about while it walks.</summary>
    private const float k_turnOfKeys = 0.36f;

    private readonly KeyUse m_walk, m_turn;
    private GamepadButtons m_jump;

    public KeyGroup Keys { get; }

    /// <param name="attack">What it does to what is before it.</param>
    /// <param name="fly">The button that lets it take off.</param>
    protected AnimalToy(string name, string icon, string attack, GamepadButtons fly)
    {
        m_walk = new KeyUse(DeskState.Driving, "Walk, step back", Key.W, Key.S) 
        {
            Steers = (_, pad) => Steer(pad),
            PadNames = ["L"],
            Buttons = GamepadButtons.LeftBumper,
        };
        m_turn = new KeyUse(DeskState.Driving, "Turn", Key.A, Key.D)
        {
            Steers = (_, pad) =>
            {
                if (!m_walk.IsHeld)
                    Steer(pad);
            },
        };
        Keys = new KeyGroup(name,
            m_walk,
            m_turn,
            new KeyUse(DeskState.Driving, "Jump; twice: fly", Key.Space)
            {
                Steers = (key, pad) => pad.Buttons |= ChooseJump(key, fly),
                PadNames = ["A"],
                Buttons = GamepadButtons.A | fly,
            },
            ToyKeys.HigherLower("Higher, lower", PadAxis.Pedals),
            ToyKeys.Boost("Gallop", GamepadButtons.X),
            ToyKeys.Act(attack, GamepadButtons.B)) { Icon = icon, WayOut = "Get off" };
    }

    private bool IsSteeredByKeys => m_walk.IsHeld || m_turn.IsHeld;

    /// <summary>Points the stick where the keys want the animal to go. Its small values don't count.</summary>
    private void Steer(SimulatedGamepad pad)
    {
        bool stepsBack = m_walk.Axis > 0;
        if (stepsBack)
            pad.Buttons |= GamepadButtons.LeftBumper;
        Vector3 way = Transform.Forward * -m_walk.Axis + Transform.Right * (m_turn.Axis * (stepsBack ? -k_turnOfKeys : k_turnOfKeys));
        Vector3 right = GameUtils.MakeCamRelative(Vector3.UnitX), ahead = GameUtils.MakeCamRelative(Vector3.UnitZ);
        pad.LeftStick += new Vector2(Push(Vector3.Dot(way, right)), Push(Vector3.Dot(way, ahead)));

        static float Push(float value) => value == 0 ? 0 : value / (1 + k_deadZone) + MathF.Sign(value) * k_deadZone;
    }

    /// <summary>The button for a jump or a flight, which stays the same as long as the key is held.</summary>
    private GamepadButtons ChooseJump(KeyUse key, GamepadButtons fly) =>
        key.WentDown ? m_jump = m_animal.IsJumping ? fly : GamepadButtons.A : m_jump;
}
