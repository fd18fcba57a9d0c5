namespace Brelun.Physics;

public static class NewItems
{
    extension(GameUtils)
    {
        /// <summary>Lets a new object fall at once in play mode, and wait a moment for its maker's hand otherwise.</summary>
        public static void HandleNewItemSpawnLogic(SceneObject? newItem)
        {
            if (newItem.OrNull()?.Get<Interactible>() is { } interactible)
                PuttingDown.Settle(interactible);
            if (newItem.OrNull()?.Get<PhysicsComponent>() is not { } physics || physics.IsDestroyed())
                return;
            if (GameSettings.Instance.GetPlayModeEnabled())
            {
                physics.WakeUp();
                return;
            }
            NetManager.Instance.SendRPCsNow();
            physics.PerformTempSleepLocal(1);
        }
    }
}
