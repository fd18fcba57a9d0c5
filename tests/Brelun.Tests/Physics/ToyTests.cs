using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Audio;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;
using Platform.Xr;

namespace Brelun.Tests.Physics;

public sealed class ToyTests : RoomTest
{
    private static readonly Quaternion s_alongTable = Rotation.FromEuler(0, 90, 0);

    /// <summary>What never rests costs every frame, and a message of each of its motions.</summary>
    [Fact]
    public void Every_toy_that_nobody_plays_with_falls_asleep()
    {
        World world = Start();
        RigidBody[] toys = [.. EveryToyTests.All.Select((toy, i) =>
            SpawnToy<RigidBody>(world, toy, new Vector3(i % 6 * 0.8f - 2, 0.3f, -2 - i / 6 * 0.6f)))];
        Run(15);
        Assert.All(toys, toy => Assert.True(toy.IsSleeping, $"{toy} {toy.Velocity} {toy.AngularVelocity} {toy.Position}"));
    }

    [Fact]
    public void Something_new_stands_on_the_table_and_not_in_it()
    {
        World world = Start();
        SceneObject biplane = In(world, () =>
        {
            // The origin of what flies is its middle.
            SceneObject item = ItemManager.Instance.Spawn((int)ToysItems.Biplane, ItemType.Toys, HomeRoom.TableTop + new Vector3(0, 0.01f, 0), Quaternion.Identity, 0)!;
            GameUtils.HandleNewItemSpawnLogic(item);
            return item;
        });
        Assert.Equal(HomeRoom.TableTop.Y, biplane.ColliderWorldBounds()!.Value.Min.Y, 0.002f);
    }

    [Fact]
    public void The_flying_car_drives_steers_and_goes_back()
    {
        World world = Start();
        FlyingCarController car = Put(world);
        Vector3 start = car.Transform.Position;
        Run(1);
        Assert.Equal(start.Y, car.Transform.Position.Y, 0.004f);
        Assert.True(Vector3.Distance(start, car.Transform.Position) < 0.005f);

        SimulatedGamepad pad = TakeControls(world, car);
        pad.RightTrigger = 1;
        Run(0.6f);
        Assert.InRange(car.Transform.Position.X - start.X, 0.1f, 0.6f);
        Assert.Equal(start.Z, car.Transform.Position.Z, 0.02f);
        pad.LeftStick = new Vector2(1, 0);
        Run(0.3f);
        Assert.True(Vector3.Dot(car.Transform.Forward, -Vector3.UnitZ) > 0.1f, "to the right");

        (pad.RightTrigger, pad.LeftTrigger, pad.LeftStick) = (0, 1, default);
        Run(1.2f);
        Assert.True(Vector3.Dot(car.Get<RigidBody>()!.Velocity, car.Transform.Forward) < -0.05f, "backwards");
        pad.LeftTrigger = 0;
        Run(1.5f);
        Assert.True(car.Get<RigidBody>()!.Velocity.Length() < 0.05f);
    }

    [Theory]
    [InlineData(ToysItems.FlyingCar)]
    [InlineData(ToysItems.PickupTruck)]
    [InlineData(ToysItems.SoccerCar)]
    public void Who_drives_off_the_table_drives_on_below(ToysItems kind)
    {
        World world = Start();
        CarToy car = Put<CarToy>(world, kind);
        Run(0.5f);
        SimulatedGamepad pad = TakeControls(world, car);
        pad.RightTrigger = 1;
        for (int i = 0; i < 400 && car.Transform.Position.Y > 0.3f; i++)
            Step();
        pad.RightTrigger = 0;
        Run(1.5f);
        Assert.True(car.Transform.Position.Y < 0.1f);
        Assert.True(car.Transform.Up.Y > 0.95f, $"{car.Transform.Up}");
        Vector3 place = car.Transform.Position;
        pad.LeftTrigger = 1;
        Run(1);
        Assert.True(Vector3.Distance(place, car.Transform.Position) > 0.05f);
    }

    [Fact]
    public void It_jumps_and_from_a_second_jump_on_it_flies_until_it_lands()
    {
        World world = Start();
        FlyingCarController car = Put(world);
        Run(0.5f);
        float ground = car.Transform.Position.Y;
        SimulatedGamepad pad = TakeControls(world, car);
        Jump(pad);
        Assert.InRange(car.Transform.Position.Y - ground, 0.02f, 0.1f);
        Assert.False(car.isDroneMode);
        Jump(pad);
        Assert.True(car.isDroneMode);
        Run(1);
        float height = car.Transform.Position.Y;
        Assert.True(height > ground + 0.1f);
        Run(2);
        Assert.Equal(height, car.Transform.Position.Y, 0.25f);
        Assert.True(car.Transform.Up.Y > 0.99f);

        pad.LeftStick = new Vector2(0, -1);
        for (int i = 0; i < 400 && car.isDroneMode; i++)
            Step();
        Assert.False(car.isDroneMode);
        pad.LeftStick = default;
        Run(1);
        Assert.Equal(ground, car.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void The_horse_goes_where_its_rider_points()
    {
        (HorseCharacterController horse, SimulatedGamepad pad) = Ride<HorseCharacterController>(ToysItems.Horse);
        // The view has come behind it, and it looks along the table.
        Vector3 start = horse.Transform.Position;
        pad.LeftStick = new Vector2(0, 1);
        Run(1);
        Assert.InRange(horse.Transform.Position.X - start.X, 0.12f, 0.3f);
        Assert.Equal(start.Z, horse.Transform.Position.Z, 0.02f);
        pad.LeftStick = new Vector2(0, -1);
        Run(1.5f);
        Assert.True(Vector3.Dot(horse.Transform.Forward, -Vector3.UnitX) > 0.95f, "towards the rider");
        pad.LeftStick = new Vector2(1, 0);
        Run(0.5f);
        Assert.True(Vector3.Dot(horse.Transform.Forward, -Vector3.UnitZ) > 0.8f, "to the right");
        Assert.True(horse.Transform.Up.Y > 0.99f);
    }

    [Fact]
    public void The_horse_jumps()
    {
        (HorseCharacterController horse, SimulatedGamepad pad) = Ride<HorseCharacterController>(ToysItems.Horse);
        float ground = horse.Transform.Position.Y;
        Jump(pad);
        Assert.True(horse.Transform.Position.Y > ground + 0.02f);
        Run(1);
        Assert.Equal(ground, horse.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void The_horse_kicks_what_is_before_it()
    {
        (HorseCharacterController horse, SimulatedGamepad pad) = Ride<HorseCharacterController>(ToysItems.Horse);
        RigidBody ball = PutBallBefore(horse, 0.17f);
        Vector3 place = ball.Position;
        pad.Buttons = GamepadButtons.B;
        Run(0.6f);
        Assert.True(ball.Position.X - place.X > 0.05f);
    }

    [Fact]
    public void The_dragon_breathes_fire_only_when_told_to()
    {
        (DragonCharacterController dragon, SimulatedGamepad pad) = Ride<DragonCharacterController>(ToysItems.BlueDragon);
        Run(0.5f);
        Assert.Equal(0, dragon.m_fire!.Count);
        pad.Buttons = GamepadButtons.B;
        Run(0.3f);
        Assert.True(dragon.m_fire.Count > 0);
        pad.Buttons = GamepadButtons.None;
        Run(1.5f);
        Assert.Equal(0, dragon.m_fire.Count);
    }

    [Fact]
    public void The_dragon_takes_off_and_lands()
    {
        (DragonCharacterController dragon, SimulatedGamepad pad) = Ride<DragonCharacterController>(ToysItems.BlueDragon);
        float ground = dragon.Transform.Position.Y;
        pad.Buttons = GamepadButtons.Y;
        Run(0.1f);
        pad.Buttons = GamepadButtons.None;
        (pad.RightTrigger, pad.LeftStick) = (1, new Vector2(0, 1));
        Run(1.5f);
        Assert.True(dragon.Transform.Position.Y > ground + 0.2f);
        Assert.True(dragon.Transform.Up.Y > 0.99f);
        float[] wings = [.. dragon.Get<AnimalController>()!.m_wings.Select(wing => wing.Transform.Right.Y)];
        Assert.Equal(wings[0], -wings[1], 0.01f);
        Assert.NotEqual(0, wings[0], 0.01f);
        (pad.RightTrigger, pad.LeftTrigger, pad.LeftStick) = (0, 1, default);
        Run(6);
        pad.LeftTrigger = 0;
        Run(0.5f);
        Assert.False(dragon.Get<AnimalController>()!.IsFlying);
    }

    [Fact]
    public void The_soccer_car_drives_at_any_size()
    {
        (SoccerCarController car, SimulatedGamepad pad) = Ride<SoccerCarController>(ToysItems.SoccerCar);
        In(World, () => car.Get<Interactible>()!.LocalScaleTo(1.5f));
        Run(0.5f);
        Vector3 start = car.Transform.Position;
        pad.RightTrigger = 1;
        Run(0.6f);
        Assert.InRange(car.Transform.Position.X - start.X, 0.1f, 0.8f);
    }

    [Fact]
    public void The_soccer_car_kicks_in_its_jumps()
    {
        (SoccerCarController car, SimulatedGamepad pad) = Ride<SoccerCarController>(ToysItems.SoccerCar);
        RigidBody ball = PutBallBefore(car, 0.13f);
        Jump(pad);
        Assert.False(car.isDroneMode);
        Run(0.15f);
        Assert.True(ball.Velocity.Length() > 0.1f);
    }

    /// <summary>Its driver stays, or gets out in the air.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_soccer_car_lands_on_its_wheels_after_a_jump_ahead(bool isLeft)
    {
        (SoccerCarController car, SimulatedGamepad pad) = Ride<SoccerCarController>(ToysItems.SoccerCar);
        pad.LeftStick = new Vector2(0, 1);
        Jump(pad);
        if (isLeft)
            In(World, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(0.2f);
        pad.LeftStick = default;
        Run(3);
        Assert.True(car.Transform.Up.Y > 0.95f, $"{car.Transform.Up}");
    }

    [Fact]
    public void The_soccer_car_hovers_from_its_second_jump_on()
    {
        (SoccerCarController car, SimulatedGamepad pad) = Ride<SoccerCarController>(ToysItems.SoccerCar);
        Jump(pad);
        Jump(pad);
        Assert.True(car.isDroneMode);
        Run(1);
        Assert.True(car.isDroneMode && car.Transform.Up.Y > 0.99f);
    }

    /// <summary>From its back, where its wheels turn freely.</summary>
    [Fact]
    public void A_car_that_is_put_back_on_the_table_stands_there()
    {
        (CarToy car, SimulatedGamepad pad) = Ride<CarToy>(ToysItems.PickupTruck);
        car.Transform.SetPose(car.Transform.Position + Vector3.UnitY * 0.1f, Rotation.FromEuler(0, 90, 180));
        pad.RightTrigger = 1;
        Run(1);
        pad.RightTrigger = 0;
        Run(0.05f);
        Assert.True(In(World, () => BackOnTable.Put(car.SceneObject)));
        Vector3 place = car.Transform.Position;
        Run(1);
        Assert.True(MathF.Abs(place.X - car.Transform.Position.X) < 0.01f, $"from {place} to {car.Transform.Position}");
    }

    /// <summary>Small toys land sooner than most people press again.</summary>
    [Theory]
    [InlineData(ToysItems.FlyingCar)]
    [InlineData(ToysItems.SoccerCar)]
    [InlineData(ToysItems.Horse)]
    [InlineData(ToysItems.BlueDragon)]
    public void Space_pressed_twice_lets_it_fly_however_slowly(ToysItems kind)
    {
        NetworkObject toy = Ride<NetworkObject>(kind).Toy;
        var desk = new Desk(World);
        foreach (float pause in (float[])[0.08f, 0.2f, 0.35f])
        {
            Assert.True(In(World, () => BackOnTable.Put(toy.SceneObject)));
            Run(1);
            float ground = toy.Transform.Position.Y;
            for (int i = 0; i < 2; i++)
            {
                desk.Press(Key.Space);
                Run(0.08f);
                desk.Release(Key.Space);
                Run(pause);
            }
            Run(0.4f);
            Assert.True(toy.Transform.Position.Y > ground + 0.03f, $"after {pause} s: {toy.Transform.Position.Y - ground}");
            (toy as I_KeyDriven)!.Repair();
        }
    }

    [Theory]
    [InlineData(ToysItems.FlyingCar, 1, 0)]
    [InlineData(ToysItems.SoccerCar, 1, 0)]
    [InlineData(ToysItems.Horse, 0, 1)]
    [InlineData(ToysItems.BlueDragon, 0, 1)]
    public void Who_takes_over_a_toy_drives_it_and_the_other_sees_it(ToysItems kind, float trigger, float stick)
    {
        World a = StartOnline(), b = StartOnline();
        NetworkObject toy = Put<NetworkObject>(a, kind);
        Run(0.5f);
        TakeControls(a, toy);
        In(a, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(1);
        NetworkObject copy = SeenBy(b, toy)!;
        Vector3 start = toy.Transform.Position;
        SimulatedGamepad pad = TakeControls(b, copy);
        (pad.RightTrigger, pad.LeftStick) = (trigger, new Vector2(0, stick));
        Run(0.5f);
        (pad.RightTrigger, pad.LeftStick) = (0, default);
        Assert.True(copy.Transform.Position.X - start.X > 0.05f, $"{copy.Transform.Position - start}");
        Run(1);
        Assert.True(Vector3.Distance(toy.Transform.Position, copy.Transform.Position) < 0.05f, $"{toy.Transform.Position} {copy.Transform.Position}");
    }

    /// <summary>A second player flies the car of the first one, and lands it.</summary>
    [Theory]
    [InlineData(ToysItems.FlyingCar)]
    [InlineData(ToysItems.PickupTruck)]
    [InlineData(ToysItems.SoccerCar)]
    public void A_copy_flies_and_drives_as_its_car_does(ToysItems kind)
    {
        World a = StartOnline(), b = StartOnline();
        CarToy copy = Put<CarToy>(a, kind);
        Run(0.5f);
        CarToy car = SeenBy(b, copy)!;
        SimulatedGamepad pad = TakeControls(b, car);
        Jump(pad);
        Jump(pad);
        pad.LeftStick = new Vector2(0.3f, 0.5f);
        Run(1);
        Assert.True(car.isDroneMode && copy.isDroneMode);
        pad.LeftStick = default;
        Run(1);
        Assert.True(Vector3.Distance(car.Transform.Position, copy.Transform.Position) < 0.05f, $"{car.Transform.Position} {copy.Transform.Position}");
        pad.LeftStick = new Vector2(0, -1);
        Run(3);
        Assert.False(car.isDroneMode || copy.isDroneMode);
    }

    /// <summary>Metres of a jump and metres a second, of the soccer car.</summary>
    [Theory]
    [InlineData(1, 0.05f, 0.8f)]
    [InlineData(4, 0.1f, 3.2f)]
    public void A_larger_car_jumps_higher_and_drives_faster(float size, float jump, float speed)
    {
        World world = Start();
        world.Find<StageBoundary>()!.SceneObject.SetActive(false);
        SceneObject ground = world.CreateObject("Ground");
        ground.Layer = Layers.Floor;
        ground.Transform.Position = new Vector3(0, 19, 0);
        ground.Add<BoxCollider>(box => box.Size = new Vector3(200, 2, 200));
        var car = SpawnToy<SoccerCarController>(world, ToysItems.SoccerCar, new Vector3(0, 20.01f, 0));
        In(world, () => car.Get<Interactible>()!.LocalScaleTo(size));
        Run(2);
        SimulatedGamepad pad = TakeControls(world, car);
        float start = car.Transform.Position.Y, highest = start;
        pad.Buttons = GamepadButtons.A;
        for (int i = 0; i < 72; i++)
        {
            Step();
            highest = MathF.Max(highest, car.Transform.Position.Y);
        }
        pad.Buttons = GamepadButtons.None;
        Assert.Equal(jump, highest - start, 0.15f * jump);
        Run(2);
        // Far enough from the wall.
        pad.RightTrigger = 1;
        Run(1.2f);
        Assert.Equal(speed, car.Get<RigidBody>()!.Velocity.Length(), 0.1f * speed);
    }

    [Fact]
    public void The_ball_sounds_at_each_bounce_and_never_flies_too_fast()
    {
        var ball = SpawnToy<Ball_RealtimeNetwork>(Start(), ToysItems.SoccerBall, HomeRoom.TableTop + new Vector3(0, 0.6f, 0.2f));
        Run(0.1f);
        AudioSource sound = World.FindAll<AudioSource>().Single(source => source.Clip == ToySounds.Kick);
        RigidBody body = ball.Get<RigidBody>()!;
        body.Velocity = new Vector3(0, -8, 0);
        int bounces = 0;
        float fastest = 0;
        for (int i = 0; i < 100; i++)
        {
            float before = body.Velocity.Y;
            Step();
            fastest = MathF.Max(fastest, body.Velocity.Length());
            if (before < -0.3f && body.Velocity.Y > 0.3f)
                bounces++;
        }
        Run(0.1f);
        // What gravity adds in a step comes on top.
        Assert.InRange(fastest, 2.5f, 3.2f);
        Assert.True(bounces >= 2 && sound.PlayCount >= bounces, $"{bounces} {sound.PlayCount}");
    }

    [Fact]
    public void A_kicked_ball_rolls_on_and_stops_some_way_off()
    {
        RigidBody ball = SpawnToy<RigidBody>(Start(), ToysItems.SoccerBall, new Vector3(-1.8f, 0.031f, -0.5f));
        Run(0.5f);
        Vector3 start = ball.Position;
        ball.Velocity = Vector3.UnitX;
        Run(6);
        Assert.InRange(Vector3.Distance(start, ball.Position), 0.7f, 2.5f);
        Assert.True(ball.IsSleeping);
    }

    [Theory]
    [InlineData(ToysItems.FlyingCar)]
    [InlineData(ToysItems.PickupTruck)]
    [InlineData(ToysItems.SoccerCar)]
    public void A_ball_stays_on_the_roof_of_a_car(ToysItems kind)
    {
        World world = Start();
        NetworkObject car = Put<NetworkObject>(world, kind);
        Run(1);
        BoxCollider roof = car.SceneObject.GetAllBelow<BoxCollider>().MaxBy(box => box.WorldBounds.Max.Y)!;
        Vector3 middle = roof.WorldBounds.Center with { Y = roof.WorldBounds.Max.Y };
        RigidBody ball = SpawnToy<RigidBody>(world, ToysItems.SoccerBall, middle + new Vector3(0.005f, 0.035f, 0.003f));
        Run(5);
        Assert.True(ball.IsSleeping && Vector3.Distance(middle, ball.Position) < 0.04f, $"{ball.Position - middle}");
    }

    [Fact]
    public void The_dragons_breath_kicks_the_ball_a_little_later_for_everybody()
    {
        World a = StartOnline(), b = StartOnline();
        DragonCharacterController dragon = Put<DragonCharacterController>(a, ToysItems.BlueDragon);
        Run(0.5f);
        SimulatedGamepad pad = TakeControls(a, dragon);
        var ball = SpawnToy<Ball_RealtimeNetwork>(a, ToysItems.SoccerBall, dragon.Transform.Position + new Vector3(0.2f, 0.031f, 0));
        Run(0.5f);
        Ball_RealtimeNetwork copy = SeenBy(b, ball)!;
        Vector3 start = ball.Transform.Position;
        pad.Buttons = GamepadButtons.B;
        Run(0.2f);
        pad.Buttons = GamepadButtons.None;
        Assert.True(Vector3.Distance(start, ball.Transform.Position) < 0.001f);
        Run(0.3f);
        Assert.True(ball.Transform.Position.X > start.X + 0.02f && copy.Transform.Position.X > start.X + 0.02f,
            $"{start} {ball.Transform.Position} {copy.Transform.Position}");
    }

    [Fact]
    public void In_water_it_swims_and_dives_no_deeper_than_under_the_surface()
    {
        (DragonCharacterController dragon, SimulatedGamepad pad) = Ride<DragonCharacterController>(ToysItems.BlueDragon);
        SceneObject water = World.CreateObject("Water");
        water.Layer = Layers.Water;
        water.Transform.Position = dragon.Transform.Position;
        water.Add<BoxCollider>(box => (box.Size, box.IsTrigger) = (new Vector3(4, 1.2f, 4), true));
        float surface = dragon.Transform.Position.Y + 0.6f, height = dragon.Get<AnimalController>()!.m_height;
        Run(4);
        Assert.InRange(surface - dragon.Transform.Position.Y, 0.4f * height, 0.6f * height);
        pad.LeftTrigger = 1;
        Run(3);
        Assert.InRange(surface - dragon.Transform.Position.Y, height, 1.3f * height);
        pad.LeftTrigger = 0;
        Vector3 start = dragon.Transform.Position;
        pad.LeftStick = new Vector2(0, 1);
        Run(2);
        Assert.True(dragon.Transform.Position.X > start.X + 0.1f && dragon.Transform.Position.Y > start.Y + 0.05f, "swims on at the surface");
    }

    [Theory]
    [InlineData(90)]
    [InlineData(180)]
    public void A_horse_that_has_fallen_over_gets_up_when_it_is_ridden(float roll)
    {
        var horse = SpawnToy<HorseCharacterController>(Start(), ToysItems.Horse, HomeRoom.TableTop + new Vector3(-0.3f, 0.15f, 0.2f), Rotation.FromEuler(0, 90, roll));
        Run(2);
        Assert.True(horse.Transform.Up.Y < 0.5f);
        TakeControls(World, horse);
        Run(1);
        Assert.True(horse.Transform.Up.Y > 0.99f);
        Assert.Equal(HomeRoom.TableTop.Y, horse.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void An_airplane_that_lies_on_its_back_waits_for_its_pilot()
    {
        var plane = SpawnToy<AirplaneController>(Start(), ToysItems.Cessna, HomeRoom.TableTop + new Vector3(-0.4f, 0.08f, 0.2f), Rotation.FromEuler(0, 90, 180));
        Run(2);
        Vector3 start = plane.Transform.Position;
        TakeControls(World, plane);
        Run(2);
        Assert.Equal(0, Vector3.Distance(start, plane.Transform.Position), 0.002f);
    }

    [Theory]
    [InlineData(ToysItems.PickupTruck, 0.3f)]
    [InlineData(ToysItems.FlyingCar, 0.5f)]
    [InlineData(ToysItems.SoccerCar, 0.2f)]
    public void A_car_that_became_smaller_stands_level(ToysItems kind, float scale)
    {
        World world = Start();
        NetworkObject car = Put<NetworkObject>(world, kind);
        Run(0.5f);
        In(world, () => car.Get<Interactible>()!.LocalScaleTo(scale));
        Run(2);
        Assert.Equal(1, car.Transform.Up.Y, 1e-4f);
    }

    [Theory]
    [InlineData(ToysItems.Horse)]
    [InlineData(ToysItems.BlueDragon)]
    public void An_animal_left_in_the_air_lands_on_its_feet(ToysItems kind)
    {
        World world = Start();
        AnimalToy animal = Put<AnimalToy>(world, kind);
        Run(0.5f);
        TakeControls(world, animal);
        In(world, animal.Get<AnimalController>()!.BeginFlight);
        Run(1);
        Assert.True(animal.Transform.Position.Y > HomeRoom.TableTop.Y + 0.1f);
        In(world, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(3);
        Assert.True(animal.Get<RigidBody>()!.IsSleeping && animal.Transform.Up.Y > 0.99f, $"{animal.Transform.Up}");
    }

    private static FlyingCarController Put(World world) => Put<FlyingCarController>(world, ToysItems.FlyingCar);

    private static T Put<T>(World world, ToysItems toy) where T : NetworkObject =>
        SpawnToy<T>(world, toy, HomeRoom.TableTop + new Vector3(-0.4f, 0.001f, 0.25f), s_alongTable);

    private SimulatedGamepad TakeControls(World world, NetworkObject toy)
    {
        Board(world, toy);
        Run(1);
        Assert.True(toy.Get<InputSocket>()!.IsConnected());
        return world.Xr.Rig.Gamepad;
    }

    private (T Toy, SimulatedGamepad Pad) Ride<T>(ToysItems kind) where T : NetworkObject
    {
        T toy = Put<T>(Start(), kind);
        Run(0.5f);
        return (toy, TakeControls(World, toy));
    }

    /// <summary>Toys look along the table.</summary>
    private RigidBody PutBallBefore(NetworkObject toy, float distance)
    {
        RigidBody ball = SpawnToy<RigidBody>(World, ToysItems.SoccerBall, toy.Transform.Position + new Vector3(distance, 0.031f, 0));
        Run(0.3f);
        return ball;
    }

    private void Jump(SimulatedGamepad pad)
    {
        pad.Buttons = GamepadButtons.A;
        Run(0.05f);
        pad.Buttons = GamepadButtons.None;
        Run(0.05f);
    }
}
