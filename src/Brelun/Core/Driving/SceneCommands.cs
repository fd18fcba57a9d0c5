/*
 * Lets scripts spawn items, save, load and clear the stage, and look at or change the room. Each
 * command takes its words from the DriverCall in the order in which they were given and answers
 * with a text, which is empty where there is nothing to tell. Spawn, save and load throw a
 * DriverException when they can't do what was asked. Save, load and clear reach the stage through
 * StageOf, which throws when there is none.
 */
using Platform.Driver;

namespace Brelun.Core;

/// <summary>What scripts do with the shared scene and its room.</summary>
internal static class SceneCommands
{
    [DriverCommand("spawn", "ITEM [X Y Z]")]
    private static string Spawn(DriverCall call)
    {
        string name = call.Word("item");
        // The name has to be read before this: what is left after it can only be the point.
        // Without one the thing appears at (0, 1, 1).
        Vector3 place = call.HasMore ? call.Point() : new Vector3(0, 1, 1);
        // Names are unique only within a type, so the types are tried in the order of their values
        // and the first match wins, whatever the case of its letters.
        foreach (ItemType type in Enum.GetValues<ItemType>())
        {
            if (ItemSystemUtility.vidLists.ItemsOf(type)!.FirstOrDefault(item => item.itemName.Equals(name, StringComparison.OrdinalIgnoreCase)) is not { } item)
                continue;
            SceneObject? spawned = ItemManager.Instance.Spawn(item.itemID, type, place, Quaternion.Identity, 0);
            return spawned?.Path ?? throw new DriverException($"{name} can't be made");
        }
        throw new DriverException($"no item {name}");
    }

    [DriverCommand("save", "NAME")]
    private static string Save(DriverCall call) =>
        PersistenceManager.Instance.SaveToDisk(call.Word("name"), StageOf(call).SceneObject, null) ? "" : throw new DriverException("not saved");

    [DriverCommand("load", "NAME")]
    private static string Load(DriverCall call)
    {
        string name = call.Word("name");
        // Asked before the stage is touched, so a wrong name leaves the present scene as it is.
        if (!PersistenceManager.Instance.DataFileExists(name))
            throw new DriverException($"no scene {name}");
        StageOf(call).LoadStage(name);
        return "";
    }

    [DriverCommand("clear")]
    private static string Clear(DriverCall call)
    {
        StageOf(call).ClearStage();
        return "";
    }

    /// <summary>Changes the room, or says which one it is and who is there.</summary>
    [DriverCommand("room", "[NAME | offline]")]
    private static string Room(DriverCall call)
    {
        if (!call.HasMore)
            return $"{call.World.Room.RoomName}: {string.Join(", ", call.World.Room.Players)}";
        string name = call.Word("name");
        // The case counts here: "offline" leaves the network, while "Offline" would be taken for
        // the name of a room.
        if (name == "offline")
            NetManager.Instance.GoOffline();
        else
            NetManager.Instance.ConnectToOnlineRoom(new RoomDetails(name, name, "none", "none"));
        return "";
    }

    private static Stage StageOf(DriverCall call) => GameManager.Instance.GetStage() ?? throw new DriverException($"no stage in {call.World.Room.RoomName}");
}
