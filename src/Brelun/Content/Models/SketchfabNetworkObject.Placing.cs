/*
 * Builds the object from its template and fits a loaded model into it. The frame is turned towards
 * the camera while the model is awaited; Fit then hangs the model in the container and centres it,
 * OnFirstPlaced moves the object to free room, and OnPlaced applies the shared animation choice.
 */
using Brelun.Physics;

namespace Brelun.Content;

public sealed partial class SketchfabNetworkObject
{
    [Template("Items/SketchfabObject")]
    private static void Item(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<Interactible>();
        SceneObject container = scope.Child("Model"), frame = scope.Child(LoadingFrame.Template);
        scope.Add<SketchfabNetworkObject>(model => (model.m_modelContainer, model.m_loadingWidget) = (container, frame.Get<LoadingFrame>()!));
        scope.Add<ComingDown>();
    }

    protected override float FirstSize => GameManager.Instance.GetDefault3DModelSize();

    /// <summary>Shows the frame upright, and facing the user.</summary>
    protected override void ShowFrame(Transform frame)
    {
        base.ShowFrame(frame);
        frame.Rotation = Rotation.LookRotation(GameCamera.main.Transform.Forward.ProjectOnPlane(Vector3.UnitY));
        // Has to follow the turn above, because the frame's local rotation results from the world
        // rotation just set.
        Get<Interactible>()!.GetBeacon()!.Transform.LocalRotation = frame.LocalRotation;
    }

    /// <summary>Puts the model's middle where that of the object is.</summary>
    protected override Vector3 Fit(Brelun3DModel model)
    {
        ShareDescription(model);
        Transform place = model.Transform;
        // Read before the parent changes, so that the pose set below keeps the model's own turn.
        Quaternion turn = place.LocalRotation;
        model.SceneObject.SetParent(m_modelContainer);
        place.SetLocalPose(Vector3.Zero, turn);
        place.LocalScale = Vector3.One;
        float scale = Get<Interactible>()!.m_currentScale;
        Bounds bounds = GameUtils.GetUnturnedBounds(m_modelContainer.Transform);
        // The bounds include the object's current scale, a local position doesn't. With scale 2,
        // centre (0, 1, 0) and size (2, 4, 2), the model moves to (0, -0.5, 0) and the result is
        // (1, 2, 1).
        place.LocalPosition = -bounds.Center / scale;
        return bounds.Size / scale;
    }

    /// <summary>Called with the model's size when it is first shown, for whoever made the object.</summary>
    internal Action<Vector3>? FirstShown { get; set; }

    protected override void OnFirstPlaced(Vector3 size)
    {
        AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.SKETCHFAB, m_modelKey));
        Vector3 place = new FreeSpot(World, SceneObject, size / 2, Transform.Rotation).Find(Transform.Position);
        // The spot is found in world space, but the move expects a point of the stage. FirstShown
        // comes last, when the object has been told to move.
        Get<Interactible>()!.LocalTranslateTo(GameUtils.WorldToStagePoint(place));
        FirstShown?.Invoke(size);
    }

    protected override void OnPlaced()
    {
        PlayOrStop();
        base.OnPlaced();
    }
}
