using Brelun.House;
using Brelun.Physics;
using Brelun.Placing;
using Brelun.Previews;

namespace Brelun.Menus;

/// <summary>Brings back to the table what fell off it or was driven off.</summary>
internal static class FallenThings
{
    /// <summary>Puts all of it on the table. False if something has no room there.</summary>
    internal static bool BringBack(Stage stage)
    {
        bool isThere = true;
        foreach (SceneObject thing in ToyAtHand.FindOffTable(stage).Where(static thing => thing.Get<NetView>()!.TryTakeOver()))
            isThere &= PutOnTable(thing.Get<PhysicsComponent>()!);
        return isThere;
    }

    /// <summary>Lets it stand as near to the middle of the table as all of it is seen, with its face to the user, as if it were new.</summary>
    internal static bool PutOnTable(PhysicsComponent thing)
    {
        thing.Get<AirplaneController>()?.PutWheelsOut();
        float front = VoxelPreviewController.FindFrontAngle(thing.Get<NetworkObject>()!, thing.Ahead) ?? 0;
        Quaternion rotation = Rotation.FromEuler(0, GameCamera.main.Transform.Euler.Y + front, 0);
        if (thing.SceneObject.UnturnedColliderBounds(Collider.s_isSolid) is not { Size: var size })
            return false;
        // All of it is seen whichever way it is turned there.
        size.X = size.Z = MathF.Max(size.X, size.Z);
        Vector3 table = thing.World.Find<HomeRoom>()!.GetTableCenterPosition();
        var spot = new FreeSpot(thing.World, thing.SceneObject, size / 2, rotation);
        Bounds middleOfTable = Bounds.FromSize(table + Vector3.UnitY * size.Y / 2, size);
        if ((FindSeen(1) ?? FindSeen(HeldThing.k_body) ?? spot.FindNearest(middleOfTable.Center, IsOnTable)) is not { } place)
            return false;
        thing.Transform.SetPose(place, rotation);
        PuttingDown.Settle(thing.Get<Interactible>()!);
        thing.PutDownLocal(new Pose(thing.Transform.Position, thing.Transform.Rotation));
        return true;

        Vector3? FindSeen(float part) => PuttingDown.FindBeside(thing.SceneObject, spot, middleOfTable, part, IsOnTable);
        bool IsOnTable(Vector3 place) => place.Y > table.Y;
    }
}
