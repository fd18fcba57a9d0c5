/*
 * Makes eleven brush records: for each it instantiates the voxel model template, fills it with a
 * round shape and hands ShippedRecords a Shipment. The voxels are read later, when the shipment's
 * record is asked for, and Record wraps them in a DataSave with the editor's settings. Build is
 * lazy, so one brush is saved and destroyed before the next is made.
 */
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;

namespace Brelun.Startup;

/// <summary>The voxel editor's ready brushes: white balls of one to ten voxels, and the first custom brush.</summary>
internal static class PointBrushes
{
    private const string k_folder = "RuntimeAssets/dat/PointBrushes/";
    private const int k_count = 10;
    private const int k_customSize = 5;
    private const int k_dataModel = 2;
    private const int k_multipliesColour = 1;
    private const float k_snapDegrees = 22;

    [Shipped]
    private static IEnumerable<Shipment> Build(Stage stage)
    {
        // Size 1 is saved under the name 01, size 10 under 10.
        for (int size = 1; size <= k_count; size++)
            yield return Brush($"{size:00}", size);
        yield return Brush("custom", k_customSize);
    }

    private static Shipment Brush(string name, int size)
    {
        SceneObject brush = World.Current.Instantiate(VoxelTemplates.Model);
        VoxelVolume volume = brush.Get<VoxelVolume>()!;
        // Cursors show its mesh, which they scale to the edited model.
        volume.VoxelSize = 1;
        RoundBrush.Fill(volume, size);
        return new Shipment(k_folder + name, () =>
        {
            // The snapshot must come first, as it reads the volume that goes with the brush in the
            // next step.
            SerializedVoxelVolume voxels = Thumbnails.Snapshot(volume);
            brush.Destroy();
            return Record(voxels);
        });
    }

    private static DataSave Record(SerializedVoxelVolume voxels) => new()
    {
        gameVersion = AppVersion.Text,
        persistentData = new PersistentData
        {
            data = new PropertyTable
            {
                [Persistence.versionKey] = AppVersion.Text,
                ["VB_DM"] = k_dataModel,
                ["VB_BO"] = Quaternion.Identity,
                ["VB_VV"] = RecordMapper.ToValue(voxels),
                ["VB_CB"] = k_multipliesColour,
                ["VB_BS"] = k_snapDegrees,
            },
        },
    };
}
