using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>A horse to ride: it goes where the rider's stick points, seen from the rider.</summary>
public sealed class HorseCharacterController : NetworkObject
{
    private const float k_timeToKick = 0.25f;
    private const float k_leastTrigger = 0.15f;

    private InputSocket m_inputSocket = null!;
    private AnimalController m_animal = null!;
    private KickerAction? m_kick;
    private Transform? m_cam;
    private bool m_wasJumpHeld;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket = Get<InputSocket>()!;
        m_animal = Get<AnimalController>()!;
        m_kick = SceneObject.GetBelow<KickerAction>();
        if (m_kick is null)
            Log.Error("can't find kicker");
        m_inputSocket.RegisterAxisUse(InputCodeAxis.L_HORIZ, transmitToOthers: true, deadZone: 0.1f);
        m_inputSocket.RegisterAxisUse(InputCodeAxis.L_VERT, transmitToOthers: true, deadZone: 0.1f);
        m_inputSocket.RegisterAxisUse(InputCodeAxis.TRIGGER, transmitToOthers: true, deadZone: 0.01f);
        foreach (InputCodeKey key in (ReadOnlySpan<InputCodeKey>)[InputCodeKey.B_R_DOWN, InputCodeKey.B_R_LEFT, InputCodeKey.B_R_RIGHT])
            m_inputSocket.RegisterKeyUse(key, transmitToOthers: true);
    }

    /// <summary>The rider's eyes; on other peers, the rider.</summary>
    [Notice]
    private void InputConnectedEvent()
    {
        m_cam = IsNetworkViewMine ? GameCamera.main.Transform : GetOwnerPlayer()?.Transform;
        m_animal.SetRidden(true);
    }

    [Notice]
    private void InputDisconnectedEvent()
    {
        m_cam = null;
        m_animal.SetRidden(false);
    }

    protected override void OnPhysicsStep()
    {
        if (!m_inputSocket.IsConnected() || m_animal.IsHeld)
            return;
        Vector3 direction = FindDirection();
        m_animal.Move(direction);
        m_animal.Sprints = m_inputSocket.GetKey(InputCodeKey.B_R_LEFT);
        float trigger = m_inputSocket.GetAxis(InputCodeAxis.TRIGGER);
        m_animal.Climb = MathF.Abs(trigger) > k_leastTrigger ? trigger : 0;
        ReadJump();
        if (m_inputSocket.GetKeyPress(InputCodeKey.B_R_RIGHT) && IsNetworkViewMine)
            m_kick?.KickWithDirection(direction, k_timeToKick);
        m_animal.Step();
    }

    /// <summary>Pressed in the air it flies. The rider's peer says so, once.</summary>
    private void ReadJump()
    {
        bool isHeld = m_inputSocket.GetKey(InputCodeKey.B_R_DOWN), begins = isHeld && !m_wasJumpHeld;
        m_wasJumpHeld = isHeld;
        if (!begins)
            return;
        if (!m_animal.IsInAir)
            m_animal.Jump();
        else if (IsNetworkViewMine && !m_animal.IsFlying)
            m_networkView!.Call(nameof(OnBeginFly), To.All);
    }

    [RemoteCall]
    private void OnBeginFly(Sender sender)
    {
        if (m_networkView?.Owner?.Number == sender.PlayerNumber)
            m_animal.BeginFlight();
    }

    private Vector3 FindDirection()
    {
        float right = m_inputSocket.GetAxis(InputCodeAxis.L_HORIZ), ahead = -m_inputSocket.GetAxis(InputCodeAxis.L_VERT);
        if (m_cam.OrNull() is not { } eyes)
            return new Vector3(right, 0, ahead);
        Vector3 forward = (eyes.Forward with { Y = 0 }).NormalisedOrZero();
        return forward * ahead + (eyes.Right with { Y = 0 }).NormalisedOrZero() * right;
    }
}
