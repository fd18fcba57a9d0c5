using System.Numerics;
using System.Runtime.InteropServices;
using Desktop.Input;
using Desktop.Window;
using Platform.Xr;
using SDL;
using static SDL.SDL3;

namespace Desktop.Tests.Input;

/// <summary>A game controller that exists only for the test.</summary>
[Collection(WindowCollection.k_name)]
public sealed unsafe class GamepadDeviceTests : WorldTest
{
    private static readonly (short, short)[] s_corners =
        [(short.MinValue, short.MinValue), (short.MinValue, short.MaxValue), (short.MaxValue, short.MinValue), (short.MaxValue, short.MaxValue)];

    private readonly GameWindow m_window = new(new WindowOptions { IsHeadless = true });
    private readonly WindowInput m_input;
    private readonly SDL_JoystickID m_id;
    private readonly SDL_Joystick* m_pad;

    public GamepadDeviceTests()
    {
        // Without focus buttons would be dropped.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        m_input = new WindowInput(World, m_window);
        var description = new SDL_VirtualJoystickDesc
        {
            version = (uint)sizeof(SDL_VirtualJoystickDesc),
            type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD,
            naxes = 6,
            nbuttons = 15,
            Rumble = &Rumble,
        };
        m_id = SDL_AttachVirtualJoystick(&description);
        m_pad = SDL_OpenJoystick(m_id);
        Assert.True(m_pad is not null, SDL_GetError());
        Pump();
    }

    private static ushort s_rumble;

    [Fact]
    public void Sticks_and_buttons_are_seen()
    {
        SDL_SetJoystickVirtualAxis(m_pad, 1, short.MinValue);
        SDL_SetJoystickVirtualButton(m_pad, 0, true);
        Pump();
        Assert.Equal(1, World.Desk.Gamepad.LeftStick.Y, 0.001f);
        Assert.Equal(GamepadButtons.A, World.Desk.Gamepad.Buttons);
        Pump();
        Assert.Equal(GamepadButtons.A, World.Desk.Gamepad.Buttons);
    }

    [Fact]
    public void Both_sticks_reach_every_corner()
    {
        foreach ((short x, short y) in s_corners)
        {
            for (int stick = 0; stick < 2; stick++)
            {
                SDL_SetJoystickVirtualAxis(m_pad, stick * 2, x);
                SDL_SetJoystickVirtualAxis(m_pad, stick * 2 + 1, y);
            }
            Pump();
            var corner = new Vector2(MathF.Sign(x), -MathF.Sign(y));
            Assert.True(Vector2.Distance(corner, World.Desk.Gamepad.LeftStick) < 0.001f && Vector2.Distance(corner, World.Desk.Gamepad.RightStick) < 0.001f,
                $"{corner}: {World.Desk.Gamepad.LeftStick} {World.Desk.Gamepad.RightStick}");
        }
    }

    [Fact]
    public void A_buzz_of_the_hand_is_felt_in_it()
    {
        s_rumble = 0;
        World.Xr.DeviceAt(XrNode.RightHand)!.SendImpulse(0.5f, 0.1f);
        Assert.InRange(s_rumble, 30000, 35000);
    }

    public override void Dispose()
    {
        SDL_CloseJoystick(m_pad);
        SDL_DetachVirtualJoystick(m_id);
        m_input.Dispose();
        m_window.Dispose();
        base.Dispose();
    }

    private void Pump()
    {
        SDL_UpdateJoysticks();
        m_window.PumpEvents();
        Step();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(System.Runtime.CompilerServices.CallConvCdecl)])]
    private static SDLBool Rumble(nint userdata, ushort low, ushort high)
    {
        s_rumble = low;
        return true;
    }
}
