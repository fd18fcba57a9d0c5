using Brelun.VoxelEngine;
using Platform.Rooms;
using Platform.Storage;

namespace Brelun.Tests.Startup;

public sealed class ShippedRecordsTests : WorldTest
{
    private sealed class Listener : Component
    {
        public int m_loads;

        [Notice]
        private void OnStageFinishedLoading() => m_loads++;
    }

    private readonly string m_folder = Directory.CreateTempSubdirectory("brelun-").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    [Fact]
    public void The_first_start_loads_the_scene_that_was_built()
    {
        TemplateCatalogue templates = Product.FindTemplates();
        ShippedRecords.Build(templates, m_folder, Log);

        World world = AddWorld(new WorldOptions { Templates = templates, Shipped = new ShippedFiles(m_folder) });
        using World.Visit visit = world.Enter();
        world.Room.Network = new MemoryRelay();
        Product.Start(world);
        GameSettings.Instance.SetPreferenceTutorialAtStart(false);
        DataSave scene = FileStorageManager.Instance.LoadFromResources<DataSave>("RuntimeAssets/dat/layouts/table_med")!;
        var listener = GameManager.Instance.SceneObject.Add<Listener>();
        Step(4 * 72);

        Assert.Equal(1, listener.m_loads);
        Assert.Equal(scene.persistentData.childPersistentData!.Count, GameManager.Instance.GetStage()!.GetItemCount());

        DataSave item = FileStorageManager.Instance.LoadFromResources<DataSave>("RuntimeAssets/dat/items/tutorial_item")!;
        var model = ItemManager.Instance.Spawn(item.persistentData, item.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!;
        Step(72);
        Assert.True(model.GetTriangleCount() > 100);
        Assert.NotNull(FileStorageManager.Instance.LoadFromResources<VoxelPreview>("RuntimeAssets/prev/MissingPreviewIcon")!.serializedVolume);
        DataSave brush = FileStorageManager.Instance.LoadFromResources<DataSave>("RuntimeAssets/dat/PointBrushes/10")!;
        Assert.Equal(2, brush.persistentData.data!["VB_DM"]);

        // Once a run: from then on it is the user's scene, which comes back as it was left.
        int things = GameManager.Instance.GetStage()!.GetItemCount();
        NetManager.Instance.ConnectToOnlineRoom(new RoomDetails("Den", "The den", "", ""));
        Step(4 * 72);
        NetManager.Instance.GoOffline();
        Step(4 * 72);
        Assert.Equal(things, GameManager.Instance.GetStage()!.GetItemCount());
    }
}
