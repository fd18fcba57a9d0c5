using Brelun.House;
using Brelun.Physics;

namespace Brelun.Menus;

/// <summary>Brings back to the table what went off under the sky: it would be behind the room's walls, or in its furniture, for good.</summary>
public sealed class ThingsFromOutdoors : Component
{
    /// <summary>Metres: less than from the middle of a picture to the wall on which it hangs.</summary>
    private const float k_deep = 0.001f;

    private readonly Collider?[] m_furniture = new Collider?[1];

    /// <summary>Waits until the user is in the room, who shall see each thing there.</summary>
    [Notice]
    private void OnRoomIsBack() => After(0, BringIn);

    private void BringIn()
    {
        if (!HomeRoom.HasWalls(World) || GameManager.Instance.OrNull()?.GetStage() is not { } stage)
            return;
        foreach (NetworkObject thing in stage.GetChildren().ToArray())
            if (thing.IsNetworkViewMine && thing.Get<Interactible>() is not null
                && (!HomeRoom.Inside.Contains(thing.Transform.Position) || IsInFurniture(thing.SceneObject)) && !thing.ComeIn()
                && !(thing.Get<PhysicsComponent>() is { } solid && FallenThings.PutOnTable(solid)))
                BackOnTable.Put(thing.SceneObject);
    }

    private bool IsInFurniture(SceneObject thing) => thing.ColliderWorldBounds(Collider.s_isSolid) is { } box
        && World.Physics.OverlapSphere(box.Center, k_deep, m_furniture, Layers.k_room, triggers: false) > 0;
}
