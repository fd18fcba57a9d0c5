/*
 * Lays out the table scene that ships with the program. ShippedRecords finds Build by its
 * attribute, passes it the stage, lets physics settle and then saves what it returned. Things may
 * therefore come to rest slightly away from the places listed here.
 */
using Brelun.VoxelEngine;

namespace Brelun.Core;

/// <summary>The scene of the first start: toys on the table before the user.</summary>
internal static class TableScene
{
    /// <summary>
    /// X and Z are offsets from s_table. The horse, for example, spawns at x 0.08 + 0.480 = 0.56
    /// and z 1.08 + 0.265 = 1.345.
    /// </summary>
    private static readonly (ToysItems Item, float X, float Z, float Yaw)[] s_toys =
    [
        (ToysItems.Horse, 0.480f, 0.265f, 240),
        (ToysItems.Biplane, 0.685f, -0.005f, 220),
        (ToysItems.FlyingCar, -0.045f, -0.230f, 128),
        (ToysItems.SoccerBall, -0.230f, -0.205f, 0),
    ];

    private static readonly (VoxelFigure Figure, float X, float Z, float Yaw)[] s_figures =
    [
        (Figures.Snail, -0.285f, -0.025f, 224),
        (Figures.Robot, -0.015f, -0.005f, 188),
        (Figures.Owl, 0.238f, 0.085f, 198),
    ];

    /// <summary>The middle of the table's top, seen from where the user starts.</summary>
    private static readonly Vector3 s_table = new(0.08f, 0.92f, 1.08f);

    [Shipped("RuntimeAssets/dat/layouts/table_med")]
    private static SceneObject Build(Stage stage)
    {
        // A toy without a prefab in the database is left out silently, and the scene is built
        // without it.
        foreach ((ToysItems item, float x, float z, float yaw) in s_toys)
            if (ItemSystemUtility.itemDatabase.GetItem((int)item, ItemType.Toys)?.itemPrefab is not null)
                ItemManager.Instance.Spawn((int)item, ItemType.Toys, s_table + new Vector3(x, 0, z), Rotation.FromEuler(0, yaw, 0), 0);
        foreach ((VoxelFigure figure, float x, float z, float yaw) in s_figures)
            figure.Spawn(s_table + new Vector3(x, 0, z), yaw);
        return stage.SceneObject;
    }
}
