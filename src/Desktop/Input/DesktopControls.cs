/*
 * Window events are queued by Receive as they come, and Update works through them when the world
 * reads its input. It brings m_input up to date, acts on a pressed key, adapts to what the host
 * wants, and then moves head, gamepad and hands from that one state before the overlay shows it.
 * That order matters, because each step reads what the ones before it set. Dispose detaches from
 * the window and the world.
 */
using Desktop.Window;
using Platform.Input;
using Platform.Xr;
using SDL;
using static SDL.SDL3;
using static SDL.SDL_Scancode;

namespace Desktop.Input;

/// <summary>
/// Lets a person at mouse and keyboard move the simulated head and hands. Events are taken in their order, and a
/// frame takes no more than one press or release: so the hand points where the mouse was at that press, and no press
/// is over before anyone saw it.
/// </summary>
public sealed unsafe partial class DesktopControls : IDisposable
{
    private readonly World m_world;
    private readonly GameWindow m_window;
    private readonly I_ControlHost m_host;
    private readonly SimulatedRig m_rig;
    /// <summary>
    /// Outlives a frame: whatever follows a press or release waits here for the next one.
    /// </summary>
    private readonly Queue<ControlEvent> m_events = new();
    private readonly MouseAndKeys m_input = new();
    private readonly HeadControls m_head = new();
    private readonly GamepadControls m_gamepad = new();
    private readonly ControlsOverlay m_overlay;
    private readonly SDL_Cursor* m_cursor;
    private readonly HandControls m_left;
    private readonly HandControls m_right;

    private Driven m_driven = Driven.Right;
    /// <summary>
    /// The host's last known wish, not the present mode, which F2 and Escape can change by
    /// themselves.
    /// </summary>
    private bool m_wantedGamepad;
    private bool m_isPoking;
    /// <summary>
    /// Whether SDL was told to send typed text; kept so that it is told only on a change.
    /// </summary>
    private bool m_takesText;
    private bool m_isPointerHeld;
    private bool m_isHelpShown;

    public DesktopControls(World world, GameWindow window, I_ControlHost host)
    {
        (m_world, m_window, m_host, m_rig) = (world, window, host, world.Xr.Rig);
        m_overlay = new ControlsOverlay(world);
        m_left = new HandControls(m_rig.Left);
        m_right = new HandControls(m_rig.Right);
        HeadControls.Recentre(m_rig);
        // An arrow would hide the very thing it points at.
        m_cursor = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_CROSSHAIR);
        SDL_SetCursor(m_cursor);
        window.EventReceived += Receive;
        world.Xr.ImpulseSent += m_gamepad.Rumble;
        world.ReadingInput.Add(Update, order: -10);
    }

    private enum Driven { None, Left, Right, Both }

    public void Dispose()
    {
        // Handlers go first, so that no event or impulse reaches the gamepad after it is disposed.
        m_window.EventReceived -= Receive;
        m_world.Xr.ImpulseSent -= m_gamepad.Rumble;
        m_world.ReadingInput.Remove(Update);
        m_gamepad.Dispose();
        m_overlay.Remove();
        SDL_DestroyCursor(m_cursor);
    }

    /// <summary>
    /// What is no mouse, keyboard, text, file or focus event gives null and is offered to the
    /// gamepad.
    /// </summary>
    internal void Receive(in SDL_Event e)
    {
        if (ControlEvent.From(e, WindowSize) is { } control)
            m_events.Enqueue(control);
        else
            m_gamepad.Handle(e);
    }

    private Vector2 WindowSize
    {
        get
        {
            int width, height;
            SDL_GetWindowSize(m_window.Handle, &width, &height);
            // Positions are divided by this size, so it must not be zero.
            return new Vector2(Math.Max(width, 1), Math.Max(height, 1));
        }
    }

    private void Update()
    {
        float delta = m_world.Clock.Delta;
        // Must be read before the head moves, since hands that are not driven follow the
        // difference.
        Pose headBefore = m_rig.Head;
        TakeEvents();
        if (m_input.PressedKey is { } key)
            OnKey(key);
        // Comes before head, gamepad and hands, so that all three see the same mode in this frame.
        FollowHost();

        // In gamepad mode W A S D are a stick, so they must not walk as well.
        m_head.Update(m_rig, m_input, walks: !m_input.IsGamepad, delta);
        m_gamepad.Update(m_rig.Gamepad, m_input.IsGamepad ? m_input : null);
        UpdateHand(m_left, headBefore, delta);
        UpdateHand(m_right, headBefore, delta);
        m_overlay.Update(Mode, m_isHelpShown);
    }

    /// <summary>
    /// Press, move and release arriving together take two frames: the first ends after the press,
    /// the second takes the move and the release.
    /// </summary>
    private void TakeEvents()
    {
        m_input.BeginFrame();
        while (m_events.TryPeek(out ControlEvent e))
        {
            // The press was only peeked at, so it stays first in the queue and is asked about
            // again next frame.
            if (e.IsLeftPress && MustWait(e))
                break;
            m_events.Dequeue();
            if (!TakeAsText(e))
                m_input.Take(e);
            // Holds for keys taken as text too, while typed characters are no edges and may come
            // several to a frame.
            if (e.IsEdge)
                break;
        }
        m_input.MovePointer(m_window.StepsLeft);
        NoteStillness();
    }

    /// <summary>
    /// True means the event is used up and m_input never sees it.
    /// </summary>
    private bool TakeAsText(in ControlEvent e)
    {
        switch (e.Kind)
        {
            case ControlKind.File:
                m_world.DropFile(e.Text);
                return true;
            case ControlKind.Text:
                m_world.Text.Type(e.Text);
                return true;
            // While a field is being written in, letters must not walk or switch hands. Releases
            // still pass, so a key held since before does not stick.
            case ControlKind.KeyRepeat or ControlKind.KeyDown when m_world.Text.Receiver is not null && !IsFunctionKey(e.Code):
                // Other keys are swallowed without effect here, because their characters arrive as
                // text events.
                if (TextKeyOf((SDL_Scancode)e.Code) is { } key)
                    m_world.Text.Press(key);
                return true;
            default:
                // Repeats are dropped, so a held key counts as one press.
                return e.Kind == ControlKind.KeyRepeat;
        }
    }

    /// <summary>
    /// Left Alt is let through as well, since it makes the mouse the thumb.
    /// </summary>
    private static bool IsFunctionKey(int code) => code is >= (int)SDL_SCANCODE_F1 and <= (int)SDL_SCANCODE_F12 or (int)SDL_SCANCODE_LALT;

    private static TextKey? TextKeyOf(SDL_Scancode key) => key switch
    {
        SDL_SCANCODE_RETURN or SDL_SCANCODE_KP_ENTER => TextKey.Enter,
        SDL_SCANCODE_BACKSPACE => TextKey.Backspace,
        SDL_SCANCODE_DELETE => TextKey.Delete,
        SDL_SCANCODE_LEFT => TextKey.Left,
        SDL_SCANCODE_RIGHT => TextKey.Right,
        SDL_SCANCODE_UP => TextKey.Up,
        SDL_SCANCODE_DOWN => TextKey.Down,
        SDL_SCANCODE_HOME => TextKey.Home,
        SDL_SCANCODE_END => TextKey.End,
        SDL_SCANCODE_TAB => TextKey.Tab,
        SDL_SCANCODE_ESCAPE => TextKey.Escape,
        _ => null,
    };

    /// <summary>What changed in the scene since the last frame: a toy to drive, a field to write in.</summary>
    private void FollowHost()
    {
        // Acts only when the wish changes. In between, the user's own choice of mode stands.
        if (m_host.WantsGamepad != m_wantedGamepad)
            m_input.IsGamepad = m_wantedGamepad = !m_wantedGamepad;
        if (m_isPointerHeld != m_input.IsPointerBusy)
            HoldPointer(!m_isPointerHeld);
        // Compares the flag with whether there is a receiver, as "is" binds tighter than "==".
        if (m_takesText == m_world.Text.Receiver is not null)
            return;
        m_takesText = !m_takesText;
        if (m_takesText)
            SDL_StartTextInput(m_window.Handle);
        else
            SDL_StopTextInput(m_window.Handle);
    }

    /// <summary>While the mouse turns or slides something its pointer is gone, and then comes back where it was.</summary>
    private void HoldPointer(bool isHeld)
    {
        m_isPointerHeld = isHeld;
        SDL_SetWindowRelativeMouseMode(m_window.Handle, isHeld);
        if (isHeld)
            return;
        // Turns height over again, since SDL counts from the top: (0.25, 0.75) in a window of 800
        // x 600 becomes (200, 150).
        Vector2 place = new Vector2(m_input.Position.X, 1 - m_input.Position.Y) * WindowSize;
        SDL_WarpMouseInWindow(m_window.Handle, place.X, place.Y);
    }
}
