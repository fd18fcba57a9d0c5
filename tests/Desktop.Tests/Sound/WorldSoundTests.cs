/*
 * Plays sources in a small world and judges them by the samples that the mixer renders. Hear is
 * the clockwork of nearly all tests: for each sixtieth of a second it steps the world, lets
 * WorldSound update the mixer's voices, and then renders that much sound. Time passes only through
 * such calls, so a test decides exactly how much is heard between two changes. The source from the
 * constructor has a clip of half a second and is shared by the tests.
 */
using System.Numerics;
using Desktop.Sound;
using Platform.Audio;
using Platform.Graphics;

namespace Desktop.Tests.Sound;

/// <summary>Listens to the mixer's own samples: no sound card is needed.</summary>
[Collection(WindowCollection.k_name)]
public sealed class WorldSoundTests : WorldTest
{
    private readonly Mixer m_mixer = new();
    private readonly WorldSound m_sound = new();
    private readonly AudioSource m_source;

    public WorldSoundTests()
    {
        World.CreateObject("Camera").Add<Camera>();
        m_source = World.CreateObject("Source").Add<AudioSource>(source => source.Clip = Tone(440, seconds: 0.5f));
    }

    [Fact]
    public void What_is_at_the_right_is_louder_there()
    {
        m_source.Transform.Position = new Vector3(2, 0, 0.2f);
        m_source.Play();
        (float left, float right) = Hear(0.3f);
        Assert.True(right > left * 1.5f, $"left {left}, right {right}");
    }

    [Fact]
    public void Far_things_are_quieter_and_flat_ones_are_not()
    {
        m_source.IsLooping = true;
        m_source.Transform.Position = new Vector3(0, 0, 1);
        m_source.Play();
        float near = Hear(0.2f).Left;
        m_source.Transform.Position = new Vector3(0, 0, 8);
        float far = Hear(0.2f).Left;
        // Eight times as far away must cost at least 60 % of the loudness, while the lower bound
        // makes sure that the source is still heard.
        Assert.InRange(far, 0.02f, near * 0.4f);

        m_source.SpatialBlend = 0;
        Assert.True(Hear(0.2f).Left > far * 2);
    }

    [Fact]
    public void It_ends_with_its_clip_and_starts_again()
    {
        m_source.Play();
        Assert.True(Hear(0.4f).Left > 0.01f);
        // 0.4 s and 0.3 s together outlast the clip's 0.5 s, so the source has stopped by itself.
        Hear(0.3f);
        Assert.False(m_source.IsPlaying);
        Assert.Equal(0, Hear(0.2f).Left, 0.001f);
        m_source.Play();
        Assert.True(Hear(0.2f).Left > 0.01f);
    }

    [Fact]
    public void A_stream_plays_without_gaps()
    {
        m_source.Stream = new EndlessTone();
        m_source.SpatialBlend = 0;
        m_source.Play();
        Hear(0.2f);
        for (int i = 0; i < 10; i++)
            Assert.True(Hear(0.05f).Left > 0.1f);
        // A busy machine may take so long for one frame.
        m_mixer.Render(new float[(int)(0.7f * Mixer.k_sampleRate) * 2]);
        // No Update comes between the long rendering and this one, so both live on what was queued
        // before: 0.8 s in all.
        var next = new float[Mixer.k_sampleRate / 10 * 2];
        m_mixer.Render(next);
        // A sine may touch zero, so the last sound need only lie within the final 100 values.
        Assert.True(Array.FindLastIndex(next, sample => sample != 0) > next.Length - 100);
    }

    /// <summary>A mixer gives back no piece of a stream that it would repeat, and the film waits for it.</summary>
    [Fact]
    public void A_stream_plays_on_in_a_voice_that_last_played_without_end()
    {
        m_source.IsLooping = true;
        m_source.Play();
        Hear(0.2f);
        m_source.Stop();
        Hear(0.1f);
        var tone = new EndlessTone();
        World.CreateObject("Film").Add<AudioSource>(film => film.Stream = tone).Play();
        Hear(1);
        Assert.True(tone.Count > tone.SampleRate / 2, $"{tone.Count} samples");
    }

    [Fact]
    public void Silent_things_leave_their_voices_to_others()
    {
        // Forty looping sources never end by themselves. If they held voices although their volume
        // is zero, there might be none left for m_source.
        for (int i = 0; i < 40; i++)
            World.CreateObject("Airplane").Add<AudioSource>(source => (source.Clip, source.IsLooping, source.Volume) = (Tone(100, 1), true, 0)).Play();
        Hear(0.1f);
        m_source.Transform.Position = new Vector3(0, 0, 1);
        m_source.Play();
        Assert.True(Hear(0.2f).Left > 0.1f);
    }

    /// <summary>The window rests beside a drone that hums in the air.</summary>
    [Fact]
    public void What_sounds_on_as_it_is_needs_no_frames()
    {
        m_source.Play();
        Hear(0.1f);
        Assert.True(m_sound.IsChanging);
        m_source.IsLooping = true;
        m_source.Play();
        Hear(0.1f);
        Assert.True(m_sound is { HasVoices: true, IsChanging: false });
        m_source.Pitch = 1.1f;
        // One Update by itself shows the new pitch as a change. Hear would add frames in which it
        // could settle, as the loop's start did above.
        m_sound.Update(World);
        Assert.True(m_sound.IsChanging);
    }

    /// <summary>A toy that is put back on the table would chirp on its way there.</summary>
    [Fact]
    public void What_is_put_elsewhere_keeps_its_pitch()
    {
        (m_source.IsLooping, m_source.DopplerLevel) = (true, 1);
        m_source.Transform.Position = new Vector3(0, 0, 3);
        m_source.Play();
        Hear(0.2f);
        m_source.Transform.Position = new Vector3(0, 0, 0.5f);
        var samples = new float[4800];
        // A single frame carries the source 2.5 units nearer. Taken as movement that would be 150
        // units a second, and DopplerLevel 1 would raise the pitch far above the tone's own.
        Step(frameTime: 1f / 60);
        m_sound.Update(World);
        m_mixer.Render(samples);
        int crossings = 0;
        for (int i = 2; i < samples.Length; i += 2)
            crossings += samples[i] > 0 != samples[i - 2] > 0 ? 1 : 0;
        // 4800 values are 2400 per channel, or 0.05 s at 48000 a second. 440 Hz makes 22 waves in
        // that time and crosses zero 44 times.
        Assert.InRange(crossings, 38, 50);
    }

    public override void Dispose()
    {
        base.Dispose();
        m_mixer.Dispose();
    }

    /// <summary>Mean loudness while so much time passes.</summary>
    private (float Left, float Right) Hear(float seconds)
    {
        const int rate = 60;
        double left = 0, right = 0;
        int frames = (int)(seconds * rate);
        var samples = new float[Mixer.k_sampleRate / rate * 2];
        for (int frame = 0; frame < frames; frame++)
        {
            Step(frameTime: 1f / rate);
            m_sound.Update(World);
            m_mixer.HasVoices = m_sound.HasVoices;
            m_mixer.Render(samples);
            for (int i = 0; i < samples.Length; i += 2)
            {
                left += samples[i] * samples[i];
                right += samples[i + 1] * samples[i + 1];
            }
        }
        // Samples per channel over all frames, for the root of the mean square. Less than one
        // frame of time would make this zero and the result not a number.
        int count = samples.Length / 2 * frames;
        return ((float)Math.Sqrt(left / count), (float)Math.Sqrt(right / count));
    }

    private static AudioClip Tone(float pitch, float seconds)
    {
        var samples = new float[(int)(seconds * 48000)];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = MathF.Sin(2 * MathF.PI * pitch * i / 48000);
        return new AudioClip("Tone", samples);
    }

    /// <summary>
    /// Fills each request completely and so never reports an end. The position runs on from one
    /// Read to the next, which keeps the wave unbroken and tells a test how much was taken.
    /// </summary>
    private sealed class EndlessTone : I_AudioStream
    {
        private int m_at;
        internal int Count => m_at;
        public int SampleRate => 44100;

        public int Read(Span<float> samples)
        {
            foreach (ref float sample in samples)
                sample = MathF.Sin(m_at++ * 0.06f);
            return samples.Length;
        }
    }
}
