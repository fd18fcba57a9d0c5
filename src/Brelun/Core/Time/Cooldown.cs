namespace Brelun.Core;

/// <summary>A game-time timer for rate limits and time-outs. A new one is not running.</summary>
public sealed class Cooldown
{
    private double m_cooldownEndTime;

    public void StartCooldown(float seconds) => m_cooldownEndTime = World.Current.Clock.Time + seconds;
    public void StopCooldown() => m_cooldownEndTime = 0;
    public bool IsOnCooldown() => World.Current.Clock.Time < m_cooldownEndTime;
}
