namespace Brelun.Sharing;

/// <summary>
/// Saves objects under a name: what they are in "NAME.dat" and their thumbnail in "NAME.prev". Names are paths in the
/// data folder. Scenes are written in the background; whoever reads or lists them meanwhile sees them as written.
/// </summary>
public sealed partial class PersistenceManager : Singleton<PersistenceManager>
{
    private const string k_dataExtension = ".dat";
    private const string k_previewExtension = ".prev";

    /// <summary>Seconds for which a save by hand waits for what others have promised.</summary>
    private const double k_patience = 8;

    /// <summary>When the user first tried to save what was still on its way: somebody may promise something new again and again.</summary>
    private double m_firstTry = double.PositiveInfinity;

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
    /// Turns a live object into what is saved of it. False when it can't be saved, or the user has to wait a little for bytes that are still on
    /// their way; <paramref name="dataSave"/> is then worth nothing.
    /// </summary>
    public bool BuildDataSave(SceneObject? objectToSave, out DataSave dataSave)
    {
        PropertyClass? toCome = objectToSave.IsAlive() ? PartsToCome.Find(objectToSave).MinBy(part => part.LoadsSince) : null;
        if (toCome is not null)
        {
            m_firstTry = Math.Min(m_firstTry, World.Clock.Time);
            if (World.Clock.Time < Math.Min(m_firstTry, toCome.LoadsSince!.Value) + k_patience)
            {
                dataSave = new DataSave();
                TellLoading(objectToSave!, $"{toCome.Title} is still loading<br>Try again in a moment");
                return false;
            }
        }
        if (!BuildWithoutWaiting(objectToSave, out dataSave))
            return false;
        m_firstTry = double.PositiveInfinity;
        if (toCome is not null)
            FloatingTextManager.Instance.OrNull()?.Display($"Still loading, and left out:<br>{toCome.Title}");
        return true;
    }

    /// <summary>Turns a live object into what is saved of it, without what is still on its way. False when it can't be saved.</summary>
    internal bool BuildWithoutWaiting(SceneObject? objectToSave, out DataSave dataSave)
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
        if (AwaitsChildren(objectToSave))
        {
            TellLoading(objectToSave, "Still loading");
            return false;
        }
        try
        {
            return persistence.Save(dataSave.persistentData, dataSave.binaryDataRepository) && PartsToCome.LeaveOut(dataSave.persistentData);
        }
        catch (Exception e)
        {
            // Part of a scene over the whole of it would be a loss: better no save at all.
            Log.Error($"Couldn't save {objectToSave.Name}", e);
            return false;
        }
    }

    /// <summary>Whether some of what was saved below the thing is still to be made here.</summary>
    internal static bool AwaitsChildren(SceneObject thing) => thing.GetAllBelow<NetworkObject>(inactiveToo: true).Exists(part => part.AwaitsChildren);

    private static void TellLoading(SceneObject thing, string text)
    {
        Log.Warning($"Can't save {thing.Name}: still loading");
        FloatingTextManager.Instance.OrNull()?.Display(text);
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
