/*
 * Writes saved data and thumbnails in background jobs and reads them back. SaveOnDisk enters each
 * job in m_openWrites; the job puts its outcome into m_endedWrites, and FollowWrites later calls
 * the callbacks from there. The loads here and Exists go through FinishWrites first, so they see
 * what was saved before them.
 */
using System.Collections.Concurrent;
using Brelun.VoxelEditor;
using Platform.Storage;

namespace Brelun.Core;

public sealed partial class PersistenceManager
{
    /// <summary>
    /// The latest write under each name. The next one of that name depends on it, so the two don't
    /// write the same file at once and the later save wins.
    /// </summary>
    private readonly Dictionary<string, JobHandle> m_openWrites = [];
    private readonly ConcurrentQueue<Action> m_endedWrites = new();

    /// <summary>
    /// Begins to write the data, which must not change any more, and after it the thumbnail. False when that can't even
    /// begin.
    /// </summary>
    /// <param name="onWritten">Hears in a later frame whether the data is on the disk. By default the user is told of a failure.</param>
    public bool SaveOnDisk(string name, DataSave data, VoxelPreview? preview, Action<bool>? onWritten = null)
    {
        try
        {
            DataFolder folder = World.Data;
            // The result isn't needed: an IOException about the name surfaces here and gives
            // false, before anything is scheduled.
            folder.PathOf(name);
            // The preview becomes bytes before the method returns, so it may change afterwards.
            // The data is encoded only inside the job, which is why it must stay as it is.
            byte[]? thumbnail = preview is null ? null : SaveFormat.Write(preview);
            onWritten ??= isWritten => TellFailure(name, isWritten);
            // The dependency is looked up before the entry is replaced: a second save of "a" waits
            // for the first, a third for the second.
            m_openWrites[name] = World.Background.Schedule(
                () =>
                {
                    bool isWritten = Write(folder, name, data, thumbnail);
                    m_endedWrites.Enqueue(() => onWritten(isWritten));
                },
                m_openWrites.GetValueOrDefault(name));
            return true;
        }
        catch (IOException e)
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

    public VoxelPreview? LoadPreviewFromDisk(string name)
    {
        FinishWrites();
        return Read<VoxelPreview>(World.Data, name, k_previewExtension);
    }

    /// <summary>Returns when everything saved so far is on the disk.</summary>
    internal void FinishWrites()
    {
        // This waits for the files only. The callbacks stay queued until FollowWrites runs.
        foreach (JobHandle write in m_openWrites.Values)
            write.Complete();
        m_openWrites.Clear();
    }

    /// <summary>
    /// The result speaks for the data alone: a lost thumbnail still gives true. If the data fails,
    /// the thumbnail isn't tried, so an older save doesn't get a newer picture.
    /// </summary>
    private static bool Write(DataFolder folder, string name, DataSave data, byte[]? thumbnail)
    {
        try
        {
            folder.Write(name + k_dataExtension, SaveFormat.Write(data));
        }
        catch (Exception e)
        {
            Log.Error($"Couldn't save {name}", e);
            return false;
        }
        try
        {
            if (thumbnail is not null)
                folder.Write(name + k_previewExtension, thumbnail);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The thing itself is safe.
            Log.Error($"Couldn't save the thumbnail of {name}", e);
        }
        return true;
    }

    private static void TellFailure(string name, bool isWritten)
    {
        if (!isWritten)
            FloatingTextManager.Instance.OrNull()?.Display($"Couldn't save {name}");
    }

    private static T? Read<T>(DataFolder folder, string name, string extension) where T : class
    {
        try
        {
            if (folder.Read(name + extension) is not { } bytes)
                return null;
            T record = SaveFormat.Read<T>(bytes);
            // The catch below takes this exception, so an incomplete save is logged and gives
            // null, like unreadable bytes.
            return record is DataSave { IsComplete: false } ? throw new InvalidDataException("It holds no object") : record;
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

    /// <summary>Forgets what is written, and tells whoever waits for it.</summary>
    private void FollowWrites()
    {
        // A Dictionary allows Remove while it is enumerated, but not the adding of a key. The
        // callbacks therefore come after this loop, as one of them may save again.
        foreach ((string name, JobHandle write) in m_openWrites)
            if (write.IsFinished)
                m_openWrites.Remove(name);
        while (m_endedWrites.TryDequeue(out Action? tell))
            tell();
    }
}
