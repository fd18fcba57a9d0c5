using System.Diagnostics;

namespace Desktop;

/// <summary>The browser that the user has chosen for web pages.</summary>
public sealed class SystemBrowser : I_Browser
{
    /// <summary>How long to wait for the failure of what opens the browser: some helpers end only with the browser itself.</summary>
    private static readonly TimeSpan s_timeToFail = TimeSpan.FromSeconds(8);

    public async Task<bool> Open(Uri address)
    {
        string program = OperatingSystem.IsWindows() ? "explorer.exe" : OperatingSystem.IsMacOS() ? "open" : "xdg-open";
        try
        {
            using Process? helper = Process.Start(new ProcessStartInfo(program) { ArgumentList = { address.AbsoluteUri } });
            if (helper is null)
                return false;
            await helper.WaitForExitAsync().WaitAsync(s_timeToFail);
            // Windows answers 1 for pages that it has opened.
            return OperatingSystem.IsWindows() || helper.ExitCode == 0;
        }
        catch (TimeoutException)
        {
            return true;
        }
        catch (Exception e)
        {
            Log.Error($"Couldn't open {address}", e);
            return false;
        }
    }
}
