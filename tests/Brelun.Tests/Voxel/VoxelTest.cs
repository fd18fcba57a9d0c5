using Brelun.VoxelEngine;
using Platform.Graphics;

namespace Brelun.Tests.Voxels;

/// <summary>Voxel models in a scene, edited as the editor does it.</summary>
public abstract class VoxelTest : RoomTest
{
    protected static VoxelVolumeController SpawnModel(World world, int size = 12, int maxChunk = 5, Action<VoxelVolume>? setUp = null) => In(world, () =>
    {
        var model = ItemManager.Instance.Spawn((int)InternalItems.VoxelVolume, ItemType.Internal, Vector3.Zero, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!;
        VoxelVolume volume = model.GetVoxelVolume();
        volume.VoxelSize = 0.01f;
        volume.UpdateCurrentFrameSize(size, size, size, clearData: true);
        volume.AddFrame(0);
        model.SetMaxChunkSize(maxChunk);
        setUp?.Invoke(volume);
        volume.CreateChunks(onlyAllocate: true);
        return model;
    });

    protected static void Edit(VoxelVolumeController model, Action<VoxelPendingOperationQueue> fill)
    {
        VoxelPendingOperationQueue queue = model.GetVoxelVolume().GetNewPendingOperationsQueue(64);
        fill(queue);
        model.GetVoxelVolume().ApplyPendingOperationQueue(queue);
    }

    protected static VoxelVolumeController On(World world, VoxelVolumeController model) =>
        In(world, () => world.Room.FindView(model.GetNetworkViewId())!.Get<VoxelVolumeController>()!);

    protected static Voxel[] VoxelsOf(VoxelVolumeController model) =>
        [.. model.GetVoxelVolume().GetCurrentFrame().VoxelArray!.Select(voxel => voxel.Active ? voxel : default)];

    /// <summary>What is drawn of a model: chunks, or its flat picture.</summary>
    protected static List<MeshRenderer> Shown(VoxelVolumeController model) =>
        [.. model.SceneObject.GetAllBelow<MeshRenderer>().Where(renderer => renderer.IsEnabled)];
}
