namespace Platform.Jobs;

/// <summary>
/// What a world has running on other threads. Such work never touches the scene; its owner picks up the result in a
/// later frame.
/// </summary>
public sealed partial class BackgroundWork(I_LogSink? log)
{
    private readonly Lock m_gate = new();
    private readonly List<JobHandle> m_jobs = [];
    private readonly List<Task> m_tasks = [];

    /// <summary>Tasks that frames no longer wait for.</summary>
    private readonly List<Task> m_slowTasks = [];

    /// <summary>How long a frame that waits for tasks does so at the most. They go on beside the next ones then.</summary>
    public TimeSpan LongestWait { get; set; } = Timeout.InfiniteTimeSpan;

    /// <summary>Whether results may come.</summary>
    public bool IsBusy
    {
        get
        {
            lock (m_gate)
                return m_jobs.Count + m_tasks.Count + m_answers.Count > 0;
        }
    }

    /// <summary>Starts a job as soon as a thread is free and all jobs in <paramref name="after"/> are done.</summary>
    public JobHandle Schedule(I_Job job, params ReadOnlySpan<JobHandle> after) => Schedule(job.Execute, after);

    /// <inheritdoc cref="Schedule(I_Job, ReadOnlySpan{JobHandle})"/>
    public JobHandle Schedule([AnyThread] Action work, params ReadOnlySpan<JobHandle> after)
    {
        var job = new Job(work, log);
        var handle = new JobHandle(job);
        lock (m_gate)
            m_jobs.Add(handle);
        job.Schedule(after);
        return handle;
    }

    /// <summary>Starts a task whose owner looks after its failure.</summary>
    public Task Run([AnyThread] Action work, TaskScheduler on) => Follow(Task.Factory.StartNew(
        () =>
        {
            using (Log.Into(log))
                work();
        },
        CancellationToken.None, TaskCreationOptions.DenyChildAttach, on));

    /// <summary>Counts other work in, so that a world stepped by hand waits for it too.</summary>
    public Task Follow(Task task)
    {
        lock (m_gate)
            m_tasks.Add(task);
        return task;
    }

    /// <summary>Returns once all work has ended, also what was begun meanwhile.</summary>
    public void WaitForAll() => WaitFor(Timeout.InfiniteTimeSpan);

    private void WaitFor(TimeSpan longest)
    {
        while (TakeAny(out JobHandle[] jobs, out Task[] tasks))
        {
            foreach (JobHandle job in jobs)
                job.Complete();
            // Their owners see the failures.
            Task.WhenAll(tasks).WaitAsync(longest).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
            m_slowTasks.AddRange(tasks.Where(static task => !task.IsCompleted));
        }
    }

    /// <summary>The world ends: nobody waits for answers, but what was begun is finished.</summary>
    internal void Close()
    {
        m_answers.ForEach(static answer => answer.End());
        m_answers.Clear();
        m_slowTasks.ForEach(task => Follow(task));
        WaitForAll();
    }

    internal void BeginFrame(bool waits)
    {
        EndAbandoned();
        if (waits)
        {
            m_slowTasks.RemoveAll(static task => task.IsCompleted);
            WaitFor(LongestWait);
            return;
        }
        lock (m_gate)
        {
            m_jobs.RemoveAll(static job => job.IsFinished);
            m_tasks.RemoveAll(static task => task.IsCompleted);
        }
    }

    private bool TakeAny(out JobHandle[] jobs, out Task[] tasks)
    {
        lock (m_gate)
        {
            (jobs, tasks) = ([.. m_jobs], [.. m_tasks]);
            m_jobs.Clear();
            m_tasks.Clear();
        }
        return jobs.Length + tasks.Length > 0;
    }
}
