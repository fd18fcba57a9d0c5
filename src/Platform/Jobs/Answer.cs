namespace Platform.Jobs;

/// <summary>Background work whose end somebody waits for.</summary>
/// <param name="work">The job or task, by which the owner names it.</param>
internal sealed class Answer(object owner, object work, Func<bool> isFinished, Action then, CancellationTokenSource? cancel = null)
{
    internal object Owner => owner;
    internal object Work => work;
    internal bool IsFinished => isFinished();
    internal Action Then => then;
    internal bool IsOver { get; private set; }

    /// <summary>Ends the wait: the answer was given, or is no longer wanted.</summary>
    internal void End()
    {
        IsOver = true;
        cancel?.Cancel();
        cancel?.Dispose();
    }
}
