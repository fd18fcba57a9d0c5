using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.Previews;

public sealed class ScenePictureTests : VoxelTest
{
    /// <summary>Somebody made one dot in a corner of a new model's room.</summary>
    [Fact]
    public void A_dot_stands_for_a_scene_only_where_nothing_else_is_and_fills_its_picture()
    {
        World world = Start();
        SpawnModel(world, size: 24, setUp: volume => volume.SetVoxelAtArrayPosition(1, 1, 1, new Voxel(VoxelState.Active, new Colour32(0, 200, 0))));
        Run(0.2f);
        Assert.Equal(0.01f, LongestSideShown(world), 1e-4f);

        SpawnToy<NetworkObject>(world, ToysItems.SoccerCar, Vector3.UnitX);
        Run(0.2f);
        Assert.InRange(LongestSideShown(world), 0.05f, 0.23f);
    }

    /// <summary>Else it would be a speck at the rim of its card, and far from where it is let go.</summary>
    [Fact]
    public void The_picture_of_a_figure_shows_what_was_drawn_and_knows_where_in_its_space_that_is()
    {
        World world = Start();
        var green = new Voxel(VoxelState.Active, new Colour32(0, 200, 0));
        VoxelVolumeController figure = SpawnModel(world, size: 24, setUp: volume => volume.SetVoxelAtArrayPosition(1, 12, 20, green));
        Run(0.2f);
        VoxelPreview picture = In(world, () => VoxelPreviewController.MakeThumbnail(figure.SceneObject))!;
        Assert.Equal(1, picture.serializedVolume!.xSize);
        Assert.Equal(0, Vector3.Distance(new Vector3(-0.105f, 0.005f, 0.085f), picture.m_middle), 1e-5f);
    }

    /// <summary>Nobody draws this world: the test fills the picture in the camera's place.</summary>
    [Fact]
    public void A_saved_scene_has_a_photograph_of_all_its_things_without_hands_until_they_are_gone()
    {
        World world = Start();
        (ToysItems Kind, Vector3 Place)[] toysToBe = [(ToysItems.SoccerCar, new(-0.4f, 1, 1)), (ToysItems.Horse, new(0.5f, 1, 1.2f))];
        NetworkObject[] toys = Array.ConvertAll(toysToBe, toy => SpawnToy<NetworkObject>(world, toy.Kind, toy.Place));
        Run(1.5f);
        Camera camera = world.FindAll<Camera>().Single(static camera => camera.Target is not null);
        Assert.All(toys, toy =>
        {
            Assert.True(camera.Shows(toy.SceneObject.GetBelow<MeshRenderer>()!.SceneObject));
            Vector3 place = camera.ToViewport(toy.Transform.Position);
            Assert.InRange(place.X, 0, 1);
            Assert.InRange(place.Y, 0.2f, 0.8f);
        });
        // Its edges would cut off what hangs on the wall.
        Assert.True(camera.Shows(Find("sofa")));
        Assert.False(camera.Shows(Find("frames")));
        Assert.False(camera.Shows(In(world, () => PlayerManager.Instance.GetLocalPlayer()!.SceneObject)));

        Texture picture = camera.Target!;
        picture.SetPixels(new byte[picture.Width * picture.Height * 4]);
        Run(0.1f);
        Assert.Equal((picture.Width, picture.Height), PictureFile.SizeOf(MakePhoto()));
        In(world, StageOf(world).ClearStage);
        Run(0.1f);
        SpawnToy<NetworkObject>(world, ToysItems.SoccerCar, Vector3.UnitY);
        Assert.Null(MakePhoto());

        SceneObject Find(string furniture) => world.FindAll<MeshRenderer>().Single(look => look.SceneObject.Name == furniture).SceneObject;
        byte[]? MakePhoto() => In(world, () => VoxelPreviewController.MakeThumbnail(StageOf(world).SceneObject))!.m_photo;
    }

    [Fact]
    public void What_stands_on_the_floor_makes_no_dots_of_the_toys_on_the_table()
    {
        World world = Start();
        float[] places = [-0.3f, 0, 0.3f, 0.7f];
        NetworkObject[] toys = Array.ConvertAll(places, x => SpawnToy<NetworkObject>(world, ToysItems.SoccerCar, new Vector3(x, 1, 1)));
        SpawnToy<NetworkObject>(world, ToysItems.Horse, new Vector3(-0.3f, 0.15f, 0.3f));
        Run(1.5f);
        Camera camera = world.FindAll<Camera>().Single(static camera => camera.Target is not null);
        Assert.InRange(camera.ToViewport(toys[3].Transform.Position).X - camera.ToViewport(toys[0].Transform.Position).X, 0.3f, 0.8f);
    }

    /// <summary>It would hang before the menu, where the figure was.</summary>
    [Fact]
    public void A_photograph_in_a_case_leaves_nothing_behind_of_the_figure_before_it()
    {
        World world = Start();
        SpawnToy<NetworkObject>(world, ToysItems.SoccerCar, Vector3.UnitY);
        Run(0.2f);
        VoxelPreview record = In(world, () => VoxelPreviewController.MakeThumbnail(StageOf(world).SceneObject))!;
        In(world, () =>
        {
            UICase place = world.FindAll<UIPictureTile>()[0].m_case;
            VoxelPreviewController figure = PoolManager.Instance.BorrowVoxelPreview(StageOf(world).SceneObject);
            foreach (byte[]? photo in (byte[]?[])[null, PictureFile.ToJpeg(4, 3, new byte[48])])
            {
                record.m_photo = photo;
                figure.LoadPreview(record);
                place.Show(figure);
                Assert.Equal(photo is null, figure.SceneObject.IsActive);
            }
        });
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    [InlineData(4)]
    [InlineData(12)]
    public void A_photograph_fills_its_slot_in_a_wheel(int slots)
    {
        World world = Start();
        UIButton3DModelArc slot = In(world, () => world.CreateObject("Slot").Add<UIButton3DModelArc>(slot =>
            (slot.segments, slot.innerRadius, slot.outerRadius) = (slots, 0.03f, 0.08f)));
        Run(0.1f);
        Mesh picture = In(world, () => slot.CutPicture(new FramedPhoto(new Texture(960, 720, []), new Vector2(0.5f, 0.1f))));
        Assert.All(picture.TexturePoints, static point => Assert.Equal(Vector2.Clamp(point, Vector2.Zero, Vector2.One), point));
    }

    /// <summary>Places of a slot's, a page's and a card's shape, for a row of things and for a tall one.</summary>
    [Theory]
    [InlineData(0.5f, 0.25f, 4 / 3f, 0.5f)]
    [InlineData(0.5f, 0.25f, 8 / 3f, 0.5f)]
    [InlineData(0.2f, 0.4f, 4 / 3f, 0.4f)]
    [InlineData(0.2f, 0.4f, 8 / 3f, 0.8f)]
    [InlineData(0.5f, 0.25f, 2 / 3f, 1)]
    public void A_photograph_is_cut_as_close_as_its_things_allow(float width, float height, float place, float part) =>
        Assert.Equal(part, new FramedPhoto(new Texture(800, 600, []), new Vector2(width, height)).PartFor(place), 1e-4f);

    private static float LongestSideShown(World world) =>
        In(world, () => VoxelPreviewController.MakeThumbnail(StageOf(world).SceneObject))!.physicalDimensions.LargestComponent();
}
