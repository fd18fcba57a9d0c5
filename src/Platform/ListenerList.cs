namespace Platform;

/// <summary>
/// Calls its listeners in the order they were added. One that fails is logged and does not stop the others; one that
/// is added or removed during a run counts from the next run on.
/// </summary>
public sealed class ListenerList
{
    private Action[] m_listeners = [];

    public void Add(Action listener) => m_listeners = [.. m_listeners, listener];

    public void Remove(Action listener) => m_listeners = ListenerArrays.Without(m_listeners, listener);

    /// <param name="failure">What the log says when a listener fails.</param>
    public void Run(string failure = "A listener failed")
    {
        foreach (Action listener in m_listeners)
        {
            try
            {
                listener();
            }
            catch (Exception e)
            {
                Log.Error(failure, e);
            }
        }
    }
}

/// <summary>The same for listeners that are told something.</summary>
public sealed class ListenerList<T>
{
    private Action<T>[] m_listeners = [];

    public void Add(Action<T> listener) => m_listeners = [.. m_listeners, listener];

    public void Remove(Action<T> listener) => m_listeners = ListenerArrays.Without(m_listeners, listener);

    /// <param name="failure">What the log says when a listener fails.</param>
    public void Run(T value, string failure = "A listener failed")
    {
        foreach (Action<T> listener in m_listeners)
        {
            try
            {
                listener(value);
            }
            catch (Exception e)
            {
                Log.Error(failure, e);
            }
        }
    }
}

internal static class ListenerArrays
{
    internal static T[] Without<T>(T[] listeners, T listener) where T : Delegate
    {
        int index = Array.IndexOf(listeners, listener);
        return index < 0 ? listeners : [.. listeners[..index], .. listeners[(index + 1)..]];
    }
}
