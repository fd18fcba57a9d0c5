namespace Brelun.Physics;

public sealed partial class PhysicsManager
{
    /// <summary>Metres: less than from the middle of a picture to the wall on which it hangs.</summary>
    private const float k_deep = 0.001f;

    /// <summary>Seconds: what comes over a slow line isn't waited for.</summary>
    private const float k_longestArrival = 3, k_betweenLooks = 0.1f;

    private readonly Collider?[] m_furniture = new Collider?[1];

    [Notice] private void OnRoomIsBack() => BringIn();

    /// <summary>The scene may have been left under the sky.</summary>
    [Notice] private void OnSceneHasCome() => StartRoutine(BringInOnceAllStand());

    /// <summary>Figures have their bodies a moment after they came: something put into one would throw it over.</summary>
    private IEnumerator<float> BringInOnceAllStand()
    {
        double last = World.Clock.Time + k_longestArrival;
        do
            yield return k_betweenLooks;
        while (World.Clock.Time < last && GameManager.Instance.OrNull()?.GetStage()?.AllChildrenReady() == false);
        if (HomeRoom.HasWalls(World))
            BringIn();
    }

    /// <summary>Brings back to the table what flew off under the sky: it would be behind the room's walls, or in its furniture, for good.</summary>
    private void BringIn()
    {
        if (GameManager.Instance.OrNull()?.GetStage() is not { } stage)
            return;
        foreach (NetworkObject thing in stage.GetChildren().ToArray())
            if (thing.IsNetworkViewMine && thing.Get<Interactible>() is not null
                && (!HomeRoom.Inside.Contains(thing.Transform.Position) || IsInFurniture(thing.SceneObject)) && !thing.ComeIn())
                BackOnTable.Put(thing.SceneObject);
    }

    private bool IsInFurniture(SceneObject thing) => thing.ColliderWorldBounds(static part => !part.IsTrigger) is { } box
        && World.Physics.OverlapSphere(box.Center, k_deep, m_furniture, Layers.k_room, triggers: false) > 0;
}
