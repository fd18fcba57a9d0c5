namespace Brelun.Content;

public sealed partial class SketchfabNetworkObject
{
    /// <summary>Grows and shrinks with the object.</summary>
    [Authored] private SceneObject m_modelContainer = null!;

    private Brelun3DModel? m_myBrelunModel;

    /// <summary>A copy shares meshes, materials and textures with its original.</summary>
    public void CloneFromModel(SceneObject model) => Place(World.Clone(model, m_modelContainer).Get<Brelun3DModel>()!);

    public void SetAsNewMasterModel(SceneObject? oldMasterModel)
    {
        // The copy has all that it needs.
    }

    public void ReleaseAssets()
    {
        if (!ModelIsReady)
            return;
        if (m_myBrelunModel.IsHeld())
            m_myBrelunModel.ReleaseResources();
        else
            Log.Error("no 3d model on release?");
    }

    private void Place(Brelun3DModel model)
    {
        float frameBottom = m_loadingWidget.IsAlive() ? -GameManager.Instance.GetDefault3DModelSize() / 2 : 0;
        m_loadingWidget.OrNull()?.SceneObject.Destroy();
        m_myBrelunModel = model;
        model.ResetToInitialAnimationState();
        TakeModel(model);
        m_modelContainer.Layer = GetCollisionLayer();
        ShareDescription(model);

        Transform place = model.Transform;
        Quaternion turn = place.LocalRotation;
        model.SceneObject.SetParent(m_modelContainer);
        place.SetLocalPose(Vector3.Zero, turn);
        place.LocalScale = Vector3.One;
        var interactible = Get<Interactible>()!;
        float scale = interactible.m_currentScale;
        Bounds bounds = GameUtils.GetUnturnedBounds(m_modelContainer.Transform);
        place.LocalPosition = -bounds.Center / scale;
        Vector3 size = bounds.Size / scale;
        if (m_isNew && size.LargestComponent() is > 0 and var largest)
        {
            scale = GameManager.Instance.GetDefault3DModelSize() / largest;
            interactible.LocalScaleTo(scale);
            AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.SKETCHFAB, m_modelKey));
            // It stands where its frame stood, however low it is.
            interactible.LocalTranslateTo(Transform.LocalPosition + Vector3.UnitY * (frameBottom + size.Y * scale / 2));
        }
        m_isNew = false;
        interactible.MeshSizeChanged();
        Beacon beacon = interactible.GetBeacon()!;
        beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        beacon.Transform.LocalRotation = Quaternion.Identity;
        interactible.SetBeaconCustomBounds(Bounds.FromSize(Vector3.Zero, size * scale));

        SetState(ObjectState.SUCCESS);
        ModelLoadDirector.Instance.ModelLoadComplete(this);
        PlayOrStop();
        MakeColliders();
        ReadyStateChanged();
    }
}
