namespace Platform.Jobs;

/// <summary>One piece of work. Whoever takes it first runs it: a pool thread, or the thread that waits for it.</summary>
internal sealed class Job(Action work, I_LogSink? log) : IThreadPoolWorkItem
{
    private readonly Lock m_gate = new();
    private readonly ManualResetEventSlim m_finished = new();
    private readonly List<Job> m_followers = [];

    // Let go of at the end: a handle may be kept for long.
    private Action? m_work = work;
    private Job[] m_dependencies = [];
    private int m_missing = 1;

    internal bool IsFinished => m_finished.IsSet;

    internal void Schedule(ReadOnlySpan<JobHandle> after)
    {
        foreach (JobHandle handle in after)
            if (handle.Job is { } dependency && dependency.TryAddFollower(this))
                m_dependencies = [.. m_dependencies, dependency];
        DependencyFinished();
    }

    /// <summary>Returns once the work is done. Only unfinished work of other threads is waited for.</summary>
    internal void Complete()
    {
        if (IsFinished)
            return;
        foreach (Job dependency in m_dependencies)
            dependency.Complete();
        Execute();
        m_finished.Wait();
    }

    public void Execute()
    {
        if (Interlocked.Exchange(ref m_work, null) is not { } work)
            return;
        using (Log.Into(log))
        {
            try
            {
                work();
            }
            catch (Exception e)
            {
                Log.Error("A job failed", e);
            }
        }
        Finish();
    }

    private void Finish()
    {
        m_dependencies = [];
        lock (m_gate)
            m_finished.Set();
        foreach (Job follower in m_followers)
            follower.DependencyFinished();
        m_followers.Clear();
    }

    private bool TryAddFollower(Job follower)
    {
        lock (m_gate)
        {
            if (IsFinished)
                return false;
            Interlocked.Increment(ref follower.m_missing);
            m_followers.Add(follower);
            return true;
        }
    }

    private void DependencyFinished()
    {
        if (Interlocked.Decrement(ref m_missing) == 0)
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }
}
