/*
 * Spawns voxel figures at the origin and ships them in three forms, which ShippedRecords.Save
 * tells apart by type: scene objects as items, a GltfWriter as a model file and a VoxelPreview as
 * a bare thumbnail. Build is lazy, so a figure is spawned after the one before it was saved and
 * the stage cleared.
 */
using Brelun.VoxelEngine;
using Platform.Models.Gltf;

namespace Brelun.Startup;

/// <summary>The tutorial's item, samples for the first box of the inventory, and the sign for a missing thumbnail.</summary>
internal static class ShippedModels
{
    private static readonly VoxelFigure s_questionMark = new(0.01f,
        """
        violet -2:2 12 -1:1; violet -3:3 11 -1:1; 2 violet 2:4 10 -1:1; 2 violet 3:4 9 -1:1; violet 2:4 8 -1:1;
        violet 1:3 7 -1:1; violet 0:2 6 -1:1; violet -1:1 4:5 -1:1; violet -1:1 0:1 -1:1
        """);

    [Shipped]
    private static IEnumerable<Shipment> Build(Stage stage)
    {
        yield return Item("RuntimeAssets/dat/items/tutorial_item", Figures.Robot);
        yield return Item("samples/items/A/01/01", Figures.Owl);
        yield return Item("samples/items/A/02/02", Figures.Robot);
        yield return Item("samples/items/A/03/03", Figures.Snail);

        // In the model library's cache from the first start on.
        SceneObject robot = Figures.Robot.Spawn(Vector3.Zero, 0).SceneObject;
        yield return new Shipment("samples_cache/sketchfab/brelun-robot/scene", () => Write(robot));

        SceneObject sign = s_questionMark.Spawn(Vector3.Zero, 0).SceneObject;
        // Of gives null for an object without a VoxelVolumeController; Save would refuse that and
        // the whole build would throw.
        yield return new Shipment("RuntimeAssets/prev/MissingPreviewIcon", () => Thumbnails.Of(sign)!);
    }

    /// <summary>
    /// Runs when the record is asked for, so it takes the robot as it stands after settling.
    /// </summary>
    private static GltfWriter Write(SceneObject thing)
    {
        var writer = new GltfWriter();
        writer.Add(thing);
        return writer;
    }

    private static Shipment Item(string path, VoxelFigure figure)
    {
        SceneObject item = figure.Spawn(Vector3.Zero, 0).SceneObject;
        return new Shipment(path, () => item);
    }
}
