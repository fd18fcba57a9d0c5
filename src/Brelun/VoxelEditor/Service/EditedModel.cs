using Brelun.Physics;
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>
/// The model that is being edited, from start to end. Meanwhile it has no colliders and does not fall; both concern only
/// this user's copy, so that others keep a whole thing whatever happens here.
/// </summary>
internal sealed class EditedModel
{
    /// <summary>Metres below a model that was made in the air.</summary>
    private const float k_farthestTable = 1;

    private readonly Stillness m_stillness = new();

    internal EditedModel(VoxelVolumeController controller)
    {
        (Controller, Volume, Interactible) = (controller, controller.GetVoxelVolume(), controller.Get<Interactible>());
        (CollisionMode, MaxChunkSize) = (Volume.m_collisionMode, controller.GetMaxChunkSize());
        controller.StartedEditing();
        Interactible.OrNull()?.SetTransformStaticWithTempRigidbody(false);
        Interactible.OrNull()?.SetForceReturnBeaconBoundsAsMeshBounds(true);
    }

    internal VoxelVolumeController Controller { get; }
    internal VoxelVolume Volume { get; }
    internal Interactible? Interactible { get; }

    /// <summary>What hands find of it; known a moment after the edit has begun.</summary>
    internal Beacon? Beacon { get; set; }

    /// <summary>The collider that it gets when the edit ends.</summary>
    internal CollisionMode CollisionMode { get; set; }

    /// <summary>Largest side of its chunks when the edit ends: smaller ones make an approximate collider more exact.</summary>
    internal int MaxChunkSize { get; set; }

    internal int DefaultMaxChunkSize => Volume.Is2DVoxel() ? Controller.GetDefault2DMaxChunkSize() : Controller.GetDefaultMaxChunkSize();

    internal bool HasPhysics => Controller.OrNull()?.Get<PhysicsComponent>() is not null;

    /// <summary>Keeps the model still. Called in each frame, since others may wake it.</summary>
    internal void KeepStill() => m_stillness.Keep(Controller.SceneObject);

    /// <summary>Puts it down, and gives it its colliders back. One in which nothing was drawn goes.</summary>
    internal void End()
    {
        if (!Volume.IsAlive() || !Controller.IsAlive())
            return;
        Interactible.OrNull()?.SetTransformStaticWithTempRigidbody(true);
        Interactible.OrNull()?.SetForceReturnBeaconBoundsAsMeshBounds(false);
        if (Interactible.OrNull() is { } model && !(Controller.HangsByChance && BringToTable(model)))
            LetDown(model);
        Controller.HangsByChance = false;
        if (HasPhysics && CollisionMode is CollisionMode.None or CollisionMode.MeshColliderConcave)
        {
            Log.Warning($"Invalid collision mode on a physics object detected {CollisionMode}");
            CollisionMode = CollisionMode.MeshColliderConvex;
        }
        Volume.ChangeCollisionMode(CollisionMode, evaluateImmediately: false);
        int chunkSize = CollisionMode == CollisionMode.MeshColliderConvex ? MaxChunkSize : DefaultMaxChunkSize;
        if (chunkSize != Controller.GetMaxChunkSize())
            Controller.SetMaxChunkSize(chunkSize);
        Volume.ClearUndoHistory();
        if (ObjectAuthor.MakeCurrentAuthor() is { } author)
            Controller.AddAuthor(author);
        Controller.FinishedEditing();
        // Nobody could see it or take it.
        if (!Controller.HasChildren && !Volume.Frames.Exists(frame => frame.HasVoxels()))
            Interactible.OrNull()?.DespawnRequest();
    }

    /// <summary>Brings a model to the free place below it that is nearest. False where there is none.</summary>
    private static bool BringToTable(Interactible model)
    {
        const float above = 0.1f, lowest = 1.2f;
        Bounds drawn = model.GetMeshBounds(returnBeaconBoundsifEmpty: false);
        if (drawn.Extents == Vector3.Zero)
            return false;
        Vector3 middle = new Pose(model.Transform.Position, model.Transform.Rotation).ToWorld(drawn.Center), low = middle;
        if (model.World.Physics.Raycast(new Ray(middle, -Vector3.UnitY), k_farthestTable, out RayHit table, Layers.k_room))
            low.Y = MathF.Min(middle.Y, table.Point.Y + drawn.Extents.Y + above);
        var spot = new FreeSpot(model.World, model.SceneObject, drawn.Extents, model.Transform.Rotation);
        // Beside a table there is the floor, where nobody would look for it.
        Vector3? onTable = GameCamera.main.Transform.Position.Y - low.Y > lowest ? spot.FindNearest(middle) : null;
        return (onTable ?? spot.FindNearest(low)) is { } free && model.LocalTranslateTo(model.Transform.WorldToParent(model.Transform.Position + free - middle));
    }

    /// <summary>Where its box stands on something, the model does so too: it may have been drawn higher.</summary>
    private static void LetDown(Interactible model)
    {
        const float standing = 0.015f, gap = 0.001f;
        Bounds drawn = model.GetMeshBounds(returnBeaconBoundsifEmpty: false), box = model.GetBeaconBox();
        float height = drawn.Min.Y - box.Min.Y;
        if (drawn.Extents == Vector3.Zero || height < standing || model.Transform.Up.Y < 0.999f)
            return;
        var pose = new Pose(model.Transform.Position, model.Transform.Rotation);
        if (model.World.Physics.BoxCast(new Ray(pose.ToWorld(drawn.Center), -Vector3.UnitY), drawn.Extents, pose.Rotation, height + standing, out RayHit ground,
            Layers.k_solid, triggers: false, collider => !collider.SceneObject.IsBelow(model.SceneObject)) && ground.Distance >= height - standing)
            model.LocalTranslateTo(model.Transform.WorldToParent(pose.Position - Vector3.UnitY * (ground.Distance - gap)));
    }
}
