/*
 * Places the toys, then the figures, on the table top of the home room, and ships the whole stage
 * as one layout. All of it is placed before the single yield, so the frames that ShippedRecords
 * runs before saving act on the complete scene. Build is an iterator: until a caller enumerates
 * it, nothing is placed.
 */
using Brelun.VoxelEngine;

namespace Brelun.Startup;

/// <summary>The scene of the first start: toys on the table before the user.</summary>
internal static class TableScene
{
    private static readonly (ToysItems Item, float X, float Z, float Yaw)[] s_toys =
    [
        (ToysItems.Horse, 0.530f, 0.350f, 240),
        (ToysItems.Biplane, 0.405f, -0.050f, 224),
        (ToysItems.FlyingCar, -0.045f, -0.230f, 100),
        (ToysItems.SoccerBall, -0.230f, -0.205f, 0),
    ];

    private static readonly (VoxelFigure Figure, float X, float Z, float Yaw)[] s_figures =
    [
        (Figures.Snail, -0.285f, -0.025f, 224),
        (Figures.Robot, -0.015f, -0.005f, 188),
        (Figures.Owl, 0.238f, 0.085f, 198),
    ];

    [Shipped]
    internal static IEnumerable<Shipment> Build(Stage stage)
    {
        foreach ((ToysItems item, float x, float z, float yaw) in s_toys)
        {
            SceneObject toy = ItemManager.Instance.Spawn((int)item, ItemType.Toys, default, Quaternion.Identity, 0)!;
            // The origin of what flies is its centre of mass, not its feet.
            float foot = toy.Transform.Position.Y - toy.UnturnedColliderBounds()!.Value.Min.Y;
            // If the lowest collider point is 0.04 below the origin, foot is 0.04 and the toy just
            // touches the table. Yaw turns it about the upright axis, which leaves that height as
            // it is.
            toy.Transform.SetPose(HomeRoom.TableTop + new Vector3(x, foot, z), Rotation.FromEuler(0, yaw, 0));
        }
        foreach ((VoxelFigure figure, float x, float z, float yaw) in s_figures)
            figure.Spawn(HomeRoom.TableTop + new Vector3(x, 0, z), yaw);
        yield return new Shipment("RuntimeAssets/dat/layouts/table_med", () => stage.SceneObject);
    }
}
