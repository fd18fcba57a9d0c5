/*
 * Plays short test films and measures when their pictures and sounds arrive. The constructor opens
 * a film and starts it; a test then jumps, pauses or opens another, and Watch lets time pass while
 * it notes the beginnings of flashes and beeps. Each of its frames steps the world, updates the
 * sound and renders the mixer, in this order, so both lists share one clock that starts at zero
 * with the call. A failure reported by the player fails the test.
 */
using Desktop.Graphics;
using Desktop.Sound;
using Desktop.Window;
using Platform.Audio;
using Platform.Graphics;
using Platform.Maths;
using Platform.Video;

namespace Desktop.Tests.Video;

/// <summary>Films as they are seen and heard: the texture's picture beside the mixer's own samples.</summary>
[Collection(WindowCollection.k_name)]
public sealed class FilmTests : WorldTest
{
    private const int k_rate = 60;
    private const float k_frame = 1f / k_rate;

    private readonly Mixer m_mixer = new();
    private readonly WorldSound m_sound = new();
    private readonly VideoPlayer m_player;

    public FilmTests()
    {
        World.CreateObject("Camera").Add<Camera>();
        // Without spatial blend the loudness doesn't depend on the place of the source, which
        // Watch needs for its fixed threshold.
        AudioSource output = World.CreateObject("Sound").Add<AudioSource>(source => source.SpatialBlend = 0);
        m_player = World.CreateObject("Film").Add<VideoPlayer>(player => player.Output = output);
        m_player.Failed.Add(reason => Assert.Fail(reason));
        m_player.Open(TestFilm.Beeps);
        m_player.Play();
        Watch(0.1f);
    }

    [Fact]
    public void Beeps_come_with_their_flashes_wherever_one_jumps()
    {
        // The places lie before and behind each other, so the player has to jump both ways. Beeps
        // are a second apart, and 1.3 s leaves room for one to begin after a jump.
        foreach (double place in (double[])[0, 3.7, 1.42, 4.6, 0.61, 2.2, 3.33, 0.05, 4.4, 1.9])
        {
            m_player.Time = place;
            (List<double> flashes, List<double> beeps) = Watch(1.3f);
            Assert.NotEmpty(flashes);
            // The last pair is compared because the first flash may have been lit already when
            // watching began. 0.04 s is a little more than two frames.
            Assert.InRange(beeps[^1] - flashes[^1], -0.04, 0.04);
        }
    }

    [Fact]
    public void Its_rounds_follow_each_other_without_a_gap()
    {
        int rounds = 0;
        m_player.IsLooping = true;
        m_player.Finished.Add(() => rounds++);
        // From 4.5 on, 7.6 s lead past two ends, and Finished comes at each although the film
        // loops. The beeps on both sides of an end must be as far apart as any others.
        m_player.Time = 4.5;
        (List<double> flashes, List<double> beeps) = Watch(7.6f);
        Assert.Equal(2, rounds);
        Assert.Equal(8, beeps.Count);
        for (int i = 1; i < beeps.Count; i++)
            Assert.InRange(beeps[i] - beeps[i - 1], 0.96, 1.04);
        for (int i = 0; i < beeps.Count; i++)
            Assert.InRange(beeps[i] - flashes[i], -0.04, 0.04);
    }

    [Fact]
    public void It_waits_while_it_is_paused_and_ends_once()
    {
        int ends = 0;
        m_player.Finished.Add(() => ends++);
        m_player.Time = 3.5;
        Watch(0.3f);
        m_player.Pause();
        double place = m_player.Time;
        // 1.5 s would hold at least one beep if the sound went on.
        Assert.Empty(Watch(1.5f).Beeps);
        Assert.Equal(place, m_player.Time);
        m_player.Play();
        (List<double> flashes, List<double> beeps) = Watch(3.5f);
        Assert.InRange(beeps[0] - flashes[0], -0.04, 0.04);
        Assert.Equal((2, 1, false), (beeps.Count, ends, m_player.IsPlaying));
        // Playing after the end begins at the start: 0.2 s later the time is near 0.2 and not near
        // the length.
        m_player.Play();
        Watch(0.2f);
        Assert.InRange(m_player.Time, 0.1, 0.3);
    }

    [Fact]
    public void It_ends_with_its_last_picture_though_its_sound_has_ended_before()
    {
        m_player.Open(TestFilm.ShortSound);
        // Opening another film while one plays goes on playing, so no call of Play is needed here.
        Watch(2.5f);
        Assert.True(m_player.IsPlaying);
        Assert.InRange(m_player.Time, 2.1, 2.6);
        Watch(1.5f);
        Assert.False(m_player.IsPlaying);
        Assert.Equal(m_player.Length, m_player.Time, 0.01);
    }

    [Fact]
    public void A_silent_one_ends_when_it_no_longer_begins_again_and_can_be_played_anew()
    {
        m_player.IsLooping = true;
        m_player.Open(TestFilm.Wide);
        Watch(5);
        Assert.True(m_player.IsPlaying);
        Assert.Equal((2 * TestFilm.k_width, TestFilm.k_height), (m_player.Width, m_player.Height));
        // The round that is under way is played to its end and no other follows, so 2.2 s are
        // enough for it to stop.
        m_player.IsLooping = false;
        Watch(2.2f);
        Assert.False(m_player.IsPlaying);
        m_player.Play();
        Watch(0.5f);
        Assert.InRange(m_player.Time, 0.2, 0.6);
    }

    [Fact]
    public void It_goes_on_while_nobody_listens()
    {
        double place = m_player.Time;
        // Neither the sound is updated nor the mixer rendered, so the film's time can follow only
        // the world's: 60 frames make one second, give or take 0.1.
        for (int frame = 0; frame < k_rate; frame++)
            Step(frameTime: k_frame);
        Assert.InRange(m_player.Time - place, 0.9, 1.1);
    }

    [Fact]
    public void What_was_filmed_for_bright_screens_isnt_pale()
    {
        m_player.Open(TestFilm.Bright);
        Watch(0.5f);
        AssertColour([255, 255, 255], m_player.Texture!.Pixels, 0);
    }

    [Fact]
    public void The_screen_and_whoever_reads_its_pixels_see_the_same_colours()
    {
        Watch(0.5f);
        Texture film = m_player.Texture!;
        AssertColour([200, 0, 0], film.Pixels, 8 + 18 * film.Width);
        AssertColour([0, 0, 200], film.Pixels, 56 + 18 * film.Width);

        World.CreateObject("Screen").Add<MeshRenderer>(renderer =>
            (renderer.Mesh, renderer.Material) = (Primitives.Picture, new Material(Shading.Unlit, Colour.White) { Texture = film })).Transform.Position = new(0, 0, 1);
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 160, Height = 90 });
        // Here the film is drawn through a material, while the checks above read the texture's own
        // pixels. Both ways must give the same red and blue, left and right of the middle.
        byte[] seen = view.Read(World);
        AssertColour([200, 0, 0], seen, 60 + 45 * 160);
        AssertColour([0, 0, 200], seen, 100 + 45 * 160);
    }

    public override void Dispose()
    {
        base.Dispose();
        m_mixer.Dispose();
    }

    /// <summary>
    /// The point counts whole pixels of four bytes from the top left. Opacity isn't compared, and
    /// 12 steps either way allow for what video coding loses.
    /// </summary>
    private static void AssertColour(byte[] expected, byte[] pixels, int point)
    {
        for (int i = 0; i < 3; i++)
            Assert.InRange(pixels[point * 4 + i], expected[i] - 12, expected[i] + 12);
    }

    /// <summary>When flashes and beeps begin, in seconds from now.</summary>
    private (List<double> Flashes, List<double> Beeps) Watch(float seconds)
    {
        List<double> flashes = [], beeps = [];
        bool isBright = false;
        int quiet = 0;
        var samples = new float[Mixer.k_sampleRate / k_rate * 2];
        for (int frame = 0; frame < seconds * k_rate; frame++)
        {
            Step(frameTime: k_frame);
            m_sound.Update(World);
            m_mixer.Render(samples);
            bool wasBright = isBright;
            // Looks at one byte, in row 9 and column 4. Only the change from dark to bright
            // counts, so a long flash is noted once, and one that is lit at the start is noted at
            // zero.
            isBright = m_player.Texture?.Planes is { } planes && planes[TestFilm.k_width * 9 + 4] > 200;
            if (isBright && !wasBright)
                flashes.Add(frame * k_frame);
            for (int i = 0; i < samples.Length; i += 2, quiet++)
                if (Math.Abs(samples[i]) > 0.1f)
                {
                    // A wave passes through zero all the time, so a beep begins only after a tenth
                    // of a second without a loud sample. As the count starts at zero, a beep
                    // within the first tenth isn't noted.
                    if (quiet > Mixer.k_sampleRate / 10)
                        beeps.Add(frame * k_frame + i / 2.0 / Mixer.k_sampleRate);
                    quiet = 0;
                }
        }
        return (flashes, beeps);
    }
}
