/*
 * Loads saved objects and thumbnails off the main thread and hands them to a callback. Both public
 * loads wrap a read in a job through Load, which lists it in m_loading until Deliver takes it out
 * and calls back. FinishWrites goes through the same list to complete reads before a file is moved
 * or replaced.
 */
using Platform.Storage;

namespace Brelun.Sharing;

public sealed partial class PersistenceManager
{
    private readonly List<LoadAsyncResult> m_loading = [];

    /// <summary>One load, from its start to its delivery.</summary>
    private sealed record LoadAsyncResult(I_PersistenceAsyncCallback? callback, string filename, object? yourParameters)
    {
        internal JobHandle Reading { get; set; }
        /// <summary>
        /// Set by the job and read only in Deliver, once the job is done; null if the file is
        /// missing or unreadable.
        /// </summary>
        internal object? Result { get; set; }
        internal bool IsForgotten { get; set; }
    }

    /// <summary>Reads "NAME.dat" in the background, after what is still being written to it.</summary>
    public void LoadDataFromDiskAsync(string name, I_PersistenceAsyncCallback? callback, object? yourParameters)
    {
        DataFolder folder = World.Data;
        Load(new LoadAsyncResult(callback, name, yourParameters), () => Read<DataSave>(folder, name, k_dataExtension));
    }

    /// <summary>Reads "NAME.prev" in the background.</summary>
    public void LoadPreviewFromDiskAsync(string name, I_PersistenceAsyncCallback? callback, object? yourParameters)
    {
        DataFolder folder = World.Data;
        Load(new LoadAsyncResult(callback, name, yourParameters), () =>
        {
            object? preview = Read<VoxelPreview>(folder, name, k_previewExtension);
            // Read logs nothing for a missing file, so this is the only trace of one.
            if (preview is null)
                Log.Warning($"Couldn't load preview:{name}");
            return preview;
        });
    }

    /// <summary>Loads under way are no longer delivered to this callback.</summary>
    public void ForgetCallback(I_PersistenceAsyncCallback callback)
    {
        foreach (LoadAsyncResult load in m_loading)
            load.IsForgotten |= load.callback == callback;
    }

    /// <summary>
    /// FollowWrites runs the onEnd actions of background saves; without this hook they would stay
    /// queued.
    /// </summary>
    protected override void OnCreated() => World.Delivering.Add(FollowWrites);
    protected override void OnDestroyed() => World.Delivering.Remove(FollowWrites);

    private void Load(LoadAsyncResult load, Func<object?> read)
    {
        m_loading.Add(load);
        // With no open write under the name this is a default handle, so there is nothing to wait
        // for.
        load.Reading = World.Background.Schedule(() => load.Result = read(), m_openWrites.GetValueOrDefault(load.filename));
        World.Background.WhenDone(this, load.Reading, () => Deliver(load));
    }

    private void Deliver(LoadAsyncResult load)
    {
        m_loading.Remove(load);
        // Checked only now because forgetting doesn't stop the read; its result is dropped here.
        if (load.IsForgotten)
            return;
        if (!load.callback.IsAlive())
        {
            Log.Warning("Found a null callback for PersistenceLoadOperationComplete");
            return;
        }
        try
        {
            load.callback.PersistenceLoadOperationComplete(load.Result, load.filename, load.yourParameters);
        }
        catch (Exception e)
        {
            Log.Error("PersistenceLoadOperationComplete callback exception", e);
        }
    }
}
