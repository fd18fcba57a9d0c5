/*
 * Stands between an SDL window and a world's DeskInput. Receive runs for each window event and
 * passes it on as a DeskEvent, or keeps it for the window's state, the key labels or the game
 * controllers. Around the world's reading of input, BeforeUse fills in the gamepad, and AfterUse
 * carries out what was asked meanwhile: holding the pointer, full screen, text input. The fields
 * remember what the window was last told, so SDL is called only on a change. Dispose undoes the
 * constructor's subscriptions.
 */
using System.Text;
using System.Text.Unicode;
using Desktop.Window;
using Platform.Input;
using SDL;
using static SDL.SDL3;

namespace Desktop.Input;

/// <summary>Fills a world's mouse, keys and game controller from a window's events, and does to the window what they ask for.</summary>
public sealed unsafe class WindowInput : IDisposable
{
    /// <summary>Nanoseconds after a click in which the same one may come again.</summary>
    private const ulong k_echo = 20_000_000;

    private readonly World m_world;
    private readonly GameWindow m_window;
    private readonly DeskInput m_input;
    private readonly GamepadControls m_gamepad = new();
    private readonly SDL_Cursor* m_cursor;
    private bool m_takesText;
    /// <summary>
    /// What the window was last told; AfterUse compares it with the wish in m_input.
    /// </summary>
    private bool m_isPointerHeld;
    /// <summary>
    /// Set together with m_input.IsFullScreen when the window changes by itself, so that AfterUse
    /// doesn't take that for a wish and send it back.
    /// </summary>
    private bool m_isFullScreen;

    /// <summary>
    /// The button let go last, and when. No button has the number 0, so the first press is never an
    /// echo.
    /// </summary>
    private SDLButton m_released;
    private ulong m_releaseTime;
    /// <summary>
    /// The press was dropped as an echo, so its release has to be dropped too.
    /// </summary>
    private bool m_isEcho;

    public WindowInput(World world, GameWindow window)
    {
        (m_world, m_window, m_input) = (world, window, world.Desk);
        // An arrow would hide the very thing it points at.
        m_cursor = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_CROSSHAIR);
        SDL_SetCursor(m_cursor);
        ReadLabels();
        world.Text.Clipboard = new WindowClipboard();
        window.EventReceived += Receive;
        world.Xr.ImpulseSent += m_gamepad.Rumble;
        // The lower order is for what input needs before it is used, the higher one for what that
        // use has asked of the window.
        world.ReadingInput.Add(BeforeUse, order: -20);
        world.ReadingInput.Add(AfterUse, order: -5);
    }

    public void Dispose()
    {
        // Unhooked first, so that no event or impulse reaches the controllers once they are
        // closed.
        m_window.EventReceived -= Receive;
        m_world.Xr.ImpulseSent -= m_gamepad.Rumble;
        m_world.ReadingInput.Remove(BeforeUse);
        m_world.ReadingInput.Remove(AfterUse);
        m_gamepad.Dispose();
        SDL_DestroyCursor(m_cursor);
    }

    private Vector2 WindowSize
    {
        get
        {
            int width, height;
            SDL_GetWindowSize(m_window.Handle, &width, &height);
            // At least 1, because positions and ways are divided by it.
            return new Vector2(Math.Max(width, 1), Math.Max(height, 1));
        }
    }

    internal void Receive(in SDL_Event e)
    {
        if (IsEcho(e))
            return;
        // Asked before the general translation, which would send the V as a key. With no receiver
        // for text it does go on as a key.
        if (m_world.Text.Receiver is not null && IsPaste(e))
            m_input.Send(new DeskEvent(DeskEventKind.Text) { Text = m_world.Text.Clipboard.Text });
        else if (ToDeskEvent(e, WindowSize) is { } known)
            m_input.Send(known);
        else if (e.Type is SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN)
            m_input.IsFullScreen = m_isFullScreen = e.Type == SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN;
        else if (e.Type is SDL_EventType.SDL_EVENT_DROP_POSITION or SDL_EventType.SDL_EVENT_DROP_COMPLETE)
            m_input.IsFileAbove = e.Type == SDL_EventType.SDL_EVENT_DROP_POSITION;
        else if (e.Type == SDL_EventType.SDL_EVENT_KEYMAP_CHANGED)
            ReadLabels();
        else
            m_gamepad.Handle(e);
    }

    /// <summary>Whether an event belongs to a click that was passed on twice, as some window managers do. Nobody presses again so soon.</summary>
    private bool IsEcho(in SDL_Event e)
    {
        // Released at 1,000 ms and pressed again at 1,015 ms is an echo; at 1,030 ms it is a new
        // click.
        if (e.Type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN)
            return m_isEcho = e.button.Button == m_released && e.button.timestamp - m_releaseTime < k_echo;
        if (e.Type != SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP)
            return false;
        // An echo's release is noted as well, so the time counts anew from there and a third copy
        // is also caught.
        bool isEcho = m_isEcho && e.button.Button == m_released;
        (m_released, m_releaseTime, m_isEcho) = (e.button.Button, e.button.timestamp, false);
        return isEcho;
    }

    private void ReadLabels()
    {
        for (Key key = Key.A; key <= Key.Slash; key++)
        {
            // The digits stand on their keys everywhere.
            if (key is > Key.Z and < Key.Minus)
                continue;
            // Key has the numbers of SDL's scancodes, so a cast is enough. The name follows the
            // keyboard layout, which is why the labels are read again when that changes.
            string? label = SDL_GetKeyName(SDL_GetKeyFromScancode((SDL_Scancode)key, SDL_Keymod.SDL_KMOD_NONE, false));
            // A dead key's own label goes first. Without any label, the entry stays as it was.
            if ((DeadKeys.LabelOf(key, m_window.Handle) ?? label) is { Length: > 0 } printed)
                m_input.Printed[key] = printed.ToUpperInvariant();
        }
    }

    private static bool IsPaste(in SDL_Event e) =>
        e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN && e.key.key == SDL_Keycode.SDLK_V && (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0;

    private static DeskEvent? ToDeskEvent(in SDL_Event e, Vector2 windowSize)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                // Both directions are divided by the height, so that the same movement of the
                // mouse counts the same sideways and upwards.
                return new DeskEvent(DeskEventKind.Move)
                {
                    Position = ToViewport(e.motion.x, e.motion.y),
                    Way = new Vector2(e.motion.xrel, -e.motion.yrel) / windowSize.Y,
                };
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                return new DeskEvent(DeskEventKind.Wheel) { Way = new Vector2(e.wheel.x, e.wheel.y) };
            // Buttons past the right one fall through to null.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button <= SDL_BUTTON_RIGHT:
                return new DeskEvent(e.button.down ? DeskEventKind.ButtonDown : DeskEventKind.ButtonUp)
                {
                    Key = Key.Mouse + e.button.button,
                    Position = ToViewport(e.button.x, e.button.y),
                };
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP when (int)e.key.scancode <= (int)Key.RightAlt:
                // The release is tested first, as only a press can be a repeat.
                return new DeskEvent(!e.key.down ? DeskEventKind.KeyUp : e.key.repeat ? DeskEventKind.KeyRepeat : DeskEventKind.KeyDown)
                {
                    Key = (Key)e.key.scancode,
                    Letter = LetterOf(e.key.key),
                };
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return new DeskEvent(DeskEventKind.Text) { Text = JoinBytes(e.text.GetText() ?? "") };
            // What is dragged out of a browser comes as its address.
            case SDL_EventType.SDL_EVENT_DROP_FILE or SDL_EventType.SDL_EVENT_DROP_TEXT:
                return new DeskEvent(DeskEventKind.File) { Text = e.drop.GetData() ?? "", Position = ToViewport(e.drop.x, e.drop.y) };
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                return new DeskEvent(DeskEventKind.FocusLost);
            default:
                return null;
        }

        // SDL counts from the upper left, the viewport from the lower left: in a window of 800 by
        // 600, (200, 150) becomes (0.25, 0.75).
        Vector2 ToViewport(float x, float y) => new(x / windowSize.X, 1 - y / windowSize.Y);
    }

    /// <summary>Puts letters together again of which each byte came as a letter of its own, as from some input methods under X11.</summary>
    private static string JoinBytes(string text)
    {
        // A single letter can't be a split one, and a letter above U+00FF can't be a byte, so such
        // text is right already.
        if (text.Length < 2 || text.AsSpan().ContainsAnyExceptInRange('\0', '\u00FF'))
            return text;
        // "é" may come as "Ã©": its bytes C3 A9 are valid UTF-8 and become "é" again. A real "éa"
        // gives E9 61, which isn't valid, and stays. Plain ASCII comes out unchanged.
        byte[] bytes = Encoding.Latin1.GetBytes(text);
        return Utf8.IsValid(bytes) ? Encoding.UTF8.GetString(bytes) : text;
    }

    /// <summary>
    /// The letter that the layout gives, whereas Key tells the place: on a French keyboard the key
    /// at Q has the letter A.
    /// </summary>
    private static Key LetterOf(SDL_Keycode code) => code is >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z ? Key.A + (int)(code - SDL_Keycode.SDLK_A) : Key.None;

    private void BeforeUse()
    {
        m_input.FramesToPicture = m_window.StepsLeft;
        m_gamepad.Update(m_input.Gamepad);
        m_input.IsGamepadThere = m_gamepad.IsThere;
    }

    private void AfterUse()
    {
        if (m_isPointerHeld != m_input.IsPointerHeld)
            HoldPointer(!m_isPointerHeld);
        if (m_isFullScreen != m_input.IsFullScreen)
            m_window.IsFullScreen = m_isFullScreen = m_input.IsFullScreen;
        if (m_takesText == m_world.Text.IsWanted)
            return;
        // Differs from IsWanted here, so turning it over makes them equal.
        m_takesText = !m_takesText;
        if (m_takesText)
            SDL_StartTextInput(m_window.Handle);
        else
            SDL_StopTextInput(m_window.Handle);
    }

    /// <summary>Takes the pointer away while the mouse turns or slides something, and then puts it back where it was.</summary>
    private void HoldPointer(bool isHeld)
    {
        m_isPointerHeld = isHeld;
        SDL_SetWindowRelativeMouseMode(m_window.Handle, isHeld);
        if (isHeld)
            return;
        // Back from the viewport to SDL's coordinates, the reverse of ToViewport. Relative mode is
        // already off by now.
        Vector2 place = new Vector2(m_input.Position.X, 1 - m_input.Position.Y) * WindowSize;
        SDL_WarpMouseInWindow(m_window.Handle, place.X, place.Y);
    }
}
