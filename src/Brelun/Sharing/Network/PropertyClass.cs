namespace Brelun.Sharing;

/// <summary>
/// The replicated properties of one network object. Its components write short keys; the changes of a frame leave
/// together, one call for each component, and reach every peer, the writer included, the same way.
/// </summary>
public sealed partial class PropertyClass : Component
{
    /// <summary>All components in order of registration.</summary>
    private readonly List<PropertyClassComponent> m_components = [];

    /// <summary>Tables that came before their component, by its number.</summary>
    private readonly Dictionary<int, PropertyTable> m_pendingUpdateMessages = [];

    /// <summary>What others have changed in the last moment, for newcomers.</summary>
    private readonly HashSet<(int Component, string Key)> m_toRepeat = [];

    private NetView? m_networkView;
    private bool m_performUpdateNextFrame;

    internal IEnumerable<long> UsedBlobs => m_components.SelectMany(component => component.UsedBlobs);

    /// <summary>Bytes of some property are still on their way: what is saved now would lack them.</summary>
    public bool IsStillLoading => m_components.Exists(component => component.AwaitsBlobSince is not null);

    /// <summary>When the first of these bytes were promised, in the world's time.</summary>
    internal double? LoadsSince => m_components.Min(component => component.AwaitsBlobSince);

    internal bool HasBytes => m_components.Exists(component => component.HasBytes);

    /// <summary>Nobody has told yet what some component holds.</summary>
    internal bool IsUnknown => m_components.Exists(static component => !component.IsInitialized);

    /// <summary>Bytes made here haven't reached the others.</summary>
    internal bool IsStillSending => m_components.Exists(component => component.IsUploading);

    internal NetView? View => m_networkView;

    /// <summary>When another player last changed it, in the world's unscaled time.</summary>
    internal double ChangedByOthers { get; private set; } = double.NegativeInfinity;

    internal bool HasStarted { get; private set; }

    /// <summary>Whether tables go to peers at all.</summary>
    internal bool IsShared => m_networkView.IsAlive() && NetManager.Instance.IsOnline;

    /// <summary>Whether tables would go to peers if the line weren't broken, or the room being left.</summary>
    internal bool IsCutOff => m_networkView.IsAlive() && !NetManager.Instance.IsConnected;

    protected override void OnCreated()
    {
        m_networkView = Get<NetView>();
        if (!m_networkView.IsAlive())
            Log.Info("propertyclass found no netview, running locally");
    }

    protected override void OnStart()
    {
        HasStarted = true;
        foreach (PropertyClassComponent component in m_components.ToArray())
            component.Start();
    }

    protected override void OnDestroyed()
    {
        ReturnShares();
        if (m_networkView is not { } view || NetManager.Instance.OrNull() is not { IsOnline: true })
            return;
        foreach (PropertyClassComponent component in m_components)
            component.RemoveBlobs(view.IsMasterOfView());
    }

    /// <param name="firstValues">What the component will share when it starts, for whoever saves it earlier.</param>
    /// <param name="allows">Which values others may write; without it any.</param>
    public void RegisterComponent(I_PropertyClassComponent component, Func<PropertyTable>? firstValues = null, Func<string, object?, bool>? allows = null)
    {
        int id = component.GetComponentId();
        if (Find(id) is not null)
        {
            Log.Error($"Component already registered!, id: {id}");
            return;
        }
        var entry = new PropertyClassComponent(component, this, id, firstValues, allows);
        m_components.Add(entry);
        if (m_pendingSaveDataMap.Remove(id, out PendingSaveData saved))
            entry.Load(saved);
        if (!m_pendingUpdateMessages.Remove(id, out PropertyTable? updates))
            return;
        entry.Sift(updates);
        entry.Receive(updates, m_networkView.OrNull()?.Owner?.Number ?? 0);
    }

    public void UnregisterComponent(I_PropertyClassComponent component)
    {
        int id = component.GetComponentId();
        if (m_components.RemoveAll(entry => entry.Id == id) == 0)
            Log.Error($"Component wasn't registered!, id: {id}");
        m_pendingSaveDataMap.Remove(id);
        m_pendingUpdateMessages.Remove(id);
    }

    /// <summary>Queues one change for the end of this frame. Null removes the key.</summary>
    public void UpdateProperty(I_PropertyClassComponent component, string key, object? value)
    {
        if (FindOrLog(component, nameof(UpdateProperty)) is not { } entry || !entry.Queue(key, value) || m_performUpdateNextFrame)
            return;
        m_performUpdateNextFrame = true;
        World.Service<PropertyFlush>().Add(this);
        World.Service<Handiwork>().Note(Handiwork.DEED.CHANGED, m_networkView);
    }

    /// <summary>Sends a table now.</summary>
    public void SetProperties(I_PropertyClassComponent component, PropertyTable? propertiesToSet) =>
        FindOrLog(component, nameof(SetProperties))?.Set(propertiesToSet);

    /// <summary>Whether values were set, received or loaded on this peer.</summary>
    public bool HasInitializedValues(I_PropertyClassComponent component) =>
        FindOrLog(component, nameof(HasInitializedValues)) is { IsInitialized: true };

    [Agreed]
    public bool PropertyExists(I_PropertyClassComponent component, string key) =>
        FindOrLog(component, nameof(PropertyExists)) is { } entry && entry.Properties.ContainsKey(key);

    /// <summary>The current values themselves, not a copy.</summary>
    [Agreed]
    public PropertyTable? GetProperties(I_PropertyClassComponent component) =>
        FindOrLog(component, nameof(GetProperties))?.Properties;

    /// <summary>Of what outlasts a room, nobody in the next one has heard what was changed in the last.</summary>
    [Notice]
    private void OnRoomIsEntered() => m_components.ForEach(static component => component.ForgetUnconfirmed());

    internal void Flush()
    {
        // From here on handlers may queue changes again: those go out with the next frame.
        m_performUpdateNextFrame = false;
        if (!this.IsAlive())
            return;
        foreach (PropertyClassComponent component in m_components.ToArray())
        {
            component.TellRest();
            component.SendQueued();
        }
    }

    [RemoteCall(ForNewcomers = true)]
    private void RPCPropChanged(int componentId, PropertyTable propertiesThatChanged, Sender sender)
    {
        if (sender.PlayerNumber == World.Room.LocalPlayer.Number)
        {
            Find(componentId)?.Confirm(propertiesThatChanged);
            return;
        }
        if (!m_networkView!.Believes(sender))
            return;
        if (IsKept(componentId))
        {
            KeepValues(componentId, propertiesThatChanged);
            return;
        }
        World.Service<Handiwork>().WarnOf(m_networkView!, Handiwork.DEED.CHANGED);
        ChangedByOthers = World.Clock.UnscaledTime;
        PropertyClassComponent? entry = Find(componentId);
        entry?.Sift(propertiesThatChanged);
        TakeIn(componentId, propertiesThatChanged, sender);
        if (entry is not null)
        {
            if (m_networkView!.RepeatForNewcomers(RepeatChanges))
                m_toRepeat.Clear();
            m_toRepeat.UnionWith(propertiesThatChanged.Keys.Select(key => (componentId, key)));
            entry.Receive(propertiesThatChanged, sender.PlayerNumber);
        }
        else
            Park(componentId, propertiesThatChanged);
    }

    private void Park(int componentId, PropertyTable table)
    {
        PropertyTable waiting = m_pendingUpdateMessages.GetValueOrDefault(componentId) ?? [];
        foreach ((string key, object? value) in table)
            if (value is null)
                waiting.Remove(key);
            else
                waiting[key] = value;
        if (waiting.Count > 0)
            m_pendingUpdateMessages[componentId] = waiting;
        else
            m_pendingUpdateMessages.Remove(componentId);
    }

    internal void SendToAll(int componentId, PropertyTable table)
    {
        m_networkView!.Call(nameof(RPCPropChanged), To.AllThroughServer, componentId, table);
        NetManager.Instance.SendRPCsOnLateUpdate();
    }

    [Notice]
    private void OnRemotePlayerSpawned(Player newPlayer)
    {
        if (!IsShared)
        {
            Log.Info("On remote player spawned and not online?");
            return;
        }
        if (!m_networkView!.Tells(newPlayer))
            return;
        foreach (PropertyClassComponent component in m_components)
            Tell(newPlayer, component.Id, component.ForNewcomer());
        NetManager.Instance.SendRPCsOnLateUpdate();
    }

    private void Tell(Player newcomer, int componentId, PropertyTable table)
    {
        if (table.Count > 0)
            m_networkView!.RPC_Player(nameof(RPCPropChanged), newcomer, componentId, table);
    }

    private void RepeatChanges(Player newcomer)
    {
        foreach (IGrouping<int, string> keys in m_toRepeat.GroupBy(change => change.Component, change => change.Key))
            if (Find(keys.Key) is { } component)
                Tell(newcomer, component.Id, component.ForNewcomer(keys));
    }

    private PropertyClassComponent? Find(int componentId)
    {
        foreach (PropertyClassComponent component in m_components)
            if (component.Id == componentId)
                return component;
        return null;
    }

    private PropertyClassComponent? FindOrLog(I_PropertyClassComponent component, string caller)
    {
        int id = component.GetComponentId();
        PropertyClassComponent? entry = Find(id);
        if (entry is null)
            Log.Error($"{caller} called but component not registered!: {id}");
        return entry;
    }
}
