namespace Tests.Shared;

/// <summary>What is thrown away: nothing that runs in every frame may leave any.</summary>
public static class Garbage
{
    private const int k_tries = 5;

    /// <summary>
    /// Bytes that an action allocates on this thread. The least of several tries counts: in some a list grows, and a
    /// collection, which any other test may bring about, takes the rest of the thread's buffer for used.
    /// </summary>
    public static long Of(Action action)
    {
        long least = long.MaxValue;
        for (int i = 0; i < k_tries; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            action();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
