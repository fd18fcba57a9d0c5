using Platform.Xr;

namespace Platform.Input;

/// <summary>
/// Mouse, keyboard and game controllers as plain state. A window sends their events; whoever reads them takes one after the other, so
/// that nothing is missed on a slow machine.
/// </summary>
public sealed class DeskInput
{
    private readonly Queue<DeskEvent> m_waiting = new();
    private readonly bool[] m_keys = new bool[256];
    private readonly bool[] m_buttons = new bool[4];
    private Vector2 m_goal = new(0.5f);

    /// <summary>The key that was pressed in this frame.</summary>
    public Key PressedKey { get; private set; }

    /// <summary>0 to 1 from the lower left.</summary>
    public Vector2 Position { get; private set; } = new(0.5f);

    /// <summary>Since the last frame, while the pointer is held; in parts of the window's height.</summary>
    public Vector2 Way { get; private set; }

    public float Wheel { get; private set; }

    /// <summary>The mouse turns or slides something: its pointer is gone, and comes back where it was.</summary>
    public bool IsPointerHeld { get; set; }

    public bool IsFullScreen { get; set; }

    /// <summary>All that are plugged in, as one.</summary>
    public SimulatedGamepad Gamepad { get; } = new();

    /// <summary>Scene frames until the next picture, the present one included.</summary>
    public int FramesToPicture { get; set; } = 1;

    public void Send(in DeskEvent e) => m_waiting.Enqueue(e);

    /// <summary>The next event that nobody has taken.</summary>
    public bool TryPeek(out DeskEvent e) => m_waiting.TryPeek(out e);

    public void Skip() => m_waiting.Dequeue();

    public void BeginFrame()
    {
        PressedKey = Key.None;
        Way = Vector2.Zero;
        Wheel = 0;
    }

    /// <summary>
    /// Events come once for each picture. Where that takes several scene frames, the pointer moves a little in each of
    /// them: what it drags would jerk.
    /// </summary>
    public void MovePointer() => Position = FramesToPicture > 1 ? Vector2.Lerp(Position, m_goal, 1f / FramesToPicture) : m_goal;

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
                m_keys[(int)e.Key] = true;
                PressedKey = e.Key;
                break;
            case DeskEventKind.KeyUp:
                m_keys[(int)e.Key] = false;
                break;
            case DeskEventKind.ButtonDown or DeskEventKind.ButtonUp:
                if (!IsPointerHeld)
                    Position = m_goal = e.Position;
                m_buttons[(int)e.Button] = e.Kind == DeskEventKind.ButtonDown;
                break;
            case DeskEventKind.FocusLost:
                ReleaseAll();
                break;
        }
    }

    public bool IsHeld(Key key) => m_keys[(int)key];
    public bool IsHeld(MouseButton button) => m_buttons[(int)button];

    /// <summary>-1, 0 or 1 by two keys.</summary>
    public float Axis(Key negative, Key positive) => (IsHeld(positive) ? 1 : 0) - (IsHeld(negative) ? 1 : 0);

    public void ReleaseAll()
    {
        Array.Clear(m_keys);
        Array.Clear(m_buttons);
    }
}
