using Brelun.Physics;

namespace Brelun.Core;

public static partial class GameUtils
{
    /// <summary>A new object falls at once in play mode, and waits a moment for its maker's hand otherwise.</summary>
    public static void HandleNewItemSpawnLogic(SceneObject? newItem)
    {
        if (newItem.OrNull()?.Get<PhysicsComponent>() is not { } physics || physics.IsDestroyed())
            return;
        // It may reach lower than the model that was put there.
        if (physics.Get<Interactible>() is { } interactible)
            physics.Transform.Position = SolidGround.KeepAbove(interactible, physics.Transform.Position);
        if (GameSettings.Instance.GetPlayModeEnabled())
        {
            physics.WakeUp();
            return;
        }
        NetManager.Instance.SendRPCsNow();
        physics.PerformTempSleepLocal(1);
    }
}
