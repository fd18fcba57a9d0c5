namespace Brelun.Physics;

public sealed partial class PhysicsManager
{
    /// <summary>Brings back to the table what flew off under the sky: it would be behind the room's walls for good.</summary>
    [Notice]
    private void OnRoomIsBack()
    {
        if (GameManager.Instance.OrNull()?.GetStage() is not { } stage)
            return;
        foreach (NetworkObject thing in stage.GetChildren().ToArray())
            if (thing.IsNetworkViewMine && thing.Get<Interactible>() is not null && !HomeRoom.Inside.Contains(thing.Transform.Position)
                && !thing.ComeIn())
                BackOnTable.Put(thing.SceneObject);
    }
}
