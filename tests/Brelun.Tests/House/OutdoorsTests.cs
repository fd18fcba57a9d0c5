using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.House;

public sealed class OutdoorsTests : RoomTest
{
    private static readonly Vector3 s_beyondWall = new(12, 0.5f, 0);

    /// <summary>Walls and furniture are there as long as they are seen, and whatever went beyond comes back with them.</summary>
    [Fact]
    public void Outdoors_nothing_stands_in_the_way_and_the_ground_goes_on()
    {
        World world = Start();
        Assert.True(HitsWall(world));
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        Run(0.1f);
        Assert.False(HitsWall(world));

        Ball_RealtimeNetwork ball = SpawnToy<Ball_RealtimeNetwork>(world, ToysItems.SoccerBall, s_beyondWall);
        Run(3);
        Assert.InRange(ball.Transform.Position.Y, 0, 0.1f);

        In(world, () => DeviceManager.Instance.ForceVRMode(false));
        Run(0.5f);
        Assert.True(HitsWall(world));
        Assert.InRange(Vector3.Distance(ball.Transform.Position, HomeRoom.TableTop), 0, 1.2f);
    }

    /// <summary>Others may be in the room meanwhile, so it can't be put elsewhere.</summary>
    [Fact]
    public void What_stands_on_the_sofa_has_it_outdoors_too()
    {
        World world = Start();
        CarToy car = SpawnToy<CarToy>(world, ToysItems.SoccerCar, new Vector3(0.93f, 0.6f, 3.1f));
        Run(2);
        Vector3 seat = car.Transform.Position;
        foreach (bool isOutdoors in (ReadOnlySpan<bool>)[true, false])
        {
            In(world, () => DeviceManager.Instance.ForceVRMode(isOutdoors));
            Run(2);
            Assert.InRange(Vector3.Distance(seat, car.Transform.Position), 0, 0.01f);
            Assert.Equal((true, !isOutdoors), (IsSeen("sofa"), IsSeen("shelf")));
        }

        bool IsSeen(string furniture) => world.FindAll<MeshRenderer>().Exists(look => look.SceneObject.Name == furniture);
    }

    /// <summary>It would hide what lies behind it in the grass.</summary>
    [Fact]
    public void What_is_carried_through_where_the_sofa_would_be_does_not_bring_that()
    {
        World world = Start();
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        CarToy car = SpawnToy<CarToy>(world, ToysItems.SoccerCar, new Vector3(0.93f, 0.6f, 3.1f));
        In(world, () => car.Get<Interactible>()!.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: false));
        Run(2);
        Assert.InRange(car.Transform.Position.Y, 0.5f, 0.7f);
        Assert.DoesNotContain(world.FindAll<MeshRenderer>(), static look => look.SceneObject.Name == "sofa");
    }

    /// <summary>Its lowest board is hardly higher than the grass.</summary>
    [Fact]
    public void An_airplane_in_the_grass_does_not_bring_the_shelf()
    {
        World world = Start();
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        SpawnToy<Interactible>(world, ToysItems.Biplane, HomeFurniture.s_shelf.Place + new Vector3(0, 0.07f, -0.1f));
        Run(4);
        Assert.DoesNotContain(world.FindAll<MeshRenderer>(), static look => look.SceneObject.Name == "shelf");
    }

    [Fact]
    public void A_picture_beside_where_the_shelf_would_be_does_not_bring_that()
    {
        World world = Start();
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, PictureFile.ToPng(1, 1, [255, 0, 0, 255]));
        Drive(world, $"mouse 640 300\nwait 0.5\ndrop {file} 700 150\nwait 3");
        File.Delete(file);
        ImageNetworkObject picture = Assert.Single(world.FindAll<ImageNetworkObject>());
        In(world, () =>
        {
            DeviceManager.Instance.ForceVRMode(true);
            // Its lower edge is as high as a board.
            float half = picture.SceneObject.ColliderWorldBounds()!.Value.Extents.Y;
            picture.Transform.Position = new Vector3(2.3f - half, 1.26f + half, 3.72f);
        });
        Run(2);
        Assert.DoesNotContain(world.FindAll<MeshRenderer>(), static look => look.SceneObject.Name == "shelf");
    }

    /// <summary>Indoors it would be in it for good.</summary>
    [Fact]
    public void What_stands_in_the_grass_where_the_sofa_would_be_is_seen_there_and_comes_back_to_the_table()
    {
        World world = Start();
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        CarToy car = SpawnToy<CarToy>(world, ToysItems.SoccerCar, new Vector3(0.93f, 0.2f, 3.1f));
        In(world, () => car.Get<Interactible>()!.LocalScaleTo(3));
        Run(3);
        Assert.InRange(car.SceneObject.ColliderWorldBounds()!.Value.Max.Y, 0.12f, 0.4f);
        Assert.DoesNotContain(world.FindAll<MeshRenderer>(), static look => look.SceneObject.Name == "sofa");

        In(world, () => DeviceManager.Instance.ForceVRMode(false));
        Run(1);
        Assert.InRange(Vector3.Distance(car.Transform.Position, HomeRoom.TableTop), 0, 1.2f);
    }

    [Fact]
    public void A_figure_from_the_lawn_shows_the_same_side_on_the_table()
    {
        World world = Start();
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        Transform figure = In(world, () => Figures.Owl.Spawn(new Vector3(0.5f, 0.1f, 9), 180)).Transform;
        Run(1);
        In(world, () => DeviceManager.Instance.ForceVRMode(false));
        Run(0.5f);
        Assert.InRange(Vector3.Distance(figure.Position, HomeRoom.TableTop), 0, 1.2f);
        Assert.True(Vector3.Dot(figure.Forward, In(world, () => GameCamera.main.Transform.Forward)) < -0.7f, $"{figure.Forward}");
    }

    [Fact]
    public void A_picture_from_the_wall_has_posts_outdoors_and_comes_back_with_its_face_to_the_user()
    {
        World world = Start();
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, PictureFile.ToPng(2, 1, [255, 0, 0, 255, 0, 255, 0, 255]));
        Drive(world, $"mouse 640 300\nwait 0.5\ndrop {file} 700 150\nwait 3");
        File.Delete(file);
        Transform picture = Assert.Single(world.FindAll<ImageNetworkObject>()).Transform;
        Assert.Empty(FindPosts());

        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        Run(0.5f);
        Assert.Equal(2, FindPosts().Count());
        Assert.All(FindPosts(), post =>
            Assert.True(post.Min.Y is > -0.01f and < 0.01f && post.Max.Y > picture.Position.Y && post.Center.Z > picture.Position.Z, $"{post}"));

        Vector3 onWall = picture.Position;
        In(world, () => DeviceManager.Instance.ForceVRMode(false));
        Run(0.5f);
        Assert.Equal(onWall, picture.Position);
        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        Run(0.5f);

        In(world, () => picture.SceneObject.Get<Interactible>()!.LocalTranslateTo(GameUtils.WorldToStagePoint(s_beyondWall)));
        Run(0.5f);
        Assert.Equal(2, FindPosts().Count());
        In(world, () => DeviceManager.Instance.ForceVRMode(false));
        Run(0.5f);
        Vector3 sight = In(world, () => picture.Position - GameCamera.Head.Position);
        Assert.True(Vector3.Dot(picture.Forward, Vector3.Normalize(sight with { Y = 0 })) > 0.99f);
        Assert.InRange(Vector3.Distance(picture.Position, HomeRoom.TableTop), 0, 1.2f);
        // On the wall it was larger.
        Assert.InRange(picture.SceneObject.ColliderWorldBounds()!.Value.Size.X, 0.1f, 0.25f);

        IEnumerable<Bounds> FindPosts() => world.FindAll<MeshRenderer>()
            .Where(static part => part is { SceneObject.Name: "Post", IsEnabled: true }).Select(static post => post.WorldBounds);
    }

    [Fact]
    public void Nobody_walks_through_a_wall_nor_comes_back_behind_one()
    {
        World world = Start();
        var desk = new Desk(world);
        Bounds room = HomeRoom.Inside;
        desk.Press(Key.S);
        Run(4);
        Vector3 atWall = world.Xr.Rig.Head.Position;
        // A menu that opens there isn't in the wall.
        Assert.InRange(atWall.Z, room.Min.Z + 0.6f, room.Min.Z + 0.8f);

        In(world, () => DeviceManager.Instance.ForceVRMode(true));
        Run(3);
        Assert.True(world.Xr.Rig.Head.Position.Z < room.Min.Z - 2);
        desk.Release(Key.S);
        In(world, () => MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true));
        In(world, () => DeviceManager.Instance.ForceVRMode(false));
        Run(0.5f);
        Assert.True(room.Contains(world.Xr.Rig.Head.Position), $"the head is at {world.Xr.Rig.Head.Position}");
        Vector3 menu = In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!.Transform.Position);
        Assert.True(In(world, () => GameUtils.IsInCameraView(menu, GameCamera.main, 0)), $"the menu is at {menu}");
    }

    [Fact]
    public void Nobody_stands_in_the_bookcase()
    {
        World world = Start();
        _ = new Desk(world);
        foreach (Vector3 place in (ReadOnlySpan<Vector3>)[new(2.72f, 1.6f, 3.7f), new(2.25f, 1.5f, 3.7f), new(3.1f, 1.2f, 3.6f)])
        {
            world.Xr.Rig.Head = new Pose(place, Quaternion.Identity);
            Run(0.1f);
            Assert.Equal(0, world.Physics.OverlapSphere(world.Xr.Rig.Head.Position, 0.15f, new Collider?[1], Layers.k_room, triggers: false));
        }
    }

    /// <summary>From above the table over the shelf: only the wall is there.</summary>
    private static bool HitsWall(World world) =>
        In(world, () => world.Physics.Raycast(new Ray(new Vector3(0, 2.2f, 1), Vector3.UnitX), 6, out _, Layers.k_room, triggers: false));
}
