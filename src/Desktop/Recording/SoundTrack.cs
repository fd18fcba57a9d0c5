using System.Runtime.InteropServices;
using Desktop.Sound;

namespace Desktop.Recording;

/// <summary>What a mixer mixes, as a part of a film.</summary>
internal sealed class SoundTrack
{
    private readonly Mixer m_mixer;

    internal SoundTrack(Mixer mixer, string path)
    {
        m_mixer = mixer;
        Part = new FilmPart(path, "-f", "f32le", "-ar", $"{Mixer.k_sampleRate}", "-ac", "2", "-i", "-", "-c:a", "aac");
        mixer.Mixed += Write;
    }

    internal FilmPart Part { get; }

    internal void End()
    {
        m_mixer.Mixed -= Write;
        Part.End();
    }

    /// <summary>Adds what was mixed to the film.</summary>
    [AnyThread]
    private void Write(ReadOnlySpan<float> samples)
    {
        ReadOnlySpan<byte> bytes = MemoryMarshal.AsBytes(samples);
        byte[] piece = Part.GetSpare(bytes.Length);
        bytes.CopyTo(piece);
        Part.Add(piece, bytes.Length);
    }
}
