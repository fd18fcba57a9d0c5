using System.Diagnostics;

namespace Desktop.Sound;

/// <summary>
/// Lets a mixer mix, and plays that on what the machine has. While it has nothing, as when the only headset is switched off,
/// or while its sound server hangs, time goes on in silence.
/// </summary>
public sealed class Speakers : IDisposable
{
    /// <summary>Samples of each ear that wait to be heard: enough for a thread to be late now and then.</summary>
    internal const int k_ahead = Mixer.k_sampleRate / 10;

    private const int k_piecesPerSecond = 100;
    private const int k_piece = Mixer.k_sampleRate / k_piecesPerSecond * 2;

    private static readonly TimeSpan s_betweenTries = TimeSpan.FromSeconds(2);

    /// <summary>Who takes nothing for so long hangs.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMilliseconds(300);

    private readonly Mixer m_mixer;
    private readonly string? m_server;
    private readonly Lock m_mixing = new();
    private readonly ManualResetEvent m_end = new(false);
    private readonly Thread m_thread;

    /// <summary>The time that is mixed.</summary>
    private long m_mixed = Stopwatch.GetTimestamp();

    private bool m_isPlaying;
    private bool m_isClosing;

    /// <param name="server">Its address, or null for that of the session.</param>
    public Speakers(Mixer mixer, string? server = null)
    {
        (m_mixer, m_server) = (mixer, server);
        m_thread = new Thread(Run) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.Highest };
        m_thread.Start();
    }

    /// <summary>In each frame: what nobody plays is mixed here.</summary>
    public void Update()
    {
        Span<float> piece = stackalloc float[k_piece];
        lock (m_mixing)
        {
            if (m_isPlaying && Stopwatch.GetElapsedTime(m_mixed) < s_patience)
                return;
            m_isPlaying = false;
            while (Stopwatch.GetElapsedTime(m_mixed).TotalSeconds * k_piecesPerSecond >= 1)
            {
                m_mixer.Render(piece);
                m_mixed += Stopwatch.Frequency / k_piecesPerSecond;
            }
        }
    }

    public void Dispose()
    {
        lock (m_mixing)
            m_isClosing = true;
        m_end.Set();
        // A server that hangs may keep it for ever.
        m_thread.Join(s_patience);
    }

    private void Run()
    {
        // Who has a server leaves the card to it, also while it is away.
        bool hasServer = false, isOver = false;
        while (!isOver)
        {
            I_Output? server = ServerOutput.TryOpen(m_server);
            hasServer |= server is not null;
            using I_Output? output = server ?? (hasServer ? null : CardOutput.TryOpen());
            if (output is not null)
                PlayOn(output);
            // One that went while all was silent is missed only now, and may long be back.
            isOver = m_end.WaitOne(output is null ? s_betweenTries : s_patience);
        }
    }

    private void PlayOn(I_Output output)
    {
        Span<float> piece = stackalloc float[k_piece];
        while (MixNext(piece) && output.Play(piece))
            while (m_mixer.IsSilent && !m_isClosing)
                WaitHandle.WaitAny([m_mixer.VoiceCame, m_end]);
    }

    private bool MixNext(Span<float> piece)
    {
        lock (m_mixing)
        {
            if (m_isClosing)
                return false;
            m_mixer.Render(piece);
            (m_mixed, m_isPlaying) = (Stopwatch.GetTimestamp(), true);
            return true;
        }
    }
}
