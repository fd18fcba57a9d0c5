using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

/// <summary>However a toy got stuck, it can be played with again.</summary>
public sealed class ToyRescueTests : RoomTest
{
    public static TheoryData<ToysItems> Toys => EveryToyTests.Toys;

    public static MatrixTheoryData<ToysItems, float> ToysMadeInGravities => new([.. Toys.Select(row => row.Data)], [0.1f, 1]);

    /// <param name="first">In which it was made, and got springs that suit it.</param>
    [Theory]
    [MemberData(nameof(ToysMadeInGravities))]
    public void Put_back_on_the_table_it_stands_and_moves_in_any_gravity(ToysItems kind, float first)
    {
        World world = Start();
        In(world, () => PhysicsManager.Instance.SetGravityMagnitude(first));
        var toy = SpawnToy<NetworkObject>(world, kind, HomeRoom.TableTop + new Vector3(-0.5f, 0.06f, 0.25f), Rotation.FromEuler(0, 90, 0));
        var desk = new Desk(world);
        Run(0.5f);
        Board(world, toy);
        Run(0.5f);
        var airplane = toy as AirplaneController;
        Key? start = EveryToyTests.FindStart(toy);
        foreach (float gravity in (float[])[first == 1 ? 0.1f : 1, 2])
        {
            In(world, () => PhysicsManager.Instance.SetGravityMagnitude(gravity));
            foreach (bool hasWheelsIn in airplane is { m_hasGear: true } ? (bool[])[false, true] : [false])
            {
                string when = $"{kind} in gravity {gravity}{(hasWheelsIn ? ", wheels in" : "")}";
                PutBack(desk);
                Vector3 place = toy.Transform.Position;
                desk.Press(start ?? Key.E);
                Run(0.8f);
                if (hasWheelsIn)
                {
                    // In the air: on the ground they stay out.
                    toy.Transform.Position += Vector3.UnitY * 0.3f;
                    Tap(desk, Key.Q);
                    for (int i = 0; i < 200 && airplane!.m_gearInput < 1; i++)
                        Step();
                    Assert.Equal(1, airplane!.m_gearInput);
                }
                desk.Release(start ?? Key.E);
                Assert.True(start is null || Vector3.Distance(place, toy.Transform.Position) > 0.03f, $"{when}: stays at {place}");

                PutBack(desk);
                float foot = toy.SceneObject.ColliderWorldBounds(part => !part.IsTrigger)!.Value.Min.Y - HomeRoom.TableTop.Y;
                // Drones hover as long as somebody flies them.
                Assert.True(foot > -0.005f && foot < (toy is DroneToy ? 0.1f : 0.01f) && toy.Transform.Up.Y > 0.9f
                    && airplane is not { m_gearInput: > 0 }, $"{when}: {foot} above the table, up {toy.Transform.Up}");
            }
        }
    }

    [Theory]
    [MemberData(nameof(Toys))]
    public void Stuck_in_a_wall_it_comes_out_into_the_room_and_sleeps(ToysItems kind)
    {
        World world = Start();
        Bounds room = HomeRoom.Inside, withFloor = Bounds.FromMinMax(room.Min - new Vector3(0, 0.002f, 0), room.Max);
        // Where no furniture stands, in the corner behind the shelf, in the door and in the sofa.
        (Vector3 Place, Vector3 Turn)[] places =
        [
            (new(room.Min.X, 0.1f, -0.3f), default), (new(room.Max.X, 0.8f, room.Max.Z), new(-90, 120, 0)),
            (new(2.25f, 0.1f, room.Min.Z), new(0, 90, 0)), (new(0.93f, 0.1f, room.Max.Z), new(50, 30, 180)),
        ];
        RigidBody[] toys = [.. places.Select(place => SpawnToy<RigidBody>(world, kind, place.Place, Rotation.FromEuler(place.Turn)))];
        for (int i = 0; i < 10 && !Array.TrueForAll(toys, toy => toy.IsSleeping); i++)
            Run(1);
        Assert.All(toys, toy => Assert.True(toy.IsSleeping && withFloor.Contains(toy.Position),
            $"{kind} {toy.IsSleeping} {toy.Position} {toy.Velocity} {toy.AngularVelocity}"));
    }

    /// <summary>Whatever shook on it was put to sleep: awake again, it must not be taken for one that still does.</summary>
    [Fact]
    public void It_falls_whenever_what_it_shook_on_is_taken_away()
    {
        World world = Start();
        const int framesApart = 2;
        // Looks for what shakes come twice a second.
        BoxCollider[] posts = [.. Enumerable.Range(0, 36 / framesApart).Select(i => In(world, () =>
        {
            SceneObject post = world.CreateObject("post");
            (post.Layer, post.Transform.Position) = (Layers.StaticObj, new Vector3(i % 6 * 0.2f - 2, 0.5f, i / 6 * 0.2f - 1));
            return post.Add<BoxCollider>(box => box.Size = new Vector3(0.15f, 0.02f, 0.15f));
        }))];
        RigidBody[] toys = [.. posts.Select(post => SpawnToy<RigidBody>(world, ToysItems.Horse, post.Transform.Position + Vector3.UnitY * 0.01f))];
        for (int i = 0; i < 3 * 72; i++)
        {
            In(world, () => Array.ForEach(toys, toy => toy.WakeUp()));
            Step();
        }
        Run(1);
        Assert.All(toys, toy => Assert.True(toy.IsSleeping && toy.Position.Y > 0.5f));
        foreach (BoxCollider post in posts)
        {
            In(world, post.SceneObject.Destroy);
            Step(framesApart);
        }
        Run(1);
        Assert.All(toys, toy => Assert.True(toy.Position.Y < 0.3f, $"{toy.Position}"));
    }

    [Fact]
    public void In_a_group_it_stays_where_it_was_put_and_afterwards_it_drives()
    {
        World world = Start();
        var group = SpawnItem<GroupController>(world, InternalItems.EmptyGroup, new Vector3(HomeRoom.Inside.Max.X, 0.1f, 1));
        Run(0.1f);
        SceneObject car = In(world, () =>
            ItemManager.Instance.Spawn((int)ToysItems.SoccerCar, ItemType.Toys, Vector3.Zero, Quaternion.Identity, group.GetNetworkViewId())!);
        Run(4);
        Assert.Equal(Vector3.Zero, car.Transform.LocalPosition);

        In(world, () => StageOf(world).AdoptChild(car.Get<NetworkObject>(), new Vector3(-1.5f, 0.05f, -1), Quaternion.Identity, Vector3.Zero));
        Run(2);
        var desk = new Desk(world);
        Board(world, car.Get<NetworkObject>()!);
        Run(0.5f);
        Vector3 place = car.Transform.Position;
        desk.Press(Key.W);
        Run(0.5f);
        Assert.True(Vector3.Distance(place, car.Transform.Position) > 0.1f);
    }

    [Fact]
    public void Its_smoke_stays_behind_when_it_is_put_back()
    {
        World world = Start();
        var plane = SpawnToy<AirplaneController>(world, ToysItems.Biplane, new Vector3(-1.5f, 0.1f, -1));
        SmokeEmitter emitter = plane.SceneObject.GetAllBelow<SmokeEmitter>().First(smoke => smoke is not ContrailEmitter);
        In(world, () => emitter.SetEmission(true));
        Run(0.5f);
        Vector3 before = plane.Transform.Position;
        Assert.True(In(world, () => BackOnTable.Put(plane.SceneObject)));
        Run(0.3f);
        Assert.False(emitter.m_isEmitting);
        Bounds smoke = Assert.Single(world.FindAll<SmokeTrail>()).Get<SpriteRenderer>()!.WorldBounds;
        Assert.True(Vector3.Distance(before, smoke.Center) < 0.3f && smoke.Size.Length() < 0.5f, $"{smoke}");
        Run(3);
        Assert.Empty(world.FindAll<SmokeTrail>());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(90)]
    [InlineData(180)]
    [InlineData(270)]
    public void Beside_a_wall_the_view_alongside_stays_out_of_the_airplane(float heading)
    {
        World world = Start();
        var plane = SpawnToy<AirplaneController>(world, ToysItems.Biplane, new Vector3(HomeRoom.Inside.Max.X - 0.15f, 0.1f, 1.5f), Rotation.FromEuler(0, heading, 0));
        Run(0.5f);
        VelocityCam view = plane.SceneObject.GetBelow<VelocityCam>()!;
        float distance = In(world, () =>
        {
            view.SetCameraActive(true);
            return Vector3.Distance(view.Find(default, 0.01f).Position, plane.Transform.Position);
        });
        Assert.True(distance > 0.3f, $"{distance}");
    }

    private void PutBack(Desk desk)
    {
        Tap(desk, Key.R);
        Run(0.8f);
    }

    private void Tap(Desk desk, Key key)
    {
        desk.Press(key);
        Run(0.05f);
        desk.Release(key);
    }
}
