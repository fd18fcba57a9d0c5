using System.Runtime.InteropServices;

namespace Desktop;

/// <summary>What native libraries look up in the process. It may only be changed while no other thread could be reading it.</summary>
public static partial class NativeSettings
{
    /// <summary>Sets them for this process. Call it before all else.</summary>
    public static void Apply()
    {
        if (!OperatingSystem.IsLinux())
            return;
        // Input methods under X11 hang on the first non-English letter while the C locale is in force.
        SetLocale(0, "");
        // OpenAL only mixes. It would look for a sound server on the window's thread, and wait for one that hangs.
        SetEnvironment("ALSOFT_DRIVERS", "null", 1);
        SetEnvironment("ALSOFT_LOGLEVEL", "0", 1);
    }

    [LibraryImport("libc", EntryPoint = "setlocale", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint SetLocale(int category, string locale);

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    internal static partial int SetEnvironment(string name, string value, int overwrite);
}
