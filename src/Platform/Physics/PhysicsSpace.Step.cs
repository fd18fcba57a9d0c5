using Parallel = Jitter2.Parallelization.Parallel;
using ThreadPool = Jitter2.Parallelization.ThreadPool;

namespace Platform.Physics;

/// <summary>
/// One physics step: the solver runs several times in it, because it finds contacts only once in each run and small
/// things pass through each other between them.
/// </summary>
public sealed partial class PhysicsSpace
{
    private const float k_longestPart = 0.005f;

    /// <summary>Steps after which a change of a surface has reached whatever stands on it.</summary>
    private const int k_stepsToRub = 8;

    /// <summary>With fewer colliders on awake bodies, threads cost more than they bring. To wake them for little takes more.</summary>
    private const int k_collidersForThreads = 600, k_collidersToWakeThreads = 2000;

    /// <summary>Fast bodies that are followed along their way in one run. Where many part, each meets all the others.</summary>
    private const int k_sweptBodies = 60, k_sweptInCrowd = 4;

    /// <summary>The solver's threads serve one world at a time.</summary>
    private static readonly Lock s_threads = new();

    private readonly Action<Parallel.Batch> m_rub;
    private readonly Action<Parallel.Batch> m_driveSlices;
    private int m_sweptBodies;

    /// <summary>Colliders on awake bodies.</summary>
    private int m_awake;
    private bool m_hasWheels;

    internal bool UsesThreads => m_awake > k_collidersForThreads || Crowd.IsParting;

    internal int StepCount { get; private set; }

    /// <summary>Length of one run of the solver.</summary>
    internal float PartTime { get; private set; } = k_longestPart;

    internal void Step(float time)
    {
        StepCount++;
        int parts = IsHeld ? 1 : Math.Max(1, (int)MathF.Ceiling(time / k_longestPart - 0.01f));
        bool isSettled = m_unsettled.Count + m_changedBodies.Count == 0;
        SettleColliders();
        SetUpSolver();
        foreach (RigidBody body in m_bodies)
            body.BeginStep(time, parts);
        Share(m_bodies.Count, m_rub, k_collidersToWakeThreads);
        Bypasses.Step();
        Crowd.Step(time);
        if (!IsHeld)
            Knots.Step(time);
        // A run of the solver has its price even when there is nothing to solve.
        if (isSettled && m_bodies.TrueForAll(static body => body.IsStill))
            parts = 1;
        PartTime = time / parts;
        if (m_hasWheels && !IsHeld)
        {
            Refresh();
            News.Turn();
        }
        for (int i = 0; i < parts && m_bodies.Count > 0; i++)
            StepPart(PartTime);
        ShowPoses();
        Failed.TakeOut();
        Contacts.Tell();
        Triggers.Tell();
    }

    internal bool MaySweep() => m_sweptBodies++ < (Crowd.IsParting ? k_sweptInCrowd : k_sweptBodies);

    private void SetUpSolver()
    {
        int solver = SolverIterations, velocity = VelocityIterations;
        m_hasWheels = false;
        foreach (RigidBody body in m_bodies)
        {
            m_hasWheels |= body.HasWheels;
            body.NoticeGround();
            if (!body.IsSleeping)
                (solver, velocity) = (Math.Max(solver, body.SolverIterations), Math.Max(velocity, body.VelocityIterations));
        }
        Solver.SolverIterations = (solver, velocity);
    }

    private void StepPart(float time)
    {
        Share(k_slices, m_driveSlices);
        int awake = 0;
        m_sweptBodies = 0;
        foreach (Slice slice in m_slices)
        {
            awake += slice.Awake;
            foreach (RigidBody body in slice.Later)
                Drive(body, time, isTheirTurn: true);
            slice.Later.Clear();
        }
        m_awake = awake;
        try
        {
            Solve(time);
        }
        catch (Exception)
        {
            Failed.Search();
            if (!Failed.TakeOut())
                throw;
        }
        Contacts.Surfaces.Rebound();
    }

    private void Solve(float time)
    {
        if (UsesThreads)
            lock (s_threads)
                Solver.Step(time, true);
        else
            Solver.Step(time, false);
    }

    /// <summary>Where many are awake, the solver's threads do this work between its runs.</summary>
    private void Share(int count, Action<Parallel.Batch> work, int least = k_collidersForThreads)
    {
        if (m_awake <= least)
        {
            work(new Parallel.Batch(0, count));
            return;
        }
        lock (s_threads)
            Parallel.ForBatch(0, count, k_slices, work);
    }

    /// <summary>
    /// Lets the solver's threads sleep after a step. Waking them takes long, so they stay awake through it. Later they would hold up whoever has work.
    /// </summary>
    private void LetThreadsRest()
    {
        if (UsesThreads)
            lock (s_threads)
                ThreadPool.Instance.PauseWorkers();
    }

    private void Rub(Parallel.Batch batch)
    {
        for (int i = batch.Start; i < batch.End; i++)
        {
            RigidBody body = m_bodies[i];
            if ((body.IsRubbed || (i + StepCount) % k_stepsToRub == 0) && !body.IsSleeping)
                Contacts.Rub(body);
            body.IsRubbed = false;
        }
    }

    private void DriveSlices(Parallel.Batch batch)
    {
        for (int number = batch.Start; number < batch.End; number++)
        {
            Slice slice = m_slices[number];
            slice.Awake = 0;
            foreach (RigidBody body in BodiesIn(number))
            {
                if (!body.IsSleeping)
                    slice.Awake += body.Carried.Length;
                if (!Drive(body, PartTime, isTheirTurn: false))
                    slice.Later.Add(body);
            }
        }
    }

    /// <summary>Hands the solver what acts on a body. False for bodies that have to do with others: they come afterwards, in their turn.</summary>
    private bool Drive(RigidBody body, float time, bool isTheirTurn)
    {
        try
        {
            if (!isTheirTurn)
                return body.Drive(time);
            body.DriveInTurn(time);
        }
        catch (Exception e)
        {
            Failed.Note(body, e);
        }
        return true;
    }
}
