using System.Runtime.InteropServices;
using Platform.Input;
using SDL;
using static SDL.SDL3;

namespace Desktop.Input;

/// <summary>What is printed on keys that only begin a letter, as "^" on French ones: the window's library has no name for them.</summary>
internal static unsafe partial class DeadKeys
{
    internal static string? LabelOf(Key key, SDL_Window* window)
    {
        nint display = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (display == 0 || CodeOf(key) is not { } code)
            return null;
        return XkbKeycodeToKeysym(display, code, 0, 0) switch
        {
            0xFE50 => "`",
            0xFE51 => "´",
            0xFE52 => "^",
            0xFE53 => "~",
            0xFE57 => "¨",
            0xFE58 => "°",
            _ => null,
        };
    }

    /// <summary>The number that the display has for a key.</summary>
    private static byte? CodeOf(Key key) => key switch
    {
        Key.Minus => 20,
        Key.Equals => 21,
        Key.LeftBracket => 34,
        Key.RightBracket => 35,
        Key.Semicolon => 47,
        Key.Apostrophe => 48,
        Key.Grave => 49,
        Key.Backslash => 51,
        _ => null,
    };

    [LibraryImport("libX11.so.6")]
    private static partial nuint XkbKeycodeToKeysym(nint display, byte code, int group, int level);
}
