using Platform.Storage;

namespace Brelun.Content;

/// <summary>Of all objects that show the same one loads, and the others copy its model.</summary>
public abstract partial class LoadedNetworkObject<TModel, TState>
{
    /// <summary>The key by which objects share a loaded model, which is also the model's entry in the cache.</summary>
    protected string? m_modelKey;

    /// <summary>A file that somebody brought may still be on its way to the services.</summary>
    private const int k_triesForFile = 60;

    private const float k_betweenTries = 1;

    private int m_tries;
    private TState m_currentState;
    private bool m_hasFailed;

    /// <summary>The source that is being loaded.</summary>
    private string m_begun = "";

    public override bool ModelIsReady => EqualityComparer<TState>.Default.Equals(m_currentState, m_ready);

    internal TState GetState() => m_currentState;
    public string? GetModelKey() => m_modelKey;
    public abstract ModelLoadDirector.DirectableModelTypes GetModelType();

    /// <summary>The model once it is ready. Asked for a last time while it is being destroyed: others take over what is in it.</summary>
    public SceneObject? GetModel() => ModelIsReady ? m_myBrelunModel!.SceneObject : null;

    public abstract void ProceedWithModelLoad();

    /// <summary>A copy shares meshes, materials and textures with its original.</summary>
    public void CloneFromModel(SceneObject model) => Place(World.Clone(model, m_modelContainer).Get<TModel>()!);

    public virtual void SetAsNewMasterModel(SceneObject? oldMasterModel)
    {
        // The copy has all that it needs.
    }

    public void ReleaseAssets()
    {
        if (ModelIsReady)
            m_myBrelunModel!.ReleaseResources();
    }

    /// <summary>Sets the key and has the model loaded, or copied from somebody who has it.</summary>
    protected abstract void Fetch(string source);

    /// <summary>Ends the loading, since the object is going.</summary>
    protected abstract void StopLoading();

    /// <summary>Begins to load. Later changes of the source mean nothing where something is shown. What nobody could find is tried again.</summary>
    protected void BeginLoading(string source)
    {
        if (source.Length == 0 || (m_modelKey is not null && !m_hasFailed))
            return;
        if (m_hasFailed)
        {
            LeaveDirector();
            m_loadingWidget.OrNull()?.Begin();
        }
        (m_begun, m_hasFailed, m_tries) = (source, false, 0);
        OfferIfHere();
        Fetch(source);
    }

    /// <summary>Loads again what failed: whatever was in its way may be gone.</summary>
    protected void TryAgain()
    {
        m_currentState = default;
        BeginLoading(Source);
    }

    protected override void OnServicesChanged()
    {
        base.OnServicesChanged();
        if (m_hasFailed && ContentFiles.NameIn(FileAddress) is not null)
            TryAgain();
    }

    /// <summary>Tries once more a little later if the services don't have a file yet that somebody brought. False for all else.</summary>
    protected bool AwaitsFile(long code, Action fetch)
    {
        if (code != 404 || ContentFiles.NameIn(FileAddress) is null || ++m_tries >= k_triesForFile)
            return false;
        After(k_betweenTries, fetch);
        return true;
    }

    protected void JoinDirector() => After(0, () => ModelLoadDirector.Instance.RegisterDirectableModelLoader(this));

    /// <param name="caption">What is being done.</param>
    protected void SetState(TState state, string caption = "")
    {
        m_currentState = state;
        m_loadingWidget.OrNull()?.SetState(caption);
    }

    /// <summary>Says why there will be nothing. For good, unless the source has changed: nobody tries again until the object is deleted.</summary>
    /// <param name="isDamaged">The file itself is, for everybody: whoever sees that may remove the object.</param>
    protected void Fail(string title, string text, TState? state = null, bool isDamaged = false)
    {
        m_currentState = state ?? m_failed;
        m_loadingWidget.OrNull()?.Fail(title, text);
        if (isDamaged)
            m_loadingWidget.OrNull()?.OfferRemoval(() => Get<Interactible>()!.DespawnRequest());
        m_hasFailed = true;
        if (Source != m_begun)
            BeginLoading(Source);
    }

    /// <summary>Leaves the model to others who show the same; false when there was never anything to share.</summary>
    private bool LeaveDirector()
    {
        if (m_modelKey is null || ModelLoadDirector.Instance.OrNull() is not { } director || !director.IsModelLoaderRegistered(this))
            return false;
        director.DeregisterDirectableModelLoader(this);
        return true;
    }
}
