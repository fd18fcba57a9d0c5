using Jitter2.Dynamics;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>Gives an object and the colliders below it mass and motion. World units throughout.</summary>
/// <remarks>
/// The object's transform follows the body after each physics step. Writing to that transform, or to one above it,
/// puts the body there at once; it keeps its velocities.
/// </remarks>
public sealed partial class RigidBody : Component
{
    private readonly MotionTrack m_track = new();
    private Solid? m_solid;
    private bool m_isKinematic;
    private BodyConstraints m_constraints;
    private Vector3 m_velocity;
    private Vector3 m_angularVelocity;
    private bool m_isWoken;

    /// <summary>Share of the velocity that is lost in a second.</summary>
    public float Drag { get; set => field = this.Accepts(value) ? MathF.Max(value, 0) : field; }

    public float AngularDrag { get; set => field = this.Accepts(value) ? MathF.Max(value, 0) : field; } = 0.05f;

    public bool UsesGravity { get; set; } = true;

    /// <summary>Radians a second. Faster turns are cut before each step.</summary>
    public float MaxAngularVelocity { get; set => field = this.Accepts(value) ? MathF.Max(value, 0) : field; } = 7;

    public CollisionQuality CollisionQuality { get; set; } = CollisionQuality.Continuous;

    /// <summary>The transform shows the body between its last two steps, so that it moves evenly in every frame.</summary>
    public bool IsInterpolated { get; set; }

    /// <summary>Rounds of the solver; the highest numbers among all awake bodies count for all. 0 is the world's own.</summary>
    public int SolverIterations { get; set; }

    public int VelocityIterations { get; set; }

    /// <summary>
    /// Moved by <see cref="MovePosition"/> and <see cref="MoveRotation"/> only; pushes others. Its velocity is that of
    /// its latest moves, and it keeps it when it is let go.
    /// </summary>
    public bool IsKinematic
    {
        get => m_isKinematic;
        set
        {
            if (m_isKinematic == value)
                return;
            (m_isKinematic, IsLed) = (value, false);
            DropForces();
            if (m_solid is null)
                return;
            (Vector3 velocity, Vector3 spin) = (m_track.Velocity, m_track.AngularVelocity);
            m_track.Clear();
            m_solid.MotionType = value ? MotionType.Kinematic : MotionType.Dynamic;
            m_isWoken = true;
            (m_solid.Velocity, m_solid.AngularVelocity) = value ? default : (velocity.ToUnits(), spin.ToJitter());
            if (!value)
                FindPairs();
            Space.NoteRecast(this);
            Space.Crowd.Note(this);
        }
    }

    public BodyConstraints Constraints
    {
        get => m_constraints;
        set
        {
            m_constraints = value;
            if (m_solid is not null)
                m_solid.AllowedMotion = FreeAxes;
        }
    }

    public Vector3 Velocity
    {
        get => m_solid is null ? m_velocity : m_isKinematic ? m_track.Velocity : IsSleeping ? Vector3.Zero : m_solid.Velocity.ToMetres();
        set
        {
            if (!this.Accepts(value))
                return;
            m_velocity = value;
            if (m_solid is null || m_isKinematic || IsWaiting)
                return;
            m_isWoken = true;
            m_solid.Velocity = Limit(value.ToUnits());
        }
    }

    /// <summary>How fast it turns, in radians a second.</summary>
    public Vector3 AngularVelocity
    {
        get => m_solid is null ? m_angularVelocity : m_isKinematic ? m_track.AngularVelocity : IsSleeping ? Vector3.Zero : m_solid.AngularVelocity.Plain();
        set
        {
            if (!this.Accepts(value))
                return;
            m_angularVelocity = value;
            if (m_solid is null || m_isKinematic || IsWaiting)
                return;
            m_isWoken = true;
            m_solid.AngularVelocity = Limit(value.ToJitter());
        }
    }

    /// <summary>Tells that the body or one of its wheels came so far in a step that one sees it.</summary>
    public event Action? Stirred;

    internal void TellStirred()
    {
        try
        {
            Stirred?.Invoke();
        }
        catch (Exception e)
        {
            Log.Error($"Somebody failed when {this} moved", e);
        }
    }

    internal void StirContacts()
    {
        if (!m_stirsContacts)
            return;
        IsRubbed = true;
        foreach (Arbiter arbiter in m_solid!.Contacts)
            if ((arbiter.Body1 == m_solid ? arbiter.Body2 : arbiter.Body1).Tag is RigidBody other)
                other.IsRubbed = true;
    }

    public Vector3 VelocityAt(Vector3 worldPoint) => Velocity + Vector3.Cross(AngularVelocity, worldPoint - WorldCenterOfMass);

    /// <summary>It rests until something wakes it, as does a body that is switched off.</summary>
    public bool IsSleeping => m_solid is null || IsWaiting || !m_isWoken && !m_solid.IsActive;

    /// <summary>It sleeps, and nobody moves it.</summary>
    internal bool IsStill => IsSleeping && (!m_isKinematic || (m_solid!.Velocity, m_solid.AngularVelocity) == default);

    /// <summary>Whether it touched something, or stood on its wheels, when it was awake last.</summary>
    public bool TouchesAnything => m_solid?.Contacts.Count > 0 || m_wheels.Exists(static wheel => wheel.IsGrounded);

    /// <summary>Stops it where it is until a force, a hit or a new velocity wakes it.</summary>
    public void Sleep()
    {
        DropForces();
        if (m_solid is null || m_isKinematic)
            return;
        (m_solid.Velocity, m_solid.AngularVelocity) = (default, default);
        (m_velocity, m_angularVelocity) = (default, default);
        m_isWoken = false;
        // Bodies that touch sleep and wake together. One that still moves would be stopped dead, so it keeps all awake.
        foreach (Solid other in m_solid.Island.Bodies)
            if (other.Velocity.ToMetres().LengthSquared() > 0.01f)
                return;
        m_solid.World.ForceSleepIsland(m_solid.Island);
    }

    public void WakeUp()
    {
        if (m_solid is null)
            return;
        if (IsWaiting)
            Space.Crowd.Note(this);
        m_isWoken = true;
        m_solid.SetActivationState(true);
    }

    /// <summary>Something has begun to slide on it, or ceased to: its friction may be another.</summary>
    internal bool IsRubbed { get; set; }

    internal PhysicsSpace Space => World.Physics;
    internal Solid? Solid => m_solid;

    protected override void OnEnabled()
    {
        m_solid = Space.Add(this);
        m_solid.Tag = this;
        m_solid.AffectedByGravity = false;
        m_solid.AllowedMotion = FreeAxes;
        if (this.AcceptsPlace(Transform.Position, "pose"))
            TakePose();
        else
            Show(m_position, m_rotation);
        if (m_isKinematic)
            m_solid.MotionType = MotionType.Kinematic;
        else
            (m_solid.Velocity, m_solid.AngularVelocity) = (Limit(m_velocity.ToUnits()), Limit(m_angularVelocity.ToJitter()));
    }

    protected override void OnDisabled()
    {
        (m_velocity, m_angularVelocity) = (Velocity, AngularVelocity);
        DropForces();
        ShowTruePose();
        Space.Remove(this);
        (m_solid, IsSolid, IsWaiting, IsParting, IsLed) = (null, false, false, false, false);
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (RigidBody)source;
        (Mass, Drag, AngularDrag, MaxAngularVelocity) = (original.Mass, original.Drag, original.AngularDrag, original.MaxAngularVelocity);
        (UsesGravity, IsKinematic, IsInterpolated) = (original.UsesGravity, original.IsKinematic, original.IsInterpolated);
        (Constraints, CollisionQuality) = (original.Constraints, original.CollisionQuality);
        (SolverIterations, VelocityIterations) = (original.SolverIterations, original.VelocityIterations);
        (m_ownCenter, m_ownTensor) = (original.m_ownCenter, original.m_ownTensor);
    }

    private MotionAxes FreeAxes
    {
        get
        {
            MotionAxes axes = MotionAxes.All;
            ReadOnlySpan<(BodyConstraints, MotionAxes)> pairs =
            [
                (BodyConstraints.PositionX, MotionAxes.LinearX), (BodyConstraints.PositionY, MotionAxes.LinearY), (BodyConstraints.PositionZ, MotionAxes.LinearZ),
                (BodyConstraints.RotationX, MotionAxes.AngularX), (BodyConstraints.RotationY, MotionAxes.AngularY), (BodyConstraints.RotationZ, MotionAxes.AngularZ),
            ];
            foreach ((BodyConstraints constraint, MotionAxes axis) in pairs)
                if ((m_constraints & constraint) != 0)
                    axes &= ~axis;
            return axes;
        }
    }
}
