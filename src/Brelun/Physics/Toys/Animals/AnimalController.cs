namespace Brelun.Physics;

/// <summary>Walks, turns, jumps, flies and swims a toy animal on its legs, where its toy tells it to. Up is where its gravity doesn't pull.</summary>
public sealed partial class AnimalController : Component
{
    /// <summary>How fast it takes up a new speed, and how fast it comes upright: shares in a second.</summary>
    private const float k_agility = 8, k_balance = 12;

    private const float k_turnSpeed = 6;

    /// <summary>How fast the animal goes backwards, as a part of its speed ahead.</summary>
    private const float k_backwards = 0.5f;

    private const float k_timeToTakeOff = 0.4f, k_timeToLand = 1.5f;

    // Metres, and metres a second, at scale 1.
    private const float k_groundReach = 0.015f, k_climb = 0.35f, k_standing = 0.02f, k_gettingUp = 1.2f;

    /// <summary>Cosine of the angle from which on it has fallen over.</summary>
    private const float k_upright = 0.7f;

    private static readonly int s_ground = Layers.Mask(Layers.Floor, Layers.SpatialMapping, Layers.StaticObj, Layers.DynamicObj);

    /// <summary>The surface of feet that walk: they don't drag over the ground.</summary>
    private static readonly PhysicMaterial s_walking = new() { StaticFriction = 0, DynamicFriction = 0, FrictionCombine = CombineMode.Minimum };

    /// <summary>How fast it walks, gallops, flies and jumps, in metres a second.</summary>
    [Authored(optional: true)] public float m_walkSpeed = 0.22f, m_sprintSpeed = 0.55f, m_flySpeed = 0.45f, m_jumpSpeed = 1.3f;

    /// <summary>Metres from the animal's feet to the top of its head.</summary>
    [Authored(optional: true)] public float m_height = 0.24f;

    private readonly Predicate<Collider> m_isGround;
    private readonly List<(Collider Part, PhysicMaterial? Own)> m_parts = [];
    private readonly Cooldown m_jumping = new(), m_takingOff = new(), m_landing = new();
    private RigidBody m_body = null!;
    private PhysicsComponent m_physics = null!;
    private Vector3 m_direction;
    private bool m_goesBackwards;
    private float m_size = 1;

    public bool Sprints { get; set; }
    public bool IsFlying { get; private set; }

    /// <summary>How the animal rises while it flies or swims, from -1 to 1.</summary>
    public float Climb { get; set; }

    public bool IsHeld => m_body.IsKinematic;

    /// <summary>Whether nobody rides the animal any more while it may still fall.</summary>
    public bool IsLanding => m_landing.IsOnCooldown();

    /// <summary>The animal is in a jump: its next one is a flight.</summary>
    public bool IsJumping => m_jumping.IsOnCooldown() || !IsOnGround(m_physics.GetUpDirection());

    public AnimalController() => m_isGround = collider => !collider.SceneObject.IsBelow(SceneObject);

    protected override void OnCreated()
    {
        m_body = Get<RigidBody>()!;
        m_physics = Get<PhysicsComponent>()!;
        m_body.Stirred += () => IsIdle = false;
        foreach (Collider part in SceneObject.GetAllBelow<Collider>())
            m_parts.Add((part, part.Material));
    }

    /// <summary>Lets the animal stand on its own legs, as it does only while somebody rides it.</summary>
    public void SetRidden(bool isRidden)
    {
        foreach ((Collider part, PhysicMaterial? own) in m_parts)
            part.Material = isRidden ? s_walking : own;
        IsFlying = false;
        (m_direction, Climb) = (default, 0);
        m_body.WakeUp();
    }

    /// <summary>Brings an animal that was left in the air onto its feet as it falls. Once in each physics step while nobody rides.</summary>
    public void Land()
    {
        if (!IsLanding || IsHeld || m_body.IsSleeping)
            return;
        if (Vector3.Dot(m_body.Velocity, m_physics.GetUpDirection()) < -k_standing * m_size)
            m_landing.StartCooldown(k_timeToLand);
        Go();
    }

    /// <summary>Makes the animal larger. Gravity follows the size too: so it jumps as high as it is tall.</summary>
    public void ScaleBy(float factor)
    {
        (m_walkSpeed, m_sprintSpeed, m_flySpeed, m_jumpSpeed) = (m_walkSpeed * factor, m_sprintSpeed * factor, m_flySpeed * factor, m_jumpSpeed * factor);
        (m_height, m_stride, m_size) = (m_height * factor, m_stride * factor, m_size * factor);
    }

    /// <param name="direction">In the world, level; longer than 1 counts as 1.</param>
    /// <param name="goesBackwards">It looks the other way.</param>
    public void Move(Vector3 direction, bool goesBackwards)
    {
        m_direction = direction.LengthSquared() > 1 ? Vector3.Normalize(direction) : direction;
        m_goesBackwards = goesBackwards;
    }

    public void Jump()
    {
        Vector3 up = m_physics.GetUpDirection();
        if (!IsOnGround(up) && !IsSwimming)
            return;
        m_jumping.StartCooldown(ToyKeys.k_twice);
        m_body.AddForce(up * m_jumpSpeed, ForceMode.VelocityChange);
    }

    public void BeginFlight()
    {
        (IsFlying, IsIdle) = (true, false);
        m_takingOff.StartCooldown(k_timeToTakeOff);
    }

    public void EndFlight() => IsFlying = false;

    /// <summary>Moves the animal as it was told. Once in each physics step while somebody rides.</summary>
    public void Step()
    {
        if (m_direction != Vector3.Zero || Climb != 0)
            m_body.WakeUp();
        else if (m_body.IsSleeping)
            return;
        m_landing.StartCooldown(k_timeToLand);
        Go();
    }

    private void Go()
    {
        Vector3 up = m_physics.GetUpDirection();
        Vector3 velocity = m_body.Velocity;
        float rise = Vector3.Dot(velocity, up);
        LookForWater(up);
        // It may also come to rest on an edge, with nothing below its middle.
        bool isStopped = Climb < 0 && MathF.Abs(rise) < k_standing * m_size;
        if (IsFlying && !m_takingOff.IsOnCooldown() && (isStopped || IsSwimming || IsOnGround(up)))
            IsFlying = false;

        Vector3 direction = Rotation.FromTo(Vector3.UnitY, up).Rotate(m_direction);
        Vector3 forward = m_body.Rotation.Rotate(Vector3.UnitZ);
        Vector3 wantedForward = m_goesBackwards ? -direction : direction;
        TurnTo(wantedForward, forward, up);
        float speed = Vector3.Dot(forward, wantedForward) > 0 ? FindSpeed(forward, up) * Vector3.Dot(forward, wantedForward) : 0;
        // Lying on the ground it has no room to turn.
        bool getsUp = Vector3.Dot(m_body.Rotation.Rotate(Vector3.UnitY), up) < k_upright;
        if (IsFlying)
            rise = (m_takingOff.IsOnCooldown() ? 1 : Climb) * k_climb * m_size;
        else if (IsSwimming)
            rise = FindRiseInWater();
        else if (getsUp)
            rise = k_gettingUp * m_size;
        if (IsFlying || IsSwimming || getsUp)
            m_body.AddForce(-m_physics.GetGravity(), ForceMode.Acceleration);
        Vector3 wanted = forward.ProjectOnPlane(up) * speed + up * rise;
        m_body.Velocity = velocity.LerpTo(wanted, k_agility * World.Clock.Delta);
    }

    private void TurnTo(Vector3 wantedForward, Vector3 forward, Vector3 up)
    {
        Vector3 ownUp = m_body.Rotation.Rotate(Vector3.UnitY), tilt = Vector3.Cross(ownUp, up);
        // On its back it rolls over one of its sides.
        if (Vector3.Dot(ownUp, up) < 0)
            tilt = tilt.Length() > 0.1f ? Vector3.Normalize(tilt) : forward;
        float turn = 0;
        if (wantedForward != Vector3.Zero)
        {
            float angle = MathF.Atan2(Vector3.Dot(Vector3.Cross(forward, wantedForward), up), Vector3.Dot(forward, wantedForward));
            float most = k_turnSpeed * MathF.Min(wantedForward.Length(), 1);
            turn = Math.Clamp(angle * k_agility, -most, most);
        }
        m_body.AngularVelocity = tilt * k_balance + up * turn;
    }

    private float FindSpeed(Vector3 forward, Vector3 up)
    {
        float speed = IsFlying ? m_flySpeed : m_walkSpeed;
        if (m_goesBackwards)
            return IsAtEdge(-forward, up) ? 0 : -speed * k_backwards;
        if (Sprints)
            return MathF.Max(speed, m_sprintSpeed);
        return IsAtEdge(forward, up) ? 0 : speed;
    }

    /// <summary>Whether the animal is at an edge that it doesn't step over: one higher than itself, when it doesn't gallop.</summary>
    private bool IsAtEdge(Vector3 way, Vector3 up)
    {
        if (IsSwimming || !IsOnGround(up))
            return false;
        Vector3 ahead = m_body.Position + way * (m_height / 3) + up * (m_height / 2);
        return !World.Physics.Raycast(new Ray(ahead, -up), 1.5f * m_height, out _, s_ground, triggers: false, filter: m_isGround);
    }

    private bool IsOnGround(Vector3 up)
    {
        float reach = k_groundReach * m_size;
        return World.Physics.Raycast(new Ray(m_body.Position + up * reach, -up), 2 * reach, out _, s_ground, triggers: false, filter: m_isGround);
    }
}
