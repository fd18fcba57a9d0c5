/*
 * Asks Windows through a notification object, macOS through a sysctl value and other systems
 * through a text file of figures. A call that reports failure or a figure that is missing counts
 * as no shortage.
 */
using System.Globalization;
using System.Runtime.InteropServices;

namespace Desktop;

/// <summary>Whether the computer runs short of memory now, as its system sees it.</summary>
internal static partial class SystemMemory
{
    private const string k_figures = "/proc/meminfo";

    /// <summary>What should be left of the computer's memory, in percent.</summary>
    private const int k_leastLeft = 10;

    /// <summary>What a Mac says while all is well; more is worse.</summary>
    private const int k_noPressure = 1;

    /// <summary>
    /// Made at the first question, so other systems never call kernel32, and kept for all later
    /// ones.
    /// </summary>
    private static readonly Lazy<nint> s_notification = new(() => CreateMemoryResourceNotification(0));

    internal static bool IsShort()
    {
        if (OperatingSystem.IsWindows())
            return QueryMemoryResourceNotification(s_notification.Value, out int isLow) != 0 && isLow != 0;
        // Multiplies instead of dividing, which would round: 1,500 left of 16,000 gives 150,000 <
        // 160,000, so memory is short. Exactly a tenth is still enough.
        if (!OperatingSystem.IsMacOS())
            return File.Exists(k_figures) && Figure("MemAvailable:") is { } left && Figure("MemTotal:") is { } all && left * 100 < all * k_leastLeft;
        // Tells the call how many bytes it may write.
        nint size = sizeof(int);
        return AskMac("kern.memorystatus_vm_pressure_level", out int pressure, ref size, 0, 0) == 0 && pressure > k_noPressure;
    }

    /// <summary>
    /// From "MemTotal:  16000 kB" it cuts the name, then the unit, and parses "  16000", whose
    /// leading blanks the number style allows. Null without such a line or number.
    /// </summary>
    private static long? Figure(string name) =>
        File.ReadLines(k_figures).FirstOrDefault(line => line.StartsWith(name, StringComparison.Ordinal)) is { } line
            && long.TryParse(line[name.Length..].TrimEnd('k', 'B', ' '), NumberStyles.AllowLeadingWhite, CultureInfo.InvariantCulture, out long kilobytes)
            ? kilobytes : null;

    [LibraryImport("kernel32")]
    private static partial nint CreateMemoryResourceNotification(int kind);

    [LibraryImport("kernel32")]
    private static partial int QueryMemoryResourceNotification(nint notification, out int isLow);

    [LibraryImport("libc", EntryPoint = "sysctlbyname", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int AskMac(string name, out int value, ref nint size, nint newValue, nint newSize);
}
