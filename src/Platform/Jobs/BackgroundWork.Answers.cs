namespace Platform.Jobs;

public sealed partial class BackgroundWork
{
    /// <summary>Work that somebody waits for. Only the main thread touches the list.</summary>
    private readonly List<Answer> m_answers = [];

    /// <summary>
    /// Does the work on another thread and hands the result over on the main thread, in a later frame. All ends with the
    /// owner: once it is destroyed, nothing is called any more.
    /// </summary>
    /// <param name="failed">Hears of an exception instead; without it the log does.</param>
    /// <returns>By which <see cref="Forget"/> knows the work.</returns>
    public Task Run<T>(object owner, [AnyThread] Func<T> work, Action<T> then, Action<Exception>? failed = null) =>
        Await(owner, Task.Run(() =>
        {
            using (Log.Into(log))
                return work();
        }), then, failed, cancel: null);

    /// <summary>
    /// Runs work that mostly waits, as for the web. It is cancelled when its owner is destroyed or forgets it.
    /// </summary>
    public Task Run<T>(object owner, [AnyThread] Func<CancellationToken, Task<T>> work, Action<T> then, Action<Exception>? failed = null)
    {
        var cancel = new CancellationTokenSource();
        CancellationToken token = cancel.Token;
        return Await(owner, Task.Run(() => work(token)), then, failed, cancel);
    }

    /// <summary>Calls back in a later frame, once the job is done.</summary>
    public void WhenDone(object owner, JobHandle job, Action then) =>
        m_answers.Add(new Answer(owner, job, () => job.IsFinished, then));

    /// <summary>Calls back in a later frame, once the task has ended, well or not.</summary>
    public void WhenDone(object owner, Task task, Action then) =>
        m_answers.Add(new Answer(owner, task, () => task.IsCompleted, then));

    /// <summary>Whether the owner still waits for a job or task.</summary>
    public bool IsAwaited(object owner, object work) => Find(owner, work) is not null;

    /// <summary>The owner no longer wants to hear of a job or task, which may run on. False when it didn't wait for it.</summary>
    public bool Forget(object owner, object work)
    {
        if (Find(owner, work) is not { } answer)
            return false;
        answer.End();
        m_answers.Remove(answer);
        return true;
    }

    /// <summary>Hands over right now what is finished, to one owner or to all.</summary>
    public void Deliver(object? owner = null)
    {
        if (m_answers.Count == 0)
            return;
        // The calls may begin, forget and deliver other work.
        foreach (Answer answer in m_answers.ToArray())
            if (!answer.IsOver && (owner is null || answer.Owner == owner) && answer.IsFinished)
                HandOver(answer);
    }

    private Task Await<T>(object owner, Task<T> task, Action<T> then, Action<Exception>? failed, CancellationTokenSource? cancel)
    {
        m_answers.Add(new Answer(owner, task, () => task.IsCompleted, Tell, cancel));
        return Follow(task);

        void Tell()
        {
            if (task.IsCompletedSuccessfully)
                then(task.Result);
            else if (failed is not null)
                failed(Failure(task));
            else
                Log.Error("Background work failed", Failure(task));
        }
    }

    private static Exception Failure(Task task) => task.Exception?.InnerException ?? new OperationCanceledException();

    private void HandOver(Answer answer)
    {
        m_answers.Remove(answer);
        answer.End();
        if (!answer.Owner.IsAlive())
            return;
        try
        {
            answer.Then();
        }
        catch (Exception e)
        {
            Log.Error("Taking the result of background work failed", e);
        }
    }

    private Answer? Find(object owner, object work) =>
        m_answers.Find(answer => answer.Owner == owner && answer.Work.Equals(work));

    /// <summary>Forgets work that nobody waits for any more: it must not hold up a frame that waits for its work.</summary>
    private void EndAbandoned()
    {
        foreach (Answer answer in m_answers)
            if (!answer.Owner.IsAlive())
                answer.End();
        m_answers.RemoveAll(static answer => answer.IsOver);
    }
}
