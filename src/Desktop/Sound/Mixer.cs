using static Desktop.Sound.OpenAl;

namespace Desktop.Sound;

/// <summary>Mixes into memory, so that speakers, tests and recordings get the very same samples.</summary>
public sealed unsafe class Mixer : IDisposable
{
    public const int k_sampleRate = 48000;

    public delegate void Listener(ReadOnlySpan<float> samples);

    /// <summary>Hears the samples too, on the thread that asked for them.</summary>
    public event Listener? Mixed;

    private readonly nint m_device;
    private readonly nint m_context;
    private readonly long m_begun;
    private long m_count;
    private volatile bool m_hasVoices = true;
    private volatile bool m_isSilent;

    public Mixer(TimeProvider? clock = null)
    {
        Clock = clock ?? TimeProvider.System;
        m_begun = Clock.GetTimestamp();
        m_device = OpenLoopback(0);
        // Stereo, float, 48 kHz, with the filters that let ears tell directions, and never too loud for the speakers.
        int* attributes = stackalloc[] { 0x1990, 0x1501, 0x1991, 0x1406, 0x1007, k_sampleRate, 0x1992, 1, 0x199A, 1, 0 };
        m_context = CreateContext(m_device, attributes);
        if (m_context == 0 || MakeCurrent(m_context) == 0)
            throw new InvalidOperationException("OpenAL can't mix");
    }

    /// <summary>Whether anything sounds. Otherwise the rest of what was heard dies away, and then there is nothing to mix.</summary>
    public bool HasVoices
    {
        set
        {
            if (m_hasVoices == value)
                return;
            m_hasVoices = value;
            if (value)
                VoiceCame.Set();
        }
    }

    /// <summary>Whether nothing is heard any more, until voices come.</summary>
    internal bool IsSilent => !m_hasVoices && m_isSilent;

    internal AutoResetEvent VoiceCame { get; } = new(false);

    internal TimeProvider Clock { get; }

    /// <summary>Samples of each ear that are mixed before their time. Below 0, so many are due.</summary>
    internal long Ahead => m_count - (long)(Clock.GetElapsedTime(m_begun).TotalSeconds * k_sampleRate);

    /// <summary>Mixes the next samples, left and right in turn; never asked for by two threads at once.</summary>
    [AnyThread]
    public void Render(Span<float> samples)
    {
        bool hasVoices = m_hasVoices;
        if (hasVoices || !m_isSilent)
        {
            fixed (float* first = samples)
                OpenAl.Render(m_device, first, samples.Length / 2);
            m_isSilent = !hasVoices && !samples.ContainsAnyExcept(0);
        }
        else
            samples.Clear();
        Mixed?.Invoke(samples);
        m_count += samples.Length / 2;
    }

    public void Dispose()
    {
        MakeCurrent(0);
        DestroyContext(m_context);
        CloseDevice(m_device);
    }
}
