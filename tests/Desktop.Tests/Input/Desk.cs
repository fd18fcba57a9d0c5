using System.Numerics;
using System.Text;
using Desktop.Input;
using Desktop.Window;
using Platform.Maths;
using Platform.Scene;
using SDL;

namespace Desktop.Tests.Input;

/// <summary>Mouse and keyboard before a window of the usual size, as the events they send to the controls of a world.</summary>
internal sealed class Desk : IDisposable
{
    private const int k_width = 1280;
    private const int k_height = 720;

    private readonly World m_world;
    private readonly GameWindow m_window = new(new WindowOptions { IsHeadless = true });
    private readonly DesktopControls m_controls;

    internal Desk(World world, I_ControlHost host)
    {
        m_world = world;
        m_controls = new DesktopControls(world, m_window, host);
    }

    public void Dispose()
    {
        m_controls.Dispose();
        m_window.Dispose();
    }

    internal Vector2 Mouse { get; private set; } = new(k_width / 2, k_height / 2);

    /// <summary>Where a point of the world is seen, in pixels from the upper left.</summary>
    internal Vector2 ToWindow(Vector3 point)
    {
        Pose head = m_world.Xr.Rig.Head;
        Vector3 local = head.Rotation.Inverse().Rotate(point - head.Position);
        float half = MathF.Tan(25 * Scalar.k_degToRad) * local.Z;
        return new Vector2((local.X / half / (16f / 9) + 1) / 2 * k_width, (1 - local.Y / half) / 2 * k_height);
    }

    internal void Move(Vector2 to)
    {
        Vector2 way = to - Mouse;
        Mouse = to;
        Send(new SDL_Event { motion = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = to.X, y = to.Y, xrel = way.X, yrel = way.Y } });
    }

    internal void Button(byte button, bool isDown) => Send(new SDL_Event
    {
        button = new SDL_MouseButtonEvent
        {
            type = isDown ? SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN : SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP,
            button = button,
            down = isDown,
            x = Mouse.X,
            y = Mouse.Y,
        },
    });

    /// <param name="notches">Away from the user.</param>
    internal void Wheel(float notches) => Send(new SDL_Event { wheel = new SDL_MouseWheelEvent { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, y = notches } });

    internal void Key(SDL_Scancode key, bool isDown) => Send(new SDL_Event
    {
        key = new SDL_KeyboardEvent
        {
            type = isDown ? SDL_EventType.SDL_EVENT_KEY_DOWN : SDL_EventType.SDL_EVENT_KEY_UP,
            scancode = key,
            down = isDown,
        },
    });

    /// <summary>Letters, which a system sends only to who asks for them.</summary>
    internal unsafe void Type(string text)
    {
        if (!SDL3.SDL_TextInputActive(m_window.Handle))
            return;
        fixed (byte* letters = Encoding.UTF8.GetBytes(text + '\0'))
            Send(new SDL_Event { text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = letters } });
    }

    internal void LoseFocus() => Send(new SDL_Event { window = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST } });

    /// <summary>Takes in what the devices of this machine have sent.</summary>
    internal void Pump() => m_window.PumpEvents();

    private void Send(SDL_Event e) => m_controls.Receive(in e);
}
