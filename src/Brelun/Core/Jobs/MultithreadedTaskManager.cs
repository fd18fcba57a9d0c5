namespace Brelun.Core;

/// <summary>
/// Runs plain actions on at most two other threads, in the order they were given, and tells their owners on the main
/// thread in a later frame. An action touches nothing of the scene.
/// </summary>
public sealed class MultithreadedTaskManager : Singleton<MultithreadedTaskManager>
{
    private const int k_workers = 2;

    private readonly TaskScheduler m_workers = new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, k_workers).ConcurrentScheduler;

    public Task? RunActionInParalell(Action? action, Action? callback)
    {
        if (action is null)
        {
            Log.Error("action was null");
            return null;
        }
        if (World.CurrentOrNull != World)
        {
            Log.Warning("RunActionInParalell was called from outside the main thread!!");
            action();
            callback?.Invoke();
            return null;
        }
        Task task = World.Background.Run(action, m_workers);
        World.Background.WhenDone(this, task, () =>
        {
            // The owner learns of it from what is missing of its result.
            if (task.Exception?.InnerException is { } failure)
                Log.Error("A task in the background failed", failure);
            if (callback.IsBound())
                callback();
        });
        return task;
    }

    /// <summary>The action runs on to its end, but the callback never runs.</summary>
    public void ForgetTask(Task task)
    {
        if (!World.Background.Forget(this, task))
            Log.Warning("something is off, we were told to cancel a task but we don't know of it");
    }

    /// <summary>
    /// Waits for the task, then runs its callback and those of all others that have finished. Throws what the action
    /// threw.
    /// </summary>
    public void CompleteTask(Task task)
    {
        if (!World.Background.IsAwaited(this, task))
        {
            Log.Warning("something is off, we were told to complete a task but we don't know of it");
            return;
        }
        task.GetAwaiter().GetResult();
        CheckForCompletedTasks();
    }

    /// <summary>Tells the owners of finished tasks now; by itself that happens once a frame.</summary>
    public void CheckForCompletedTasks() => World.Background.Deliver(this);
}
