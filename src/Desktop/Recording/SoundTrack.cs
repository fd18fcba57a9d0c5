using System.Runtime.InteropServices;
using Desktop.Sound;

namespace Desktop.Recording;

/// <summary>Writes down what a mixer mixes, as plain numbers.</summary>
internal sealed class SoundTrack : IDisposable
{
    private const int k_piece = 480;

    private readonly Mixer m_mixer;
    private readonly FileStream m_file;
    private long m_mixed;

    internal SoundTrack(Mixer mixer, string path)
    {
        (m_mixer, Path) = (mixer, path);
        // Without a buffer nothing is left to write, and to fail, at the end.
        m_file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        mixer.Mixed += Write;
    }

    internal string Path { get; }

    /// <summary>Why a part is missing.</summary>
    internal string? Failure { get; private set; }

    /// <summary>Where nothing plays, nobody else asks for samples.</summary>
    internal void MixUntil(TimeSpan time)
    {
        Span<float> piece = stackalloc float[2 * k_piece];
        for (; m_mixed < time.TotalSeconds * Mixer.k_sampleRate; m_mixed += k_piece)
            m_mixer.Render(piece);
    }

    public void Dispose()
    {
        m_mixer.Mixed -= Write;
        lock (m_file)
            m_file.Dispose();
    }

    /// <summary>On the thread that feeds the speakers.</summary>
    private void Write(ReadOnlySpan<float> samples)
    {
        lock (m_file)
        {
            if (Failure is not null || !m_file.CanWrite)
                return;
            try
            {
                m_file.Write(MemoryMarshal.AsBytes(samples));
            }
            catch (IOException e)
            {
                Failure = e.Message;
            }
        }
    }
}
