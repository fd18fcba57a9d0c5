using System.Diagnostics;
using System.Runtime.InteropServices;

namespace App;

/// <summary>
/// Ctrl+C, a terminal that closes and the end of the session let the program end as by itself, with all that it keeps
/// then. Asked again it ends soon, whatever it is doing.
/// </summary>
internal sealed class AskedToEnd : IDisposable
{
    private static readonly PosixSignal[] s_ways = [PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP];

    /// <summary>How long signals count as one. A closing terminal and the end of a session send several, and nobody asks again so soon.</summary>
    private static readonly TimeSpan s_once = TimeSpan.FromSeconds(1);

    /// <summary>Time for what is being written when somebody asks again.</summary>
    private static readonly TimeSpan s_rest = TimeSpan.FromSeconds(3);

    private readonly PosixSignalRegistration[] m_signals;
    private readonly Action m_end;
    private readonly Action m_endNow;
    private readonly Lock m_gate = new();
    private long? m_asked;
    private Timer? m_last;

    /// <param name="end">Called by a thread of its own.</param>
    /// <param name="endNow">Ends the process if that doesn't come to its end.</param>
    internal AskedToEnd(Action end, Action? endNow = null)
    {
        m_end = end;
        m_endNow = endNow ?? Process.GetCurrentProcess().Kill;
        m_signals = [.. s_ways.Select(way => PosixSignalRegistration.Create(way, End))];
    }

    public void Dispose()
    {
        foreach (PosixSignalRegistration signal in m_signals)
            signal.Dispose();
        m_last?.Dispose();
    }

    private void End(PosixSignalContext context)
    {
        context.Cancel = true;
        lock (m_gate)
        {
            if (m_asked is { } asked)
            {
                if (Stopwatch.GetElapsedTime(asked) > s_once)
                    m_last ??= new Timer(_ => m_endNow(), null, s_rest, Timeout.InfiniteTimeSpan);
                return;
            }
            m_asked = Stopwatch.GetTimestamp();
        }
        m_end();
    }
}
