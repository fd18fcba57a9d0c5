using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>Jumps, and when it jumps again in the air, it flies.</summary>
public sealed class HorseCharacterController() : AnimalToy("Horse", Icons.Horse, attack: "Kick", fly: GamepadButtons.A)
{
    private bool m_wasJumpHeld;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket.RegisterKeyUse(InputCodeKey.B_R_DOWN, transmitToOthers: true);
        m_inputSocket.RegisterKeyUse(InputCodeKey.B_R_RIGHT, transmitToOthers: true);
    }

    protected override void ReadKeys(Vector3 direction)
    {
        if (m_inputSocket.GetKeyPress(InputCodeKey.B_R_RIGHT) && IsNetworkViewMine)
            m_kick.OrNull()?.KickWithDirection(direction, k_timeToKick);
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
        if (IsFromOwner(sender))
            m_animal.BeginFlight();
    }
}
