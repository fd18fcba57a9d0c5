using System.ComponentModel;
using System.Diagnostics;

namespace Brelun.Core;

public static partial class GameUtils
{
    /// <summary>Opens a web page in the system's browser. Anything but http and https is refused: links come from outside.</summary>
    public static void OpenURL(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out Uri? address) || address.Scheme is not ("http" or "https"))
        {
            Log.Error($"Not a web page: {url}");
            return;
        }
        ProcessStartInfo start = OperatingSystem.IsWindows()
            ? new(address.AbsoluteUri) { UseShellExecute = true }
            : new(OperatingSystem.IsMacOS() ? "open" : "xdg-open", [address.AbsoluteUri]);
        try
        {
            Process.Start(start)?.Dispose();
        }
        catch (Win32Exception e)
        {
            Log.Error($"Can't open {address.AbsoluteUri}: {e.Message}");
        }
    }
}
