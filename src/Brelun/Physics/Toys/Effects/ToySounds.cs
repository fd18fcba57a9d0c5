namespace Brelun.Physics;

/// <summary>Made when first heard.</summary>
internal static class ToySounds
{
    private const int k_rate = 24000;

    private static readonly Lazy<AudioClip> s_jump = new(() => new AudioClip("Jump", Sweep(0.18f, 240, 520), sampleRate: k_rate));
    private static readonly Lazy<AudioClip> s_thruster = new(() => new AudioClip("Thruster", Rush(140, 900), sampleRate: k_rate));

    private static readonly Lazy<AudioClip> s_wind = new(() => new AudioClip("Wind", Rush(90, 500), sampleRate: k_rate));
    private static readonly Lazy<AudioClip> s_propeller = new(() => new AudioClip("Propeller", Purr(58), sampleRate: k_rate));

    private static readonly Lazy<AudioClip> s_kick = new(() => new AudioClip("Kick", Sweep(0.09f, 210, 95), sampleRate: k_rate));

    internal static AudioClip Kick => s_kick.Value;
    internal static AudioClip Propeller => s_propeller.Value;
    internal static AudioClip Jump => s_jump.Value;
    internal static AudioClip Wind => s_wind.Value;
    internal static AudioClip Thruster => s_thruster.Value;

    private static float[] Sweep(float seconds, float from, float to)
    {
        var samples = new float[(int)(seconds * k_rate)];
        float turn = 0;
        for (int i = 0; i < samples.Length; i++)
        {
            float share = (float)i / samples.Length;
            turn += MathF.Tau * Scalar.Lerp(from, to, share) / k_rate;
            samples[i] = 0.3f * MathF.Sin(turn) * MathF.Min(share * 20, 1) * (1 - share);
        }
        return samples;
    }

    /// <summary>A second of moving air that goes on into itself: many whole-numbered pitches, out of step.</summary>
    private static float[] Rush(int lowest, int highest)
    {
        const int pitches = 48;
        var random = new Random(1);
        var samples = new float[k_rate];
        for (int k = 0; k < pitches; k++)
        {
            int pitch = random.Next(lowest, highest);
            float phase = random.NextSingle() * MathF.Tau, volume = 0.9f / pitches * lowest / pitch * 2;
            for (int i = 0; i < samples.Length; i++)
                samples[i] += volume * MathF.Sin(MathF.Tau * pitch * i / k_rate + phase);
        }
        return samples;
    }

    /// <summary>A second of soft beats with their overtones.</summary>
    private static float[] Purr(int beats)
    {
        var samples = new float[k_rate];
        for (int overtone = 1; overtone <= 8; overtone++)
            for (int i = 0; i < samples.Length; i++)
                samples[i] += 0.16f / overtone * MathF.Sin(MathF.Tau * beats * overtone * i / k_rate + overtone * overtone);
        return samples;
    }
}
