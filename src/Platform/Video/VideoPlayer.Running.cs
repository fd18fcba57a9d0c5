/*
 * Moves a playing film on by one frame. Advance takes its time from ListenToSound, or adds the
 * frame's length when nothing is heard, then shows the picture that is due. Once the end is
 * reached, EndRound stops the film, starts another round of an endless reader, swaps in the reader
 * opened ahead, or jumps to 0.
 */
namespace Platform.Video;

public sealed partial class VideoPlayer
{
    /// <summary>Seconds of one sample: sound ends on a whole one.</summary>
    private const double k_sample = 1.0 / FilmReader.k_soundRate;

    private void Advance()
    {
        FilmReader reader = m_reader!;
        double? heard = ListenToSound(reader);
        m_time = heard ?? m_time + World.Clock.FrameDelta;
        // What is drawn now is seen when the sound has gone on by a frame.
        double seen = heard is null ? m_time : m_time + World.Clock.FrameDelta;
        if (reader.Take(seen, IsPatient) is { } picture)
            Show(picture);
        if (IsLooping && !reader.IsEndless && m_following is null && m_time > End - k_beforeLoop)
            m_following = ReadFrom(0);
        // Without a known length End is infinite, so only a reader that has run dry ends the
        // round.
        if (m_time > End - k_sample || reader.IsExhausted && !double.IsFinite(End))
            EndRound();
    }

    /// <summary>How far the sound is; null when nobody hears it.</summary>
    private double? ListenToSound(FilmReader reader)
    {
        if (!m_facts!.HasSound || Output.OrNull() is not { } output)
            return null;
        m_sound ??= new FilmSound(IsPatient);
        bool isHeard = m_sound.TellTime(out double heard) && output.IsPlaying;
        (m_sound.Reader, m_sound.Following, m_sound.End) = (reader, m_following, End);
        reader.DropSound((long)(m_time * FilmReader.k_soundRate));
        if (isHeard)
            return heard;
        // Ties the sound to the picture's time, so that what is heard later counts from there.
        m_sound.Begin(m_time);
        if (output.IsPlaying)
            return null;
        output.Stream = m_sound;
        output.Play();
        return null;
    }

    /// <summary>
    /// An endless reader's time runs on: with a length of 10, m_roundStart goes from 0 to 10 to 20.
    /// </summary>
    private void EndRound()
    {
        if (!IsLooping)
        {
            m_time = double.IsFinite(End) ? End : m_time;
            IsPlaying = false;
            Output.OrNull()?.Stop();
        }
        else if (m_reader!.IsEndless)
            m_roundStart = End;
        else if (m_following is { } following)
        {
            // What went past the end carries over: with End at 10, 10.02 becomes 0.02.
            m_time = Math.Max(0, m_time - End);
            m_sound?.GoOn();
            m_reader!.Dispose();
            (m_reader, m_following, m_roundStart) = (following, null, 0);
            if (following.Take(m_time, IsPatient) is { } picture)
                Show(picture);
        }
        else
            GoTo(0);
        Finished.Run();
    }
}
