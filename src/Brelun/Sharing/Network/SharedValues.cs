namespace Brelun.Sharing;

/// <summary>
/// What a component shares with all peers. Each value is declared once; the first set, what is written and what arrives
/// follow from that. Made in the constructor of its component, which passes on what it hears in
/// <see cref="I_PropertyClassComponent.OnPropertiesChanged"/>.
/// </summary>
/// <param name="isForOwner">Only the peer that owns the object writes; what others set holds for themselves alone.</param>
public sealed class SharedValues(I_PropertyClassComponent component, bool isForOwner = false)
{
    private const int k_mostUnknown = 8, k_longestUnknown = 100;

    private readonly List<SharedValue> m_all = [];

    /// <summary>Keys that a newer build of the program has written.</summary>
    private readonly HashSet<string> m_unknown = [];

    /// <summary>Which further values others may write, as they travel; null for keys that say nothing here.</summary>
    internal Func<string, object?, bool?>? AllowsToo { get; init; }

    private PropertyClass? m_properties;
    private NetView? m_view;

    /// <summary>All values are on their way or there: from now on changes follow one by one.</summary>
    public bool AreShared => m_properties.OrNull() is { } properties && properties.HasInitializedValues(component);

    /// <param name="changed">
    /// Runs on every peer, the writer's too, after all values of a message have been taken over: in the order of
    /// declaration, and once even if several values name it.
    /// </param>
    /// <param name="allows">What peers and files may send. Broken numbers and unknown names of an enumeration never pass.</param>
    public SharedValue<T> Add<T>(string key, T first, Action? changed = null, Predicate<T>? allows = null)
    {
        var value = new SharedValue<T>(this, key, first, changed, allows);
        m_all.Add(value);
        return value;
    }

    /// <summary>Adds a value whose change concerns nothing else: the listener gets the new one.</summary>
    public SharedValue<T> Add<T>(string key, T first, Action<T> changed, Predicate<T>? allows = null)
    {
        SharedValue<T> value = null!;
        return value = Add(key, first, () => changed(value.Value), allows);
    }

    /// <summary>Begins to share the values. Those that have come already are told at once. False when the object has no property set.</summary>
    public bool Join()
    {
        var owner = (Component)component;
        m_view = owner.Get<NetView>();
        m_properties = owner.Get<PropertyClass>();
        m_properties.OrNull()?.RegisterComponent(component, Describe, Allows);
        return m_properties.IsAlive();
    }

    public void Leave()
    {
        m_properties.OrNull()?.UnregisterComponent(component);
        m_properties = null;
    }

    /// <summary>Shares all values unless they were loaded or came from elsewhere. For <c>OnStart</c>.</summary>
    public void ShareFirst()
    {
        if (!m_properties.IsAlive() || AreShared || !IsOurs)
            return;
        m_properties.SetProperties(component, Describe());
    }

    private bool Allows(string key, object? wired) =>
        m_all.Find(value => value.Key == key)?.Allows(wired) ?? AllowsToo?.Invoke(key, wired) ?? IsForOthers(key, wired);

    /// <summary>Whether a value that this build doesn't know is kept and passed on, as a few small ones are: whoever comes later may know them.</summary>
    private bool IsForOthers(string key, object? wired) => wired switch
    {
        null => m_unknown.Contains(key),
        bool or byte or int or float or Vector3 or Quaternion or string { Length: <= k_longestUnknown } =>
            m_unknown.Contains(key) || (key.Length <= k_longestUnknown && m_unknown.Count < k_mostUnknown && m_unknown.Add(key)),
        _ => false,
    };

    private PropertyTable Describe()
    {
        var table = new PropertyTable();
        foreach (SharedValue value in m_all)
            if (value.Wired is { } wired)
                table[value.Key] = wired;
        return table;
    }

    /// <summary>Sends what has changed now, and not with the end of the frame.</summary>
    public void SendNow() => m_properties.OrNull()?.Flush();

    /// <summary>Sends a table of keys that have no value here, because nobody knows how many there are.</summary>
    public void SendNow(PropertyTable table)
    {
        if (table.Count > 0)
            World.Current.Service<Handiwork>().Note(Handiwork.DEED.CHANGED, m_view);
        m_properties.OrNull()?.SetProperties(component, table);
    }

    public void Take(PropertyTable changed)
    {
        List<Action> reactions = [];
        foreach (SharedValue value in m_all)
            if (value.TakeFrom(changed) && value.Changed is { } reaction && !reactions.Contains(reaction))
                reactions.Add(reaction);
        reactions.ForEach(reaction => reaction());
    }

    internal void Write(SharedValue value)
    {
        if (AreShared && (!isForOwner || IsOurs))
            m_properties!.UpdateProperty(component, value.Key, value.Wired);
    }

    private bool IsOurs => !m_view.IsAlive() || m_view.IsMasterOfView();
}
