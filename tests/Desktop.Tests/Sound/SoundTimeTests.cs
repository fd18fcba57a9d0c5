using Desktop.Sound;
using Platform.Audio;
using Platform.Graphics;

namespace Desktop.Tests.Sound;

/// <summary>Speakers on an output that takes sound as a server does, in a time that the test makes.</summary>
[Collection(WindowCollection.k_name)]
public sealed class SoundTimeTests : WorldTest
{
    private const int k_clickLength = 1920;

    private readonly SlowClock m_clock = new();
    private readonly Output m_output;
    private readonly Mixer m_mixer;
    private readonly WorldSound m_sound;
    private readonly AudioSource m_click;
    private long m_mixed;

    public SoundTimeTests()
    {
        m_output = new Output(m_clock);
        m_mixer = new Mixer(m_clock);
        m_sound = new WorldSound();
        m_mixer.Mixed += samples => Interlocked.Add(ref m_mixed, samples.Length / 2);
        World.CreateObject("Camera").Add<Camera>();
        m_click = World.CreateObject("Click").Add<AudioSource>();
        m_click.Clip = new AudioClip("Click", [.. Enumerable.Repeat(0.5f, k_clickLength * 2)], channels: 2);
        m_click.SpatialBlend = 0;
    }

    /// <summary>After a rest frames are long, and then several come at once: sooner than any thread wakes.</summary>
    [Fact]
    public void Each_sound_after_a_silence_is_whole_and_no_time_is_mixed_twice()
    {
        using var speakers = new Speakers(m_mixer, () => m_output);
        for (int click = 0; click <= 50; click++)
        {
            while (speakers.Output != Speakers.OutputState.Resting)
                Advance(speakers, 1 / 72f);
            for (int frame = 0; frame < 6; frame++)
                Advance(speakers, 1 / 12f);
            // The filters for ears let each ring a little longer.
            Assert.InRange(m_output.Heard, k_clickLength * click, (k_clickLength + 200) * click);
            Assert.InRange(m_mixed - m_clock.Seconds * Mixer.k_sampleRate, -Mixer.k_sampleRate / 100, Mixer.k_sampleRate / 100);
            m_click.Play();
            for (int frame = 0; frame < 4; frame++)
                Advance(speakers, 1 / 72f, waits: false);
        }
    }

    public override void Dispose()
    {
        base.Dispose();
        m_mixer.Dispose();
    }

    /// <param name="waits">Until the output has all that it takes.</param>
    private void Advance(Speakers speakers, float seconds, bool waits = true)
    {
        m_clock.Advance(seconds);
        Step(frameTime: seconds);
        speakers.Update(m_sound, World);
        if (waits)
            Assert.True(SpinWait.SpinUntil(() => m_output.IsFull || speakers.Output == Speakers.OutputState.Resting, TimeSpan.FromSeconds(20)));
    }

    private sealed class SlowClock : TimeProvider
    {
        private long m_ticks;

        internal double Seconds => (double)GetTimestamp() / TimestampFrequency;

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Interlocked.Read(ref m_ticks);

        internal void Advance(double seconds) => Interlocked.Add(ref m_ticks, (long)(seconds * TimeSpan.TicksPerSecond));
    }

    /// <summary>Has a tenth of a second waiting, and runs dry in silence.</summary>
    private sealed class Output(SlowClock clock) : I_Output
    {
        private double m_end;

        /// <summary>Samples of each ear that weren't silent.</summary>
        internal int Heard { get; private set; }

        internal bool IsFull => Volatile.Read(ref m_end) > clock.Seconds + (double)Speakers.k_ahead / Mixer.k_sampleRate;

        public bool Play(ReadOnlySpan<float> samples)
        {
            for (int i = 0; i < samples.Length; i += 2)
                Heard += samples[i] != 0 ? 1 : 0;
            Volatile.Write(ref m_end, Math.Max(m_end, clock.Seconds) + samples.Length / 2.0 / Mixer.k_sampleRate);
            SpinWait.SpinUntil(() => !IsFull, TimeSpan.FromSeconds(20));
            return true;
        }

        public void Dispose()
        {
        }
    }
}
