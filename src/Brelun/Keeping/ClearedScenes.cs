using Platform.Storage;
using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>
/// Scenes that the user has cleared, or left in a room, take only a few places of the inventory: then the oldest becomes a part of the
/// next one. What he has loaded from there, or saved there, is his own and stays as it is.
/// </summary>
internal static class ClearedScenes
{
    private const int k_mostPlaces = 5;

    /// <summary>Most things of a scene that takes in another one, and most bytes: it has to be quickly loaded and written.</summary>
    private const int k_mostThings = 300, k_mostBytes = 8 << 20;

    /// <summary>Setting with the places, the oldest first, and when each scene was written.</summary>
    private const string k_places = "ClearedScenes";

    private static Preferences Notes => World.Current.Data.Preferences;

    /// <summary>Puts the latest scene into the inventory, before another one takes its place.</summary>
    internal static void PutLatestAway()
    {
        if (IsFilled(k_latest) && PutIntoInventory(k_latest, k_fromBefore) is null)
            PutAside(k_latest);
    }

    /// <summary>Moves a scene into one of those places, and answers with its new name. Null when it has to wait where it is.</summary>
    internal static string? PutIntoInventory(string folder, string what)
    {
        if (KeptFolders.PutIntoInventory(folder, what) is not { } name)
            return null;
        // It may come back to where it was.
        string place = Describe(name);
        string[] places = [.. FindPlaces().Where(former => former != place), place];
        if (places.Length > k_mostPlaces)
        {
            Join(NameOf(places[0]), NameOf(places[1]));
            places = places[1..];
        }
        Notes.Set(k_places, string.Join('|', places));
        return name;
    }

    /// <summary>Whether a scene is not the user's own yet: it lies in no inventory, or the program has put it there, and he hasn't used it since.</summary>
    internal static bool IsLeftAlone(string name) => KeptFolders.Describe(name) is null || FindPlaces().Any(place => NameOf(place) == name);

    /// <summary>Leaves a scene where it is for ever: the user has loaded it, and may rely on it.</summary>
    internal static void Leave(string? name) => Notes.Set(k_places, string.Join('|', FindPlaces().Where(place => NameOf(place) != name)));

    private static IEnumerable<string> FindPlaces() =>
        Notes.Get(k_places, "").Split('|', StringSplitOptions.RemoveEmptyEntries).Where(place => place == Describe(NameOf(place)));

    private static string Describe(string name) => $"{name} {PersistenceManager.Instance.WhenWritten(name)?.Ticks}";

    private static string NameOf(string place) => place.Split(' ')[0];

    /// <summary>Puts all that is only in the older scene into the younger one, if that doesn't become too large.</summary>
    private static void Join(string older, string younger)
    {
        PersistenceManager files = PersistenceManager.Instance;
        if (files.LoadDataFromDisk(older) is not { } before || files.LoadDataFromDisk(younger) is not { } scene)
            return;
        List<PersistentData> things = scene.persistentData.childPersistentData ??= [];
        things.AddRange(ThingContent.Without(before.persistentData.childPersistentData ?? [], [.. things], thing => thing, ThingContent.k_nearby));
        foreach ((string key, byte[] bytes) in before.binaryDataRepository.binaryDataHashmap)
            scene.binaryDataRepository.binaryDataHashmap.TryAdd(key, bytes);
        if (scene.persistentData.Count <= k_mostThings && scene.binaryDataRepository.binaryDataHashmap.Values.Sum(bytes => (long)bytes.Length) <= k_mostBytes
            && files.SaveNow(younger, scene, files.WhenWritten(younger)) is null)
            Empty(Path.GetDirectoryName(older)!);
    }
}
