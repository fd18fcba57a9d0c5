/*
 * Loads data and previews in the background and hands the results to callbacks when
 * World.Delivering runs. Begin enters a load in m_loading; a worker fills in its result and passes
 * it on through m_loadResultsToProcess, from which Deliver takes it. Deliver also drives
 * FollowWrites, so the outcomes of writes arrive by the same route.
 */
using Brelun.VoxelEditor;
using Platform.Storage;

namespace Brelun.Core;

public sealed partial class PersistenceManager
{
    /// <summary>
    /// Guards m_loadResultsToProcess, which workers fill while Deliver swaps it for an empty list.
    /// The workers don't touch m_loading, so that one goes without.
    /// </summary>
    private readonly Lock m_lockResultList = new();
    private readonly List<LoadAsyncResult> m_loading = [];
    private List<LoadAsyncResult> m_loadResultsToProcess = [];

    /// <summary>One load, from its start to its delivery.</summary>
    private sealed record LoadAsyncResult(I_PersistenceAsyncCallback? callback, string filename, object? yourParameters)
    {
        /// <summary>
        /// Set by the worker before it enters the load under the lock, so Deliver finds it
        /// complete.
        /// </summary>
        internal object? Result { get; set; }
        internal bool IsForgotten { get; set; }
    }

    /// <summary>Reads "NAME.dat" in the background, after what is still being written to it.</summary>
    public void LoadDataFromDiskAsync(string name, I_PersistenceAsyncCallback? callback, object? yourParameters)
    {
        LoadAsyncResult load = Begin(name, callback, yourParameters);
        // Fetched now, so the job reads from the folder that was current at the call.
        DataFolder folder = World.Data;
        World.Background.Schedule(
            () =>
            {
                load.Result = Read<DataSave>(folder, name, k_dataExtension);
                LoadProcessingComplete(load);
            },
            m_openWrites.GetValueOrDefault(name));
    }

    /// <summary>Reads "NAME.prev" in the background.</summary>
    public void LoadPreviewFromDiskAsync(string name, I_PersistenceAsyncCallback? callback, object? yourParameters)
    {
        LoadAsyncResult load = Begin(name, callback, yourParameters);
        DataFolder folder = World.Data;
        MultithreadedTaskManager.Instance.RunActionInParalell(
            () =>
            {
                load.Result = Read<VoxelPreview>(folder, name, k_previewExtension);
                if (load.Result is null)
                    Log.Warning($"Couldn't load preview:{name}");
                LoadProcessingComplete(load);
            },
            null);
    }

    /// <summary>Loads under way are no longer delivered to this callback.</summary>
    public void ForgetCallback(I_PersistenceAsyncCallback callback)
    {
        // Only marks loads that have begun: the reading goes on and its result is dropped at
        // delivery. A load begun later with the same callback is delivered again.
        foreach (LoadAsyncResult load in m_loading)
            load.IsForgotten |= load.callback == callback;
    }

    protected override void OnCreated() => World.Delivering.Add(Deliver);
    protected override void OnDestroyed() => World.Delivering.Remove(Deliver);

    private LoadAsyncResult Begin(string name, I_PersistenceAsyncCallback? callback, object? yourParameters)
    {
        var load = new LoadAsyncResult(callback, name, yourParameters);
        m_loading.Add(load);
        return load;
    }

    private void LoadProcessingComplete(LoadAsyncResult result)
    {
        lock (m_lockResultList)
            m_loadResultsToProcess.Add(result);
    }

    private void Deliver()
    {
        // Comes before the early return, so that outcomes of writes are told even when no load is
        // under way.
        FollowWrites();
        if (m_loading.Count == 0)
            return;
        List<LoadAsyncResult> results;
        // Callbacks begin new loads, and workers finish some: what is handed over now is out of their way.
        lock (m_lockResultList)
            (results, m_loadResultsToProcess) = (m_loadResultsToProcess, []);
        foreach (LoadAsyncResult load in results)
        {
            // Loads later in the batch are still in m_loading while a callback runs, so
            // ForgetCallback can reach them from there.
            m_loading.Remove(load);
            if (!load.IsForgotten)
                Deliver(load);
        }
    }

    private static void Deliver(LoadAsyncResult load)
    {
        // A load begun without a callback ends here too, and its result is dropped.
        if (!load.callback.IsAlive())
        {
            Log.Warning("Found a null callback for PersistenceLoadOperationComplete");
            return;
        }
        // A callback that throws is logged, so the remaining results of the batch still get
        // delivered.
        try
        {
            // A null result is handed over as well; that is how the callback learns that nothing
            // could be read.
            load.callback.PersistenceLoadOperationComplete(load.Result, load.filename, load.yourParameters);
        }
        catch (Exception e)
        {
            Log.Error("PersistenceLoadOperationComplete callback exception", e);
        }
    }
}
