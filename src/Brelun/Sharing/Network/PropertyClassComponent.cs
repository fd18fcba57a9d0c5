namespace Brelun.Sharing;

/// <summary>The properties of one registered component.</summary>
internal sealed partial class PropertyClassComponent(
    I_PropertyClassComponent component, PropertyClass owner, int id, Func<PropertyTable>? firstValues, Func<string, object?, bool>? allows)
{
    private readonly I_PropertyClassComponent m_delegate = component;
    private readonly PropertyClass m_owner = owner;
    private PropertyTable m_outgoingHash = [];

    /// <summary>What the room may hold where own changes have not come back from it yet, by key: the value before them, then each that was sent.</summary>
    private readonly Dictionary<string, List<object?>> m_unconfirmed = [];

    /// <summary>Keys that others have changed once more in this frame, of which the component hears later.</summary>
    private readonly HashSet<string> m_untold = [];

    private int m_frameOfNews;
    private bool m_wasLoadedFromSave;

    public int Id { get; } = id;

    /// <summary>The current values. A key that is there has a value.</summary>
    public PropertyTable Properties { get; } = [];

    public bool IsInitialized { get; private set; }

    /// <summary>Values that the others may have where there is a newer one here.</summary>
    public IEnumerable<(string Key, object? Value)> FormerValues =>
        m_unconfirmed.SelectMany(static change => change.Value, static (change, value) => (change.Key, value));

    public void Start()
    {
        if (!m_wasLoadedFromSave)
            return;
        if (m_owner.IsShared)
            Send(ForTransmission(Properties), []);
        else
            NotifyChanged(Properties);
    }

    /// <summary>Notes a change for the end of the frame. False when the value is the present one.</summary>
    public bool Queue(string key, object? value)
    {
        if (value is not null && Properties.TryGetValue(key, out object? current) && value.Equals(current) && !m_outgoingHash.ContainsKey(key))
            return false;
        m_outgoingHash[key] = value;
        IsInitialized = true;
        return true;
    }

    public void SendQueued()
    {
        if (m_outgoingHash.Count == 0)
            return;
        PropertyTable queued = m_outgoingHash;
        m_outgoingHash = [];
        Set(queued);
    }

    public void Set(PropertyTable? table)
    {
        if (table is not { Count: > 0 })
            return;
        IsInitialized = true;
        // What was to change before this is out of date: sent later, it would win.
        foreach (string key in table.Keys)
            m_outgoingHash.Remove(key);
        if (m_owner.IsShared)
        {
            Send(ForTransmission(table), table);
            return;
        }
        if (m_owner.IsCutOff)
            NoteUnconfirmed(table);
        Cache(table);
        NotifyChanged(table);
    }

    /// <summary>Leaves out what the component would not show: it would be saved, and told to newcomers, who then saw nothing of the whole thing.</summary>
    public void Sift(PropertyTable sent)
    {
        LeaveOutSenseless(sent);
        PropertyTable news = ValuesOf(m_untold);
        foreach ((string key, object? value) in sent)
            news[key] = value;
        if (!m_delegate.Allows(news))
            sent.Clear();
    }

    private PropertyTable LeaveOutSenseless(PropertyTable wired)
    {
        foreach ((string key, object? value) in wired.ToArray())
            if (!PropertyClass.IsShort(value) || allows?.Invoke(key, value) == false)
            {
                Log.Warning($"Refused what is not for {m_delegate}");
                wired.Remove(key);
            }
        return wired;
    }

    /// <summary>
    /// Takes over a change by somebody else. What this peer has changed meanwhile reached the room later, so it stays:
    /// that way all peers end with the same values.
    /// </summary>
    public void Receive(PropertyTable table, int sender)
    {
        if (table.Count == 0)
            return;
        foreach (string key in m_unconfirmed.Keys)
            if (table.Remove(key, out object? value) && IsBlob(key) && value is long blobId && blobId != m_binaryBlobEntries.GetValueOrDefault(key).BlobId)
                Discard(blobId);
        PropertyTable received = TakeIn(table, sender);
        if (m_frameOfNews != m_owner.World.Clock.Frame)
        {
            m_frameOfNews = m_owner.World.Clock.Frame;
            NotifyChanged(received);
            return;
        }
        // However often others change it, the component has to follow only once more.
        if (m_untold.Count == 0)
            m_owner.World.Service<PropertyFlush>().Add(m_owner);
        m_untold.UnionWith(received.Keys);
    }

    public void TellRest()
    {
        if (m_untold.Count > 0)
            NotifyChanged([]);
    }

    /// <summary>Notes that an own change has come back from the room.</summary>
    public void Confirm(PropertyTable table)
    {
        foreach (string key in table.Keys)
            if (m_unconfirmed.TryGetValue(key, out List<object?>? values) && values.Count > 2)
                values.RemoveAt(0);
            else
                m_unconfirmed.Remove(key);
    }

    public void ForgetUnconfirmed() => m_unconfirmed.Clear();

    private PropertyTable TakeIn(PropertyTable table, int sender = 0)
    {
        PropertyTable received = FromTransmission(table, sender);
        IsInitialized = true;
        Cache(received);
        return received;
    }

    private void Cache(PropertyTable table)
    {
        Properties.EnsureCapacity(table.Count);
        Change(Properties, table);
    }

    private static void Change(PropertyTable values, PropertyTable changes)
    {
        foreach ((string key, object? value) in changes)
        {
            if (value is null)
                values.Remove(key);
            else
                values[key] = value;
        }
    }

    private PropertyTable ValuesOf(IEnumerable<string> keys) => keys.ToDictionary(key => key, key => Properties.GetValueOrDefault(key));

    /// <summary>Tells the component what has changed, in a table of its own that it may keep or change.</summary>
    private void NotifyChanged(PropertyTable table)
    {
        PropertyTable news = ValuesOf(m_untold.Union(table.Keys));
        m_untold.Clear();
        if (news.Count == 0 || !m_delegate.IsAlive())
            return;
        try
        {
            m_delegate.OnPropertiesChanged(news);
        }
        catch (Exception e)
        {
            // The others of the set, and whoever changed it, go on.
            Log.Error($"{m_delegate} failed in OnPropertiesChanged", e);
        }
    }

    /// <summary>Sends a table to all. It counts here at once.</summary>
    /// <param name="values">The same as the component has them.</param>
    private void Send(PropertyTable table, PropertyTable values)
    {
        // All of it may be on its way by another channel.
        if (table.Count > 0)
            Tell(table);
        Cache(values);
        if (table.Count > 0)
            NotifyChanged(TakeIn(table));
    }

    /// <summary>Tells all once more what some properties hold here.</summary>
    public void Repeat(IEnumerable<string> keys)
    {
        if (m_owner.IsShared && ForNewcomer(keys) is { Count: > 0 } table)
            Tell(table);
    }

    private void Tell(PropertyTable table)
    {
        NoteUnconfirmed(table);
        m_owner.SendToAll(Id, table);
    }

    private void NoteUnconfirmed(PropertyTable table)
    {
        foreach ((string key, object? value) in table)
        {
            if (!m_unconfirmed.TryGetValue(key, out List<object?>? values))
                m_unconfirmed.Add(key, values = [Properties.GetValueOrDefault(key)]);
            values.Add(value);
        }
    }
}
