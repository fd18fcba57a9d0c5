using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Physics;

public sealed class FlightTests : RoomTest
{
    /// <summary>Far above the room, whose walls are too near for long flights.</summary>
    private static readonly Vector3 s_sky = new(0, 100, 0);

    [Fact]
    public void The_biplane_flies_by_itself()
    {
        (AirplaneController plane, RigidBody body) = TakeOff();
        float height = body.Position.Y;
        Run(20);
        Assert.InRange(body.Position.Y, height - 0.5f, height + 2);
        Assert.InRange(body.Velocity.Length(), 0.8f, 1.2f);
        Assert.True(plane.Transform.Up.Y > 0.97f);
    }

    [Fact]
    public void The_right_stick_banks_it_and_raises_its_nose()
    {
        (AirplaneController plane, _) = TakeOff();
        Pad.RightStick = new Vector2(1, 0);
        Run(0.4f);
        Assert.True(plane.Transform.Right.Y < -0.15f);
        Pad.RightStick = new Vector2(-1, 0);
        Run(0.4f);
        Pad.RightStick = default;
        Run(3);

        float nose = plane.Transform.Forward.Y;
        Pad.RightStick = new Vector2(0, -1);
        Run(0.4f);
        Assert.True(plane.Transform.Forward.Y > nose + 0.15f);
    }

    [Fact]
    public void It_climbs_with_more_power_and_glides_down_without_its_engine()
    {
        (AirplaneController plane, RigidBody body) = TakeOff();
        float height = body.Position.Y;
        Pad.LeftStick = new Vector2(0, 1);
        Run(4);
        Assert.True(body.Position.Y > height + 0.2f);

        Pad.LeftStick = default;
        Pad.Buttons = GamepadButtons.B;
        Run(0.1f);
        Pad.Buttons = GamepadButtons.None;
        Assert.False(plane.SceneObject.GetBelow<Engine>()!.IsRunning);
        Run(2);
        height = body.Position.Y;
        Run(4);
        Assert.InRange(height - body.Position.Y, 0.2f, 3);
    }

    /// <summary>Thrown by hand, without a pilot.</summary>
    [Theory]
    [InlineData(ToysItems.Glider, 8)]
    [InlineData(ToysItems.Biplane, 4)]
    [InlineData(ToysItems.Harrier, 3)]
    public void Thrown_airplanes_glide(ToysItems toy, float leastWay)
    {
        World world = Start();
        RigidBody body = SpawnToy<RigidBody>(world, toy, s_sky);
        Run(0.1f);
        body.Velocity = new Vector3(0, 0, 1.6f);
        for (int i = 0; i < 3000 && body.Position.Y > s_sky.Y - 1.5f; i++)
            Step();
        Assert.True(body.Position.Z > leastWay, $"{body.Position}");
        Assert.True(body.Transform.Up.Y > 0.9f);
    }

    [Theory]
    [InlineData(ToysItems.Glider)]
    [InlineData(ToysItems.Biplane)]
    public void What_loses_its_ground_falls_straight_down(ToysItems toy)
    {
        World world = Start();
        RigidBody body = SpawnToy<RigidBody>(world, toy, new Vector3(0, 0.5f, 0));
        SceneObject crate = world.CreateObject("Crate");
        crate.Layer = Layers.StaticObj;
        crate.Transform.Position = body.Position - Vector3.UnitY * 0.3f;
        crate.Add<BoxCollider>(static box => box.Size = new Vector3(0.4f));
        Run(2);
        Vector3 before = body.Position;
        Assert.True(body.IsSleeping && before.Y > crate.Transform.Position.Y + 0.2f, $"{before}");
        crate.Destroy();
        Run(2);
        Assert.InRange(body.Position.Y, 0, 0.2f);
        Assert.InRange(Vector3.Distance(before, body.Position with { Y = before.Y }), 0, 0.1f);
    }

    [Fact]
    public void It_takes_off_from_the_floor()
    {
        World world = Start();
        AirplaneController plane = BoardBiplane(world, new Vector3(0, 0.08f, -2.4f));
        world.Xr.Rig.Gamepad.LeftStick = new Vector2(0, 1);
        float highest = 0;
        for (int i = 0; i < 300; i++)
        {
            Step();
            highest = MathF.Max(highest, plane.Transform.Position.Y);
        }
        Assert.True(highest > 0.3f, $"{highest}");
    }

    /// <summary>From the table towards the wall, and with its nose at one.</summary>
    [Theory]
    [InlineData(ToysItems.Biplane, 0, 0.98f, 1.1f)]
    [InlineData(ToysItems.F18, 0, 0.98f, 1.1f)]
    [InlineData(ToysItems.Cessna, -1.9f, 0.06f, 3.78f)]
    public void With_nothing_but_gas_it_flies_about_the_room(ToysItems kind, float x, float y, float z)
    {
        World world = Start();
        var plane = SpawnToy<AirplaneController>(world, kind, new Vector3(x, y, z));
        Run(0.5f);
        Board(world, plane);
        world.Xr.Rig.Gamepad.LeftStick = Vector2.UnitY;
        Run(5);
        for (int i = 0; i < 30; i++)
        {
            Vector3 place = plane.Transform.Position;
            Run(1);
            Assert.True(Vector3.Distance(place, plane.Transform.Position) > 0.2f, $"after {i} s at {place}");
        }
        Assert.True(plane.Transform.Position.Y > 1);
    }

    [Fact]
    public void A_latecomer_finds_engine_smoke_and_wheels_as_the_pilot_left_them()
    {
        World world = StartOnline();
        var plane = SpawnToy<AirplaneController>(world, ToysItems.F18, s_sky);
        Run(0.1f);
        Board(world, plane);
        Run(0.5f);
        world.Xr.Rig.Gamepad.Buttons = GamepadButtons.B | GamepadButtons.X | GamepadButtons.Y;
        Run(0.1f);
        world.Xr.Rig.Gamepad.Buttons = GamepadButtons.None;
        AirplaneController copy = SeenBy(StartOnline(), plane)!;
        Run(2.5f);
        Assert.True(copy.Get<InputSocket>()!.IsConnected());
        Assert.False(copy.SceneObject.GetBelow<Engine>()!.IsRunning);
        Assert.True(copy.m_smokeOn);
        Assert.Equal(1, copy.m_gearInput);
    }

    [Fact]
    public void A_jump_jet_stays_where_it_hovers_and_sinks_softly()
    {
        World world = Start();
        var plane = SpawnToy<AirplaneController>(world, ToysItems.Harrier, HomeRoom.TableTop + new Vector3(0, 0.06f, 0));
        Run(0.5f);
        Board(world, plane);
        Run(0.2f);
        Pad.LeftStick = Vector2.UnitY;
        Run(0.8f);
        Pad.LeftStick = default;
        Run(0.5f);
        float height = plane.Transform.Position.Y;
        Assert.True(height > HomeRoom.TableTop.Y + 0.3f);
        Run(5);
        Assert.Equal(height, plane.Transform.Position.Y, 0.05f);
        Pad.LeftStick = -Vector2.UnitY;
        Run(0.2f);
        Assert.InRange(plane.Get<RigidBody>()!.Velocity.Y, -1.2f, -0.2f);
    }

    [Fact]
    public void Against_the_wind_it_covers_less_ground()
    {
        (_, RigidBody body) = TakeOff();
        float calm = MetresIn(4);
        In(World, () => WindManager.Instance.WindReport(new Vector3(0, 0, -0.5f), 0, 0));
        Run(3);
        Assert.Equal(calm - 4 * 0.5f, MetresIn(4), 0.3f);

        float MetresIn(float seconds)
        {
            float start = body.Position.Z;
            Run(seconds);
            return body.Position.Z - start;
        }
    }

    private SimulatedGamepad Pad => World.Xr.Rig.Gamepad;

    private (AirplaneController, RigidBody) TakeOff()
    {
        AirplaneController plane = BoardBiplane(Start(), s_sky);
        var body = plane.Get<RigidBody>()!;
        body.Velocity = new Vector3(0, 0, 1.3f);
        Run(3);
        return (plane, body);
    }

    [Theory]
    [InlineData(0.02f)]
    [InlineData(0.1f)]
    public void Air_only_slows_tiny_airplanes_that_tumble(float scale)
    {
        var plane = SpawnToy<RigidBody>(Start(), ToysItems.Glider, s_sky);
        In(World, () => plane.Get<Interactible>()!.LocalScaleTo(scale));
        Run(0.1f);
        (plane.Velocity, plane.AngularVelocity) = (new Vector3(3, 4, 5), new Vector3(5, 2, 4));
        for (int i = 0; i < 40; i++)
        {
            float speed = plane.Velocity.Length();
            Step();
            Assert.True(plane.Velocity.Length() < speed + 1);
        }
        Assert.False(Log.Has("broken number"));
    }

    private AirplaneController BoardBiplane(World world, Vector3 place)
    {
        AirplaneController plane = SpawnToy<AirplaneController>(world, ToysItems.Biplane, place);
        Run(0.1f);
        Board(world, plane);
        Run(0.2f);
        Assert.True(plane.Get<InputSocket>()!.IsConnected());
        return plane;
    }
}
