using System.Runtime.InteropServices;
using Desktop.Sound;

namespace Desktop.Recording;

/// <summary>What a mixer mixes, as a part of a film.</summary>
internal sealed class SoundTrack
{
    private const int k_piece = 480;

    private readonly Mixer m_mixer;
    private long m_mixed;

    internal SoundTrack(Mixer mixer, string path)
    {
        m_mixer = mixer;
        Part = new FilmPart(path, "-f", "f32le", "-ar", $"{Mixer.k_sampleRate}", "-ac", "2", "-i", "-", "-c:a", "aac");
        mixer.Mixed += Write;
    }

    internal FilmPart Part { get; }

    /// <summary>Where nothing plays, nobody else asks for samples.</summary>
    internal void MixUntil(TimeSpan time)
    {
        Span<float> piece = stackalloc float[2 * k_piece];
        for (; m_mixed < time.TotalSeconds * Mixer.k_sampleRate; m_mixed += k_piece)
            m_mixer.Render(piece);
    }

    internal void End()
    {
        m_mixer.Mixed -= Write;
        Part.End();
    }

    /// <summary>On the thread that feeds the speakers.</summary>
    private void Write(ReadOnlySpan<float> samples)
    {
        ReadOnlySpan<byte> bytes = MemoryMarshal.AsBytes(samples);
        byte[] piece = Part.GetSpare(bytes.Length);
        bytes.CopyTo(piece);
        Part.Add(piece, bytes.Length);
    }
}
