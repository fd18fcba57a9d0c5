using SDL;

namespace Desktop.Input;

/// <summary>Mouse and keyboard as they stand in one frame.</summary>
internal sealed class MouseAndKeys
{
    private readonly bool[] m_keys = new bool[(int)SDL_Scancode.SDL_SCANCODE_COUNT];
    private readonly bool[] m_buttons = new bool[8];

    /// <summary>The key that was pressed in this frame.</summary>
    internal SDL_Scancode? PressedKey { get; private set; }

    /// <summary>0 to 1 from the lower left.</summary>
    internal Vector2 Position { get; private set; } = new(0.5f);

    private Vector2 m_goal = new(0.5f);

    /// <summary>Since the last frame, while the pointer is busy; in parts of the window's height.</summary>
    internal Vector2 Way { get; private set; }

    internal float Wheel { get; private set; }

    /// <summary>The keys stand for a game controller.</summary>
    internal bool IsGamepad { get; set; }

    /// <summary>The mouse turns or slides something: its pointer stays where it was.</summary>
    internal bool IsPointerBusy =>
        IsHeld(MouseButton.Right) || !IsGamepad && (IsHeld(SDL_Scancode.SDL_SCANCODE_LALT) || IsHeld(SDL_Scancode.SDL_SCANCODE_R));

    internal void BeginFrame()
    {
        PressedKey = null;
        Way = Vector2.Zero;
        Wheel = 0;
    }

    /// <summary>
    /// Events come once for each picture. Where that takes several scene frames, the pointer moves a little in each of
    /// them: what it drags would jerk.
    /// </summary>
    internal void MovePointer(int framesLeft) => Position = framesLeft > 1 ? Vector2.Lerp(Position, m_goal, 1f / framesLeft) : m_goal;

    internal void Take(in ControlEvent e)
    {
        switch (e.Kind)
        {
            case ControlKind.Move:
                if (IsPointerBusy)
                    Way += e.Value;
                else
                    m_goal = e.Position;
                break;
            case ControlKind.Wheel:
                Wheel += e.Value.Y;
                break;
            case ControlKind.KeyDown:
                m_keys[e.Code] = true;
                PressedKey = (SDL_Scancode)e.Code;
                break;
            case ControlKind.KeyUp:
                m_keys[e.Code] = false;
                break;
            case ControlKind.ButtonDown or ControlKind.ButtonUp:
                if (!IsPointerBusy)
                    Position = m_goal = e.Position;
                m_buttons[e.Code & 7] = e.Kind == ControlKind.ButtonDown;
                break;
            case ControlKind.FocusLost:
                ReleaseAll();
                break;
        }
    }

    internal bool IsHeld(SDL_Scancode key) => m_keys[(int)key];
    internal bool IsHeld(MouseButton button) => m_buttons[(int)button];

    /// <summary>-1, 0 or 1 by two keys.</summary>
    internal float Axis(SDL_Scancode negative, SDL_Scancode positive) => (IsHeld(positive) ? 1 : 0) - (IsHeld(negative) ? 1 : 0);

    internal void ReleaseAll()
    {
        Array.Clear(m_keys);
        Array.Clear(m_buttons);
    }
}
