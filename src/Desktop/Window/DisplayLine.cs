using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Desktop.Window;

/// <summary>
/// A window's connection to its X server. Left alone, the library ends the process when the server refuses something, as
/// a word to a program that has just closed, and when it goes away.
/// </summary>
internal sealed unsafe partial class DisplayLine
{
    private const string k_library = "libX11.so.6";

    /// <summary>Letters of the text in which the library tells a refusal; it writes no more.</summary>
    private const int k_longestText = 200;

    private DisplayLine(nint display)
    {
        HandleRefusals(&LogRefusal);
        HandleEnd(&LogEnd);
        // Never let go: the connection outlives the window.
        HandleExit(display, &GoOn, GCHandle<DisplayLine>.ToIntPtr(new GCHandle<DisplayLine>(this)));
    }

    /// <summary>The server has gone. All that is asked of it comes to nothing.</summary>
    internal bool IsBroken { get; private set; }

    /// <summary>Watches a window's display. Null where the window isn't one of an X server.</summary>
    internal static DisplayLine? Of(SDL_Window* window)
    {
        nint display = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        return display == 0 ? null : new DisplayLine(display);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int LogRefusal(nint display, Refusal* refusal)
    {
        byte* text = stackalloc byte[k_longestText];
        GetText(display, refusal->Error, text, k_longestText);
        Log.Warning($"The display refuses request {refusal->Request}: {Marshal.PtrToStringUTF8((nint)text)}");
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int LogEnd(nint display)
    {
        Log.Warning("The display has gone");
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void GoOn(nint display, nint line) => GCHandle<DisplayLine>.FromIntPtr(line).Target.IsBroken = true;

    [LibraryImport(k_library, EntryPoint = "XSetErrorHandler")]
    private static partial nint HandleRefusals(delegate* unmanaged[Cdecl]<nint, Refusal*, int> handler);

    [LibraryImport(k_library, EntryPoint = "XSetIOErrorHandler")]
    private static partial nint HandleEnd(delegate* unmanaged[Cdecl]<nint, int> handler);

    [LibraryImport(k_library, EntryPoint = "XSetIOErrorExitHandler")]
    private static partial void HandleExit(nint display, delegate* unmanaged[Cdecl]<nint, nint, void> handler, nint data);

    [LibraryImport(k_library, EntryPoint = "XGetErrorText")]
    private static partial int GetText(nint display, int error, byte* text, int length);

    /// <summary>What an X server refused, as the library tells it.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private readonly struct Refusal
    {
        private readonly int m_type;
        private readonly nint m_display;
        private readonly nuint m_resource;
        private readonly nuint m_serial;
        internal readonly byte Error;
        internal readonly byte Request;
        private readonly byte m_minorRequest;
    }
}
