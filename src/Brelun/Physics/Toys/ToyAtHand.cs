namespace Brelun.Physics;

/// <summary>A toy for whoever wants to play at once: one that stands there and that nobody uses, else a new one.</summary>
internal static class ToyAtHand
{
    /// <summary>Cosine of the angle up to which a toy stands. Those that lie on their side are put on their feet.</summary>
    private const float k_upright = 0.7f;

    private const float k_littleWay = 0.03f;

    /// <summary>Metres below the table top: lower down, as on the sofa, nobody drives, and what lies lower still is on the floor.</summary>
    private const float k_low = 0.3f, k_onFloor = 0.5f;

    /// <summary>Where a toy is put if there is no table, seen from the eyes.</summary>
    private static readonly Vector3 s_beforeEyes = new(0, -0.2f, 0.8f);

    /// <summary>A toy that stands there and that nobody uses, else a new one. Null when none can be made.</summary>
    /// <param name="isNear">Wherever it was, it is put on the table right before the user.</param>
    internal static SceneObject? Find(ToysItems toy, bool isNear)
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return null;
        SceneObject? found = stage.GetChildren().FirstOrDefault(thing => IsFree(thing, toy))?.SceneObject;
        if (found is not null && !isNear && found.Transform.Up.Y > k_upright && !IsLost(found, k_low))
            return found;
        bool isNew = found is null;
        found ??= Make(toy, stage);
        if (found is not null && !BackOnTable.Put(found, isNear ? k_littleWay : BackOnTable.k_enoughWay) && isNew)
            GameUtils.HandleNewItemSpawnLogic(found);
        return found;
    }

    /// <summary>
    /// What lies on the floor, or off the table where the user doesn't see it, and is nobody's now: the nearest thing first.
    /// </summary>
    internal static SceneObject[] FindOffTable(Stage stage) =>
    [
        .. stage.GetChildren().Where(static thing => thing.Get<PhysicsComponent>()?.GetIsFrozen() == false && IsLeftAlone(thing))
            .Select(static thing => thing.SceneObject).Where(static thing => IsLost(thing, k_onFloor))
            .OrderBy(static thing => Vector3.Distance(thing.Transform.Position, GameCamera.Head.Position)),
    ];

    /// <param name="depth">Metres below the table top from which on it is lost even in sight.</param>
    private static bool IsLost(SceneObject toy, float depth)
    {
        Vector3 place = toy.Transform.Position;
        return toy.World.Find<HomeRoom>() is { } home && (place.Y < home.GetTableCenterPosition().Y - depth
            || home.FindHeightAboveTable(place) is null && !GameCamera.main.HasInPicture(place));
    }

    private static bool IsFree(NetworkObject thing, ToysItems toy) =>
        thing.Get<NetView>()?.GetSpawnData() is { } made && (made.itemId, made.itemType) == ((int)toy, (int)ItemType.Toys)
        && IsLeftAlone(thing) && thing.Get<NetView>()!.TryTakeOver();

    private static bool IsLeftAlone(NetworkObject thing) => thing.Get<InputSocket>()?.IsConnected() != true
        && thing.Get<Interactible>() is { } interactible && !interactible.IsLockedForTransform() && !interactible.IsInHand;

    private static SceneObject? Make(ToysItems toy, Stage stage)
    {
        Vector3 place = GameUtils.WorldToStagePoint(GameCamera.main.Transform.ToWorldPoint(s_beforeEyes));
        return ItemManager.Instance.Spawn((int)toy, ItemType.Toys, place, Quaternion.Identity, stage.GetNetworkViewId());
    }
}
