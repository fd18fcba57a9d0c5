using Platform.Xr;

namespace Brelun.Physics;

/// <summary>A dragon to ride. It takes off when told to, and strikes at what is before it.</summary>
public sealed class DragonCharacterController() : AnimalToy("Dragon", Icons.Fire, attack: "Breathe fire", fly: GamepadButtons.Y)
{
    private const float k_leastStick = 0.2f;
    private const float k_timeUntilFire = 0.15f, k_breath = 0.45f;

    /// <summary>The fire from the dragon's mouth.</summary>
    [Authored(optional: true)] public ParticleSystem? m_fire;

    protected override void OnCreated()
    {
        base.OnCreated();
        StopFire();
    }

    /// <summary>Breathes fire when the rider's key is pressed. Only the rider's peer sees it.</summary>
    protected override void ReadKeys(Vector3 direction)
    {
        if (m_inputSocket.GetKeyPress(GamepadButtons.B))
            m_networkView!.Call(nameof(OnAttack), To.All, GameUtils.WorldToStage(direction.Length() < k_leastStick ? Transform.Forward : direction));
        if (m_inputSocket.GetKeyPress(GamepadButtons.A))
            m_networkView!.Call(nameof(OnBeginJump), To.All);
        else if (m_inputSocket.GetKeyPress(GamepadButtons.Y))
            m_networkView!.Call(nameof(OnBeginFly), To.All);
    }

    [RemoteCall]
    private void OnBeginJump(Sender sender)
    {
        if (IsFromOwner(sender))
            m_animal.Jump();
    }

    [RemoteCall]
    private void OnBeginFly(Sender sender)
    {
        if (!IsFromOwner(sender))
            return;
        m_animal.Jump();
        m_animal.BeginFlight();
    }

    [RemoteCall]
    private void OnAttack(Vector3 stageDirection, Sender sender)
    {
        if (!IsFromOwner(sender) || !stageDirection.IsFinite())
            return;
        m_animal.Attack();
        m_kick.OrNull()?.KickWithDirection(GameUtils.StageToWorld(stageDirection), k_timeToKick);
        // However often he is told to, he has one breath.
        if (!IsPending(BreatheFire))
            After(k_timeUntilFire, BreatheFire);
    }

    private void BreatheFire()
    {
        m_fire.OrNull()?.Play();
        After(k_breath, StopFire);
    }

    private void StopFire() => m_fire.OrNull()?.Stop();
}
