namespace Brelun.Core;

/// <summary>Tells the owners of worker jobs, on the main thread and in a later frame, that their jobs are done.</summary>
public sealed class JobSystemScheduler : Singleton<JobSystemScheduler>
{
    /// <summary>Starts a job and registers it.</summary>
    public JobHandle ScheduleJob(I_Job job, Action? callback) =>
        RegisterScheduledJob(World.Background.Schedule(job), callback);

    /// <summary>Registers a job that the caller has started. One job may be registered more than once.</summary>
    public JobHandle RegisterScheduledJob(JobHandle theHandle, Action? callback)
    {
        World.Background.WhenDone(this, theHandle, () =>
        {
            if (callback.IsBound())
                callback();
            else
                Log.Warning("the callback was null");
        });
        return theHandle;
    }

    /// <summary>Waits for the job and forgets it; its callback never runs.</summary>
    public bool ForceCompleteJob(JobHandle theHandle)
    {
        if (!World.Background.Forget(this, theHandle))
        {
            Log.Error("failed to complete job, it was not found ");
            return false;
        }
        theHandle.Complete();
        return true;
    }

    /// <summary>Waits for the job, too: it can't be stopped, only finished early and forgotten.</summary>
    public bool CancelJob(JobHandle theHandle) => ForceCompleteJob(theHandle);

    [Agreed]
    public bool HasRegisteredJob(JobHandle theHandle) => World.Background.IsAwaited(this, theHandle);
}
