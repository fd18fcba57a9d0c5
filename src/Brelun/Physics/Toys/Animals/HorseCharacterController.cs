using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Physics;

/// <summary>Jumps, and when it jumps again in the air, it flies.</summary>
public sealed class HorseCharacterController() : AnimalToy("Horse", Icons.Horse, attack: "Kick", fly: GamepadButtons.A)
{
    private bool m_wasJumpHeld, m_wasAttackHeld;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputSocket.RegisterKeyUse(InputCodeKey.B_R_DOWN, transmitToOthers: true);
        m_inputSocket.RegisterKeyUse(InputCodeKey.B_R_RIGHT, transmitToOthers: true);
    }

    /// <summary>Every peer sees these keys held.</summary>
    protected override void ReadKeys(Vector3 direction)
    {
        if (Begins(InputCodeKey.B_R_RIGHT, ref m_wasAttackHeld))
        {
            m_animal.Attack();
            m_kick.OrNull()?.KickWithDirection(direction, k_timeToKick);
        }
        if (!Begins(InputCodeKey.B_R_DOWN, ref m_wasJumpHeld))
            return;
        if (!m_animal.IsJumping)
            m_animal.Jump();
        else if (IsNetworkViewMine && !m_animal.IsFlying)
            m_networkView!.Call(nameof(OnBeginFly), To.All);
    }

    private bool Begins(InputCodeKey key, ref bool wasHeld)
    {
        bool isHeld = m_inputSocket.GetKey(key), begins = isHeld && !wasHeld;
        wasHeld = isHeld;
        return begins;
    }

    [RemoteCall]
    private void OnBeginFly(Sender sender)
    {
        if (IsFromOwner(sender))
            m_animal.BeginFlight();
    }
}
