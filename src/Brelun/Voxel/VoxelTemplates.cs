/*
 * Holds the templates for voxel scene objects: a frame with its Chunks child, a model with its
 * hitbox, and an item whose components include a VoxelVolumeController.
 */
namespace Brelun.VoxelEngine;

internal static class VoxelTemplates
{
    internal static readonly Template Frame = new("Frame", scope =>
    {
        scope.Add<VoxelFrame>();
        scope.Child("Chunks");
    });

    internal static readonly Template Model = new("Model", BuildModel);

    internal static void BuildModel(BuildScope scope)
    {
        scope.Add<VoxelVolume>();
        // Volume.Hitbox looks this child up by name and expects the collider on it, so both have
        // to stay.
        SceneObject hitbox = scope.Child("Hitbox");
        hitbox.Layer = Layers.PhysicsIgnoreLayer;
        // Nobody finds it before its voxels have come.
        hitbox.Add<BoxCollider>(box => (box.IsTrigger, box.Size) = (true, Vector3.Zero));
    }

    [Template("Items/VoxelVolume")]
    private static void Item(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<Interactible>();
        scope.Add<EditLock>();
        scope.Add<VoxelVolumeController>();
    }
}
