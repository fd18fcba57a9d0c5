namespace Cloud;

/// <summary>Lets heavy work run few at a time. Whoever waits for a turn takes no thread.</summary>
internal static class Turns
{
    /// <summary>Waits for a turn, which lasts until the result is disposed.</summary>
    internal static async Task<IDisposable> Take(this SemaphoreSlim turns, CancellationToken cancel)
    {
        await turns.WaitAsync(cancel);
        return new Turn(turns);
    }

    private sealed class Turn(SemaphoreSlim turns) : IDisposable
    {
        public void Dispose() => turns.Release();
    }
}
