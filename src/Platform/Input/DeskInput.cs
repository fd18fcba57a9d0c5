using Platform.Text;
using Platform.Xr;

namespace Platform.Input;

/// <summary>
/// Mouse, keyboard and game controllers as plain state. A window sends their events; whoever reads them takes one after the other, so
/// that nothing is missed on a slow machine.
/// </summary>
public sealed class DeskInput
{
    private readonly Queue<DeskEvent> m_waiting = new();
    private readonly bool[] m_held = new bool[(int)Key.Wheel + 1];
    private readonly bool[] m_withCtrl = new bool[(int)Key.Wheel + 1];
    private Vector2 m_goal = new(0.5f);

    /// <summary>The key or button that was pressed in this frame.</summary>
    public Key PressedKey { get; private set; }

    /// <summary>The key that was pressed in this frame, by what is printed on it.</summary>
    public Key PressedLetter { get; private set; }

    /// <summary>Where the pointer is, 0 to 1 from the window's lower left.</summary>
    public Vector2 Position { get; private set; } = new(0.5f);

    /// <summary>How far the mouse moved since the last frame, while the pointer is held; in parts of the window's height.</summary>
    public Vector2 Way { get; private set; }

    public float Wheel { get; private set; }

    /// <summary>The mouse turns or slides something: its pointer is gone, and comes back where it was.</summary>
    public bool IsPointerHeld { get; set; }

    public bool IsFullScreen { get; set; }

    /// <summary>A file is held over the window, and may be dropped.</summary>
    public bool IsFileAbove { get; set; }

    /// <summary>What is printed on keys that have other letters than on an English keyboard, or may have.</summary>
    public Dictionary<Key, string> Printed { get; } = [];

    /// <summary>
    /// What stands on a key with a letter or sign. Keyboards whose letters no font here has carry English ones, too.
    /// </summary>
    public string LabelOf(Key key) => Printed.GetValueOrDefault(key) is { } printed && Fonts.Have(printed) ? printed : key switch
    {
        >= Key.D1 and <= Key.D0 => key.ToString()[1..],
        >= Key.Minus and <= Key.Backslash => "-=[]\\"[key - Key.Minus].ToString(),
        >= Key.Semicolon and <= Key.Slash => ";'`,./"[key - Key.Semicolon].ToString(),
        // Asked for in every frame: it makes no garbage.
        _ => Enum.GetName(key) ?? "",
    };

    /// <summary>All that are plugged in, as one.</summary>
    public SimulatedGamepad Gamepad { get; } = new();

    public bool IsGamepadThere { get; set; }

    /// <summary>A game controller was used last, not the mouse or a key.</summary>
    public bool HasGamepad { get; set; }

    /// <summary>Keys have pointed or answered last, not the mouse.</summary>
    public bool HasNoMouse { get; set; }

    /// <summary>Scene frames until the next picture, the present one included.</summary>
    public int FramesToPicture { get; set; } = 1;

    public void Send(in DeskEvent e) => m_waiting.Enqueue(e);

    /// <summary>Shows the next event that nobody has taken.</summary>
    public bool TryPeek(out DeskEvent e) => m_waiting.TryPeek(out e);

    public void Skip() => m_waiting.Dequeue();

    public void BeginFrame()
    {
        PressedKey = PressedLetter = Key.None;
        Way = Vector2.Zero;
        Wheel = 0;
    }

    /// <summary>
    /// Moves the pointer on towards the mouse, whose events come once for each picture. Where that takes several scene frames it goes a little in each of them:
    /// or what it drags would jerk.
    /// </summary>
    public void MovePointer() => Position = FramesToPicture > 1 ? Position + (m_goal - Position) / FramesToPicture : m_goal;

    /// <summary>Puts the pointer to the mouse at once, for a key that does something to what is there.</summary>
    public void EndMove() => Position = m_goal;

    public void Take(in DeskEvent e)
    {
        switch (e.Kind)
        {
            case DeskEventKind.Move:
                if (IsPointerHeld)
                    Way += e.Way;
                else
                    m_goal = e.Position;
                break;
            case DeskEventKind.Wheel:
                Wheel += e.Way.Y;
                break;
            case DeskEventKind.KeyDown:
                Press(e);
                break;
            case DeskEventKind.ButtonDown:
                PlacePointer(e);
                Press(e);
                break;
            case DeskEventKind.KeyUp:
                m_held[(int)e.Key] = false;
                break;
            case DeskEventKind.ButtonUp:
                PlacePointer(e);
                m_held[(int)e.Key] = false;
                break;
            case DeskEventKind.FocusLost:
                ReleaseAll();
                break;
        }
    }

    public bool IsHeld(Key key) => m_held[(int)key];
    public bool HasCtrl => IsHeld(Key.LeftControl) || IsHeld(Key.RightControl);

    /// <summary>A letter or digit whose last press came while Ctrl was held.</summary>
    public bool IsShortcut(Key key) => key is >= Key.A and <= Key.D0 && m_withCtrl[(int)key];

    public void ReleaseAll() => Array.Clear(m_held);

    private void Press(in DeskEvent e)
    {
        m_held[(int)e.Key] = true;
        m_withCtrl[(int)e.Key] = HasCtrl;
        (PressedKey, PressedLetter) = (e.Key, e.Letter);
    }

    private void PlacePointer(in DeskEvent e)
    {
        if (!IsPointerHeld)
            Position = m_goal = e.Position;
    }
}
