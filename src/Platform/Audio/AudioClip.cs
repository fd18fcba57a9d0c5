/*
 * Keeps a whole sound in memory, together with what is needed to time it.
 */
namespace Platform.Audio;

/// <summary>Sound samples, -1..1, channels interleaved.</summary>
public sealed class AudioClip(string name, float[] samples, int channels = 1, int sampleRate = 48000)
{
    public string Name { get; } = name;
    public float[] Samples { get; } = samples;
    public int Channels { get; } = channels;
    public int SampleRate { get; } = sampleRate;
    /// <summary>
    /// 96000 samples in 2 channels at 48000 last 1 second.
    /// </summary>
    public float Length => (float)Samples.Length / Channels / SampleRate;
}
