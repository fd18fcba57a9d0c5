using Platform.Audio;

namespace Brelun.Tests.Core;

public sealed class DeviceManagerTests : WorldTest
{
    /// <summary>Asks before the device manager's own hook has run.</summary>
    private sealed class EarlyCaller : Component
    {
        protected override void OnCreated() => Assert.Equal("MOTD", DeviceManager.Instance.GetDeviceConfiguration().motdKey);
    }

    [Fact]
    public void The_first_question_selects_the_device_and_makes_one_camera()
    {
        using World.Visit visit = World.Enter();
        SceneObject early = World.CreateObject("Early");
        early.SetActive(false);
        early.Add<EarlyCaller>();
        int cameras = 0;
        TestDevice.Add(World, camera: new Template("Camera", _ => cameras++));
        early.SetActive(true);
        Assert.Equal(1, cameras);
    }

    [Fact]
    public void A_missing_record_says_so()
    {
        using World.Visit visit = World.Enter();
        Log.Expect("There is no device record 0");
        var devices = World.CreateObject("Device").Add<DeviceManager>();
        Assert.Throws<InvalidOperationException>(devices.GetDeviceConfiguration);
    }

    [Fact]
    public void A_forced_opaque_display_can_be_taken_back()
    {
        using World.Visit visit = World.Enter();
        DeviceManager devices = TestDevice.Add(World);
        devices.ForceVRMode(true);
        Assert.False(devices.IsSeeThroughDisplay());
        devices.ForceVRMode(false);
        Assert.True(devices.IsSeeThroughDisplay());
    }

    [Fact]
    public void A_sound_source_hangs_at_its_parent_with_the_clip_it_is_given()
    {
        using World.Visit visit = World.Enter();
        DeviceManager devices = TestDevice.Add(World);
        SceneObject engine = World.CreateObject("Engine");
        engine.Transform.Position = new System.Numerics.Vector3(1, 2, 3);

        AudioSource source = devices.BuildAudioSourceFor(engine.Transform, new AudioClip("hum", [0, 0]), loop: true, dopplerLevel: 0.5f);

        Assert.Equal(("hum", engine, true, 0.5f), (source.SceneObject.Name, source.SceneObject.Parent, source.IsLooping, source.DopplerLevel));
        Assert.Equal(engine.Transform.Position, source.Transform.Position);
    }
}
