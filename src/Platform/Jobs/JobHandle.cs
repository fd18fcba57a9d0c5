namespace Platform.Jobs;

/// <summary>Names one scheduled job. The default handle names none and counts as finished.</summary>
public readonly record struct JobHandle
{
    internal JobHandle(Job job) => Job = job;

    internal Job? Job { get; }

    public bool IsFinished => Job?.IsFinished ?? true;

    /// <summary>
    /// Returns once the job is done. What has not begun yet, the job or one it depends on, runs right here, so that
    /// nobody waits behind unrelated work.
    /// </summary>
    public void Complete() => Job?.Complete();
}
