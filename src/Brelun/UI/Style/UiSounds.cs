namespace Brelun.UI;

/// <summary>Small wooden bars, struck lightly.</summary>
public static class UiSounds
{
    private const int k_rate = 48000;

    /// <summary>Volume of the loudest sample of a click, which nothing else exceeds.</summary>
    private const float k_peak = 0.25f;

    /// <summary>Windows play their sounds at 0.3 of their volume.</summary>
    private const float k_windowPeak = k_peak / 0.3f;

    private static readonly (int, float, float, float)[] s_up = WithOctaves((0, 392, 0.8f, 90), (70, 587, 0.8f, 110));
    private static readonly (int, float, float, float)[] s_down = WithOctaves((0, 587, 0.8f, 60), (60, 392, 0.8f, 90));

    public static readonly AudioClip s_click = Strike("Click", 2, k_peak, (0, 620, 1, 18), (0, 2430, 0.22f, 6));
    public static readonly AudioClip s_snap = Strike("Snap", 2, k_peak, (0, 415, 1, 22), (0, 1630, 0.25f, 7), (30, 620, 0.7f, 18));
    public static readonly AudioClip s_rise = Strike("Rise", 6, k_peak, s_up);
    public static readonly AudioClip s_fall = Strike("Fall", 6, k_peak, s_down);
    public static readonly AudioClip s_open = Strike("Open", 6, k_windowPeak, s_up);
    public static readonly AudioClip s_close = Strike("Close", 6, k_windowPeak, s_down);
    public static readonly AudioClip s_changed = Strike("Changed", 6, k_windowPeak * 0.8f, WithOctaves((0, 494, 0.8f, 50)));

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
