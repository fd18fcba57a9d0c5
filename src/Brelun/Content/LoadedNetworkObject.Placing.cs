namespace Brelun.Content;

/// <summary>What is seen: a frame until the model is there, then the model.</summary>
public abstract partial class LoadedNetworkObject<TModel, TState>
{
    /// <summary>Grows and shrinks with the object.</summary>
    [Authored] protected SceneObject m_modelContainer = null!;

    [Authored] protected LoadingFrame m_loadingWidget = null!;

    protected TModel? m_myBrelunModel;

    /// <summary>Metres of the longest side of a new one.</summary>
    protected abstract float FirstSize { get; }

    /// <param name="size">Of its model, in any unit.</param>
    protected virtual float FindFirstSize(Vector3 size) => FirstSize;

    /// <summary>The frame gets its place, and the beacon the size that the model will have.</summary>
    protected virtual void ShowFrame(Transform frame)
    {
        float half = FirstSize / 2;
        // What will stand there may be lower than the frame: so much it is raised, not to stand in the table.
        float sunk = World.Physics.Raycast(new Ray(Transform.Position, -Vector3.UnitY), half, out RayHit hit, Layers.k_surfaces, triggers: false)
            ? half - hit.Distance
            : 0;
        frame.LocalScale = new Vector3(FirstSize / LoadingFrame.k_side);
        frame.Position += Vector3.UnitY * sunk;
        Get<Interactible>()!.SetBeaconCustomBounds(Bounds.FromSize(new Vector3(0, sunk, 0), new Vector3(FirstSize, FirstSize, UiStyle.k_widgetHeight)));
    }

    /// <summary>Puts the model into the container and answers with its size, as if the object had not been scaled.</summary>
    protected abstract Vector3 Fit(TModel model);

    /// <summary>Called when it has got its first size and belongs to this peer.</summary>
    /// <param name="size">In metres.</param>
    protected abstract void OnFirstPlaced(Vector3 size);

    protected virtual void OnPlaced() => MakeColliders();

    protected void Place(TModel model)
    {
        m_loadingWidget.OrNull()?.SceneObject.Destroy();
        m_myBrelunModel = model;
        model.ResetToInitialAnimationState();
        TakeModel(model);
        m_modelContainer.Layer = GetCollisionLayer();

        Vector3 size = Fit(model);
        var interactible = Get<Interactible>()!;
        float scale = interactible.m_currentScale;
        // Whoever has it before its owner doesn't stand in a model of 100 metres meanwhile.
        if ((IsNew || m_isUnsized.Value == true) && size.LargestComponent() is > 0 and var largest)
        {
            scale = FindFirstSize(size) / largest;
            interactible.LocalScaleTo(scale);
            m_isUnsized.Set(null);
            if (IsNetworkViewMine)
                OnFirstPlaced(size * scale);
        }
        IsNew = false;
        interactible.TakeModel(size.LargestComponent());
        scale = interactible.m_currentScale;
        interactible.MeshSizeChanged();
        Beacon beacon = interactible.GetBeacon()!;
        beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        beacon.Transform.LocalRotation = Quaternion.Identity;
        interactible.SetBeaconCustomBounds(Bounds.FromSize(Vector3.Zero, size * scale));

        SetState(m_ready);
        if (ModelLoadDirector.Instance.IsModelLoaderRegistered(this))
            ModelLoadDirector.Instance.ModelLoadComplete(this);
        OnPlaced();
        ReadyStateChanged();
    }

    private void MakeColliders()
    {
        if (ModelIsReady)
            m_myBrelunModel!.SetCollisionModeInTime(m_collisionMode.Value);
    }
}
