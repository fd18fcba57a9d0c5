using System.Collections.Concurrent;
using Brelun.VoxelEditor;
using Platform.Storage;

namespace Brelun.Core;

public sealed partial class PersistenceManager
{
    private readonly Dictionary<string, JobHandle> m_openWrites = [];
    private readonly ConcurrentQueue<string> m_failedWrites = new();

    /// <summary>
    /// Writes the thumbnail, then begins to write the data, which must not change any more. False when that can't even
    /// begin; a failure later on is told to the user.
    /// </summary>
    public bool SaveOnDisk(string name, DataSave data, VoxelPreview? preview)
    {
        try
        {
            if (preview is not null)
                World.Data.Write(name + k_previewExtension, SaveFormat.Write(preview));
            DataFolder folder = World.Data;
            folder.PathOf(name);
            m_openWrites[name] = World.Background.Schedule(() => Write(folder, name, data), m_openWrites.GetValueOrDefault(name));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Couldn't save {name}", e);
            return false;
        }
    }

    public DataSave? LoadDataFromDisk(string name)
    {
        FinishWrites();
        return Read<DataSave>(World.Data, name, k_dataExtension);
    }

    public VoxelPreview? LoadPreviewFromDisk(string name) => Read<VoxelPreview>(World.Data, name, k_previewExtension);

    /// <summary>Returns when everything saved so far is on the disk.</summary>
    internal void FinishWrites()
    {
        foreach (JobHandle write in m_openWrites.Values)
            write.Complete();
        m_openWrites.Clear();
    }

    private void Write(DataFolder folder, string name, DataSave data)
    {
        try
        {
            folder.Write(name + k_dataExtension, SaveFormat.Write(data));
        }
        catch (Exception e)
        {
            Log.Error($"Couldn't save {name}", e);
            m_failedWrites.Enqueue(name);
        }
    }

    private static T? Read<T>(DataFolder folder, string name, string extension) where T : class
    {
        try
        {
            return folder.Read(name + extension) is { } bytes ? SaveFormat.Read<T>(bytes) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            Log.Error($"Load data - Failed {name}: {e.Message}");
            return null;
        }
    }

    private bool Exists(string file)
    {
        FinishWrites();
        return World.Data.Files.FileExists(World.Data.PathOf(file));
    }

    /// <summary>Forgets what is written, and tells the user what could not be.</summary>
    private void FollowWrites()
    {
        foreach ((string name, JobHandle write) in m_openWrites)
            if (write.IsFinished)
                m_openWrites.Remove(name);
        while (m_failedWrites.TryDequeue(out string? name))
            FloatingTextManager.Instance.OrNull()?.Display($"Couldn't save {name}");
    }
}
