/*
 * Turns the rider's held keys into attacks, jumps and flights; each peer stepping the horse finds
 * the presses itself, but only the owner's peer starts a flight, by a call to all.
 */
using Platform.Xr;

namespace Brelun.Physics;

/// <summary>A horse to ride. It jumps, and when it jumps again in the air, it flies.</summary>
public sealed class HorseCharacterController() : AnimalToy("Horse", Icons.Horse, attack: "Kick", fly: GamepadButtons.A)
{
    private bool m_wasJumpHeld, m_wasAttackHeld;

    protected override void ReadKeys(Vector3 direction)
    {
        if (Begins(GamepadButtons.B, ref m_wasAttackHeld))
        {
            m_animal.Attack();
            m_kick.OrNull()?.KickWithDirection(direction, k_timeToKick);
        }
        // Stays below the attack, which this return would otherwise skip in steps without a new
        // jump press.
        if (!Begins(GamepadButtons.A, ref m_wasJumpHeld))
            return;
        if (!m_animal.IsJumping)
            m_animal.Jump();
        else if (IsNetworkViewMine && !m_animal.IsFlying)
            m_networkView!.Call(nameof(OnBeginFly), To.All);
    }

    /// <summary>
    /// Compares with the step before: held no, yes, yes gives false, true, false.
    /// </summary>
    private bool Begins(GamepadButtons button, ref bool wasHeld)
    {
        bool isHeld = m_inputSocket.GetKey(button), begins = isHeld && !wasHeld;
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
