using Brelun.Physics;
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>
/// The edit of one model, from start to end. Meanwhile it has no colliders and does not fall; both concerns only this
/// user's copy, so that others keep a whole thing whatever happens here.
/// </summary>
public sealed partial class VoxelEditorService
{
    /// <summary>Metres below a model that was made in the air.</summary>
    private const float k_farthestTable = 1;

    private readonly Stillness m_stillness = new();
    private readonly MouseBrush m_mouse;
    private bool m_isEditing;
    private VoxelVolumeController? m_volumeController;
    private Interactible? m_volumeInteractible;
    private VoxelVolume? m_myVolume;
    private Beacon? m_volumeBeacon;

    public VoxelEditorService() => m_mouse = new MouseBrush(this);

    internal bool IsDrawnByMouse => m_mouse.IsInUse;

    internal VoxelVolume? EditedVolume => m_myVolume.OrNull();

    internal ListenerList EditBegan { get; } = new();
    internal ListenerList EditEnded { get; } = new();

    /// <summary>Its voxels, or its size.</summary>
    internal ListenerList ModelChanged { get; } = new();

    /// <summary>A brush came from the inventory, or could not.</summary>
    internal ListenerList BrushLoaded { get; } = new();

    private void StartEditingVolume(SceneObject sceneObject, bool isNewItem)
    {
        var controller = sceneObject.Get<VoxelVolumeController>()!;
        if (controller.GetVoxelVolume() == m_myVolume)
            return;
        StopEditingVolume();
        (m_volumeController, m_myVolume) = (controller, controller.GetVoxelVolume());
        m_isEditing = true;
        controller.StartedEditing();
        m_mouse.Begin();
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
        {
            data.SetSuspended(false);
            data.m_actionActive = false;
        }
        // It is larger than the menu, whose place may lie half out of view.
        MainMenuManager.Instance.KeepInSight(sceneObject);
        MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
        m_mouse.LookClosely();
        m_volumeInteractible = sceneObject.Get<Interactible>();
        m_volumeInteractible.OrNull()?.SetTransformStaticWithTempRigidbody(false);
        m_volumeInteractible.OrNull()?.SetForceReturnBeaconBoundsAsMeshBounds(true);
        m_volumeCollisionMode = m_myVolume.m_collisionMode;
        m_volumeMaxChunkSize = controller.GetMaxChunkSize();
        if (VolumeIs2D() && isNewItem)
            SetBrushSnapEnabled(false);
        Brush.SetModel(VolumeIs2D());
        EditBegan.Run();
        CancelAllOperators();
    }

    private void StopEditingVolume()
    {
        if (m_isEditing)
        {
            if (IsScanning())
                StopScanning();
            m_isEditing = false;
            m_mouse.End();
            CancelAllOperators();
            ClearPendingOps();
            if (m_myVolume.OrNull() is { } volume && m_volumeController.OrNull() is { } controller)
                FinishEdit(volume, controller);
            EditEnded.Run();
            m_localPlayer.OrNull()?.StopShowingUI(m_editWindow.SceneObject);
        }
        foreach (BodyPartCursorData data in m_cursorDataMap.Values)
            data.SetSuspended(true);
        HideSecondaryCursor();
        (m_volumeController, m_volumeInteractible, m_myVolume, m_volumeBeacon) = (null, null, null, null);
    }

    private void FinishEdit(VoxelVolume volume, VoxelVolumeController controller)
    {
        m_volumeInteractible.OrNull()?.SetTransformStaticWithTempRigidbody(true);
        m_volumeInteractible.OrNull()?.SetForceReturnBeaconBoundsAsMeshBounds(false);
        if (m_volumeInteractible.OrNull() is { } model && !(controller.HangsByChance && BringToTable(model)))
            LetDown(model);
        controller.HangsByChance = false;
        if (IsPhysics() && m_volumeCollisionMode is CollisionMode.None or CollisionMode.MeshColliderConcave)
        {
            Log.Warning($"Invalid collision mode on a physics object detected {m_volumeCollisionMode}");
            m_volumeCollisionMode = CollisionMode.MeshColliderConvex;
        }
        volume.ChangeCollisionMode(m_volumeCollisionMode, evaluateImmediately: false);
        int chunkSize = m_volumeCollisionMode == CollisionMode.MeshColliderConvex ? m_volumeMaxChunkSize : DefaultMaxChunkSize;
        if (chunkSize != controller.GetMaxChunkSize())
            controller.SetMaxChunkSize(chunkSize);
        volume.ClearUndoHistory();
        if (ObjectAuthor.MakeCurrentAuthor() is { } author)
            controller.AddAuthor(author);
        controller.FinishedEditing();
        // Nobody could see it or take it.
        if (!volume.Frames.Exists(frame => frame.HasVoxels()))
            m_volumeInteractible.OrNull()?.DespawnRequest();
    }

    /// <summary>To the free place below it that is nearest. False where there is none.</summary>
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

    /// <summary>False when the edit is over.</summary>
    private bool KeepEditing()
    {
        if (m_volumeController.IsAlive() && !m_volumeController.IsEditedByAnother)
        {
            m_stillness.Keep(m_volumeController.SceneObject);
            return true;
        }
        if (m_volumeController.IsAlive())
            FloatingTextManager.Instance.Display("Somebody else<br>edits this model");
        QuitServiceRequest();
        return false;
    }
}
