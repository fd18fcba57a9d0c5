using Brelun.Physics;
using Platform.Audio;

namespace Brelun.Tests.Physics;

public sealed class ToySoundTests : RoomTest
{
    /// <summary>Laptops play little below 200 Hz.</summary>
    [Fact]
    public void Small_speakers_play_much_of_a_propeller()
    {
        foreach (AudioClip clip in (AudioClip[])[ToySounds.SmallPropeller, ToySounds.Propeller, ToySounds.BigPropeller, ToySounds.Growl])
            Assert.True(PartAbove(200, clip) > 0.35f, $"{clip.Name}: {PartAbove(200, clip)}");
    }

    [Fact]
    public void Loops_are_equally_loud_and_begin_between_two_waves()
    {
        foreach (AudioClip clip in (AudioClip[])[ToySounds.Jet, ToySounds.Propeller, ToySounds.Thruster, ToySounds.Wind, ToySounds.Growl, ToySounds.Bleeps])
        {
            float[] samples = clip.Samples;
            float steepest = samples.Zip(samples.Skip(1), (a, b) => MathF.Abs(b - a)).Max();
            Assert.InRange(MathF.Abs(samples[0]), 0, steepest);
            Assert.InRange(MathF.Abs(samples[0] - samples[^1]), 0, steepest);
            Assert.InRange(MathF.Sqrt(samples.Average(sample => sample * sample)), 0.07f, 0.15f);
        }
    }

    [Fact]
    public void A_drone_that_hovers_by_itself_is_quiet_but_heard()
    {
        World world = Start();
        DroneToy drone = SpawnToy<DroneToy>(world, ToysItems.Drone, new Vector3(0, 1.5f, 1));
        Run(4);
        AudioSource sound = In(world, () => drone.SceneObject.GetAllBelow<AudioSource>().Find(source => source.Clip == ToySounds.Thruster)!);
        Assert.True(sound.IsPlaying);
        Assert.InRange(sound.Volume, 0.2f, 0.3f);
    }

    /// <summary>Of its power, roughly: what is left when a slow follower is taken away.</summary>
    private static float PartAbove(int pitch, AudioClip clip)
    {
        float follow = 1 - MathF.Exp(-MathF.Tau * pitch / clip.SampleRate), low = 0, above = 0, all = 0;
        foreach (float sample in clip.Samples)
        {
            low += (sample - low) * follow;
            above += (sample - low) * (sample - low);
            all += sample * sample;
        }
        return above / all;
    }
}
