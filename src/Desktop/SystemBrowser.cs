using System.Diagnostics;
using Platform;

namespace Desktop;

/// <summary>The browser that the user has chosen for web pages.</summary>
public sealed class SystemBrowser : I_Browser
{
    public void Open(Uri address)
    {
        string program = OperatingSystem.IsWindows() ? "explorer.exe" : OperatingSystem.IsMacOS() ? "open" : "xdg-open";
        try
        {
            Process.Start(new ProcessStartInfo(program) { ArgumentList = { address.AbsoluteUri } })?.Dispose();
        }
        catch (Exception e)
        {
            Log.Error($"Couldn't open {address}", e);
        }
    }
}
