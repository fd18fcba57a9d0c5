using System.Diagnostics;

namespace Desktop.Sound;

/// <summary>
/// Lets a mixer mix, from a thread of its own, and plays that on what the machine has. While it has nothing, as when the
/// only headset is switched off, time goes on in silence.
/// </summary>
public sealed class Speakers : IDisposable
{
    private static readonly TimeSpan s_betweenTries = TimeSpan.FromSeconds(2), s_rest = TimeSpan.FromMilliseconds(20);

    private readonly Mixer m_mixer;
    private readonly Thread m_thread;
    private volatile bool m_isClosing;

    /// <param name="mixer">One that <see cref="Mixer.ForSpeakers"/> made.</param>
    public Speakers(Mixer mixer)
    {
        m_mixer = mixer;
        m_thread = new Thread(Run) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.Highest };
        m_thread.Start();
    }

    public void Dispose()
    {
        m_isClosing = true;
        m_thread.Join();
    }

    private void Run()
    {
        for (bool isFirst = true; !m_isClosing; isFirst = false)
        {
            // Not while the window opens.
            using (I_Output? output = (I_Output?)Output.TryOpen() ?? (isFirst ? null : LateOutput.TryOpen()))
                while (!m_isClosing && output is { IsConnected: true })
                {
                    output.Feed(m_mixer);
                    Thread.Sleep(s_rest);
                }
            MixInSilence();
        }
    }

    private void MixInSilence()
    {
        Span<float> piece = stackalloc float[Output.k_piece * 2];
        long begin = Stopwatch.GetTimestamp();
        for (int mixed = 0; !m_isClosing && Stopwatch.GetElapsedTime(begin) is var time && time < s_betweenTries; Thread.Sleep(s_rest))
            for (; mixed < time.TotalSeconds * Mixer.k_sampleRate; mixed += Output.k_piece)
                m_mixer.Render(piece);
    }
}
