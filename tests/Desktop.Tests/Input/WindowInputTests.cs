using System.Numerics;
using System.Text;
using Desktop.Input;
using Desktop.Window;
using Platform.Input;
using SDL;
using static SDL.SDL3;

namespace Desktop.Tests.Input;

/// <summary>What a window hears, as the world gets it.</summary>
[Collection(WindowCollection.k_name)]
public sealed unsafe class WindowInputTests : WorldTest
{
    private readonly GameWindow m_window = new(new WindowOptions { IsHeadless = true });
    private readonly WindowInput m_input;

    public WindowInputTests() => m_input = new WindowInput(World, m_window);

    [Fact]
    public void Events_arrive_in_their_order()
    {
        Send(new SDL_Event { motion = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 320, y = 180, xrel = 72, yrel = 36 } });
        Send(new SDL_Event { button = new SDL_MouseButtonEvent { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = 3, down = true, x = 1280, y = 720 } });
        foreach ((SDL_Scancode key, _) in s_keys)
            Send(new SDL_Event { key = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, scancode = key, down = true } });
        fixed (byte* letters = Encoding.UTF8.GetBytes("é\0"))
            Send(new SDL_Event { text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = letters } });

        Assert.Equal(new DeskEvent(DeskEventKind.Move) { Position = new Vector2(0.25f, 0.75f), Way = new Vector2(0.1f, -0.05f) }, Next());
        Assert.Equal(new DeskEvent(DeskEventKind.ButtonDown) { Key = Key.MouseRight, Position = new Vector2(1, 0) }, Next());
        foreach ((_, Key key) in s_keys)
            Assert.Equal(new DeskEvent(DeskEventKind.KeyDown) { Key = key }, Next());
        Assert.Equal(new DeskEvent(DeskEventKind.Text) { Text = "é" }, Next());
    }

    [Theory]
    [InlineData("\u00C3\u00BC", "ü")]
    [InlineData("\u00E6\u00BC\u00A2", "漢")]
    [InlineData("üé", "üé")]
    [InlineData("é€", "é€")]
    public void Letters_that_an_input_method_has_cut_into_bytes_are_whole_again(string sent, string typed)
    {
        fixed (byte* letters = Encoding.UTF8.GetBytes(sent + '\0'))
            Send(new SDL_Event { text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = letters } });
        Assert.Equal(typed, Next().Text);
    }

    /// <summary>Digits stand on their keys everywhere.</summary>
    [Fact]
    public void Each_letter_and_sign_has_the_label_of_the_keyboard()
    {
        for (Key key = Key.A; key <= Key.Slash; key++)
            Assert.Equal(key is <= Key.Z or >= Key.Minus, World.Desk.Printed.ContainsKey(key));
    }

    /// <summary>One of each run of numbers.</summary>
    private static readonly (SDL_Scancode, Key)[] s_keys =
    [
        (SDL_Scancode.SDL_SCANCODE_Z, Key.Z), (SDL_Scancode.SDL_SCANCODE_0, Key.D0), (SDL_Scancode.SDL_SCANCODE_RIGHTBRACKET, Key.RightBracket),
        (SDL_Scancode.SDL_SCANCODE_SLASH, Key.Slash), (SDL_Scancode.SDL_SCANCODE_F12, Key.F12), (SDL_Scancode.SDL_SCANCODE_UP, Key.Up),
        (SDL_Scancode.SDL_SCANCODE_KP_ENTER, Key.PadEnter), (SDL_Scancode.SDL_SCANCODE_LALT, Key.LeftAlt), (SDL_Scancode.SDL_SCANCODE_RALT, Key.RightAlt),
    ];

    /// <summary>Milliseconds after the release. Some window managers pass a click on twice.</summary>
    [Theory]
    [InlineData(3, 2)]
    [InlineData(40, 4)]
    public void A_click_that_comes_twice_at_once_counts_once(int pause, int edges)
    {
        ulong time = 1_000_000_000;
        foreach (bool isDown in (bool[])[true, false, true, false])
        {
            time += (ulong)(isDown ? pause : 0) * 1_000_000;
            SDL_EventType type = isDown ? SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN : SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP;
            Send(new SDL_Event { button = new SDL_MouseButtonEvent { type = type, button = 1, down = isDown, timestamp = time } });
        }
        int count = 0;
        for (; World.Desk.TryPeek(out _); count++)
            World.Desk.Skip();
        Assert.Equal(edges, count);
    }

    [Fact]
    public void The_window_asks_for_letters_only_while_somebody_takes_them()
    {
        Step();
        Assert.False(SDL_TextInputActive(m_window.Handle));
        World.Text.Receiver = new Field();
        Step();
        Assert.True(SDL_TextInputActive(m_window.Handle));
        World.Text.Receiver = null;
        Step();
        Assert.False(SDL_TextInputActive(m_window.Handle));
        World.Text.IsExpected = true;
        Step();
        Assert.True(SDL_TextInputActive(m_window.Handle));
    }

    [Fact]
    public void Control_and_V_paste_what_was_copied()
    {
        World.Text.Clipboard.Text = "BRL:A:x";
        World.Text.Receiver = new Field();
        Step();
        Send(new SDL_Event { key = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, scancode = SDL_Scancode.SDL_SCANCODE_V,
            key = SDL_Keycode.SDLK_V, mod = SDL_Keymod.SDL_KMOD_LCTRL, down = true } });
        Assert.Equal(new DeskEvent(DeskEventKind.Text) { Text = "BRL:A:x" }, Next());
    }

    public override void Dispose()
    {
        m_input.Dispose();
        m_window.Dispose();
        base.Dispose();
    }

    private void Send(SDL_Event e) => m_input.Receive(in e);

    private DeskEvent Next()
    {
        Assert.True(World.Desk.TryPeek(out DeskEvent e));
        World.Desk.Skip();
        return e;
    }

    private sealed class Field : I_TextReceiver
    {
        public void OnTextTyped(string text) { }
        public void OnTextKey(TextKey key) { }
    }
}
