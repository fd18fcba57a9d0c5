using System.Collections.Concurrent;

namespace Brelun.VoxelEngine;

/// <summary>Large things that jobs borrow again and again, so that strokes allocate next to nothing.</summary>
internal static class Pool<T> where T : class, new()
{
    private static readonly ConcurrentBag<T> s_free = [];

    internal static T Rent() => s_free.TryTake(out T? known) ? known : new T();

    /// <summary>Gives back what was rented: nobody may use it any more. Whoever rents it next finds it as it is.</summary>
    internal static void Return(T item) => s_free.Add(item);
}
