using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>
/// A car that jumps and, when it jumps in the air, flies until its wheels touch the ground. The driver's peer decides
/// about jumps and modes; the others follow.
/// </summary>
public abstract class CarToy : NetworkObject, I_DataStreamComponent, I_InteractibleExtension, I_KeyDriven
{
    private const int k_streamSlot = 4;

    private const float k_timeToTakeOff = 0.2f;

    /// <summary>Part of a full stick by which a key leans the car: a key can only be pressed fully, and most people would lean too far.</summary>
    private const float k_leanOfKeys = 0.6f;

    /// <summary>How a car in the air turns its wheels down: radians a second squared for each radian, and the share of its turning lost in a second.</summary>
    private const float k_levelling = 110, k_levellingDrag = 18;

    /// <summary>Metres and radians a second below which a car lies where it is, and for how many seconds it must be so slow.</summary>
    private const float k_lyingSpeed = 0.03f, k_lyingSpin = 0.3f, k_timeToLie = 0.3f;

    [Authored(optional: true)] public float m_steerAngle = 22;
    [Authored(optional: true)] public float m_handbrakeSteer = 35;

    /// <summary>Engine power added by the boost.</summary>
    [Authored(optional: true)] public float m_boostPowerIncrease = 0.666f;

    /// <summary>The flame of the boost. Without it there is none.</summary>
    [Authored(optional: true)] public ParticleSystem? m_boostVFX;

    private readonly Cooldown m_jumping = new(), m_takingOff = new();
    private AudioSource? m_jumpSound, m_boostSound;
    private KeyGroup m_roadKeys = null!, m_hoverKeys = null!;
    private float m_slowFor;

    /// <summary>Its driver got out in the air: it still comes down on its wheels.</summary>
    private bool m_isLanding;

    protected InputSocket m_inputSocket { get; private set; } = null!;
    protected CarController m_carController { get; private set; } = null!;
    protected RigidBody m_myBody { get; private set; } = null!;
    protected PhysicsComponent m_physics { get; private set; } = null!;

    public bool isDroneMode { get; private set; }

    /// <summary>What the driver's controller says now, on every peer.</summary>
    protected Inputs Input { get; private set; }

    protected abstract bool IsGrounded { get; }

    /// <summary>The car lies still, on its wheels, its side or its roof.</summary>
    protected bool Lies => m_myBody.IsSleeping || m_slowFor > k_timeToLie;

    KeyGroup I_KeyDriven.Keys => isDroneMode ? m_hoverKeys : m_roadKeys;

    protected readonly record struct Inputs(float Yaw, float Up, float Roll, float Pitch, float Pedal, bool Boosts, bool HasHandbrake);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_carController = SceneObject.GetBelow<CarController>()!;
        m_myBody = Get<RigidBody>()!;
        m_physics = Get<PhysicsComponent>()!;
        foreach (InputCodeAxis axis in (ReadOnlySpan<InputCodeAxis>)[InputCodeAxis.L_HORIZ, InputCodeAxis.L_VERT, InputCodeAxis.R_HORIZ,
            InputCodeAxis.R_VERT, InputCodeAxis.TRIGGER])
            m_inputSocket.RegisterAxisUse(axis, transmitToOthers: true, deadZone: 0.01f);
        (m_roadKeys, m_hoverKeys) = (MakeRoadKeys(), MakeHoverKeys());
        m_inputSocket.RegisterButtons(m_roadKeys.Buttons | m_hoverKeys.Buttons);
        m_networkView.OrNull()?.AddDataStreamComponent(this, k_streamSlot);
        m_jumpSound = MakeSound(ToySounds.Jump, isLoop: false);
        m_boostSound = MakeSound(ToySounds.Thruster, isLoop: true);
        m_boostVFX.OrNull()?.Stop();
        Get<Interactible>()!.RegisterExtension(this);
    }

    void I_KeyDriven.Repair() => SetDroneMode(false);

    public virtual void ScaleTo(float newScale, float deltaScale)
    {
        m_carController.ScaleBy(deltaScale);
        IsIdle = false;
    }

    bool I_DataStreamComponent.ReadyToWrite() => m_inputSocket.IsConnected();

    void I_DataStreamComponent.OnDataStreamSerialize(StateWriter stream)
    {
        stream.Write(isDroneMode);
        stream.Write(m_carController.Direction);
    }

    void I_DataStreamComponent.OnDataStreamSerialize(StateReader stream)
    {
        SetDroneMode(stream.ReadBool());
        m_carController.Direction = stream.ReadInt() < 0 ? -1 : 1;
    }

    [Notice]
    private void InputConnectedEvent() => IsIdle = false;

    [Notice]
    private void InputDisconnectedEvent() => (m_isLanding, IsIdle) = (true, false);

    protected override void OnPhysicsStep()
    {
        bool isSlow = m_myBody.Velocity.Length() < k_lyingSpeed && m_myBody.AngularVelocity.Length() < k_lyingSpin;
        m_slowFor = isSlow ? m_slowFor + World.Clock.Delta : 0;
        if (!m_inputSocket.IsConnected())
        {
            ComeToRest();
            return;
        }
        ReadInput();
        if (IsNetworkViewMine)
            ChooseMode();
        Boost(Input.Boosts);
        if (isDroneMode)
        {
            Fly();
            return;
        }
        (m_carController.SteeringAngle, m_carController.HasHandbrake) = (SteeringAngle, Input.HasHandbrake);
        m_carController.Drive(Input.Pedal, Input.Yaw, Input.Boosts ? 1 + m_boostPowerIncrease : 1, choosesDirection: IsNetworkViewMine);
        if (!IsGrounded)
            TurnInAir();
    }

    protected virtual float SteeringAngle => Input.HasHandbrake ? m_handbrakeSteer : m_steerAngle;

    /// <summary>Lets the car jump off the ground, on every peer.</summary>
    protected abstract void GroundJump();

    protected abstract void OnModeChanged(bool isDrone);
    protected abstract void Fly();
    protected abstract void TurnInAir();

    protected AudioSource? MakeSound(AudioClip clip, bool isLoop) =>
        DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, clip, isLoop, dopplerLevel: 1);

    /// <summary>Notes that a jump has begun, with its sound. The car moves from the next step on.</summary>
    protected void BeginJump()
    {
        m_slowFor = 0;
        m_jumpSound.OrNull()?.Play();
    }

    /// <summary>Turns a car in the air onto its wheels, so that whoever drives over an edge drives on below.</summary>
    protected void TurnWheelsDown()
    {
        m_myBody.AngularVelocity -= m_myBody.AngularVelocity * MathF.Min(k_levellingDrag * World.Clock.Delta, 1);
        m_myBody.AddLocalTorque(FindLean(m_physics.GetUpDirection()) * k_levelling, ForceMode.Acceleration);
    }

    /// <summary>The axis about which the car has to turn to stand upright, in its own frame. On its back it rolls over.</summary>
    protected Vector3 FindLean(Vector3 upright)
    {
        Quaternion rotation = m_myBody.Rotation;
        Vector3 up = rotation.Rotate(Vector3.UnitY), lean = rotation.Inverse().Rotate(Vector3.Cross(up, upright)) with { Y = 0 };
        if (Vector3.Dot(up, upright) >= 0)
            return lean;
        return lean.Length() > 0.1f ? Vector3.Normalize(lean) : Vector3.UnitZ;
    }

    /// <summary>Gives the car an upward speed, also when it was falling already.</summary>
    protected void LiftOff(Vector3 up, float speed)
    {
        float falling = MathF.Min(Vector3.Dot(m_myBody.Velocity, up), 0);
        m_myBody.AddForce(up * (speed - falling), ForceMode.VelocityChange);
    }

    /// <summary>What only this kind of car does, on the road or in the air.</summary>
    protected virtual KeyUse[] MakeOwnKeys(bool inAir) => [];

    private KeyGroup MakeRoadKeys() => new("Car",
    [
        ToyKeys.ForwardBack("Gas, brake", PadAxis.Pedals),
        ToyKeys.Turn("Steer", PadAxis.LeftAcross),
        ToyKeys.Jump("Jump; twice: fly", GamepadButtons.A),
        ToyKeys.Boost("Boost", GamepadButtons.LeftBumper),
        ToyKeys.Act("Handbrake", GamepadButtons.B),
        .. MakeOwnKeys(inAir: false),
    ]) { Icon = Icons.Car };

    private KeyGroup MakeHoverKeys() => new("Car",
    [
        ToyKeys.ForwardBack("Forward, back", PadAxis.RightAlong, k_leanOfKeys),
        ToyKeys.Turn("Turn", PadAxis.LeftAcross, k_leanOfKeys),
        ToyKeys.HigherLower("Higher, lower", PadAxis.LeftAlong),
        ToyKeys.Sideways("Sideways", PadAxis.RightAcross, k_leanOfKeys),
        .. MakeOwnKeys(inAir: true),
    ]) { Icon = Icons.Car, Note = "It flies until it lands" };

    private void ComeToRest()
    {
        Input = default;
        SetDroneMode(false);
        Boost(false);
        m_carController.Park();
        m_isLanding &= !IsGrounded && !Lies && !m_myBody.IsKinematic;
        if (m_isLanding)
            TurnInAir();
        IsIdle = !m_isLanding && m_carController.IsStraight;
    }

    private void ReadInput()
    {
        InputSocket socket = m_inputSocket;
        Input = new Inputs(
            Shape(socket.GetAxis(InputCodeAxis.L_HORIZ)), -socket.GetAxis(InputCodeAxis.L_VERT), Shape(socket.GetAxis(InputCodeAxis.R_HORIZ)),
            Shape(socket.GetAxis(InputCodeAxis.R_VERT)), socket.GetAxis(InputCodeAxis.TRIGGER), socket.GetKey(GamepadButtons.LeftBumper),
            socket.GetKey(GamepadButtons.B));

        // Fine around the middle.
        static float Shape(float stick) => stick * MathF.Abs(stick);
    }

    private void ChooseMode()
    {
        bool isGrounded = IsGrounded;
        if (isGrounded && isDroneMode && !m_takingOff.IsOnCooldown())
            SetDroneMode(false);
        if (!m_inputSocket.GetKeyPress(GamepadButtons.A) || isDroneMode)
            return;
        if (isGrounded && !m_jumping.IsOnCooldown())
        {
            m_jumping.StartCooldown(ToyKeys.k_twice);
            GroundJump();
        }
        else
        {
            m_takingOff.StartCooldown(k_timeToTakeOff);
            SetDroneMode(true);
        }
    }

    private void SetDroneMode(bool isDrone)
    {
        if (isDrone == isDroneMode)
            return;
        (isDroneMode, IsIdle) = (isDrone, false);
        if (isDrone)
            m_carController.Park();
        if (SceneObject.GetBelow<HoverWheels>() is { } wheels)
            wheels.IsOn = isDrone;
        OnModeChanged(isDrone);
    }

    private void Boost(bool isOn)
    {
        if (m_boostVFX.OrNull() is not { } flame || flame.IsPlaying == isOn)
            return;
        if (isOn)
        {
            flame.Play();
            m_boostSound.OrNull()?.Play();
        }
        else
        {
            flame.Stop();
            m_boostSound.OrNull()?.Stop();
        }
    }
}
