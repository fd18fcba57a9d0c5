using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>
/// What one or more keys do in one state. Whoever needs them asks in each frame; where another use of the key goes
/// before, the answer is no.
/// </summary>
/// <param name="effect">For the cards; one without isn't shown there.</param>
/// <param name="keys">None for what only a game controller can do.</param>
public sealed class KeyUse(DeskState state, string effect, params Key[] keys)
{
    // One bit for each key.
    private int m_held;
    private int m_pressed;

    public DeskState State { get; } = state;
    public string Effect { get; } = effect;
    public Key[] Keys { get; } = keys;

    /// <summary>Together with Ctrl. The key is then the one on which its letter is printed.</summary>
    public bool WithCtrl { get; init; }

    /// <summary>Together with Shift, too.</summary>
    public bool WithShift { get; init; }

    /// <summary>The page of keys has a button for it: the mouse has no other one.</summary>
    public bool HasButton { get; init; }

    /// <summary>Ctrl has a part in what the keys do. Else people who press both mean a command of other programs.</summary>
    public bool AllowsCtrl { get; init; } = state == DeskState.Driving;

    /// <summary>A button of the mouse whose click does the same. The cards tell, and others look for it.</summary>
    public Key AlsoBy { get; init; }

    /// <summary>While the key is held the mouse turns or slides something (see <see cref="DeskInput.Way"/>), and its pointer rests.</summary>
    public bool HoldsPointer { get; init; }

    /// <summary>Names of the buttons on a game controller. Empty where it has no such thing.</summary>
    public string[] PadNames { get; init; } = [];

    /// <summary>Buttons of a game controller that the keys may press for a toy.</summary>
    public GamepadButtons Buttons { get; init; }

    /// <summary>What the use does to the game controller for which the keys stand.</summary>
    public Action<KeyUse, SimulatedGamepad>? Steers { get; init; }

    /// <summary>Whether that is on which the key switches on and off. The card shows it.</summary>
    public Func<bool>? IsSwitchedOn { get; init; }

    public bool IsHeld => m_held != 0;

    /// <summary>A press would count: nothing else has the key at present.</summary>
    internal bool IsOn { get; private set; }

    /// <summary>Whether the key was pressed in this frame.</summary>
    public bool WentDown => m_pressed != 0;

    /// <summary>-1 for the first of two keys, 1 for the second.</summary>
    public float Axis => Value(1) - Value(0);

    /// <summary>Where four keys point, in the order up, left, down, right.</summary>
    public Vector2 Direction => new(Value(3) - Value(1), Value(0) - Value(2));

    /// <summary>Notches that the wheel was turned in this frame, away from the user.</summary>
    public float Notches { get; private set; }

    internal void Read(DeskInput input, bool[] taken)
    {
        Release();
        for (int i = 0; i < Keys.Length; i++)
        {
            Key key = Keys[i];
            if (WithCtrl)
                ReadLetter(input, key, taken);
            else if (!taken[(int)key] && (AllowsCtrl || !input.IsShortcut(key)))
                ReadKey(input, key, 1 << i);
        }
    }

    internal void Release() => (m_held, m_pressed, Notches, IsOn) = (0, 0, 0, false);

    private void ReadKey(DeskInput input, Key key, int bit)
    {
        IsOn = true;
        if (key == Key.Wheel)
            Notches = input.Wheel;
        if (input.IsHeld(key))
            m_held |= bit;
        if (input.PressedKey == key)
            m_pressed |= bit;
    }

    private void ReadLetter(DeskInput input, Key letter, bool[] taken)
    {
        bool hasShift = input.IsHeld(Key.LeftShift) || input.IsHeld(Key.RightShift);
        if (input.PressedLetter != letter || hasShift != WithShift || taken[(int)input.PressedKey] || !input.HasCtrl)
            return;
        m_pressed = 1;
        taken[(int)input.PressedKey] = true;
    }

    private float Value(int key) => m_held >> key & 1;
}
