namespace Brelun.Physics;

/// <summary>Walks, turns, jumps and flies a toy animal on its legs. Its toy tells it where to.</summary>
public sealed class AnimalController : Component
{
    /// <summary>How fast it takes up a new speed, and how fast it comes upright: shares in a second.</summary>
    private const float k_agility = 8, k_balance = 12;

    private const float k_turnSpeed = 6;
    private const float k_groundReach = 0.015f;
    private const float k_legSwing = 32;
    private const float k_climb = 0.35f;
    private const float k_standing = 0.02f;
    private const float k_timeToTakeOff = 0.4f;
    private const float k_beatsASecond = 2.2f;
    private const float k_beat = 32;

    private static readonly int s_ground = Layers.Mask(Layers.Floor, Layers.SpatialMapping, Layers.StaticObj, Layers.DynamicObj);

    private readonly Predicate<Collider> m_isGround;

    /// <summary>Front left, front right, hind left, hind right. Each turns about its upper end.</summary>
    [Authored] public SceneObject[] m_legs = [];

    /// <summary>Left and right. They beat in the air.</summary>
    [Authored(optional: true)] public SceneObject[] m_wings = [];

    /// <summary>Metres a second.</summary>
    [Authored(optional: true)] public float m_walkSpeed = 0.22f, m_sprintSpeed = 0.55f, m_jumpSpeed = 1.3f;

    /// <summary>Way of one full swing of the legs.</summary>
    [Authored(optional: true)] public float m_stride = 0.11f;

    /// <summary>Feet that walk don't drag over the ground.</summary>
    private static readonly PhysicMaterial s_walking = new() { StaticFriction = 0, DynamicFriction = 0, FrictionCombine = CombineMode.Minimum };

    private readonly List<(Collider Part, PhysicMaterial? Own)> m_parts = [];
    private readonly Cooldown m_takingOff = new();
    private RigidBody m_body = null!;
    private PhysicsComponent m_physics = null!;
    private Vector3 m_direction;
    private float m_way;

    public bool Sprints { get; set; }
    public bool IsFlying { get; private set; }

    /// <summary>-1 to 1, while it flies.</summary>
    public float Climb { get; set; }

    public bool IsHeld => m_body.IsKinematic;
    public bool IsInAir => !IsOnGround();

    public AnimalController() => m_isGround = collider => !collider.SceneObject.IsBelow(SceneObject);

    protected override void OnCreated()
    {
        m_body = Get<RigidBody>()!;
        m_physics = Get<PhysicsComponent>()!;
        foreach (Collider part in SceneObject.GetAllBelow<Collider>())
            m_parts.Add((part, part.Material));
    }

    /// <summary>It stands on its own legs only while somebody rides it.</summary>
    public void SetRidden(bool isRidden)
    {
        foreach ((Collider part, PhysicMaterial? own) in m_parts)
            part.Material = isRidden ? s_walking : own;
    }

    /// <param name="direction">In the world; longer than 1 counts as 1.</param>
    public void Move(Vector3 direction)
    {
        direction.Y = 0;
        m_direction = direction.LengthSquared() > 1 ? Vector3.Normalize(direction) : direction;
    }

    public void Jump()
    {
        if (IsOnGround())
            m_body.AddForce(Vector3.UnitY * m_jumpSpeed, ForceMode.VelocityChange);
    }

    public void BeginFlight()
    {
        IsFlying = true;
        m_takingOff.StartCooldown(k_timeToTakeOff);
    }

    public void EndFlight() => IsFlying = false;

    /// <summary>Once in each physics step while somebody rides.</summary>
    public void Step()
    {
        float time = World.Clock.Delta;
        if (m_direction != Vector3.Zero)
            m_body.WakeUp();
        else if (m_body.IsSleeping)
            return;
        bool isOnGround = IsOnGround();
        // It may also come to rest on an edge, with nothing below its middle.
        bool isStopped = Climb < 0 && MathF.Abs(m_body.Velocity.Y) < k_standing;
        if (IsFlying && (isOnGround || isStopped) && !m_takingOff.IsOnCooldown())
            IsFlying = false;

        Vector3 forward = m_body.Rotation.Rotate(Vector3.UnitZ), up = m_body.Rotation.Rotate(Vector3.UnitY);
        float turn = m_direction.LengthSquared() > 0.01f ? Math.Clamp(SignedAngle(forward, m_direction) * k_agility, -k_turnSpeed, k_turnSpeed) : 0;
        m_body.AngularVelocity = Vector3.Cross(up, Vector3.UnitY) * k_balance + Vector3.UnitY * turn;

        // It goes where it looks, slower in a turn.
        float speed = m_direction.Length() * MathF.Max(Vector3.Dot(forward, m_direction.NormalisedOrZero()), 0) * (Sprints ? m_sprintSpeed : m_walkSpeed);
        Vector3 velocity = m_body.Velocity, wanted = forward * speed;
        if (IsFlying)
        {
            wanted.Y = Climb * k_climb;
            m_body.AddForce(-m_physics.GetGravity(), ForceMode.Acceleration);
        }
        else
        {
            wanted.Y = velocity.Y;
        }
        m_body.Velocity = velocity.LerpTo(wanted, MathF.Min(k_agility * time, 1));
    }

    protected override void OnLateFrame()
    {
        if (m_body.IsSleeping)
            return;
        Vector3 velocity = m_body.IsKinematic ? Vector3.Zero : m_body.Velocity;
        float speed = Vector3.Dot(velocity, Transform.Forward);
        m_way = Scalar.Repeat(m_way + speed * World.Clock.FrameDelta / m_stride, 1);
        float swing = k_legSwing * Math.Clamp(MathF.Abs(speed) / m_walkSpeed, 0, 1);
        bool gallops = MathF.Abs(speed) > (m_walkSpeed + m_sprintSpeed) / 2;
        for (int i = 0; i < m_legs.Length; i++)
        {
            // Legs across from each other swing together; in a gallop the pairs do.
            float phase = gallops ? i / 2 * 0.5f + i % 2 * 0.08f : (i / 2 + i) % 2 * 0.5f;
            m_legs[i].Transform.LocalEuler = new Vector3(swing * MathF.Sin((m_way + phase) * MathF.Tau), 0, 0);
        }
        float beat = IsFlying ? k_beat * MathF.Sin((float)(World.Clock.Time * k_beatsASecond % 1) * MathF.Tau) : 0;
        for (int i = 0; i < m_wings.Length; i++)
            m_wings[i].Transform.LocalEuler = new Vector3(0, 0, i == 0 ? -beat : beat);
    }

    private bool IsOnGround() => World.Physics.Raycast(
        new Ray(m_body.Position + Vector3.UnitY * k_groundReach, -Vector3.UnitY), 2 * k_groundReach, out _, s_ground, triggers: false, filter: m_isGround);

    private static float SignedAngle(Vector3 from, Vector3 to) => MathF.Atan2(from.Z * to.X - from.X * to.Z, from.X * to.X + from.Z * to.Z);
}
