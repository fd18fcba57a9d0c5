namespace Brelun.Core;

/// <summary>
/// Runs plain actions on at most two other threads, in the order they were given, and tells their owners on the main
/// thread in a later frame. An action touches nothing of the scene.
/// </summary>
public sealed class MultithreadedTaskManager : Singleton<MultithreadedTaskManager>
{
    private const int k_workers = 2;

    private readonly record struct TaskInfo(Task theTask, Action? callback);

    private readonly List<TaskInfo> m_tasks = [];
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
        m_tasks.Add(new TaskInfo(task, callback));
        return task;
    }

    /// <summary>The action runs on to its end, but the callback never runs.</summary>
    public void ForgetTask(Task task)
    {
        if (TryFind(task, out TaskInfo info))
            m_tasks.Remove(info);
        else
            Log.Warning("something is off, we were told to cancel a task but we don't know of it");
    }

    /// <summary>
    /// Waits for the task, then runs its callback and those of all others that have finished. Throws what the action
    /// threw.
    /// </summary>
    public void CompleteTask(Task task)
    {
        if (!TryFind(task, out _))
        {
            Log.Warning("something is off, we were told to complete a task but we don't know of it");
            return;
        }
        task.GetAwaiter().GetResult();
        CheckForCompletedTasks();
    }

    protected override void OnCreated() => World.Delivering.Add(CheckForCompletedTasks);
    protected override void OnDestroyed() => World.Delivering.Remove(CheckForCompletedTasks);

    private void CheckForCompletedTasks()
    {
        if (!m_tasks.Exists(static info => info.theTask.IsCompleted))
            return;
        // A callback may start, forget and complete tasks: what is handed over now has left the list before.
        TaskInfo[] finished = [.. m_tasks.Where(static info => info.theTask.IsCompleted)];
        m_tasks.RemoveAll(finished.Contains);
        foreach (TaskInfo info in finished)
            if (info.callback.IsBound())
                info.callback.RunGuarded("The callback of a task failed");
    }

    private bool TryFind(Task task, out TaskInfo info)
    {
        int index = m_tasks.FindIndex(known => known.theTask == task);
        info = index < 0 ? default : m_tasks[index];
        return index >= 0;
    }
}
