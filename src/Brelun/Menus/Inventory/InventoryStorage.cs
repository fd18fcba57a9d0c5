namespace Brelun.Menus;

/// <summary>
/// One of the local inventories: a folder with boxes "A" to "R", each with slots "01" to "24". A slot holds one saved
/// thing with its thumbnail.
/// </summary>
public sealed partial class InventoryStorage
{
    private const int k_maxBoxes = 18;
    private const int k_maxContentPerBox = 24;

    private readonly string m_directoryRoot;

    /// <summary>Brings the samples up to date.</summary>
    /// <param name="directoryRoot">The inventory's id, and its folder.</param>
    public InventoryStorage(string directoryRoot)
    {
        m_directoryRoot = directoryRoot;
        UpdateSamples();
    }

    private static FileStorageManager Files => FileStorageManager.Instance;

    [Agreed]
    public string GetInventoryRootPath() => $"{m_directoryRoot}/";
    public string GetBoxPath(string boxId) => $"{m_directoryRoot}/{boxId}/";
    public static string GetFormattedNameFromId(int number) => $"{number:00}";

    public string? GetContentPath(string? boxId, string? contentId)
    {
        if (boxId is not null)
            return GetBoxPath(boxId) + contentId;
        Log.Error("null boxId!");
        return null;
    }

    /// <summary>The name under which <see cref="PersistenceManager"/> keeps the slot's content.</summary>
    public string? GetContentFilename(string? boxId, string? contentId) =>
        HasBoth(boxId, contentId) ? $"{GetContentPath(boxId, contentId)}/{contentId}" : null;

    public bool BoxHasContents(string boxId) => FilledSlots(boxId).Any();

    public bool HasRoom(string boxId) => FilledSlots(boxId).Count() < k_maxContentPerBox;

    /// <summary>Whether there is something in the slot. A thumbnail alone is nothing.</summary>
    public bool ContentExists(string boxId, string contentId) =>
        Files.GetFiles($"{BoxFolder(boxId)}/{contentId}").Any(file => file.Name.EndsWith(".dat", StringComparison.Ordinal));

    /// <summary>When the slot was filled, in local time; null for an empty one.</summary>
    public DateTime? WhenSaved(string boxId, string contentId) =>
        PersistenceManager.Instance.WhenWritten(GetContentFilename(boxId, contentId)!)?.ToLocalTime();

    public string? GetFirstContentFromBox(string boxId) => FilledSlots(boxId).FirstOrDefault();

    /// <summary>All boxes with something in them. To save there is an empty one too, as long as there is room.</summary>
    public List<InventoryBox> GetBoxes(bool onlyWithContents)
    {
        var boxes = new List<InventoryBox>();
        string? newBox = null;
        foreach (string id in Files.GetDirectories(m_directoryRoot).Select(folder => folder.Name))
            if (BoxHasContents(id))
                boxes.Add(new InventoryBox(id, id, boxes.Count));
            else if (!onlyWithContents && newBox is null)
                boxes.Add(NewBox(newBox = id, boxes.Count));
        if (!onlyWithContents && newBox is null && BoxIds().Except(boxes.Select(box => box.boxId)).FirstOrDefault() is { } free)
            boxes.Add(NewBox(free, boxes.Count));
        return [.. boxes.OrderBy(box => box.displayName, StringComparer.Ordinal)];
    }

    public List<BoxContent> GetBoxContents(string boxId, bool includeEmptySlots)
    {
        List<BoxContent> contents = [.. FilledSlots(boxId).Select(id => new BoxContent(id, id))];
        if (includeEmptySlots)
            contents.AddRange(Enumerable.Range(1, k_maxContentPerBox).Select(GetFormattedNameFromId)
                .Except(contents.Select(slot => slot.contentId))
                .Take(Math.Max(0, k_maxContentPerBox - contents.Count))
                .Select(id => new BoxContent(id, $"{id} Empty"))
                .ToList());
        return [.. contents.OrderBy(slot => slot.contentName, StringComparer.Ordinal)];
    }

    /// <summary>The name of what was saved last, without the samples.</summary>
    public string? FindLatest() =>
        (from box in BoxIds()
         from slot in FilledSlots(box)
         orderby WhenSaved(box, slot) descending
         select GetContentFilename(box, slot)).FirstOrDefault();

    public (string BoxId, string ContentId)? FindFreeSlot()
    {
        foreach (string box in BoxIds())
            for (int slot = 1; slot <= k_maxContentPerBox; slot++)
                if (!ContentExists(box, GetFormattedNameFromId(slot)))
                    return (box, GetFormattedNameFromId(slot));
        return null;
    }

    public bool DestroyContent(string? boxId, string? contentId)
    {
        if (!HasBoth(boxId, contentId))
            return false;
        Files.Delete(GetContentPath(boxId, contentId)!);
        return true;
    }

    /// <summary>The slots of a box with something in them. A save that failed leaves an empty folder, which doesn't count.</summary>
    private IEnumerable<string> FilledSlots(string boxId) =>
        Files.GetDirectories(BoxFolder(boxId)).Select(folder => folder.Name).Where(id => ContentExists(boxId, id));

    private string BoxFolder(string boxId) => $"{m_directoryRoot}/{boxId}";

    private static IEnumerable<string> BoxIds() => Enumerable.Range(0, k_maxBoxes).Select(i => ((char)('A' + i)).ToString());
    private static InventoryBox NewBox(string id, int sortingNumber) => new(id, $"New<br>Box {id}", sortingNumber);

    private static bool HasBoth([NotNullWhen(true)] string? boxId, [NotNullWhen(true)] string? contentId)
    {
        if (boxId is not null && contentId is not null)
            return true;
        Log.Error($"null boxId or content!{boxId} c {contentId}");
        return false;
    }

    /// <param name="sortingNumber">Its place among the others.</param>
    public readonly record struct InventoryBox(string boxId, string displayName, int sortingNumber);

    public readonly record struct BoxContent(string contentId, string contentName);
}
