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

    /// <summary>How long an output may take nothing: then it hangs.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMilliseconds(300);

    private readonly Mixer m_mixer;
    private readonly Func<I_Output?> m_open;
    private readonly Lock m_mixing = new();
    private readonly ManualResetEvent m_end = new(false);
    private readonly Thread m_thread;

    /// <summary>When the output last wanted sound, or was given some to begin with.</summary>
    private long m_asked;

    private bool m_isClosing;

    internal enum OutputState
    {
        /// <summary>There is no output, or it hangs.</summary>
        Missing,

        /// <summary>The output waits for something to be heard.</summary>
        Resting,

        Playing,
    }

    /// <param name="server">Its address, or null for that of the session.</param>
    public Speakers(Mixer mixer, string? server = null)
        : this(mixer, OpenerOf(server))
    {
    }

    /// <param name="open">Called again and again while there is no output.</param>
    internal Speakers(Mixer mixer, Func<I_Output?> open)
    {
        (m_mixer, m_open) = (mixer, open);
        m_thread = new Thread(Run) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.Highest };
        m_thread.Start();
    }

    internal OutputState Output { get; private set; }

    /// <summary>Mixes all time until now, and only then lets new sounds begin. Called in each frame.</summary>
    public void Update(WorldSound sound, World world)
    {
        MixWhatIsDue();
        sound.Update(world);
        m_mixer.HasVoices = sound.HasVoices;
        lock (m_mixing)
            // It wakes later than the next frame may come, and plays them from their beginning.
            if (Output == OutputState.Resting && sound.HasVoices)
                GiveTurn();
    }

    public void Dispose()
    {
        lock (m_mixing)
            m_isClosing = true;
        m_end.Set();
        // A server that hangs may keep it for ever.
        m_thread.Join(s_patience);
    }

    /// <summary>Mixes what is due while nothing plays it, so that time goes on in silence.</summary>
    internal void MixWhatIsDue()
    {
        Span<float> piece = stackalloc float[k_piece];
        lock (m_mixing)
        {
            if (Output == OutputState.Playing && m_mixer.Clock.GetElapsedTime(m_asked) < s_patience)
                return;
            if (Output == OutputState.Playing)
                Output = OutputState.Missing;
            while (m_mixer.Ahead <= -k_piece / 2)
                m_mixer.Render(piece);
        }
    }

    /// <summary>
    /// What opens the output: a sound server or, where there never was one, the card. Who has a server leaves the card to it, also while it is away.
    /// </summary>
    private static Func<I_Output?> OpenerOf(string? server)
    {
        bool hasServer = false;
        return () =>
        {
            I_Output? output = ServerOutput.TryOpen(server);
            hasServer |= output is not null;
            return output ?? (hasServer ? null : CardOutput.TryOpen());
        };
    }

    private void Run()
    {
        bool isOver = false;
        while (!isOver)
        {
            using I_Output? output = m_open();
            if (output is not null)
                PlayOn(output);
            // One that went while all was silent is missed only now, and may long be back.
            isOver = m_end.WaitOne(output is null ? s_betweenTries : s_patience);
        }
    }

    private void PlayOn(I_Output output)
    {
        Span<float> piece = stackalloc float[k_piece];
        bool isAwake = false;
        while ((isAwake || output.Wake()) && MixNext(piece) && output.Play(piece))
            for (isAwake = true; Rests(); isAwake = false)
                WaitHandle.WaitAny([m_mixer.VoiceCame, m_end]);
    }

    private bool MixNext(Span<float> piece)
    {
        lock (m_mixing)
        {
            if (m_isClosing)
                return false;
            m_mixer.Render(piece);
            GiveTurn();
            return true;
        }
    }

    private bool Rests()
    {
        lock (m_mixing)
        {
            if (!m_mixer.IsSilent || m_isClosing)
                return false;
            Output = OutputState.Resting;
            return true;
        }
    }

    private void GiveTurn() => (Output, m_asked) = (OutputState.Playing, m_mixer.Clock.GetTimestamp());
}
