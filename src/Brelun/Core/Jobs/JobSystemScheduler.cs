namespace Brelun.Core;

/// <summary>Tells the owners of worker jobs, on the main thread and in a later frame, that their jobs are done.</summary>
public sealed class JobSystemScheduler : Singleton<JobSystemScheduler>
{
    private readonly record struct JobInfo(JobHandle theHandle, Action? callback);

    private readonly List<JobInfo> m_tasks = [];
    private readonly List<JobInfo> m_completedTasks = [];

    /// <summary>Starts a job and registers it.</summary>
    public JobHandle ScheduleJob(I_Job job, Action? callback) =>
        RegisterScheduledJob(World.Background.Schedule(job), callback);

    /// <summary>Registers a job that the caller has started. One job may be registered more than once.</summary>
    public JobHandle RegisterScheduledJob(JobHandle theHandle, Action? callback)
    {
        m_tasks.Add(new JobInfo(theHandle, callback));
        return theHandle;
    }

    /// <summary>Waits for the job and forgets it; its callback never runs.</summary>
    public bool ForceCompleteJob(JobHandle theHandle)
    {
        int index = m_tasks.FindIndex(info => info.theHandle == theHandle);
        if (index < 0)
        {
            Log.Error("failed to complete job, it was not found ");
            return false;
        }
        theHandle.Complete();
        m_tasks.RemoveAt(index);
        return true;
    }

    /// <summary>The same: a job can't be stopped, only finished early and forgotten.</summary>
    public bool CancelJob(JobHandle theHandle) => ForceCompleteJob(theHandle);

    public bool HasRegisteredJob(JobHandle theHandle) => m_tasks.Exists(info => info.theHandle == theHandle);

    protected override void OnCreated() => World.Delivering.Add(DeliverFinished);
    protected override void OnDestroyed() => World.Delivering.Remove(DeliverFinished);

    private void DeliverFinished()
    {
        foreach (JobInfo info in m_tasks)
            if (info.theHandle.IsFinished)
                m_completedTasks.Add(info);
        foreach (JobInfo info in m_completedTasks)
        {
            // A callback before this one may have completed or cancelled the job.
            if (!m_tasks.Remove(info))
                Log.Info("How on earth did we not remove the task? ");
            else if (info.callback.IsBound())
                info.callback.RunGuarded("The callback of a job failed");
            else
                Log.Warning("the callback was null");
        }
        m_completedTasks.Clear();
    }
}
