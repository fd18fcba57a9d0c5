using Brelun.VoxelEngine;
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

    private static float LongestSideShown(World world) =>
        In(world, () => VoxelPreviewController.MakeThumbnail(StageOf(world).SceneObject))!.physicalDimensions.LargestComponent();
}
