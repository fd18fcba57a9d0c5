using Brelun.VoxelEngine;

namespace Brelun.Startup;

/// <summary>Records of small voxel models as they stand.</summary>
internal static class Thumbnails
{
    /// <summary>A voxel model is its own thumbnail; other objects have none.</summary>
    internal static VoxelPreview? Of(SceneObject sceneObject) => sceneObject.Get<VoxelVolumeController>() is { } model
        ? new VoxelPreview { serializedVolume = Snapshot(model.GetVoxelVolume()), triangleCount = model.GetTriangleCount() }
        : null;

    internal static SerializedVoxelVolume Snapshot(VoxelVolume volume)
    {
        var taker = new Taker();
        volume.GenerateSerializedVolume(taker);
        volume.ForceCompleteSerializeVolume();
        return taker.Volume!;
    }

    private sealed class Taker : I_VoxelVolumeSerializationComplete
    {
        internal SerializedVoxelVolume? Volume { get; private set; }

        public void VolumeSerializationComplete(SerializedVoxelVolume? serializedVolume) => Volume = serializedVolume;
    }
}
