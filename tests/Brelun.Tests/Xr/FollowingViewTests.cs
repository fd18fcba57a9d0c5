using Brelun.Physics;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Xr;

/// <summary>What one sees of the toy that one drives.</summary>
public sealed class FollowingViewTests : RoomTest
{
    [Fact]
    public void The_view_follows_what_is_driven_and_the_head_stays()
    {
        World world = Start();
        Pose head = world.Xr.Rig.Head;
        CarToy car = Drive(world);
        Transform eye = In(world, () => GameCamera.main.Transform);
        Assert.True(Vector3.Distance(eye.Position, car.Transform.Position) < 1);
        Assert.True(Vector3.Dot(eye.Forward with { Y = 0 }, car.Transform.Forward) > 0.7f, "from behind");
        Assert.Equal(head, world.Xr.Rig.Head);
        Assert.True(Vector3.Distance(head.Position, In(world, () => PlayerManager.Instance.GetLocalPlayer()!.Transform.Position)) < 0.01f,
            "others see the user at the table");

        In(world, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(1);
        Assert.True(Vector3.Distance(eye.Position, head.Position) < 0.001f);
    }

    [Fact]
    public void A_toy_is_seen_past_what_stands_behind_it_and_from_behind_once_it_has_left()
    {
        World world = Start();
        Vector3 place = HomeRoom.TableTop + new Vector3(-0.4f, 0.001f, 0.25f);
        SpawnToy<AnimalToy>(world, ToysItems.Horse, place - new Vector3(0.28f, 0, 0));
        CarToy car = Drive(world);
        Transform eye = In(world, () => GameCamera.main.Transform);
        Vector3 way = car.Transform.Position - eye.Position;
        Assert.True(world.Physics.Raycast(new Ray(eye.Position, Vector3.Normalize(way)), way.Length(), out RayHit seen, Layers.k_things, triggers: false));
        Assert.True(seen.Collider.SceneObject.IsBelow(car.SceneObject), $"{seen.Collider.SceneObject.Path} hides it");
        Assert.True(Vector3.Dot(eye.Forward, car.Transform.Forward) > 0.5f);

        In(world, () => car.Get<PhysicsComponent>()!.PutDownLocal(new Pose(place + new Vector3(0.8f, 0, 0), car.Transform.Rotation)));
        Run(3);
        Assert.True(Vector3.Dot(Vector3.Normalize(eye.Forward with { Y = 0 }), car.Transform.Forward) > 0.99f);
    }

    [Fact]
    public void The_mouse_points_at_what_is_seen_and_turns_the_view_around_the_toy()
    {
        World world = Start();
        var desk = new Desk(world);
        Pose head = world.Xr.Rig.Head;
        CarToy car = Drive(world);
        (Transform eye, Vector3 seen) = In(world, () => (GameCamera.main.Transform, GameCamera.main.ToViewport(car.Transform.Position + Vector3.UnitY * 0.03f)));
        Aim aim = In(world, () => Aim.Find(world, new Vector2(seen.X, seen.Y)));
        Assert.True(aim.Hit!.IsBelow(car.SceneObject));

        desk.Press(Key.MouseRight);
        Run(0.1f);
        for (int i = 0; i < 10; i++)
        {
            desk.Move(desk.Mouse + new Vector2(60, 0));
            Step();
        }
        Assert.True(Vector3.Dot(eye.Forward, car.Transform.Forward) < 0.4f);
        desk.Move(desk.Mouse + new Vector2(0, -400));
        Run(0.2f);
        Assert.True(Vector3.Distance(eye.Position, car.Transform.Position) > 0.3f, "from below it would look out of the car");
        Assert.True(world.Xr.Rig.Head.Rotation.AngleTo(head.Rotation) < 0.1f && world.Xr.Rig.Head.Position == head.Position);
        desk.Release(Key.MouseRight);
        Run(2);
        Assert.True(Vector3.Dot(eye.Forward, car.Transform.Forward) > 0.7f, "back behind it");
    }

    /// <summary>Below a corner of the ceiling, its tail to one of the walls and then its nose.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    [InlineData(180)]
    public void Before_a_wall_the_view_stays_in_the_room_and_out_of_the_toy(float heading)
    {
        World world = Start();
        Bounds room = HomeRoom.Inside;
        Probe toy = Spawn(world);
        toy.Transform.SetPose(room.Max - new Vector3(0.2f, 0.15f, 0.2f), Rotation.FromEuler(0, heading, 0));
        var view = new FollowingView(toy.SceneObject) { Distance = 0.95f, Tilt = 14 };
        for (int i = 0; i < 72; i++)
        {
            Pose eye = In(world, () => view.Find(Vector2.Zero, 1f / 72));
            Assert.True(room.Contains(eye.Position), $"frame {i}: it is at {eye.Position}");
            Assert.True(Vector3.Distance(eye.Position, toy.Transform.Position) > 0.3f, $"frame {i}: it is at {eye.Position}");
            Assert.True(Vector3.Dot(eye.Forward, Vector3.Normalize(toy.Transform.Position - eye.Position)) > 0.9f, $"frame {i}: the toy is out of sight");
        }
    }

    /// <summary>A tiny one is nearer to the floor than a camera gets; behind a large one are the boards of the bookcase.</summary>
    [Theory]
    [InlineData(0, 0.01f, -1, 0.15f)]
    [InlineData(2.6f, 0.3f, 3.1f, 1.8f)]
    public void Toys_of_any_size_are_in_sight(float x, float y, float z, float distance)
    {
        World world = Start();
        Probe toy = Spawn(world);
        toy.Transform.SetPose(new Vector3(x, y, z), Rotation.FromEuler(0, 180, 0));
        var view = new FollowingView(toy.SceneObject) { Distance = distance };
        Pose eye = In(world, () => view.Find(Vector2.Zero, 1f / 72));
        Assert.True(Vector3.Dot(eye.Forward, Vector3.Normalize(toy.Transform.Position - eye.Position)) > 0.97f, $"{eye}");
        Assert.False(HomeRoom.Bookcase.Contains(eye.Position), $"{eye}");
    }

    /// <summary>They hold the toy, below a corner of their ceiling, but there is nothing to see.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    [InlineData(225)]
    public void The_walls_of_the_scene_leave_the_view_its_distance(float heading)
    {
        World world = Start();
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        Run(0.1f);
        Probe toy = Spawn(world);
        toy.Transform.SetPose(new Vector3(7.9f, 4.9f, 7.9f), Rotation.FromEuler(0, heading, 0));
        var view = new FollowingView(toy.SceneObject) { Distance = 0.95f, Tilt = 14 };
        Pose eye = In(world, () => view.Find(Vector2.Zero, 1f / 72));
        Assert.InRange(Vector3.Distance(eye.Position, toy.Transform.Position), 0.85f, 1.05f);
    }

    /// <summary>On its way there one would see the pilot's head from inside.</summary>
    [Fact]
    public void Another_view_of_an_airplane_is_there_at_once()
    {
        World world = Start();
        var desk = new Desk(world);
        var plane = SpawnToy<AirplaneController>(world, ToysItems.Biplane, HomeRoom.TableTop + new Vector3(-0.4f, 0.06f, 0.2f));
        Run(0.5f);
        Board(world, plane);
        Run(2);
        Aircraft views = plane.Get<Aircraft>()!;
        Transform eye = In(world, () => GameCamera.main.Transform);
        for (int i = 1; i <= 4; i++)
        {
            desk.Press(Key.C);
            for (int frame = 0; views.CurrentCameraIndex != i % 4 && frame < 20; frame++)
                Step();
            desk.Release(Key.C);
            Assert.Equal(i % 4, views.CurrentCameraIndex);
            Step();
            Vector3 place = eye.Position;
            Run(1);
            Assert.True(Vector3.Distance(place, eye.Position) < 0.01f, $"view {i} came from {place} to {eye.Position}");
        }
    }

    private CarToy Drive(World world)
    {
        CarToy car = SpawnToy<CarToy>(world, ToysItems.FlyingCar, HomeRoom.TableTop + new Vector3(-0.4f, 0.001f, 0.25f), Rotation.FromEuler(0, 90, 0));
        Run(0.5f);
        Board(world, car);
        Run(2);
        return car;
    }
}
