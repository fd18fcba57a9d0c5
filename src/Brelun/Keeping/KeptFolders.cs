using Brelun.Menus;

namespace Brelun.Keeping;

/// <summary>
/// Scenes that lie on the disk and in no inventory, each in a folder of its own. Whatever has to make room for another goes
/// into the inventory, and nothing is deleted before its successor lies there.
/// </summary>
internal static class KeptFolders
{
    /// <summary>Folder of the scene that stands here and is saved nowhere else.</summary>
    internal const string k_now = "kept/now";

    /// <summary>Folder of the scene that stood here before, for whoever wants to go on with it.</summary>
    internal const string k_latest = "kept/latest";

    /// <summary>Folder of the scene at home, while its user is online.</summary>
    internal const string k_own = "kept/own";

    /// <summary>Folder of the scene of an online room that was left, until it is clear whether it goes back there.</summary>
    internal const string k_shared = "kept/shared";

    internal const string k_fromBefore = "The scene from before", k_ofRoom = "The scene of the online room";

    private const string k_all = "kept";

    private static FileStorageManager Files => FileStorageManager.Instance;

    internal static InventoryStorage Inventory => new(InventoryManager.m_scenesIdKey);

    internal static string NameIn(string folder) => $"{folder}/scene";

    internal static bool IsFilled(string folder) => PersistenceManager.Instance.DataFileExists(NameIn(folder));

    /// <summary>Whether the thumbnail of the scene in a folder is a photograph.</summary>
    internal static bool HasPhoto(string folder) =>
        PersistenceManager.Instance.PreviewFileExists(NameIn(folder)) && PersistenceManager.Instance.LoadPreviewFromDisk(NameIn(folder))?.m_photo is not null;

    /// <summary>Deletes the scene in a folder, once it is saved elsewhere or is worth nothing.</summary>
    internal static void Empty(string folder) => Files.Delete(folder);

    internal static void Move(string from, string to)
    {
        if (from == to || !IsFilled(from))
            return;
        PutAway(to, k_fromBefore);
        Empty(to);
        Files.MoveDirectory(from, to);
    }

    /// <summary>Puts a scene into the inventory, or aside if that has no room.</summary>
    internal static void PutAway(string folder, string what)
    {
        if (IsFilled(folder) && PutIntoInventory(folder, what) is null)
            PutAside(folder);
    }

    /// <summary>Finds a name for a scene that goes into the inventory, or as near as there is room, with words for the user.</summary>
    internal static (string Name, string Where) FindPlace()
    {
        InventoryStorage scenes = Inventory;
        return scenes.FindFreeSlot() is var (box, slot)
            ? (scenes.GetContentFilename(box, slot)!, Describe(box, slot))
            : (NameIn(FindPlaceAside()), "finds no room in Inventory, Scenes");
    }

    /// <summary>Says where a scene of the inventory is; null for one that isn't there.</summary>
    internal static string? Describe(string? name) =>
        name?.Split('/') is [_, var box, var slot, _] && Inventory.GetContentFilename(box, slot) == name ? Describe(box, slot) : null;

    private static string Describe(string box, string slot) => $"is in<br>Inventory, Scenes: {box} - {slot}";

    private static string FindPlaceAside() => Enumerable.Range(1, int.MaxValue).Select(number => $"{k_all}/{number}").First(name => !IsFilled(name));

    /// <summary>Moves a scene to where it waits, and answers where that is. At the latest, the next start brings it into the inventory.</summary>
    internal static string PutAside(string folder)
    {
        string aside = FindPlaceAside();
        Empty(aside);
        Files.MoveDirectory(folder, aside);
        return aside;
    }

    /// <summary>Moves a scene into the inventory, as old as it is, and answers with its new name. Null when it has to wait where it is.</summary>
    internal static string? PutIntoInventory(string folder, string what)
    {
        InventoryStorage scenes = Inventory;
        if (scenes.FindFreeSlot() is not var (box, slot))
        {
            Tell($"{what}<br>finds no room in Inventory, Scenes");
            return null;
        }
        string name = scenes.GetContentFilename(box, slot)!;
        if (!PersistenceManager.Instance.Move(NameIn(folder), name))
        {
            Tell($"{what}<br>couldn't be saved");
            return null;
        }
        Empty(folder);
        Tell($"{what} {Describe(box, slot)}");
        World.Current.NotifyAll("OnInventoryChanged");
        return name;
    }

    /// <summary>Moves a scene, which may be in the inventory, into an empty folder.</summary>
    internal static void TakeOut(string name, string folder)
    {
        if (!PersistenceManager.Instance.DataFileExists(name) || !PersistenceManager.Instance.Move(name, NameIn(folder)))
            return;
        Empty(Path.GetDirectoryName(name)!);
        World.Current.NotifyAll("OnInventoryChanged");
    }

    internal static string[] FindThoseAside() =>
        [.. Files.GetDirectories(k_all).Where(folder => int.TryParse(folder.Name, out _)).Select(folder => $"{k_all}/{folder.Name}").Where(IsFilled)];

    /// <summary>Tells the user where a scene is, also right after another text: nobody would look there.</summary>
    internal static void Tell(string text) => FloatingTextManager.Instance.OrNull()?.DisplayAll([text]);
}
