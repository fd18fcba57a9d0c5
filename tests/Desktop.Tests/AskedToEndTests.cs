using System.Diagnostics;
using App;

namespace Desktop.Tests;

public sealed class AskedToEndTests
{
    /// <summary>Else a scene that nobody saved would go with the terminal or the session.</summary>
    [Fact]
    public async Task A_signal_lets_the_program_end_by_itself()
    {
        var isHeard = new TaskCompletionSource();
        using var asked = new AskedToEnd(isHeard.SetResult);
        using Process kill = Process.Start("kill", ["-TERM", $"{Environment.ProcessId}"]);
        await isHeard.Task.WaitAsync(TimeSpan.FromSeconds(10), TestContext.Current.CancellationToken);
    }
}
