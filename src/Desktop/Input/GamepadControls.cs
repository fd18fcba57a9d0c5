/*
 * Joins the open game controllers into one SimulatedGamepad. Handle takes SDL events as they come:
 * it opens and closes pads and gathers presses in m_pressed. Update, meant for once a frame, adds
 * up the polled sticks, triggers and buttons of the pads and empties m_pressed. Rumble goes the
 * other way, out to the pads. The constructor starts SDL's gamepad subsystem, on which the rest
 * depends, and Dispose ends it.
 */
using Platform.Xr;
using SDL;
using static SDL.SDL3;

namespace Desktop.Input;

/// <summary>The game controllers of this machine, taken together.</summary>
internal sealed unsafe class GamepadControls : IDisposable
{
    private static readonly (SDL_GamepadButton Real, GamepadButtons Button)[] s_buttons =
    [
        (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH, GamepadButtons.A), (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST, GamepadButtons.B),
        (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST, GamepadButtons.X), (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH, GamepadButtons.Y),
        (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER, GamepadButtons.LeftBumper),
        (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER, GamepadButtons.RightBumper),
        (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_STICK, GamepadButtons.LeftStick), (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_STICK, GamepadButtons.RightStick),
        (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_BACK, GamepadButtons.Back), (SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START, GamepadButtons.Start),
    ];

    /// <summary>
    /// SDL_Gamepad pointers, as nint because a pointer type can't be a type argument. This list
    /// owns them: a pad is closed when it is removed or on Dispose.
    /// </summary>
    private readonly List<nint> m_pads = [];

    /// <summary>Buttons pressed since the last frame: a short press may be over again by now.</summary>
    private GamepadButtons m_pressed;

    /// <summary>A game controller was there in the last frame.</summary>
    private bool m_isUsed;

    internal bool IsThere => m_pads.Count > 0;

    internal GamepadControls()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD))
            Log.Warning($"No game controllers: {SDL_GetError()}");
    }

    internal void Handle(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                if (SDL_OpenGamepad(e.gdevice.which) is var added && added is not null)
                    m_pads.Add((nint)added);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                // Gives null for a pad that was never opened; that isn't in the list, so nothing
                // is closed.
                SDL_Gamepad* removed = SDL_GetGamepadFromID(e.gdevice.which);
                if (m_pads.Remove((nint)removed))
                    SDL_CloseGamepad(removed);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN:
                var real = (SDL_GamepadButton)e.gbutton.button;
                // A button missing from the table finds the default pair, whose zero adds no bit.
                m_pressed |= Array.Find(s_buttons, pair => pair.Real == real).Button;
                break;
        }
    }

    internal void Update(SimulatedGamepad gamepad)
    {
        // Without one, a script may move it.
        if (m_pads.Count == 0 && !m_isUsed)
            return;
        // When the last pad goes, this frame still runs to the end and writes zeros, so no stick
        // or button stays stuck. From the next one on, Update leaves the gamepad alone.
        m_isUsed = m_pads.Count > 0;
        Vector2 left = Vector2.Zero, right = Vector2.Zero;
        float leftTrigger = 0, rightTrigger = 0;
        // A press that was over at once shows for one frame, and for none if the button still shows from before.
        GamepadButtons buttons = m_pressed & ~gamepad.Buttons;
        m_pressed = GamepadButtons.None;
        foreach (nint pad in m_pads)
        {
            // SDL counts a stick's Y downwards; here up is positive.
            left += new Vector2(Axis(pad, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX), -Axis(pad, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY));
            right += new Vector2(Axis(pad, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTX), -Axis(pad, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY));
            leftTrigger += Axis(pad, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER);
            rightTrigger += Axis(pad, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER);
            foreach ((SDL_GamepadButton real, GamepadButtons button) in s_buttons)
                if (SDL_GetGamepadButton((SDL_Gamepad*)pad, real))
                    buttons |= button;
        }
        // Two pads can add up to more than one can give: 0.8 and 0.7 make 1.5, which counts as 1.
        gamepad.LeftStick = Vector2.Clamp(left, -Vector2.One, Vector2.One);
        gamepad.RightStick = Vector2.Clamp(right, -Vector2.One, Vector2.One);
        gamepad.LeftTrigger = Math.Clamp(leftTrigger, 0, 1);
        gamepad.RightTrigger = Math.Clamp(rightTrigger, 0, 1);
        // Written last, as m_pressed is compared above with the buttons of the frame before.
        gamepad.Buttons = buttons;
    }

    internal void Rumble(XrImpulse impulse)
    {
        // Clamped first, so that the cast can't overflow: 0.5 gives 32767, for both motors.
        ushort strength = (ushort)(Math.Clamp(impulse.Strength, 0, 1) * ushort.MaxValue);
        foreach (nint pad in m_pads)
            SDL_RumbleGamepad((SDL_Gamepad*)pad, strength, strength, (uint)(impulse.Seconds * 1000));
    }

    public void Dispose()
    {
        foreach (nint pad in m_pads)
            SDL_CloseGamepad((SDL_Gamepad*)pad);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);
    }

    /// <summary>
    /// SDL's range is -32768 to 32767, so the lowest value would come out just below -1 without the
    /// clamp.
    /// </summary>
    private static float Axis(nint pad, SDL_GamepadAxis axis) => Math.Clamp(SDL_GetGamepadAxis((SDL_Gamepad*)pad, axis) / 32767f, -1, 1);
}
