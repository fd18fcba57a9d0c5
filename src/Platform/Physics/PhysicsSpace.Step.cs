using Parallel = Jitter2.Parallelization.Parallel;

namespace Platform.Physics;

/// <summary>
/// One physics step: the solver runs several times in it, because it finds contacts only once in each run and small
/// things pass through each other between them.
/// </summary>
public sealed partial class PhysicsSpace
{
    private const float k_longestPart = 0.005f;

    /// <summary>With fewer colliders on awake bodies, threads cost more than they bring.</summary>
    private const int k_collidersForThreads = 600;

    /// <summary>Fast bodies that are followed along their way in one run. In a heap that bursts, each meets all the others.</summary>
    private const int k_sweptBodies = 60;

    /// <summary>Work is cut into more pieces than there are threads, because some toys have more wheels than others.</summary>
    private const int k_batches = 32;

    /// <summary>The solver's threads serve one world at a time.</summary>
    private static readonly Lock s_threads = new();

    private readonly Action<Parallel.Batch> m_lookDown;
    private int m_sweptBodies;

    /// <summary>Bodies write their poses: what they carry then moves along, which the solver knows.</summary>
    private bool m_isShowing;

    internal int StepCount { get; private set; }

    /// <summary>Length of one run of the solver.</summary>
    internal float PartTime { get; private set; } = k_longestPart;

    /// <summary>Before the hooks of a step: true poses go back into the transforms of interpolated bodies.</summary>
    internal void BeginStep()
    {
        m_isShowing = true;
        foreach (RigidBody body in m_bodies)
            body.ShowTruePose();
        m_isShowing = false;
    }

    internal void Step(float time)
    {
        StepCount++;
        int parts = Math.Max(1, (int)MathF.Ceiling(time / k_longestPart - 0.01f));
        SettleColliders();
        SetUpSolver();
        foreach (RigidBody body in m_bodies)
        {
            body.BeginStep(time, parts);
            if (!body.IsSleeping)
                Contacts.Rub(body);
        }
        Crowd.Step(time);
        PartTime = time / parts;
        // A run of the solver has its price even when there is nothing to solve.
        for (int i = 0; i < parts && m_bodies.Count > 0; i++)
            StepPart(PartTime);
        ShowPoses();
        Contacts.Tell();
        Triggers.Tell();
    }

    internal bool MaySweep() => m_sweptBodies++ < k_sweptBodies;

    /// <summary>Shows interpolated bodies between their last two steps.</summary>
    internal void Interpolate(float fraction)
    {
        m_isShowing = true;
        foreach (RigidBody body in m_bodies)
            body.ShowBetween(fraction);
        m_isShowing = false;
    }

    private void SetUpSolver()
    {
        int solver = SolverIterations, velocity = VelocityIterations;
        foreach (RigidBody body in m_bodies)
            if (!body.IsSleeping)
                (solver, velocity) = (Math.Max(solver, body.SolverIterations), Math.Max(velocity, body.VelocityIterations));
        Solver.SolverIterations = (solver, velocity);
    }

    private void StepPart(float time)
    {
        int awake = 0, wheels = 0;
        foreach (RigidBody body in m_bodies)
        {
            body.StayInWorld();
            if (!body.IsSleeping)
                (awake, wheels) = (awake + body.Carried.Length, wheels + body.Wheels.Count);
        }
        if (awake <= k_collidersForThreads && !Crowd.IsParting)
            StepPart(time, wheels > 0, usesThreads: false);
        else
            lock (s_threads)
                StepPart(time, wheels > 0, usesThreads: true);
    }

    private void StepPart(float time, bool hasWheels, bool usesThreads)
    {
        if (hasWheels)
            FindGround(usesThreads);
        m_sweptBodies = 0;
        foreach (RigidBody body in m_bodies)
            body.Drive(time);
        Solver.Step(time, usesThreads);
        Contacts.Surfaces.Rebound();
    }

    private void FindGround(bool usesThreads)
    {
        Refresh();
        if (usesThreads)
            Parallel.ForBatch(0, m_bodies.Count, k_batches, m_lookDown);
        else
            LookDown(new Parallel.Batch(0, m_bodies.Count));
    }

    private void LookDown(Parallel.Batch batch)
    {
        for (int i = batch.Start; i < batch.End; i++)
            m_bodies[i].LookDown();
    }

    private void ShowPoses()
    {
        m_isShowing = true;
        foreach (RigidBody body in m_bodies)
            body.EndStep();
        foreach (RigidBody body in m_bodies)
            body.ShowAgainIfMoved();
        m_isShowing = false;
    }
}
