namespace Brelun.Physics;

/// <summary>A drone. It hovers wherever it is left in the air, and stops its rotors on the ground.</summary>
public sealed class DroneToy : NetworkObject, I_InteractibleExtension, I_KeyDriven
{
    private const float k_groundReach = 0.012f;

    /// <summary>Metres a second below which a drone may rest in the air.</summary>
    private const float k_standing = 0.004f;

    /// <summary>Turns a second of the rotors, and how fast they come to it.</summary>
    private const float k_spin = 14, k_spinUp = 20;

    private static readonly int s_ground = Layers.Mask(Layers.Floor, Layers.SpatialMapping, Layers.StaticObj, Layers.DynamicObj);

    /// <summary>Each turns about its z axis.</summary>
    [Authored] public SceneObject[] m_rotors = [];

    /// <summary>One on each rotor, seen in place of its blades once they spin fast. So a drone that hovers by itself looks the same all the time.</summary>
    [Authored] public SceneObject[] m_discs = [];

    /// <summary>Blink while somebody flies it, and are lit otherwise.</summary>
    [Authored] public RendererBlinker m_lamps = null!;

    private readonly Predicate<Collider> m_isGround;
    private InputSocket m_inputSocket = null!;
    private DroneController m_drone = null!;
    private RigidBody m_myBody = null!;
    private float m_spin, m_size = 1;

    public KeyGroup Keys { get; } = new("Drone",
        ToyKeys.ForwardBack("Forward, back", PadAxis.RightAlong),
        ToyKeys.Turn("Turn", PadAxis.LeftAcross, 0.8f),
        ToyKeys.HigherLower("Higher, lower", PadAxis.LeftAlong),
        ToyKeys.Sideways("Sideways", PadAxis.RightAcross)) { Icon = Icons.Drone };

    public DroneToy() => m_isGround = collider => !collider.SceneObject.IsBelow(SceneObject);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_drone = Get<DroneController>()!;
        m_myBody = Get<RigidBody>()!;
        Get<Interactible>()!.RegisterExtension(this);
    }

    void I_InteractibleExtension.ScaleTo(float newScale, float deltaScale)
    {
        m_size = newScale;
        m_drone.ScaleBy(deltaScale);
    }

    [Notice]
    private void InputConnectedEvent() => m_lamps.IsEnabled = true;

    [Notice]
    private void InputDisconnectedEvent()
    {
        m_lamps.IsEnabled = false;
        m_lamps.SetRendererState(true);
    }

    protected override void OnPhysicsStep()
    {
        if (m_myBody.IsKinematic || m_myBody.IsSleeping && !m_inputSocket.IsConnected())
            return;
        m_drone.SetEngines(m_inputSocket.IsConnected() || !IsOnGround());
        bool isStill = m_myBody.Velocity.Length() < k_standing && m_myBody.AngularVelocity.Length() < 0.05f;
        if (m_drone.IsOn && !m_inputSocket.IsConnected() && isStill && Transform.Up.Y > 0.99f)
            m_myBody.Sleep();
    }

    protected override void OnLateFrame()
    {
        float time = World.Clock.FrameDelta, wanted = m_drone.IsOn ? k_spin : 0;
        if (m_spin == wanted)
            return;
        m_spin = Scalar.MoveTowards(m_spin, wanted, k_spinUp * time);
        for (int i = 0; i < m_rotors.Length; i++)
        {
            m_rotors[i].Transform.LocalRotation *= Rotation.AngleAxis((i is 0 or 3 ? 360 : -360) * m_spin * time, Vector3.UnitZ);
            m_rotors[i].Get<MeshRenderer>()!.IsEnabled = m_spin < k_spin;
            m_discs[i].SetActive(m_spin == k_spin);
        }
    }

    private bool IsOnGround()
    {
        float reach = k_groundReach * m_size;
        var down = new Ray(m_myBody.Position + Vector3.UnitY * reach, -Vector3.UnitY);
        return World.Physics.Raycast(down, 2 * reach, out _, s_ground, triggers: false, filter: m_isGround);
    }
}
