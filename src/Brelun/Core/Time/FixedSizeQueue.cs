using System.Collections.Concurrent;

namespace Brelun.Core;

/// <summary>A queue that forgets its oldest items beyond <see cref="Limit"/>.</summary>
[AnyThread]
public sealed class FixedSizeQueue<T>
{
    private readonly ConcurrentQueue<T> m_items = new();
    private readonly Lock m_gate = new();

    /// <summary>Most items it keeps. Nothing stays in a queue without a limit.</summary>
    public int Limit { get; set; }

    [Agreed]
    public int Count => m_items.Count;

    public void Enqueue(T item)
    {
        m_items.Enqueue(item);
        lock (m_gate)
            while (m_items.Count > Limit && m_items.TryDequeue(out _))
            {
            }
    }

    [Agreed]
    public bool TryDequeue([MaybeNullWhen(false)] out T item) => m_items.TryDequeue(out item);
    public bool TryPeek([MaybeNullWhen(false)] out T item) => m_items.TryPeek(out item);
    public void Clear() => m_items.Clear();
}
