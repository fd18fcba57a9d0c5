using System.Diagnostics;
using App;

namespace Desktop.Tests;

public sealed class AskedToEndTests
{
    /// <summary>A terminal that closes sends two signals: if the second one ended the program, unsaved work would go with it.</summary>
    [Fact]
    public async Task Who_is_asked_ends_by_itself_and_soon_when_asked_again()
    {
        int count = 0;
        TaskCompletionSource isHeard = new(), isEnded = new();
        using var asked = new AskedToEnd(() =>
        {
            Interlocked.Increment(ref count);
            isHeard.TrySetResult();
        }, isEnded.SetResult);
        await Send("-HUP", "-TERM");
        // A busy machine delivers signals late.
        await isHeard.Task.WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken);
        await Task.Delay(TimeSpan.FromSeconds(1.5), TestContext.Current.CancellationToken);
        Assert.False(isEnded.Task.IsCompleted);
        await Send("-HUP");
        await isEnded.Task.WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken);
        Assert.Equal(1, count);
    }

    private static async Task Send(params string[] signals)
    {
        string commands = string.Join(';', signals.Select(signal => $"kill {signal} {Environment.ProcessId}"));
        using Process kill = Process.Start("sh", ["-c", commands]);
        await kill.WaitForExitAsync(TestContext.Current.CancellationToken);
    }
}
