using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;
using Platform;

namespace App;

/// <summary>
/// Tells the program that is open when somebody starts it once more: a data folder has room for one. The second start has
/// nothing to show, so whoever clicked would wait for ever.
/// </summary>
internal sealed class Doorbell : IDisposable
{
    /// <summary>Time for the first program to hear it: somebody may have clicked twice, and it still starts.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(10);

    private readonly CancellationTokenSource m_end = new();

    /// <param name="rung">Called by a thread of its own.</param>
    internal Doorbell(string dataFolder, Action rung) => _ = Listen(NameFor(dataFolder), rung, m_end.Token);

    public void Dispose() => m_end.Cancel();

    /// <summary>Calls the program that holds a data folder. False when nobody hears it.</summary>
    internal static bool Ring(string dataFolder)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", NameFor(dataFolder), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            pipe.Connect(s_patience);
            return true;
        }
        catch (Exception e) when (e is IOException or TimeoutException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    private static async Task Listen(string name, Action rung, CancellationToken end)
    {
        try
        {
            // One for all: whoever rings between two of them would be lost.
            await using var pipe = new NamedPipeServerStream(name, PipeDirection.In, 1, PipeTransmissionMode.Byte,
                PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            while (true)
            {
                await pipe.WaitForConnectionAsync(end);
                rung();
                pipe.Disconnect();
            }
        }
        catch (OperationCanceledException)
        {
            // The program ends.
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            TextLog.TryWrite(Console.Error, $"A second start can't bring this window to the front: {e.Message}");
        }
    }

    private static string NameFor(string dataFolder) =>
        $"brelun-{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(dataFolder))).AsSpan(0, 8))}";
}
