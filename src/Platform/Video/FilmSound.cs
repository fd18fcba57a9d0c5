using Platform.Audio;

namespace Platform.Video;

/// <summary>
/// What is heard of a film, and how far it is: sound must not stumble, so pictures follow it. Places are counted in samples
/// from the start of the present reader.
/// </summary>
internal sealed class FilmSound(bool isPatient) : I_AudioStream
{
    private long m_begin;
    private long m_next;
    private long m_heard;
    private bool m_isHeard;

    public int SampleRate => FilmReader.k_soundRate;

    internal FilmReader? Reader { private get; set; }

    /// <summary>Comes when the reader is at its end, so that a loop has no gap.</summary>
    internal FilmReader? Following { private get; set; }

    /// <summary>Seconds after which the following reader takes over, or the film is over.</summary>
    internal double End { private get; set; }

    private long LastPlace => End < long.MaxValue / FilmReader.k_soundRate ? (long)(End * FilmReader.k_soundRate) : long.MaxValue;

    /// <summary>Notes that the sound which comes from here on is that of this second.</summary>
    internal void Begin(double time) => m_begin = m_next = m_heard = (long)(time * FilmReader.k_soundRate);

    /// <summary>How far it is. False when nobody listens.</summary>
    internal bool TellTime(out double time)
    {
        time = (double)m_heard / FilmReader.k_soundRate;
        bool isHeard = m_isHeard;
        m_isHeard = false;
        return isHeard;
    }

    /// <summary>The following reader is now the present one.</summary>
    internal void GoOn()
    {
        long passed = LastPlace;
        (m_begin, m_next, m_heard) = (m_begin - passed, m_next - passed, m_heard - passed);
        (Reader, Following) = (Following, null);
    }

    public int Read(Span<float> samples)
    {
        long left = LastPlace - m_next;
        int count = 0;
        if (left > 0)
            count = Reader?.TakeSound(m_next, samples[..(int)Math.Min(samples.Length, left)], isPatient) ?? 0;
        else if (Following is { HasBegun: true } following)
            count = following.TakeSound(-left, samples, isPatient);
        m_next += count;
        return count;
    }

    /// <summary>Notes how much was heard. It never goes back, because a source that has run dry forgets where it was.</summary>
    public void NoteHeard(long samples) => (m_heard, m_isHeard) = (Math.Max(m_heard, m_begin + samples), true);
}
