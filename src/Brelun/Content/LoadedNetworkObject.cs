using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>
/// Content that everybody in the room sees. Peers share only what it is called: each finds it in its own cache or fetches it,
/// once for all objects that show the same.
/// </summary>
public abstract partial class LoadedNetworkObject<TModel, TState> : ContentNetworkObject, I_PropertyClassComponent, I_DirectableModelLoader
    where TModel : BrelunModel
    where TState : struct, Enum
{
    protected readonly SharedValues m_shared;

    private readonly string m_kind;
    private readonly TState m_ready, m_failed;

    private SharedValue<Mode> m_collisionMode = null!;

    /// <summary>It has no first size yet, as nobody knows how large its model is. Also in what is saved meanwhile.</summary>
    private readonly SharedValue<bool?> m_isUnsized;

    /// <summary>It was made here and now.</summary>
    protected bool IsNew { get; private set; }

    /// <param name="kind">For the log.</param>
    /// <param name="ready">The state in which the model is shown.</param>
    /// <param name="failed">That of failures without one of their own.</param>
    protected LoadedNetworkObject(string kind, TState ready, TState failed)
    {
        m_shared = new SharedValues(this);
        m_isUnsized = m_shared.Add<bool?>("UNSIZED", null);
        (m_kind, m_ready, m_failed) = (kind, ready, failed);
    }

    /// <summary>Its address or id; empty as long as nobody has said it.</summary>
    protected abstract string Source { get; }

    public override long GetMemoryUse()
    {
        if (m_myBrelunModel.OrNull() is { } model)
            return model.GetMemoryUse();
        Log.Error("can't give you memory use without a model");
        return 0;
    }

    [Agreed]
    public Mode GetCollisionMode() => m_collisionMode.Value;
    public void LocalSetCollisionMode(Mode aMode) => m_collisionMode.Set(aMode);

    public abstract int GetComponentId();
    public virtual int GetDataModelVersion() => 0;
    public void OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);
    public virtual PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) => oldProperties;

    /// <summary>Shares how it collides. For the constructor, after all that must be known before the colliders are made.</summary>
    protected void ShareCollisionMode(string key) => m_collisionMode = m_shared.Add(key, Mode.None, MakeColliders);

    protected override void OnCreated()
    {
        base.OnCreated();
        Get<Interactible>()!.AwaitModel();
        if (!m_shared.Join())
            Log.Error($"ERROR: {m_kind} network object missing propertyclass");
    }

    protected override void OnStart()
    {
        base.OnStart();
        Get<Interactible>()!.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_3D_MODEL);
        IsNew = IsNetworkViewMine && !m_shared.AreShared;
        if (IsNew)
            m_isUnsized.Set(true);
        if (m_loadingWidget.IsAlive())
            ShowFrame(m_loadingWidget.Transform);
        if (!IsNew || Source.Length > 0)
        {
            m_shared.ShareFirst();
            return;
        }
        Log.Error($"{m_kind} network object was never initialized!");
        m_shared.SendNow([]);
    }

    protected override void OnDestroyed()
    {
        m_shared.Leave();
        StopLoading();
        if (!LeaveDirector())
            m_myBrelunModel?.ReleaseResources();
        base.OnDestroyed();
    }
}
