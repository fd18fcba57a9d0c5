using SDL;

namespace Desktop.Input;

internal enum ControlKind { Move, Wheel, KeyDown, KeyRepeat, KeyUp, ButtonDown, ButtonUp, Text, File, FocusLost }

/// <summary>One movement or press of mouse or keyboard.</summary>
/// <param name="Code">Key (by its place on the keyboard) or mouse button.</param>
/// <param name="Position">Of the mouse, 0 to 1 from the window's lower left.</param>
/// <param name="Value">Way of the mouse in parts of the window's height, or turns of the wheel in y.</param>
/// <param name="Text">What was typed, or the path of a dropped file.</param>
internal readonly record struct ControlEvent(ControlKind Kind, int Code = 0, Vector2 Position = default, Vector2 Value = default, string Text = "")
{
    /// <summary>At most one of these counts in a frame.</summary>
    internal bool IsEdge => Kind is ControlKind.KeyDown or ControlKind.KeyUp or ControlKind.ButtonDown or ControlKind.ButtonUp;

    internal bool IsLeftPress => Kind == ControlKind.ButtonDown && Code == (int)MouseButton.Left;

    internal static ControlEvent? From(in SDL_Event e, Vector2 windowSize)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                return new ControlEvent(ControlKind.Move, 0, ToViewport(e.motion.x, e.motion.y), new Vector2(e.motion.xrel, -e.motion.yrel) / windowSize.Y);
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                return new ControlEvent(ControlKind.Wheel, Value: new Vector2(e.wheel.x, e.wheel.y));
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                return new ControlEvent(e.button.down ? ControlKind.ButtonDown : ControlKind.ButtonUp, e.button.button, ToViewport(e.button.x, e.button.y));
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                return new ControlEvent(!e.key.down ? ControlKind.KeyUp : e.key.repeat ? ControlKind.KeyRepeat : ControlKind.KeyDown, (int)e.key.scancode);
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return new ControlEvent(ControlKind.Text, Text: e.text.GetText() ?? "");
            case SDL_EventType.SDL_EVENT_DROP_FILE:
                return new ControlEvent(ControlKind.File, Text: e.drop.GetData() ?? "");
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                return new ControlEvent(ControlKind.FocusLost);
            default:
                return null;
        }

        Vector2 ToViewport(float x, float y) => new(x / windowSize.X, 1 - y / windowSize.Y);
    }
}
