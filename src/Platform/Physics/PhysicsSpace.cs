namespace Platform.Physics;

/// <summary>
/// All colliders and bodies of one world. Queries see every transform as it is now, and triggers too unless told
/// otherwise. A mask has one bit for each layer.
/// </summary>
public sealed partial class PhysicsSpace : IDisposable
{
    public const int k_allLayers = -1;

    internal PhysicsSpace(World world)
    {
        World = world;
        Crowd = new Crowd(this);
        Knots = new Knots(this);
        Failed = new FailedThings(this);
        Bypasses = new Bypasses(this);
        Layers = new LayerTable(Knots, Bypasses, Failed);
        Contacts = new ContactTable(this);
        Triggers = new TriggerTable(this);
        m_rayFilter = proxy => m_question.Allows(((ColliderProxy)proxy).Collider);
        m_sweepFilter = proxy => m_question.Allows(((ColliderProxy)proxy).Collider);
        (m_rub, m_driveSlices) = (Rub, DriveSlices);
        (m_endSlices, m_showSlices) = (EndSlices, ShowSlices);
        Solver.BroadPhaseFilter = Layers;
        Solver.DynamicTree.Filter = LayerTable.CanMeet;
        Solver.SolveMode = Jitter2.SolveMode.Deterministic;
        Solver.ThreadModel = Jitter2.World.ThreadModelType.Persistent;
        Solver.Gravity = default;
        Solver.PreSubStep += time => Crowd.Ease(time.StepDt);
        Solver.PostSubStep += _ => Crowd.EndRun();
    }

    public World World { get; }
    public BakedMeshes Baked { get; } = new();
    public Vector3 Gravity { get; set => field = value.IsFinite() ? value : field; } = new(0, -9.81f, 0);

    /// <summary>Metres a second: what meets more slowly doesn't bounce.</summary>
    public float BounceThreshold { get; set => field = float.IsFinite(value) ? value : field; } = 0.15f;

    /// <summary>Energy of a kilogram below which things fall asleep.</summary>
    public float SleepThreshold
    {
        get;
        set
        {
            if (!float.IsFinite(value))
                return;
            field = MathF.Max(value, 0);
            foreach (RigidBody body in m_bodies)
                SetSleep(body.Solid!);
        }
    } = 0.005f;

    /// <summary>Distance at which things touch, kept for those who show it; the solver has its own.</summary>
    public float ContactOffset { get; set; } = 0.001f;

    /// <summary>Rounds of the solver, for bodies that don't ask for more.</summary>
    public int SolverIterations { get; set => field = Math.Clamp(value, 1, 255); } = 6;

    public int VelocityIterations { get; set => field = Math.Clamp(value, 1, 255); } = 4;

    /// <summary>
    /// Bodies stay where they are, whatever pulls at them, and go on afterwards as fast as they were. They find out what
    /// they touch all the same, and may sleep.
    /// </summary>
    public bool IsHeld { get; set; }

    /// <summary>Which layers touch each other. Off for all pairs at first.</summary>
    public void SetLayersCollide(int layerA, int layerB, bool collide = true)
    {
        Layers.Set(layerA, layerB, collide);
        foreach (Collider collider in World.FindAll<Collider>())
            NoteUnsettled(collider);
        foreach (RigidBody body in m_bodies)
            body.LookAnew();
    }

    public void Dispose() => Solver.Dispose();
}
