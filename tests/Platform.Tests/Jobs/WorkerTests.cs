/*
 * Checks how World.Background runs work and brings back results. Schedule returns a JobHandle,
 * which later jobs can depend on and Complete waits for. Run with a listener hands over its result
 * during a later Step, on behalf of an owner who may be gone by then. A test that holds work up
 * with a gate has to open it before it waits for that work.
 */
using Platform.Jobs;

namespace Platform.Tests.Jobs;

public sealed class WorkerTests : WorldTest
{
    [Fact]
    public void Waiting_runs_the_job_and_what_it_depends_on_right_here_when_all_workers_are_busy()
    {
        using var gate = new ManualResetEventSlim();
        var blockers = new List<JobHandle>();
        for (int i = 0; i < 200; i++)
            blockers.Add(World.Background.Schedule(gate.Wait));
        // Needs no lock: the second job starts after the first has ended, and Complete returns
        // after both.
        var threads = new List<int>();

        JobHandle first = World.Background.Schedule(() => threads.Add(Environment.CurrentManagedThreadId));
        World.Background.Schedule(() => threads.Add(Environment.CurrentManagedThreadId), first).Complete();

        int here = Environment.CurrentManagedThreadId;
        Assert.Equal([here, here], threads);
        // Must come before the blockers are completed, as each of them waits for this gate.
        gate.Set();
        blockers.ForEach(job => job.Complete());
    }

    [Fact]
    public void Jobs_run_after_all_they_depend_on()
    {
        int[] order = new int[400];
        int clock = 0;
        var all = new List<JobHandle>();
        for (int i = 0; i < order.Length; i++)
        {
            // A copy for each job, as all lambdas would otherwise share the one loop variable.
            int at = i;
            // A default handle stands for no dependency. Job 30, for example, waits for 10 and 15.
            JobHandle before = i >= 20 ? all[i - 20] : default, other = i > 0 ? all[i / 2] : default;
            all.Add(World.Background.Schedule(() => order[at] = Interlocked.Increment(ref clock), before, other));
        }
        all[^1].Complete();
        // The last job waits for 379 and 199 and what these depend on, which leaves out many
        // others.
        World.Background.WaitForAll();

        for (int i = 20; i < order.Length; i++)
            Assert.True(order[i] > order[i - 20] && (i / 2 == i || order[i] > order[i / 2]));
    }

    [Fact]
    public void A_failed_job_is_told_in_its_world_and_counts_as_finished()
    {
        Log.Expect("no luck");
        int ran = 0;
        JobHandle failed = World.Background.Schedule(() => throw new InvalidOperationException("no luck"));
        // The exception stays with the failed job: neither the one that depends on it nor Complete
        // sees it.
        World.Background.Schedule(() => ran++, failed).Complete();
        Assert.Equal(1, ran);
    }

    [Fact]
    public void A_frame_waits_for_work_begun_before_it()
    {
        bool isDone = false;
        World.Background.Run(() => { Thread.Sleep(20); Volatile.Write(ref isDone, true); }, TaskScheduler.Default);
        // One frame has to last until the sleeping work is done, or the flag would still be false.
        Step();
        Assert.True(Volatile.Read(ref isDone));
    }

    /// <summary>As when an answer from the web takes a minute. Its owner still gets it.</summary>
    [Fact]
    public void A_frame_gives_up_waiting_for_slow_work()
    {
        using var gate = new SemaphoreSlim(0);
        string? told = null;
        // The gate stays closed during the next two frames, so without a short limit each would
        // wait for an answer that can't come.
        World.Background.LongestWait = TimeSpan.FromMilliseconds(1);
        World.Background.Run(this, async cancel => { await gate.WaitAsync(cancel); return "late"; }, answer => told = answer);
        Step(2);
        Assert.Null(told);
        gate.Release();
        // Answers are handed over within Step, so frames must go on while waiting.
        Assert.True(SpinWait.SpinUntil(() => { Step(); return told is not null; }, TimeSpan.FromMinutes(1)));
    }

    [Fact]
    public void Results_come_in_a_later_frame_and_only_to_those_who_still_wait()
    {
        var told = new List<string>();
        SceneObject gone = World.CreateObject("Gone");
        World.Background.Run(gone, () => "for the dead", told.Add);
        Task unwanted = World.Background.Run(this, () => "forgotten", told.Add);
        World.Background.Run(this, () => "result", told.Add);
        World.Background.Run(this, string () => throw new InvalidOperationException("told"), told.Add, e => told.Add(e.Message));
        World.Background.Run(this, string () => throw new InvalidOperationException("logged"), told.Add);
        World.Background.Run(this, () => 1, _ => throw new InvalidOperationException("bad listener"));
        World.Background.Run(this, () => "last", told.Add);
        // Ends the work but hands nothing over, so owner and listener can still drop out with
        // their results ready.
        World.Background.WaitForAll();
        gone.DestroyNow();
        Assert.True(World.Background.Forget(this, unwanted));
        Assert.Empty(told);

        Log.Expect("logged");
        Log.Expect("bad listener");
        Step(2);
        // The failure with a handler arrives as its message, the one without goes to the log. A
        // listener that throws doesn't keep "last" from its own.
        Assert.Equal(["result", "told", "last"], told);
    }

    [Fact]
    public void Endless_work_ends_with_its_owner_and_with_the_world()
    {
        SceneObject owner = World.CreateObject("Owner");
        Task first = World.Background.Run(owner, async cancel => { await Task.Delay(Timeout.Infinite, cancel); return 0; }, _ => { });
        owner.DestroyNow();
        Step();
        Assert.True(first.IsCanceled);

        // This work has no end of its own, so nothing but cancelling can stop it.
        World.Background.Run(this, async cancel => { await Task.Delay(Timeout.Infinite, cancel); return 0; }, _ => { });
    }
}
