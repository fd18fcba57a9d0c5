namespace Platform.Audio;

/// <summary>Sound that comes piece by piece, from a video for instance.</summary>
public interface I_AudioStream
{
    int SampleRate { get; }

    /// <summary>Fills in what is ready, one channel, and answers how much that was. Called on the main thread.</summary>
    int Read(Span<float> samples);

    /// <summary>How many were heard since its source was started. Told in each frame, but only where there is sound.</summary>
    void NoteHeard(long samples) { }
}
