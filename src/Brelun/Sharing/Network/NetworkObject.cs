using Brelun.Content;

namespace Brelun.Sharing;

/// <summary>
/// Base of every replicated object: a place in a tree that all peers see alike, components attached on all of them,
/// a short history of authors, and a ready state.
/// </summary>
public partial class NetworkObject : Component, I_SaveHook, I_LoadHook
{
    private readonly Observers<I_ReadyStateObserver> m_readyStateObservers = new();
    private int m_collisionLayer = Layers.StaticObj;

    protected NetView? m_networkView;
    protected BrelunModel? m_myModel;

    /// <summary>Licence terms of content, as bits of <see cref="GetLicenseMask"/>.</summary>
    [Flags]
    public enum Model_License
    {
        NONE = 0,
        ATTRIBUTION = 1,
        NON_COMMERCIAL = 2,
        NO_DERIVS = 4,
        SHARE_ALIKE = 8,
        PUBLIC_DOMAIN = 16,
    }

    public interface I_ReadyStateObserver
    {
        void ReadyStateChanged(bool isReady);
    }

    protected bool HasStarted { get; private set; }
    protected bool HasLoadedFromSave { get; private set; }

    protected override void OnCreated()
    {
        m_networkView = Get<NetView>();
        ItemManager.Instance.ProcessNetworkObjectAwake(this);
    }

    protected override void OnEnabled() => ItemManager.Instance.ProcessNetworkObjectOnEnable(this);

    protected override void OnStart()
    {
        SpawnPendingChildren();
        bool wasReady = IsReady;
        HasStarted = true;
        if (!wasReady && IsReady)
            ReadyStateChanged();
    }

    protected override void OnDestroyed() => m_myParent.OrNull()?.RemoveChild(this, isBeingDestroyed: true);

    /// <summary>Number of the object's view; 0 without one.</summary>
    public int GetNetworkViewId() => m_networkView.OrNull()?.ViewId ?? 0;

    public bool IsNetworkViewMine => m_networkView.OrNull() is { IsMine: true };

    /// <summary>Whether a call came from the peer that owns the object.</summary>
    protected bool IsFromOwner(Sender sender) => m_networkView.OrNull()?.Owner?.Number == sender.PlayerNumber;

    public virtual Player? GetOwnerPlayer() =>
        m_networkView.OrNull()?.Owner is { } owner ? PlayerManager.Instance.OrNull()?.GetPlayerById(owner.Number) : null;

    /// <summary>Started, and its model, if it has one, is there.</summary>
    public virtual bool IsReady => HasStarted && (!HasModel || ModelIsReady);

    /// <summary>A player or one of their hands: it hangs nowhere but on the stage, and carries nothing.</summary>
    public virtual bool IsPartOfPerson => false;

    /// <summary>
    /// Whether nobody would find it again, nor anything below it: it doesn't count, and isn't saved with what it hangs on. Who made it takes
    /// it away, or the master does when they have disappeared.
    /// </summary>
    public bool IsEmpty => ShowsNothing && LiveChildren.All(child => child.IsEmpty);

    /// <summary>There is nothing to see of the object itself; others may hang below it.</summary>
    internal virtual bool ShowsNothing => false;

    public virtual bool HasModel => false;
    public virtual bool ModelIsReady => false;
    public virtual bool ModelCanHavePhysics => false;
    public virtual bool UsesExternalDataProviders => false;
    public virtual int GetTriangleCount() => 0;
    public virtual long GetMemoryUse() => 0;
    public virtual int GetLicenseMask() => 0;

    /// <summary>Comes back from outdoors to a place on the table that suits it. False if it stands there as well as any toy.</summary>
    internal virtual bool ComeIn() => false;

    public virtual string GetTitle() => "";
    public virtual string GetDescription() => "";

    public void SetModel(BrelunModel model) => m_myModel = model;

    public void ReadyStateChanged()
    {
        bool isReady = IsReady;
        m_readyStateObservers.Tell(observer => observer.ReadyStateChanged(isReady));
    }

    public void AddReadyStateObserver(I_ReadyStateObserver observer)
    {
        if (!m_readyStateObservers.Add(observer))
            Log.Error($"I already had this obverver {observer}");
    }

    public void RemoveReadyStateObserver(I_ReadyStateObserver observer)
    {
        if (!m_readyStateObservers.Remove(observer))
            Log.Error($"I didn't have this obverver {observer}");
    }

    public int GetCollisionLayer() => m_collisionLayer;

    public void SetCollisionLayer(int newLayer)
    {
        if (newLayer == m_collisionLayer)
            return;
        m_collisionLayer = newLayer;
        SceneObject.Layer = newLayer;
        OnCollisionLayerChanged();
    }

    protected virtual void OnCollisionLayerChanged() { }

    /// <summary>Makes the object ready for a voxel copy, which is about to be taken.</summary>
    public virtual void PrepareToBeScanned()
    {
        foreach (NetworkObject child in GetChildren())
            child.PrepareToBeScanned();
    }

    public virtual void ScanComplete()
    {
        foreach (NetworkObject child in GetChildren())
            child.ScanComplete();
    }

    /// <summary>Brings a player who just arrived up to date. Properties, blobs and streams come by their own ways.</summary>
    [Notice]
    private void OnRemotePlayerSpawned(Player newPlayer)
    {
        if (!NetManager.Instance.IsOnline || m_networkView.OrNull() is not { } view)
        {
            Log.Info("On remote player spawned and not online?");
            return;
        }
        if (!view.Tells(newPlayer))
            return;
        TellParent(newPlayer);
        // Somebody else may own it, and say that he has made it, that it falls, or that it isn't for everybody.
        bool tellsAsOwner = view.TellsAsOwner(newPlayer);
        if (m_serializedAuthors.Count > 0 || !tellsAsOwner)
            TellAuthors(newPlayer);
        if (m_currentAttachments.Length > 0 || !tellsAsOwner)
            TellAttachments(newPlayer);
        if (m_isRestricted || !tellsAsOwner)
            view.RPC_Player(nameof(TakeRestriction), newPlayer, m_isRestricted);
        if (tellsAsOwner)
            TellNewcomer(newPlayer);
    }

    /// <summary>Tells a newcomer, on the owner's peer, what was told to all by calls before.</summary>
    protected virtual void TellNewcomer(Player newcomer) { }
}
