namespace Brelun.Core;

/// <summary>The properties of one registered component.</summary>
internal sealed partial class PropertyClassComponent(I_PropertyClassComponent component, PropertyClass owner, int id)
{
    private readonly I_PropertyClassComponent m_delegate = component;
    private readonly PropertyClass m_owner = owner;
    private PropertyTable m_outgoingHash = [];
    private bool m_wasLoadedFromSave;

    public int Id { get; } = id;

    /// <summary>The current values. A key that is there has a value.</summary>
    public PropertyTable Properties { get; } = [];

    public bool IsInitialized { get; private set; }

    public void Start()
    {
        if (!m_wasLoadedFromSave)
            return;
        if (m_owner.IsShared)
            SendToAll(Properties);
        else
            NotifyChanged(Properties);
    }

    /// <summary>False when the value is the present one.</summary>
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
        Cache(table);
        if (m_owner.IsShared)
            SendToAll(table);
        else
            NotifyChanged(table);
    }

    public void Receive(PropertyTable table)
    {
        PropertyTable received = FromTransmission(table);
        IsInitialized = true;
        Cache(received);
        NotifyChanged(received);
    }

    private void Cache(PropertyTable table)
    {
        foreach ((string key, object? value) in table)
        {
            if (value is null)
                Properties.Remove(key);
            else
                Properties[key] = value;
        }
    }

    /// <summary>The component gets a table of its own: it may keep it or change it.</summary>
    private void NotifyChanged(PropertyTable table)
    {
        if (table.Count == 0 || !m_delegate.IsAlive())
            return;
        try
        {
            m_delegate.OnPropertiesChanged(new PropertyTable(table));
        }
        catch (Exception e)
        {
            // The others of the set, and whoever changed it, go on.
            Log.Error($"{m_delegate} failed in OnPropertiesChanged", e);
        }
    }

    private void SendToAll(PropertyTable table) => m_owner.SendToAll(Id, ForTransmission(table));
}
