using Platform.Jobs;

namespace Brelun.Tests.Core;

public sealed class BackgroundWorkTests : WorldTest
{
    private readonly List<string> m_told = [];
    private readonly World m_world;
    private readonly JobSystemScheduler m_jobs;
    private readonly MultithreadedTaskManager m_tasks;
    private readonly World.Visit m_visit;

    public BackgroundWorkTests()
    {
        m_world = AddWorld(new WorldOptions { WaitsForBackgroundWork = false });
        m_visit = m_world.Enter();
        m_jobs = m_world.CreateObject("Jobs").Add<JobSystemScheduler>();
        m_tasks = m_world.CreateObject("Tasks").Add<MultithreadedTaskManager>();
    }

    public override void Dispose()
    {
        m_visit.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Callbacks_run_in_a_later_frame_in_order_and_each_for_itself()
    {
        JobHandle job = m_world.Background.Schedule(() => { });
        m_jobs.RegisterScheduledJob(job, () => m_told.Add("first"));
        m_jobs.RegisterScheduledJob(job, () => throw new InvalidOperationException("bad listener"));
        m_jobs.RegisterScheduledJob(job, () => m_told.Add("second"));
        job.Complete();
        Assert.Empty(m_told);

        Log.Expect("bad listener");
        Step();

        Assert.Equal(["first", "second"], m_told);
        Assert.False(m_jobs.HasRegisteredJob(job));
    }

    [Fact]
    public void A_completed_or_cancelled_job_is_done_and_tells_nobody()
    {
        int runs = 0;
        JobHandle first = m_jobs.RegisterScheduledJob(m_world.Background.Schedule(() => runs++), () => m_told.Add("first"));
        Assert.True(m_jobs.CancelJob(first));
        Assert.Equal(1, runs);

        JobHandle second = m_world.Background.Schedule(() => runs++);
        JobHandle third = m_world.Background.Schedule(() => runs++);
        m_jobs.RegisterScheduledJob(second, () => m_jobs.ForceCompleteJob(third));
        m_jobs.RegisterScheduledJob(third, () => m_told.Add("third"));
        m_world.Background.WaitForAll();
        Step(2);

        Assert.Empty(m_told);
        Log.Expect("failed to complete job, it was not found");
        Assert.False(m_jobs.ForceCompleteJob(first));
    }

    [Fact]
    public void Two_tasks_run_at_a_time_and_nobody_who_waits_takes_one_over()
    {
        using var gate = new SemaphoreSlim(0);
        int running = 0, most = 0, waiter = Environment.CurrentManagedThreadId;
        var threads = new List<int>();
        Task last = null!;
        for (int i = 0; i < 6; i++)
            last = m_tasks.RunActionInParalell(Work, () => m_told.Add("done"))!;
        Assert.True(SpinWait.SpinUntil(() => Volatile.Read(ref running) == 2, TimeSpan.FromMinutes(2)));
        Step();
        Assert.Empty(m_told);

        // The last one still stands in the queue when the waiting begins.
        Thread test = Thread.CurrentThread;
        new Thread(() =>
        {
            SpinWait.SpinUntil(() => test.ThreadState.HasFlag(ThreadState.WaitSleepJoin));
            gate.Release(6);
        }) { IsBackground = true }.Start();
        m_tasks.CompleteTask(last);
        m_world.Background.WaitForAll();
        Step();

        Assert.Equal(2, most);
        Assert.DoesNotContain(waiter, threads);
        Assert.Equal(6, m_told.Count);

        void Work()
        {
            int now = Interlocked.Increment(ref running);
            lock (threads)
            {
                most = Math.Max(most, now);
                threads.Add(Environment.CurrentManagedThreadId);
            }
            gate.Wait();
            Interlocked.Decrement(ref running);
        }
    }

    [Fact]
    public void A_callback_that_completes_another_task_runs_no_callback_twice()
    {
        Task second = null!;
        Task first = m_tasks.RunActionInParalell(() => { }, () =>
        {
            m_told.Add("first");
            m_tasks.CompleteTask(second);
            throw new InvalidOperationException("bad listener");
        })!;
        second = m_tasks.RunActionInParalell(() => first.Wait(), () => m_told.Add("second"))!;

        Log.Expect("bad listener");
        m_tasks.CompleteTask(first);
        m_world.Background.WaitForAll();
        Step(2);

        Assert.Equal(["first", "second"], m_told);
    }

    [Fact]
    public void A_failed_task_tells_its_owner_like_any_other_unless_forgotten()
    {
        Task failed = m_tasks.RunActionInParalell(() => throw new InvalidOperationException("no luck"), () => m_told.Add("failed"))!;
        Task forgotten = m_tasks.RunActionInParalell(() => { }, () => m_told.Add("forgotten"))!;
        m_tasks.ForgetTask(forgotten);
        Log.Expect("no luck");
        Assert.Throws<InvalidOperationException>(() => m_tasks.CompleteTask(failed));
        m_world.Background.WaitForAll();
        Step();
        Assert.Equal(["failed"], m_told);
    }

    [Fact]
    public void An_action_from_another_thread_runs_there_at_once()
    {
        Task? task = Task.CompletedTask;
        // Not one of the pool: that could be the thread of this test.
        var thread = new Thread(() => task = m_tasks.RunActionInParalell(() => m_told.Add("action"), () => m_told.Add("callback")));
        thread.Start();
        thread.Join();
        Assert.Null(task);
        Assert.Equal(["action", "callback"], m_told);
    }
}
