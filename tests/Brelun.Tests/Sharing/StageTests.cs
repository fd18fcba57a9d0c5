using System.Text;
using Brelun.Physics;
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Sharing;

public sealed class StageTests : RoomTest
{
    private const string k_scene = "layouts/A/01";

    [Fact]
    public void A_saved_scene_comes_back_on_every_peer()
    {
        World a = StartOnline(), b = StartOnline();
        Probe group = Spawn(a, new Vector3(1, 0, 0));
        Probe child = Spawn(a, new Vector3(0, 1, 0), group);
        child.Write("UM", 5);
        child.Write(Probe.Blob, new byte[3000]);
        In(a, () => child.AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.BRELUN, "Ada")));
        Run(0.5f);
        Save(a);
        Spawn(a, new Vector3(2, 0, 0));
        Run(0.2f);

        var news = ListenTo(a);
        In(a, () => StageOf(a).LoadStage(k_scene));
        Run(0.5f);
        Assert.Equal(["loading"], news);
        Run(1.5f);
        Assert.Equal(["loading", "finished"], news);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal(2, world.FindAll<Probe>().Count);
            Probe loaded = Assert.Single(world.FindAll<Probe>(), probe => probe.GetParent() is Probe);
            Assert.Equal(new Vector3(0, 1, 0), loaded.Transform.LocalPosition);
            Assert.Equal(new Vector3(1, 0, 0), loaded.GetParent()!.Transform.LocalPosition);
            Assert.Equal(5, loaded.Values["UM"]);
            Assert.Equal(["B:Ada"], loaded.GetAuthorsListSerialized());
            Assert.Equal(3000, ((byte[])loaded.Values[Probe.Blob]!).Length);
            Assert.Equal(2, world.FindAll<Player>().Count);
        }
    }

    [Fact]
    public void Whoever_joins_finds_the_toys_on_the_table_from_the_first_moment()
    {
        World a = StartOnline();
        NetworkObject car = SpawnToy<NetworkObject>(a, ToysItems.FlyingCar, HomeRoom.TableTop);
        Run(1);
        World b = Start(room: s_den.roomId);
        NetworkObject seen = SeenBy(b, car)!;
        Assert.True(Vector3.Distance(car.Transform.Position, seen.Transform.Position) < 0.002f, $"{seen.Transform.Position}");
    }

    /// <summary>On the way they would push others, or end below the table.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.1)]
    public void What_was_hung_in_the_air_while_nobody_else_was_there_hangs_there_for_whoever_joins(double delay)
    {
        World a = StartOnline();
        NetworkObject car = SpawnToy<NetworkObject>(a, ToysItems.FlyingCar, HomeRoom.TableTop);
        Run(1);
        In(a, () => car.Get<PhysicsComponent>()!.PutDownLocal(new Pose(HomeRoom.TableTop + new Vector3(0.2f, 0.4f, 0), Quaternion.Identity)));
        Step(2);
        In(a, () => car.Get<PhysicsComponent>()!.PerformTempSleepLocal(60));
        Run(2);
        Relay.Delay = delay;
        World b = Start(room: s_den.roomId);
        for (int i = 0; i < 30; i++)
        {
            Vector3 seen = SeenBy(b, car)!.Transform.Position;
            Assert.True(Vector3.Distance(car.Transform.Position, seen) < 0.005f, $"{seen}, {i}");
            Run(0.1f);
        }
    }

    [Fact]
    public void A_damaged_file_leaves_the_scene_as_it_is()
    {
        World world = Start();
        Probe probe = Spawn(world);
        world.Data.Write(k_scene + ".dat", Encoding.UTF8.GetBytes("torn"));
        var news = ListenTo(world);
        Log.Expect("Load data - Failed");

        In(world, () => StageOf(world).LoadStage(k_scene));
        Run(2);
        Assert.True(probe.IsAlive());
        Assert.Empty(news);
    }

    [Fact]
    public void A_damaged_value_in_a_scene_costs_only_itself()
    {
        World world = Start();
        In(world, () => ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, Vector3.UnitY, Quaternion.Identity, 0));
        Spawn(world).Write("UM", 5);
        Run(1);
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(StageOf(world).SceneObject, out DataSave built) ? built : null)!;
        save.persistentData.data!["ST_PMD"] = "no record";
        PropertyTable damaged = save.persistentData.childPersistentData!.Single(child => child.spawnData!.itemId == (int)ToysItems.SoccerBall).data!;
        var physics = (PropertyTable)damaged["PC_0"]!;
        (physics["UM"], physics["D"]) = ("heavy", 0.25f);
        Log.Expect("can't read what was saved of it");

        In(world, () => StageOf(world).LoadStageFromDataSave(save, loadFast: true));
        Run(3);
        Assert.Equal(5, Assert.Single(world.FindAll<Probe>()).Values["UM"]);
        Assert.Equal(0.25f, world.Find<Ball_RealtimeNetwork>()!.Get<RigidBody>()!.Drag);
    }

    [Fact]
    public void Of_two_loads_at_once_the_second_counts()
    {
        World world = Start();
        DataSave one = Save(Spawn(world, new Vector3(1, 0, 0)), world), two = Save(Spawn(world, new Vector3(2, 0, 0)), world);
        var news = ListenTo(world);
        In(world, () =>
        {
            StageOf(world).LoadStageFromDataSave(one, loadFast: false);
            StageOf(world).LoadStageFromDataSave(two, loadFast: true);
        });
        Run(4);
        Assert.Equal(2, Assert.Single(world.FindAll<Probe>()).Transform.LocalPosition.X);
        Assert.Equal(["loading", "finished"], news);
    }

    [Theory]
    [InlineData(0.05f)]
    [InlineData(1)]
    public void A_new_master_who_loads_a_scene_ends_what_the_one_before_was_loading(float pause)
    {
        World a = StartOnline(), b = StartOnline();
        DataSave one = Save(Spawn(a, new Vector3(1, 0, 0)), a), two = Save(Spawn(a, new Vector3(2, 0, 0)), a);
        In(a, () => StageOf(a).LoadStageFromDataSave(one, loadFast: false));
        Run(pause);
        In(b, () => NetManager.Instance.RequestBecomeMaster());
        Run(0.1f);
        In(b, () => StageOf(b).LoadStageFromDataSave(two, loadFast: false));
        Run(4);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal(2, Assert.Single(world.FindAll<Probe>()).Transform.LocalPosition.X);
            Assert.False(In(world, () => StageOf(world).IsLoading));
        }
    }

    [Fact]
    public void The_loading_screen_goes_when_the_loading_master_leaves()
    {
        World a = StartOnline(), b = StartOnline();
        DataSave save = Save(Spawn(a), a);
        In(a, () => StageOf(a).LoadStageFromDataSave(save, loadFast: false));
        Run(0.5f);
        Assert.True(IsAsked());
        GoHome(a);
        Run(0.5f);
        Assert.False(IsAsked());

        bool IsAsked() => In(b, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingModalDialog());
    }

    [Fact]
    public void Only_the_master_loads_and_clears()
    {
        World a = StartOnline(), b = StartOnline();
        Probe probe = Spawn(a);
        Run(0.2f);
        Log.Expect("you are not master client");
        Log.Expect("Only the master client can clear the room");
        In(b, () =>
        {
            StageOf(b).LoadStageFromDataSave(new DataSave(), loadFast: true);
            StageOf(b).ClearStage();
        });
        Run(1);
        Assert.True(probe.IsAlive());
        In(a, () => StageOf(a).ClearStage());
        Run(0.2f);
        Assert.Empty(b.FindAll<Probe>());
        Assert.Equal(2, b.FindAll<Player>().Count);
    }

    [Fact]
    public void A_saved_record_can_make_neither_stages_nor_players()
    {
        World world = Start();
        Log.Expect("may not spawn");
        In(world, () =>
        {
            foreach (InternalItems item in (InternalItems[])[InternalItems.Stage, InternalItems.Playerprefab, InternalItems.BodyPartmodel])
                Assert.Null(ItemManager.Instance.Spawn(new PersistentData { spawnData = new SpawnData { itemId = (int)item, itemType = 3 } }, null,
                    default, Quaternion.Identity, 0));
        });
        Assert.Single(world.FindAll<Stage>());
    }

    [Fact]
    public void The_walls_slide_to_their_new_places_on_every_peer_and_rest_there()
    {
        World a = StartOnline(), b = StartOnline();
        In(a, () => StageOf(a).SetBoundarySize(new Vector3(10, 4, 10)));
        Run(3);
        foreach (World world in (World[])[a, b])
        {
            Assert.Equal(new Vector3(5, 0, 0), Wall(world, "rightWall"));
            Assert.Equal(new Vector3(0, 0, -5), Wall(world, "backWall"));
            Assert.Equal(new Vector3(0, 4, 0), Wall(world, "ceilingWall"));
        }

        In(a, () => StageOf(a).SetBoundarySize(new Vector3(50, 1, 2)));
        Run(0.2f);
        Assert.Equal(new Vector3(32, 3, 3), StageOf(b).GetBoundarySize());

        In(a, () => StageOf(a).SetBoundarySize(new Vector3(0, 5, 5)));
        Run(0.2f);
        Assert.Equal(new Vector3(-1), StageOf(b).GetBoundarySize());
        Assert.False(b.Find<StageBoundary>(inactiveToo: true)!.SceneObject.IsActive);
    }

    [Fact]
    public void A_wall_that_closes_in_pushes_a_ball_along()
    {
        World a = StartOnline(), b = StartOnline();
        NetworkObject ball = SpawnToy<NetworkObject>(a, ToysItems.SoccerBall, new Vector3(5.5f, 0.5f, 0));
        Run(1);
        In(a, () => StageOf(a).SetBoundarySize(new Vector3(10, 4, 10)));
        Run(3);
        Assert.All([ball, SeenBy(b, ball)!], seen => Assert.InRange(seen.Transform.Position.X, -5, 5));
    }

    /// <summary>The view behind the toy and the head at the table are both far from the walls.</summary>
    [Fact]
    public void Who_drives_sees_a_wall_before_the_toy_meets_it()
    {
        World world = Start();
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        var car = SpawnToy<SoccerCarController>(world, ToysItems.SoccerCar, new Vector3(0, 0.05f, 5));
        Run(0.5f);
        Board(world, car);
        Run(1);
        Renderer wall = world.FindObject("/Stage/Boundary/frontWall/side")!.Get<Renderer>()!;
        Assert.False(wall.IsEnabled);
        car.Transform.Position = new Vector3(0, 0.05f, 6.2f);
        Run(0.5f);
        Assert.True(wall.IsEnabled && In(world, () => GameCamera.main.Transform.Position.Z) < 6);
        Assert.Contains(world.Service<Lighting>().NearBoundary, place => Vector3.Distance(place.AsVector3(), car.Transform.Position) < 0.1f);

        car.Transform.Position = new Vector3(0, 0.05f, 7.85f);
        Run(1);
        Assert.Empty(world.FindAll<FloatingText>());
        Run(1);
        Assert.Single(world.FindAll<FloatingText>());
    }

    [Fact]
    public void The_stage_follows_its_anchor_upright_and_ignores_small_drifts()
    {
        World world = Start();
        Run(6);
        Stage stage = StageOf(world);
        Transform anchor = world.FindObject("/SpatialAnchor_dummy")!.Transform;
        Assert.Equal(anchor.Position, stage.Transform.Position);

        anchor.Position += new Vector3(0.009f, 0, 0);
        Run(6);
        Assert.Equal(0, stage.Transform.Position.X);

        anchor.Position += new Vector3(0.02f, 0, 0);
        anchor.Rotation = Rotation.FromEuler(20, 40, 0);
        Run(6);
        Assert.Equal(0.029f, stage.Transform.Position.X, 0.0001);
        Assert.Equal(0, stage.Transform.Euler.X, 0.01);
        Assert.Equal(40, stage.Transform.Euler.Y, 0.01);
    }

    private static Vector3 Wall(World world, string name)
    {
        Vector3 place = world.FindObject($"/Stage/Boundary/{name}")!.Transform.LocalPosition;
        return new Vector3(MathF.Round(place.X, 3), MathF.Round(place.Y, 3), MathF.Round(place.Z, 3));
    }

    private static void Save(World world) =>
        In(world, () => Assert.True(PersistenceManager.Instance.SaveToDisk(k_scene, StageOf(world).SceneObject, null)));

    /// <summary>A scene with this object alone.</summary>
    private static DataSave Save(Probe probe, World world)
    {
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(StageOf(world).SceneObject, out DataSave built) ? built : null)!;
        save.persistentData.childPersistentData!.RemoveAll(child => child.localPosition != probe.Transform.LocalPosition || child.spawnData!.itemId != Probe.ItemId);
        return save;
    }

    private static List<string> ListenTo(World world) =>
        In(world, () => world.CreateObject("Ear", GameManager.Instance.SceneObject).Add<Ear>().News);

    private sealed class Ear : Component
    {
        public List<string> News { get; } = [];

        [Notice] private void OnStageIsLoading() => News.Add("loading");
        [Notice] private void OnStageFinishedLoading() => News.Add("finished");
    }
}
