using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Audio;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

/// <summary>Whatever somebody did with a toy, soon after it has come down nothing of it moves, burns, sounds or is drawn anew, for no one.</summary>
public sealed class ToyRestTests : RoomTest
{
    private const float k_longestFlight = 20, k_timeToRest = 5;

    private static readonly (string Name, Action<ToyRestTests> Do)[] s_deeds =
    [
        ("driven", test => test.Hold(Key.W, 0.7f)),
        ("jumped", test => test.Hold(Key.W, 0.3f, Key.Space)),
        ("flown", test =>
        {
            test.Hold(Key.Space, 0.05f);
            test.Run(0.1f);
            test.Hold(Key.Space, 0.05f);
            test.Hold(Key.W, 0.7f, Key.E);
        }),
        ("boosted, or smoking", test => test.Hold(Key.W, 0.7f, Key.LeftShift)),
        ("thrown on its roof", test =>
        {
            test.m_toy.Transform.SetPose(test.m_toy.Transform.Position + Vector3.UnitY * 0.2f, Rotation.FromEuler(0, 0, 180));
            test.Run(0.2f);
        }),
    ];

    private static readonly (string Name, Action<ToyRestTests> Do)[] s_ways =
    [
        ("on the ground", test => test.Run(3)),
        ("in the air", test => { }),
        ("put back", test => test.Hold(Key.R, 0.05f)),
    ];

    private NetworkObject m_toy = null!;
    private Desk m_desk = null!;

    [Theory]
    [MemberData(nameof(EveryToyTests.Toys), MemberType = typeof(EveryToyTests))]
    public void However_it_was_used_and_left_it_rests_for_everybody(ToysItems kind)
    {
        World driver = StartOnline(), friend = StartOnline();
        m_desk = new Desk(driver);
        m_toy = SpawnToy<NetworkObject>(driver, kind, HomeRoom.TableTop + new Vector3(-0.5f, 0.06f, 0.25f), Rotation.FromEuler(0, 90, 0));
        Run(1);
        NetworkObject copy = SeenBy(friend, m_toy)!;
        var faults = new List<string>();
        foreach ((string deed, Action<ToyRestTests> use) in s_deeds)
            foreach ((string way, Action<ToyRestTests> leave) in s_ways)
            {
                Assert.True(In(driver, () => BackOnTable.Put(m_toy.SceneObject)));
                Board(driver, m_toy);
                Run(0.5f);
                use(this);
                leave(this);
                Hold(Key.Escape, 0.05f);
                Assert.False(m_toy.Get<InputSocket>()!.IsConnected());
                int slow = 0;
                WaitUntil(k_longestFlight, () => (slow = m_toy.Get<RigidBody>()!.Velocity.Length() < 0.05f ? slow + 1 : 0) > 5);
                string unrest = "";
                WaitUntil(k_timeToRest, () => (unrest = $"{FindUnrest(m_toy)} {FindUnrest(copy)}") == " ");
                if (unrest != " ")
                    faults.Add($"{deed}, left {way}: {unrest}");
            }
        Assert.True(faults.Count == 0, $"{kind}\n{string.Join('\n', faults)}");
    }

    /// <summary>Else the window would draw it for ever.</summary>
    [Fact]
    public void A_drone_that_nobody_flies_looks_the_same_all_the_time()
    {
        World world = Start();
        DroneToy drone = SpawnToy<DroneToy>(world, ToysItems.Drone, new Vector3(0, 1.5f, 1));
        Run(0.5f);
        Board(world, drone);
        Run(2);
        Drive(world, "ride off");
        Run(4);
        Assert.True(drone.Get<DroneController>()!.IsOn);
        string[] looks = DescribeLooks(drone);
        for (int i = 0; i < 10; i++)
        {
            Run(0.2f);
            Assert.Equal(looks, DescribeLooks(drone));
        }
    }

    /// <summary>Just above the table, where it hovers.</summary>
    [Fact]
    public void A_drone_is_loaded_where_it_stood()
    {
        World world = Start();
        SpawnToy<DroneToy>(world, ToysItems.Drone, HomeRoom.TableTop + new Vector3(0, 0.02f, 0));
        Run(4);
        float height = world.Find<DroneToy>()!.Transform.Position.Y;
        for (int i = 0; i < 3; i++)
        {
            Drive(world, "save drone\nclear\nload drone");
            Run(2);
            Assert.Equal(height, world.Find<DroneToy>()!.Transform.Position.Y, 0.0005f);
        }
    }

    /// <summary>What of it isn't at rest; nothing if all is.</summary>
    private string FindUnrest(NetworkObject toy)
    {
        bool smokes = toy is AirplaneController { m_smokeOn: true }, hovers = toy is DroneToy && toy.Get<DroneController>()!.IsOn;
        var unrest = new List<string>();
        if (toy.Get<RigidBody>() is { IsSleeping: false, IsKinematic: false } body)
            unrest.Add($"awake at {body.Position}, {body.Velocity}, {body.AngularVelocity}");
        if (toy.SceneObject.GetAllBelow<ParticleSystem>().Any(flame => flame.IsPlaying))
            unrest.Add("burns");
        if (toy.SceneObject.GetAllBelow<Engine>().Any(engine => engine.IsRunning))
            unrest.Add("engine runs");
        if (!hovers)
            unrest.AddRange(toy.SceneObject.GetAllBelow<AudioSource>().Where(sound => sound is { IsPlaying: true, Volume: > 0.001f }).Select(sound =>
                $"{sound.Clip?.Name} sounds"));
        if (smokes || unrest.Count > 0)
            return string.Join(", ", unrest);
        string[] looks = DescribeLooks(toy);
        Run(0.1f);
        return string.Join(", ", DescribeLooks(toy).Except(looks));
    }

    private static string[] DescribeLooks(NetworkObject toy) =>
    [
        .. toy.SceneObject.GetAllBelow<MeshRenderer>().Where(part => part.IsEnabled).Select(part =>
            $"{part.SceneObject.Name} {part.Mesh?.Version} {part.Transform.ToWorld}"),
        .. toy.World.FindAll<SmokeTrail>().Select(_ => $"smoke at {toy.World.Clock.Time}"),
    ];

    private void WaitUntil(float seconds, Func<bool> isSo)
    {
        for (float time = 0; time < seconds && !isSo(); time += 0.1f)
            Run(0.1f);
    }

    private void Hold(Key key, float seconds, Key also = Key.None)
    {
        Key[] keys = also == Key.None ? [key] : [key, also];
        Array.ForEach(keys, pressed => m_desk.Press(pressed));
        Run(seconds);
        Array.ForEach(keys, m_desk.Release);
        Run(0.05f);
    }
}
