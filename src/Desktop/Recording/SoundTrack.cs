using System.Runtime.InteropServices;
using Desktop.Sound;

namespace Desktop.Recording;

/// <summary>What a mixer mixes, as a part of a film. Each sound stands at its time, however far ahead it was mixed.</summary>
internal sealed class SoundTrack
{
    private const int k_bytesPerSample = 2 * sizeof(float);

    private readonly Mixer m_mixer;
    private readonly long m_begun;
    private readonly Lock m_writing = new();

    /// <summary>Samples of each ear so far; null before the first.</summary>
    private long? m_length;

    internal SoundTrack(Mixer mixer, string path)
    {
        m_mixer = mixer;
        m_begun = mixer.Clock.GetTimestamp();
        Part = new FilmPart(path, "-f", "f32le", "-ar", $"{Mixer.k_sampleRate}", "-ac", "2", "-i", "-", "-c:a", "aac");
        mixer.Mixed += Write;
    }

    internal FilmPart Part { get; }

    /// <param name="seconds">Of the film. So much is there then, or a little more.</param>
    internal void End(double seconds)
    {
        m_mixer.Mixed -= Write;
        lock (m_writing)
            AddSilence((long)(seconds * Mixer.k_sampleRate) - (m_length ?? 0));
        Part.End();
    }

    /// <summary>Adds what was mixed to the film.</summary>
    [AnyThread]
    private void Write(ReadOnlySpan<float> samples)
    {
        lock (m_writing)
        {
            m_length ??= AddSilence(m_mixer.Ahead + (long)(m_mixer.Clock.GetElapsedTime(m_begun).TotalSeconds * Mixer.k_sampleRate));
            // It may still belong to the time before the film.
            if (m_length >= 0)
            {
                ReadOnlySpan<byte> bytes = MemoryMarshal.AsBytes(samples);
                byte[] piece = Part.GetSpare(bytes.Length);
                bytes.CopyTo(piece);
                Part.Add(piece, bytes.Length);
            }
            m_length += samples.Length / 2;
        }
    }

    private long AddSilence(long length)
    {
        if (length > 0)
            Part.Add(new byte[length * k_bytesPerSample], (int)length * k_bytesPerSample);
        return length;
    }
}
