namespace Brelun.Sharing;

/// <summary>
/// Saves objects under a name: what they are in "NAME.dat" and their thumbnail in "NAME.prev". Names are paths in the
/// data folder. Scenes are written in the background; whoever reads or lists them meanwhile sees them as written.
/// </summary>
public sealed partial class PersistenceManager : Singleton<PersistenceManager>
{
    private const string k_dataExtension = ".dat";
    private const string k_previewExtension = ".prev";

    public bool DataFileExists(string name) => Exists(name, k_dataExtension);
    public bool PreviewFileExists(string name) => Exists(name, k_previewExtension);

    /// <summary>When something was saved, in UTC; null for what isn't there.</summary>
    public DateTime? WhenWritten(string name) =>
        FileStorageManager.Instance.GetFiles(Path.GetDirectoryName(name)!).FirstOrDefault(file => file.Name == Path.GetFileName(name) + k_dataExtension)
            is { Path: not null } file ? file.LastWrite : null;

    /// <summary>Whether the root of the save store holds any file.</summary>
    [Agreed]
    public bool SaveFilesAvailable() => World.Data.Files.Files(World.Data.Root).Count > 0;

    /// <summary>The names of the thumbnails in a folder, without extension.</summary>
    [Agreed]
    public List<string> GetAllPreviewsFrom(string folder) =>
        [.. FileStorageManager.Instance.GetFiles(folder)
            .Where(file => file.Name.EndsWith(k_previewExtension, StringComparison.Ordinal))
            .Select(file => file.Name[..^k_previewExtension.Length])];

    /// <summary>
    /// Turns a live object into what is saved of it. False when it can't be saved; <paramref name="dataSave"/> is then
    /// worth nothing.
    /// </summary>
    public bool BuildDataSave(SceneObject? objectToSave, out DataSave dataSave)
    {
        dataSave = new DataSave { gameVersion = AppVersion.Text };
        if (!objectToSave.IsAlive())
        {
            Log.Error("can't build datasave for null object");
            return false;
        }
        if (objectToSave.Get<Persistence>() is not { } persistence)
        {
            Log.Error($"object didn't have a persistence component? {objectToSave.Name}");
            return false;
        }
        if (!IsComplete(objectToSave, out PropertyClass? incomplete))
        {
            Log.Warning($"Can't save {objectToSave.Name}: still loading");
            FloatingTextManager.Instance.OrNull()?.Display(incomplete is null ? "Still loading" : $"{incomplete.Title} is still loading");
            return false;
        }
        try
        {
            return persistence.Save(dataSave.persistentData, dataSave.binaryDataRepository);
        }
        catch (Exception e)
        {
            // Part of a scene over the whole of it would be a loss: better no save at all.
            Log.Error($"Couldn't save {objectToSave.Name}", e);
            return false;
        }
    }

    /// <summary>Whether nothing of the thing is still to come.</summary>
    internal static bool IsComplete(SceneObject thing, out PropertyClass? incomplete)
    {
        incomplete = thing.GetAllBelow<PropertyClass>(inactiveToo: true).Find(properties => properties.IsStillLoading);
        return incomplete is null && !thing.GetAllBelow<NetworkObject>(inactiveToo: true).Exists(part => part.AwaitsChildren);
    }

    /// <summary>Saves a live object with its thumbnail. An object that is locked for transform is saved unlocked.</summary>
    /// <inheritdoc cref="SaveOnDisk"/>
    public bool SaveToDisk(string name, SceneObject objectToSave, VoxelPreview? preview, Action<string?>? onEnd = null)
    {
        Interactible? locked = objectToSave.OrNull()?.Get<Interactible>() is { } interactible && interactible.IsLockedForTransform() ? interactible : null;
        locked?.SetIsLockedLocal(false);
        try
        {
            if (BuildDataSave(objectToSave, out DataSave dataSave) && SaveOnDisk(name, dataSave, preview, onEnd))
                return true;
            Log.Error("Attempted save but it failed");
            return false;
        }
        finally
        {
            locked.OrNull()?.SetIsLockedLocal(true);
        }
    }
}
