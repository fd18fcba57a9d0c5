using System.Runtime.InteropServices;

namespace Desktop.Input;

/// <summary>The program that the session names for putting letters together, as ibus, where the keyboard alone can't.</summary>
internal static partial class InputMethod
{
    private const string k_library = "libX11.so.6", k_variable = "XMODIFIERS", k_mark = "@im=";

    /// <summary>
    /// Takes back the session's choice if that program isn't running: waiting for it, an accent and its letter would stay apart. The keyboard's own accents
    /// then count.
    /// </summary>
    internal static void ForgetAbsent()
    {
        if (Environment.GetEnvironmentVariable(k_variable) is not { } named || !named.StartsWith(k_mark, StringComparison.Ordinal)
            || !NativeLibrary.TryLoad(k_library, out _) || Open(null) is not (not 0 and var display))
            return;
        nuint server = FindName(display, $"@server={named[k_mark.Length..]}", onlyIfKnown: 1);
        bool isRunning = server != 0 && FindOwner(display, server) != 0;
        _ = Close(display);
        if (!isRunning)
            NativeSettings.SetEnvironment(k_variable, k_mark + "none", 1);
    }

    [LibraryImport(k_library, EntryPoint = "XOpenDisplay", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint Open(string? name);

    [LibraryImport(k_library, EntryPoint = "XInternAtom", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nuint FindName(nint display, string name, int onlyIfKnown);

    [LibraryImport(k_library, EntryPoint = "XGetSelectionOwner")]
    private static partial nuint FindOwner(nint display, nuint selection);

    [LibraryImport(k_library, EntryPoint = "XCloseDisplay")]
    private static partial int Close(nint display);
}
