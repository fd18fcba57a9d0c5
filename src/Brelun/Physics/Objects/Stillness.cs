namespace Brelun.Physics;

/// <summary>
/// Keeps a thing still while it is edited: it is put to sleep for a few seconds, again and again, and whenever something has
/// woken it. So whoever disappears leaves nothing frozen.
/// </summary>
internal sealed class Stillness
{
    private const float k_sleep = 4, k_sleepAgainAfter = 2;

    private readonly Cooldown m_cooldown = new();

    /// <summary>Keeps the thing still. Called in each frame.</summary>
    internal void Keep(SceneObject thing)
    {
        if (thing.Get<PhysicsComponent>() is not { } physics)
            return;
        RigidBody body = physics.GetRigidBody();
        if (body.IsKinematic || (body.IsSleeping && m_cooldown.IsOnCooldown()))
            return;
        m_cooldown.StartCooldown(k_sleepAgainAfter);
        physics.PerformTempSleepLocal(k_sleep);
    }
}
