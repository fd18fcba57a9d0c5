/*
 * Uploads clips to OpenAL when they are first asked for and hands out the same buffer from then
 * on. Of looks in the dictionary, Load creates and fills what is missing, and Mix makes one
 * channel out of several. A context must be current by then.
 */
using Platform.Audio;
using static Desktop.Sound.OpenAl;

namespace Desktop.Sound;

/// <summary>Clips as the mixer holds them. What comes from a place must have one channel.</summary>
internal sealed unsafe class ClipBuffers
{
    private readonly Dictionary<(AudioClip, bool IsMono), uint> m_buffers = [];

    internal uint Of(AudioClip clip, bool isMono)
    {
        // A clip of one channel gets the same key either way, so it isn't loaded twice.
        isMono |= clip.Channels == 1;
        if (!m_buffers.TryGetValue((clip, isMono), out uint buffer))
            m_buffers[(clip, isMono)] = buffer = Load(clip, isMono);
        return buffer;
    }

    private static uint Load(AudioClip clip, bool isMono)
    {
        float[] samples = isMono && clip.Channels > 1 ? Mix(clip) : clip.Samples;
        uint buffer;
        CreateBuffers(1, &buffer);
        fixed (float* first = samples)
            Fill(buffer, isMono ? k_monoFloat : k_stereoFloat, first, samples.Length * sizeof(float), clip.SampleRate);
        return buffer;
    }

    /// <summary>
    /// Averages the channels, so the sum can't exceed the loudest one: 0.5 and 0.1 give 0.3.
    /// </summary>
    private static float[] Mix(AudioClip clip)
    {
        var mixed = new float[clip.Samples.Length / clip.Channels];
        for (int i = 0; i < mixed.Length; i++)
            for (int channel = 0; channel < clip.Channels; channel++)
                mixed[i] += clip.Samples[i * clip.Channels + channel] / clip.Channels;
        return mixed;
    }
}
