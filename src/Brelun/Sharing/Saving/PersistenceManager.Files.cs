using System.Collections.Concurrent;
using Platform.Storage;

namespace Brelun.Sharing;

public sealed partial class PersistenceManager
{
    private readonly Dictionary<string, JobHandle> m_openWrites = [];
    private readonly ConcurrentQueue<Action> m_endedWrites = new();

    /// <summary>
    /// Begins to write the data, which must not change any more, and after it the thumbnail. False when that can't even
    /// begin.
    /// </summary>
    /// <param name="onEnd">
    /// Hears in a later frame: null when the data is on the disk, else why it isn't. By default the user is told of a failure.
    /// </param>
    public bool SaveOnDisk(string name, DataSave data, VoxelPreview? preview, Action<string?>? onEnd = null)
    {
        try
        {
            World.Data.PathOf(name);
            Schedule(name, data, preview is null ? null : SaveFormat.Write(preview), onEnd ?? (whyNot => TellFailure(name, whyNot)));
            return true;
        }
        catch (IOException e)
        {
            Log.Error($"Couldn't save {name}", e);
            return false;
        }
    }

    /// <summary>Saves what is saved again and again: it is only written when it has changed.</summary>
    internal void SaveCopy(string name, DataSave data, byte[]? thumbnail, Action<string?> onEnd) =>
        Schedule(name, data, thumbnail, onEnd, onlyChanges: true);

    /// <summary>Saves data that is on the disk when this returns. Null, or why it isn't.</summary>
    /// <param name="age">In UTC, for what shall not count as newly saved.</param>
    internal string? SaveNow(string name, DataSave data, DateTime? age = null)
    {
        FinishWrites(name);
        string? whyNot = Write(World.Data, name, data);
        if (whyNot is null && age is { } written)
            World.Data.Files.SetLastWrite(World.Data.PathOf(name + k_dataExtension), written);
        return whyNot;
    }

    internal void SaveThumbnailNow(string name, byte[] thumbnail) => WriteThumbnail(World.Data, name, thumbnail);

    /// <summary>Gives a saved object another name, with its thumbnail, and as old as it is. False when it has stayed where it was.</summary>
    internal bool Move(string from, string to)
    {
        FinishWrites(from);
        FinishWrites(to);
        DataFolder folder = World.Data;
        try
        {
            folder.Files.CreateFolder(Path.GetDirectoryName(folder.PathOf(to))!);
            foreach (string extension in (string[])[k_previewExtension, k_dataExtension])
                if (folder.Files.FileExists(folder.PathOf(from + extension)))
                    folder.Files.Move(folder.PathOf(from + extension), folder.PathOf(to + extension));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Couldn't move {from} to {to}: {e.Message}");
            return false;
        }
    }

    public DataSave? LoadDataFromDisk(string name)
    {
        FinishWrites(name);
        return Read<DataSave>(World.Data, name, k_dataExtension);
    }

    public VoxelPreview? LoadPreviewFromDisk(string name)
    {
        FinishWrites(name);
        return Read<VoxelPreview>(World.Data, name, k_previewExtension);
    }

    /// <summary>
    /// Returns when everything saved so far is on the disk: under a name, in a file or a folder, or at all. Who reads there has
    /// read: it may be moved or deleted now.
    /// </summary>
    internal void FinishWrites(string below = "")
    {
        foreach ((string name, JobHandle write) in m_openWrites)
            if (IsMeant(name))
            {
                write.Complete();
                m_openWrites.Remove(name);
            }
        foreach (LoadAsyncResult load in m_loading)
            if (IsMeant(load.filename))
                load.Reading.Complete();

        bool IsMeant(string name) => name.StartsWith(below, StringComparison.Ordinal) || below.StartsWith($"{name}.", StringComparison.Ordinal);
    }

    private void Schedule(string name, DataSave data, byte[]? thumbnail, Action<string?> onEnd, bool onlyChanges = false)
    {
        DataFolder folder = World.Data;
        m_openWrites[name] = World.Background.Schedule(
            () =>
            {
                string? whyNot = Write(folder, name, data, onlyChanges);
                if (whyNot is null && thumbnail is not null)
                    WriteThumbnail(folder, name, thumbnail);
                m_endedWrites.Enqueue(() => onEnd(whyNot));
            },
            m_openWrites.GetValueOrDefault(name));
    }

    [AnyThread]
    private static string? Write(DataFolder folder, string name, DataSave data, bool onlyChanges = false)
    {
        try
        {
            byte[] content = SaveFormat.Write(data);
            if (!onlyChanges || folder.Read(name + k_dataExtension) is not { } present || !content.AsSpan().SequenceEqual(present))
                folder.Write(name + k_dataExtension, content);
            return null;
        }
        catch (Exception e)
        {
            Log.Error($"Couldn't save {name}", e);
            return WriteFailure.Explain(e);
        }
    }

    /// <summary>Writes a thumbnail. A failure is only noted: without it the thing itself is safe all the same.</summary>
    [AnyThread]
    private static void WriteThumbnail(DataFolder folder, string name, byte[] thumbnail)
    {
        try
        {
            folder.Write(name + k_previewExtension, thumbnail);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Couldn't save the thumbnail of {name}", e);
        }
    }

    private static void TellFailure(string name, string? whyNot)
    {
        if (whyNot is not null)
            FloatingTextManager.Instance.OrNull()?.Display($"Couldn't save {name}<br>{whyNot}");
    }

    private static T? Read<T>(DataFolder folder, string name, string extension) where T : class
    {
        try
        {
            if (folder.Read(name + extension) is not { } bytes)
                return null;
            T record = SaveFormat.ReadOwn<T>(bytes);
            return record is DataSave { IsComplete: false } ? throw new InvalidDataException("It holds no object") : record;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            Log.Error($"Load data - Failed {name}: {e.Message}");
            return null;
        }
    }

    private bool Exists(string name, string extension)
    {
        FinishWrites(name);
        return World.Data.Files.FileExists(World.Data.PathOf(name + extension));
    }

    /// <summary>Forgets what is written, and tells whoever waits for it.</summary>
    private void FollowWrites()
    {
        foreach ((string name, JobHandle write) in m_openWrites)
            if (write.IsFinished)
                m_openWrites.Remove(name);
        while (m_endedWrites.TryDequeue(out Action? tell))
            tell();
    }
}
