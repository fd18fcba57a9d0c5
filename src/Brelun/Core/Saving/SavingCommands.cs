/*
 * Lets a driver script place an item, save the scene and load one. Each command reads its words
 * from the call and reports failure as a DriverException with the reason. Saving and loading work
 * on the current stage and fail without one.
 */
using Platform.Driver;

namespace Brelun.Core;

/// <summary>Scenes by script.</summary>
internal static class SavingCommands
{
    private const float k_longestLoad = 30;

    [DriverCommand("place", "ITEM [X Y Z]")]
    private static string Place(DriverCall call)
    {
        string name = call.Word("item");
        // Types without a list are skipped. If several items share the name, the first in the
        // order of the ItemType values is taken.
        ItemBase item = Enum.GetValues<ItemType>()
            .SelectMany(type => ItemSystemUtility.vidLists.ItemsOf(type) ?? [])
            .FirstOrDefault(item => item.itemName == name)
            ?? throw new DriverException($"no item {name}");
        Vector3 position = call.HasMore ? call.Point() : Vector3.Zero;
        return ItemManager.Instance.Spawn(item.itemID, item.itemType, position, Quaternion.Identity, 0)?.Path
            ?? throw new DriverException($"couldn't place {name}");
    }

    [DriverCommand("save", "NAME")]
    private static string Save(DriverCall call)
    {
        string name = call.Word("name");
        return PersistenceManager.Instance.SaveToDisk(name, Stage.SceneObject, null) ? name : throw new DriverException($"couldn't save {name}");
    }

    [DriverCommand("load", "NAME")]
    private static IEnumerable<float> Load(DriverCall call)
    {
        string name = call.Word("name");
        // Checked first, so a wrong name leaves the present stage alone.
        if (!PersistenceManager.Instance.DataFileExists(name))
            throw new DriverException($"nothing saved as {name}");
        Stage.LoadStage(name);
        // Gives control back each round until loading ends or the frame deltas add up to 30, about
        // 1500 rounds at 0.02. Running out of time cancels nothing: the answer counts the items
        // there by then.
        for (float waited = 0; waited < k_longestLoad && Stage.IsLoading; waited += World.Current.Clock.FrameDelta)
            yield return 0;
        call.Answer = $"{Stage.GetItemCount()} items";
    }

    private static Stage Stage => GameManager.Instance.GetStage() ?? throw new DriverException("there is no stage");
}
