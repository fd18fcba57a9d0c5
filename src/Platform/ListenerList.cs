namespace Platform;

/// <summary>Methods that want to hear of something: <see cref="Observers{T}"/> in which each listener is a method.</summary>
public sealed class ListenerList
{
    private readonly Observers<Action> m_listeners = new();

    public int Count => m_listeners.Count;

    public void Add(Action listener) => m_listeners.Add(listener);

    /// <summary>Takes a listener out. False when it wasn't there.</summary>
    public bool Remove(Action listener) => m_listeners.Remove(listener);

    /// <param name="failure">What the log says when a listener fails.</param>
    public void Run(string failure = "A listener failed") => m_listeners.Tell(0, static (listener, _) => listener(), failure);
}

/// <summary>Methods that want to hear of something, and are told what it is.</summary>
public sealed class ListenerList<T>
{
    private readonly Observers<Action<T>> m_listeners = new();

    internal int Count => m_listeners.Count;

    public void Add(Action<T> listener) => m_listeners.Add(listener);
    public void Remove(Action<T> listener) => m_listeners.Remove(listener);

    /// <param name="failure">What the log says when a listener fails.</param>
    public void Run(T value, string failure = "A listener failed") => m_listeners.Tell(value, static (listener, value) => listener(value), failure);
}
