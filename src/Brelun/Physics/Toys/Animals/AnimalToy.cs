using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>
/// An animal to ride. It goes where the rider's stick points, seen from the rider; only the rider's peer knows that
/// view, and tells the others the way.
/// </summary>
public abstract partial class AnimalToy : NetworkObject, I_InteractibleExtension, I_DataStreamComponent, I_KeyDriven, I_HasToyViews
{
    protected const float k_timeToKick = 0.25f;

    private const int k_streamSlot = 4;
    private const float k_deadZone = 0.1f;
    private const float k_leastTrigger = 0.15f;

    // In heights of the animal; and how fast the view turns along.
    private const float k_viewDistance = 4, k_turningOfKeys = 3, k_turningOfStick = 0.7f;

    private FollowingView m_view = null!;
    private Vector3 m_direction;

    protected InputSocket m_inputSocket { get; private set; } = null!;
    protected AnimalController m_animal { get; private set; } = null!;
    protected KickerAction? m_kick { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_animal = Get<AnimalController>()!;
        m_kick = SceneObject.GetBelow<KickerAction>();
        if (!m_kick.IsAlive())
            Log.Error("can't find kicker");
        m_inputSocket.RegisterAxisUse(InputCodeAxis.L_HORIZ, transmitToOthers: true, k_deadZone);
        m_inputSocket.RegisterAxisUse(InputCodeAxis.L_VERT, transmitToOthers: true, k_deadZone);
        m_inputSocket.RegisterAxisUse(InputCodeAxis.TRIGGER, transmitToOthers: true, deadZone: 0.01f);
        m_inputSocket.RegisterButtons(Keys.Buttons);
        m_networkView.OrNull()?.AddDataStreamComponent(this, k_streamSlot);
        Get<Interactible>()!.RegisterExtension(this);
        m_view = new FollowingView(SceneObject);
    }

    /// <summary>
    /// The view that the animal chooses. A stick points from the view on: if that turned along at once, the animal
    /// would turn forever. It doesn't turn at all for one that comes towards it.
    /// </summary>
    I_ToyView I_HasToyViews.View
    {
        get
        {
            m_view.Distance = m_animal.m_height * k_viewDistance;
            m_view.Turning = IsSteeredByKeys ? k_turningOfKeys : m_inputSocket.GetAxis(InputCodeAxis.L_VERT) > 0.3f ? 0 : k_turningOfStick;
            return m_view;
        }
    }

    void I_InteractibleExtension.ScaleTo(float newScale, float deltaScale) => m_animal.ScaleBy(deltaScale);

    bool I_KeyDriven.FallsFromEdges => false;
    void I_KeyDriven.Repair() => m_animal.EndFlight();

    bool I_DataStreamComponent.ReadyToWrite() => m_inputSocket.IsConnected();

    void I_DataStreamComponent.OnDataStreamSerialize(StateWriter stream)
    {
        stream.Write(GameUtils.WorldToStageDirection(m_direction));
        stream.Write(m_animal.IsFlying);
    }

    void I_DataStreamComponent.OnDataStreamSerialize(StateReader stream)
    {
        m_direction = GameUtils.StageToWorldDirection(stream.ReadVector3());
        if (!stream.ReadBool())
            m_animal.EndFlight();
        else if (!m_animal.IsFlying)
            m_animal.BeginFlight();
    }

    [Notice]
    private void InputConnectedEvent() => SetRidden(true);

    [Notice]
    private void InputDisconnectedEvent() => SetRidden(false);

    private void SetRidden(bool isRidden)
    {
        m_animal.SetRidden(isRidden);
        IsIdle = false;
    }

    protected override void OnPhysicsStep()
    {
        if (!m_inputSocket.IsConnected())
        {
            m_animal.Land();
            IsIdle = !m_animal.IsLanding;
            return;
        }
        if (m_animal.IsHeld)
            return;
        if (IsNetworkViewMine)
            m_direction = GameUtils.MakeCamRelative(new Vector3(m_inputSocket.GetAxis(InputCodeAxis.L_HORIZ), 0, -m_inputSocket.GetAxis(InputCodeAxis.L_VERT)));
        m_animal.Move(m_direction, goesBackwards: m_inputSocket.GetKey(GamepadButtons.LeftBumper));
        m_animal.Sprints = m_inputSocket.GetKey(GamepadButtons.X);
        float trigger = m_inputSocket.GetAxis(InputCodeAxis.TRIGGER);
        m_animal.Climb = MathF.Abs(trigger) > k_leastTrigger ? trigger : 0;
        ReadKeys(m_direction);
        m_animal.Step();
    }

    /// <summary>Reads the keys for jumps, flights and attacks.</summary>
    protected abstract void ReadKeys(Vector3 direction);
}
