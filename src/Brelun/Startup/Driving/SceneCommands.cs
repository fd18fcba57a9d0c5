/*
 * Driver commands that let a script spawn things, save, load and clear the stage, change rooms and
 * announce low memory. Commands that finish at once return their answer as a string; Load and Room
 * are iterators that start the work, then yield once a frame until the state they poll is reached
 * or their time is up. The stage comes from StageOf, which turns a missing one into a
 * DriverException. Nothing is kept here between calls: stage, room and player are looked up afresh
 * from the managers.
 */
using Brelun.Keeping;
using Brelun.Menus;
using Platform.Driver;

namespace Brelun.Startup;

/// <summary>What scripts do with the shared scene and its room.</summary>
internal static class SceneCommands
{
    /// <summary>
    /// Both are compared with sums of FrameDelta. Reaching one ends the wait without an exception.
    /// </summary>
    private const float k_longestLoad = 30, k_longestWay = 10;

    /// <summary>The scene of a room begins to come a moment after its newcomer, and takes the place of what stands there.</summary>
    private const float k_timeToStand = 0.5f;

    /// <summary>
    /// Items win over templates: only a name that no item list knows goes to call.Make. A matching
    /// item that can't be spawned throws and doesn't fall through to the template.
    /// </summary>
    [DriverCommand("spawn", "ITEM|TEMPLATE [X Y Z]")]
    private static string Spawn(DriverCall call)
    {
        string name = call.Word("item");
        Vector3 place = call.HasMore ? call.Point() : new Vector3(0, 1, 1);
        Template? template = call.World.Options.Templates.Find(name);
        foreach (ItemType type in Enum.GetValues<ItemType>())
        {
            // The first match counts, in the enum order of the types and then the order of the
            // list.
            if (ItemSystemUtility.vidLists.ItemsOf(type)!.FirstOrDefault(IsMeant) is not { } item)
                continue;
            SceneObject? spawned = ItemManager.Instance.Spawn(item.itemID, type, place, Quaternion.Identity, 0);
            return spawned?.Path ?? throw new DriverException($"{name} can't be made");
        }
        SceneObject made = call.Make(name);
        made.Transform.Position = place;
        return made.Path;

        // An item matches by its own name in any case, or by its prefab, whose name must match
        // exactly. An unknown name leaves template null, which equals no prefab because prefab is
        // not null here.
        bool IsMeant(ItemBase item) => item.itemName.Equals(name, StringComparison.OrdinalIgnoreCase)
            || item.itemPrefab is { } prefab && (prefab == template || prefab.Name == name);
    }

    [DriverCommand("save", "NAME")]
    private static string Save(DriverCall call)
    {
        string name = call.Word("name");
        Stage stage = StageOf(call);
        return PersistenceManager.Instance.SaveToDisk(name, stage.SceneObject, null, KeptScenes.FollowSave(stage, name))
            ? name
            : throw new DriverException($"{name} is not saved");
    }

    /// <summary>Goes on when everything saved stands.</summary>
    [DriverCommand("load", "NAME")]
    private static IEnumerable<float> Load(DriverCall call)
    {
        string name = call.Word("name");
        if (!PersistenceManager.Instance.DataFileExists(name))
            throw new DriverException($"no scene {name}");
        Stage stage = StageOf(call);
        stage.LoadStage(name);
        // A stage that is no longer loading ends this before the first yield, so the answer can
        // come in the same step.
        for (float waited = 0; waited < k_longestLoad && stage.IsLoading; waited += call.World.Clock.FrameDelta)
            yield return 0;
        call.Answer = $"{stage.GetItemCount()} items";
    }

    [DriverCommand("clear")]
    private static string Clear(DriverCall call)
    {
        if (!NetManager.Instance.IsMasterClient)
            throw new DriverException("only the master clears the room");
        StageOf(call).ClearStage();
        return "";
    }

    /// <summary>Changes the room and goes on once its scene stands, or says which one it is and who is there.</summary>
    [DriverCommand("room", "[NAME | offline]")]
    private static IEnumerable<float> Room(DriverCall call)
    {
        if (!call.HasMore)
        {
            call.Answer = $"{call.World.Room.RoomName}: {string.Join(", ", call.World.Room.Players)}";
            yield break;
        }
        string name = call.Word("name");
        if (name == "offline")
            NetManager.Instance.GoOffline();
        else
            NetManager.Instance.ConnectToOnlineRoom(RoomDetails.Named(name));
        float delta = call.World.Clock.FrameDelta;
        // The conditions must hold without a break, since one failing frame sets stood back to 0.
        // With a delta of 0.125, four good frames in a row make 0.5 and end the wait.
        for (float waited = 0, stood = 0; waited < k_longestWay && stood < k_timeToStand; waited += delta)
        {
            stood = Stands() ? stood + delta : 0;
            yield return 0;
        }

        // Being in the room is not enough: the stage must have stopped loading and the local
        // player must exist.
        static bool Stands() => NetManager.Instance.State == NetManager.NET_MANAGER_STATE.IN_ROOM
            && GameManager.Instance.GetStage() is { IsLoading: false } && PlayerManager.Instance.GetLocalPlayer() is not null;
    }

    [DriverCommand("lowmemory")]
    private static string TellLowMemory(DriverCall call)
    {
        call.World.NotifyAll("OnLowMemory");
        return "";
    }

    private static Stage StageOf(DriverCall call) => GameManager.Instance.GetStage() ?? throw new DriverException($"no stage in {call.World.Room.RoomName}");
}
