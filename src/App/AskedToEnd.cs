using System.Runtime.InteropServices;

namespace App;

/// <summary>
/// Ctrl+C, a terminal that closes and the end of the session let the program end as by itself, with all that it keeps
/// then. Asked again it ends at once.
/// </summary>
internal sealed class AskedToEnd : IDisposable
{
    private static readonly PosixSignal[] s_ways = [PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP];

    private readonly PosixSignalRegistration[] m_signals;
    private readonly Action m_end;
    private bool m_isEnding;

    /// <param name="end">Called by a thread of its own.</param>
    internal AskedToEnd(Action end)
    {
        m_end = end;
        m_signals = [.. s_ways.Select(way => PosixSignalRegistration.Create(way, End))];
    }

    public void Dispose()
    {
        foreach (PosixSignalRegistration signal in m_signals)
            signal.Dispose();
    }

    private void End(PosixSignalContext context)
    {
        context.Cancel = !m_isEnding;
        m_isEnding = true;
        m_end();
    }
}
