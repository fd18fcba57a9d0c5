/*
 * Computes the clips of toys from sine and square waves. A property asks its Lazy, which builds
 * the clip on first use and hands out the same one afterwards. Sweep makes the short single
 * sounds, which go straight into a clip. Rush, Purr, Hum and Bleep each make exactly one second,
 * sometimes joined by Mix, and pass through Loop, which levels it and picks where it begins. Their
 * whole-numbered pitches fill that second with whole waves, so that its end meets its beginning.
 */
namespace Brelun.Physics;

/// <summary>The sounds of toys, each made when first heard.</summary>
internal static class ToySounds
{
    /// <summary>
    /// Samples a second, and also the length of the looped arrays: the two have to be equal for
    /// whole-numbered pitches to close.
    /// </summary>
    private const int k_rate = 24000;

    private static readonly Lazy<AudioClip> s_jump = new(() => new AudioClip("Jump", Sweep(0.18f, 240, 520), sampleRate: k_rate));
    private static readonly Lazy<AudioClip> s_thruster = new(() => Loop("Thruster", Rush(140, 900), 0.11f));

    private static readonly Lazy<AudioClip> s_wind = new(() => Loop("Wind", Rush(90, 500), 0.08f));
    private static readonly Lazy<AudioClip> s_propeller = new(() => Loop("Propeller", Purr(58)));

    private static readonly Lazy<AudioClip> s_kick = new(() => new AudioClip("Kick", Sweep(0.09f, 210, 95, overtones: 8), sampleRate: k_rate));

    private static readonly Lazy<AudioClip> s_smallPropeller = new(() => Loop("Small propeller", Purr(74)));
    private static readonly Lazy<AudioClip> s_bigPropeller = new(() => Loop("Big propeller", Purr(41)));
    private static readonly Lazy<AudioClip> s_growl = new(() => Loop("Growl", Mix(Purr(33), Purr(49))));
    private static readonly Lazy<AudioClip> s_bleeps = new(() => Loop("Bleeping propeller", Bleep(56)));
    /// <summary>
    /// Loop sets the final level, so the 0.05 counts only as the hum's share beside the rush.
    /// </summary>
    private static readonly Lazy<AudioClip> s_jet = new(() => Loop("Jet", Mix(Rush(90, 1500), Hum(880, 0.05f)), 0.08f));
    private static readonly Lazy<AudioClip> s_engineStart = new(() => new AudioClip("Engine starts", Sweep(0.5f, 60, 190, volume: 0.17f), sampleRate: k_rate));
    private static readonly Lazy<AudioClip> s_rolling = new(() => Loop("Rolling", Rush(60, 400), 0.08f));
    private static readonly Lazy<AudioClip> s_stallHorn = new(() => Loop("Stall horn", Hum(620, 0.12f), 0.085f));

    internal static AudioClip SmallPropeller => s_smallPropeller.Value;
    internal static AudioClip BigPropeller => s_bigPropeller.Value;
    internal static AudioClip Growl => s_growl.Value;
    internal static AudioClip Bleeps => s_bleeps.Value;
    internal static AudioClip Jet => s_jet.Value;
    internal static AudioClip EngineStart => s_engineStart.Value;
    internal static AudioClip Rolling => s_rolling.Value;
    internal static AudioClip StallHorn => s_stallHorn.Value;
    internal static AudioClip Kick => s_kick.Value;
    internal static AudioClip Propeller => s_propeller.Value;
    internal static AudioClip Jump => s_jump.Value;
    internal static AudioClip Wind => s_wind.Value;
    internal static AudioClip Thruster => s_thruster.Value;

    /// <summary>Makes a sound of a second that goes on into itself. It begins where it is quietest, between two waves: elsewhere one hears a crack.</summary>
    /// <param name="loudness">Mean of its samples, as a root of their squares.</param>
    private static AudioClip Loop(string name, float[] samples, float loudness = 0.14f)
    {
        // 120 samples, or 5 ms, whose power decides how quiet a beginning is.
        const int beginning = k_rate / 200;
        // A hum of amplitude 0.12 has a mean near 0.085, so for that loudness the scale is about
        // 1. Silence would divide by zero.
        float scale = loudness / MathF.Sqrt(samples.Average(static sample => sample * sample));
        int Next(int i) => (i + 1) % samples.Length;
        float PowerAfter(int i) => Enumerable.Range(i, beginning).Sum(k => samples[k % samples.Length] * samples[k % samples.Length]);
        // MinBy throws if nothing is found, so the samples must somewhere rise from 0 or below to
        // above it; the step from last to first counts too.
        int start = Enumerable.Range(0, samples.Length).Where(i => samples[i] <= 0 && samples[Next(i)] > 0).MinBy(PowerAfter);
        // With start 100 the clip holds samples 100 to 23999, then 0 to 99, so both seams join
        // neighbours.
        return new AudioClip(name, [.. samples[start..].Concat(samples[..start]).Select(sample => sample * scale)], sampleRate: k_rate);
    }

    /// <param name="overtones">Small speakers play little of what is low: of that they play these.</param>
    private static float[] Sweep(float seconds, float from, float to, int overtones = 1, float volume = 0.3f)
    {
        var samples = new float[(int)(seconds * k_rate)];
        // The phase is summed because the pitch changes: a sine of pitch times time would end the
        // jump near 800 Hz, not 520.
        float turn = 0;
        // Overtone n has 1/n of the first one's power. For 8 these add up to about 2.72, and
        // dividing by the root, 1.65, keeps the level the same as for one.
        volume /= MathF.Sqrt(Loudness(overtones));
        for (int i = 0; i < samples.Length; i++)
        {
            float share = (float)i / samples.Length;
            turn += MathF.Tau * Scalar.Lerp(from, to, share) / k_rate;
            // Swells over the first twentieth, then falls towards 0, so neither end cracks. The
            // squared number shifts each overtone, lest their crests pile up.
            for (int overtone = 1; overtone <= overtones; overtone++)
                samples[i] += volume / MathF.Sqrt(overtone) * MathF.Sin(turn * overtone + overtone * overtone) * MathF.Min(share * 20, 1) * (1 - share);
        }
        return samples;
    }

    /// <summary>A second of moving air that goes on into itself: many whole-numbered pitches, out of step.</summary>
    private static float[] Rush(int lowest, int highest)
    {
        const int pitches = 48;
        // The fixed seed gives the same rush each time.
        var random = new Random(1);
        var samples = new float[k_rate];
        for (int k = 0; k < pitches; k++)
        {
            int pitch = random.Next(lowest, highest);
            // Higher pitches are quieter: with lowest 140, a pitch of 140 gets 0.0375 and one of
            // 700 a fifth of that.
            float phase = random.NextSingle() * MathF.Tau, volume = 0.9f / pitches * lowest / pitch * 2;
            for (int i = 0; i < samples.Length; i++)
                samples[i] += volume * MathF.Sin(MathF.Tau * pitch * i / k_rate + phase);
        }
        return samples;
    }

    /// <summary>How loud overtones are together that fall as their number rises.</summary>
    private static float Loudness(int overtones) => Enumerable.Range(1, overtones).Sum(overtone => 1f / overtone);

    /// <summary>A second of soft beats with so many overtones that a laptop plays them too.</summary>
    private static float[] Purr(int beats)
    {
        const int overtones = 24;
        float volume = 0.2f / MathF.Sqrt(Loudness(overtones));
        var samples = new float[k_rate];
        // The highest overtone of 74 beats is 1776 Hz, well below the 12000 that this rate can
        // carry.
        for (int overtone = 1; overtone <= overtones; overtone++)
            for (int i = 0; i < samples.Length; i++)
                samples[i] += volume / MathF.Sqrt(overtone) * MathF.Sin(MathF.Tau * beats * overtone * i / k_rate + overtone * overtone);
        return samples;
    }

    private static float[] Hum(int pitch, float volume)
    {
        var samples = new float[k_rate];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = volume * MathF.Sin(MathF.Tau * pitch * i / k_rate);
        return samples;
    }

    /// <summary>A second of beats as an old computer makes them.</summary>
    private static float[] Bleep(int beats)
    {
        var samples = new float[k_rate];
        // Two square waves, the second two octaves higher: together they jump between about ±0.14
        // and ±0.04.
        for (int i = 0; i < samples.Length; i++)
            samples[i] = 0.09f * MathF.Sign(MathF.Sin(MathF.Tau * beats * i / k_rate)) + 0.05f * MathF.Sign(MathF.Sin(MathF.Tau * beats * 4 * i / k_rate));
        return samples;
    }

    /// <summary>
    /// Zip ends with the shorter array, so both need the full second to loop.
    /// </summary>
    private static float[] Mix(float[] a, float[] b) => [.. a.Zip(b, (x, y) => (x + y) * 0.7f)];
}
