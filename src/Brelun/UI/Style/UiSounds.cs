namespace Brelun.UI;

/// <summary>Small wooden bars, struck lightly.</summary>
public static class UiSounds
{
    private const int k_rate = 48000;

    public static readonly AudioClip s_click = Strike("Click", 2, 0.25f, (0, 620, 1, 18), (0, 2430, 0.22f, 6));
    public static readonly AudioClip s_snap = Strike("Snap", 2, 0.3f, (0, 415, 1, 22), (0, 1630, 0.25f, 7), (30, 620, 0.7f, 18));
    public static readonly AudioClip s_open = Strike("Open", 6, 0.5f, WithOctaves((0, 392, 0.8f, 90), (70, 587, 0.8f, 110)));
    /// <summary>A code was read: not louder than a click.</summary>
    public static readonly AudioClip s_seen = Strike("Seen", 6, 0.25f, WithOctaves((0, 392, 0.8f, 90), (70, 587, 0.8f, 110)));

    public static readonly AudioClip s_close = Strike("Close", 6, 0.5f, WithOctaves((0, 587, 0.8f, 60), (60, 392, 0.8f, 90)));
    public static readonly AudioClip s_changed = Strike("Changed", 6, 0.4f, WithOctaves((0, 494, 0.8f, 50)));

    private static (int, float, float, float)[] WithOctaves(params (int Start, float Pitch, float Loudness, float Decay)[] parts) =>
        [.. parts, .. parts.Select(part => (part.Start, part.Pitch * 2, part.Loudness * 0.15f, part.Decay * 0.45f))];

    /// <param name="attack">Milliseconds until a part has its full volume.</param>
    /// <param name="peak">Volume of the loudest sample.</param>
    /// <param name="parts">Start and decay in milliseconds, pitch in hertz.</param>
    internal static AudioClip Strike(string name, float attack, float peak, params (int Start, float Pitch, float Loudness, float Decay)[] parts)
    {
        float length = parts.Max(part => part.Start + part.Decay * 7);
        var samples = new float[(int)(length * k_rate / 1000)];
        foreach ((int start, float pitch, float volume, float decay) in parts)
            for (int i = start * k_rate / 1000; i < samples.Length; i++)
            {
                float time = i * 1000f / k_rate - start;
                samples[i] += volume * MathF.Sin(2 * MathF.PI * pitch * time / 1000) * MathF.Min(1, time / attack) * MathF.Exp(-time / decay);
            }
        float loudest = samples.Max(MathF.Abs);
        for (int i = 0; i < samples.Length; i++)
            samples[i] *= peak / loudest;
        return new AudioClip(name, samples);
    }
}
