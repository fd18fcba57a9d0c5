namespace Brelun.VoxelEngine;

/// <summary>
/// Turns all that is seen of an object into voxels: its meshes one after the other, each in pieces on a worker thread.
/// </summary>
public sealed partial class SceneObjectVoxelScanner
{
    private const int k_pendingOpsStartSize = 50000;
    private const int k_largestChunk = 32;

    private readonly Queue<MeshScan> m_scanTaskList = [];
    private MeshScan? m_taskBeingServiced;
    private JobHandle m_currentJob;
    private VoxelPendingOperationQueue? m_operationQueue;
    private Volume? m_scanningIntoVoxelVolume;
    private I_VoxelScannerCallback? m_progressCallback;
    private I_ScannedModel? m_brelunModel;
    private bool m_animationBeingPlayed;
    private float m_totalVolumeToProcess;
    private float m_processedVolumeSum;

    /// <summary>The last scan lacks parts of the object.</summary>
    public bool HasFailed { get; private set; }

    public bool IsScanning() => m_taskBeingServiced is not null || m_scanTaskList.Count > 0;

    /// <summary>Turns a thing into voxels. Without a receiver the scan is done when this returns.</summary>
    /// <param name="maxSideLength">What the longest side of the model is to measure.</param>
    /// <param name="fillInside">Not only the surface; deep inside, voxels have the fill colour.</param>
    /// <param name="subSample">Surfaces blend into the voxels around them.</param>
    /// <param name="progessiveModelUpdate">The model shows what was found so far, every few seconds.</param>
    public void Scan(
        SceneObject meshObject, int voxelBudget, bool useSingleChunk, float maxSideLength, bool fillInside, Colour fillColor, bool subSample,
        Volume intoVoxelVolume, bool progessiveModelUpdate, I_VoxelScannerCallback? progressCallback)
    {
        m_progressCallback = progressCallback;
        m_progessiveModelUpdate = progessiveModelUpdate;
        HasFailed = false;
        List<MeshSurface> surfaces = FindSurfaces(meshObject);
        Bounds box = BoxAround(surfaces);
        if (GameUtils.CountSpatialDimensions(box.Size) < 2)
        {
            CleanupAndCallback(doCallback: true);
            return;
        }
        CalculateSizesForBudget(voxelBudget, maxSideLength, box.Size, out int x, out int y, out int z, out float voxelSize);
        if ((long)x * y * z > VoxelGrid.k_largestVolume)
        {
            Log.Error($"WARNING! excessive voxel volume size, aborting scan: x {x} y {y} z {z} size {voxelSize}");
            CleanupAndCallback(doCallback: true);
            return;
        }
        HoldStill(meshObject);
        intoVoxelVolume.Reshape(new VoxelGrid(x, y, z), voxelSize, useSingleChunk ? int.MaxValue : k_largestChunk, clearData: true);
        // Voxels of the model may measure something else than those of the object.
        float ownVoxelSize = box.Size.LargestComponent() * voxelSize / maxSideLength;
        var grid = new ScanGrid(box with { Extents = box.Extents + new Vector3(ownVoxelSize) }, new VoxelGrid(x, y, z), ownVoxelSize);
        foreach (MeshSurface surface in surfaces)
            m_scanTaskList.Enqueue(new MeshScan(surface, grid, fillInside, fillColor, subSample));
        m_totalVolumeToProcess = m_scanTaskList.Sum(scan => scan.Volume);
        m_processedVolumeSum = 0;
        m_scanningIntoVoxelVolume = intoVoxelVolume;
        BeginQueue();
        if (progressCallback is null)
            ForceComplete();
        else
            ServiceNextScanTask();
    }

    /// <summary>The box that a scan fills, in the object's own frame but at its size in the world.</summary>
    public static Bounds Measure(SceneObject meshObject) => BoxAround(FindSurfaces(meshObject));

    /// <summary>The receiver hears no more, and what was found but not handed over is lost.</summary>
    public void CancelScan() => CleanupAndCallback(doCallback: false);

    /// <summary>Finishes here and now. The receiver is not told.</summary>
    public void ForceComplete()
    {
        if (!IsScanning())
            return;
        StopJob();
        if (m_taskBeingServiced is { } begun)
            Finish(begun);
        while (m_scanTaskList.TryDequeue(out MeshScan? scan))
            Finish(scan);
        HandQueueOver();
        CleanupAndCallback(doCallback: false);

        void Finish(MeshScan scan)
        {
            while (!scan.IsDone)
                scan.Work(m_operationQueue!);
        }
    }

    private void ServiceNextScanTask()
    {
        if (!m_scanTaskList.TryDequeue(out m_taskBeingServiced))
        {
            HandQueueOver();
            CleanupAndCallback(doCallback: true);
            return;
        }
        ServiceCurrentScan();
    }

    private void ServiceCurrentScan() =>
        m_currentJob = JobSystemScheduler.Instance.ScheduleJob(new PieceOfWork(m_taskBeingServiced!, m_operationQueue!), OnPieceDone);

    private void OnPieceDone()
    {
        m_currentJob = default;
        MeshScan scan = m_taskBeingServiced!;
        ReportProgress((m_processedVolumeSum + scan.Volume * scan.Progress) / m_totalVolumeToProcess);
        // The receiver may have cancelled.
        if (m_taskBeingServiced != scan)
            return;
        ShowProgress();
        if (!scan.IsDone)
        {
            ServiceCurrentScan();
            return;
        }
        HasFailed |= scan.HasFailed;
        m_processedVolumeSum += scan.Volume;
        ServiceNextScanTask();
    }

    private void ReportProgress(float progress)
    {
        try
        {
            m_progressCallback.OrNull()?.ProgressUpdate(float.IsFinite(progress) ? progress : 0);
        }
        catch (Exception e)
        {
            Log.Error("callback threw an exeption", e);
        }
    }

    private void CleanupAndCallback(bool doCallback)
    {
        StopJob();
        I_VoxelScannerCallback? callback = m_progressCallback;
        m_scanTaskList.Clear();
        LetMove();
        (m_taskBeingServiced, m_scanningIntoVoxelVolume, m_operationQueue, m_progressCallback) = (null, null, null, null);
        if (doCallback)
            callback.OrNull()?.ScanComplete();
    }

    /// <summary>Stops a model that moves: else the colours of several pictures would mix.</summary>
    private void HoldStill(SceneObject meshObject)
    {
        I_ScannedModel? model = m_brelunModel = meshObject.GetBelow<I_ScannedModel>();
        m_animationBeingPlayed = model is not null && model.IsPlayingAnimation();
        if (m_animationBeingPlayed)
            model!.StopAnimation();
        model?.PrepareForScan();
    }

    private void LetMove()
    {
        I_ScannedModel? model = m_brelunModel.OrNull();
        m_brelunModel = null;
        model?.ScanComplete();
        if (m_animationBeingPlayed)
            model?.PlayAnimation();
    }

    private void StopJob()
    {
        if (m_currentJob != default)
            JobSystemScheduler.Instance.OrNull()?.CancelJob(m_currentJob);
        m_currentJob = default;
    }

    private static Bounds BoxAround(List<MeshSurface> surfaces) =>
        surfaces.Count > 0 ? surfaces.Select(surface => surface.Box).Aggregate((all, next) => all.With(next)) : default;

    /// <summary>Finds everything drawn at and below the object, in the object's own frame but at its size in the world.</summary>
    private static List<MeshSurface> FindSurfaces(SceneObject sceneObject)
    {
        var surfaces = new List<MeshSurface>();
        Matrix4x4 toScan = Matrix4x4.CreateTranslation(-sceneObject.Transform.Position) * Matrix4x4.CreateFromQuaternion(sceneObject.Transform.Rotation.Inverse());
        foreach (MeshRenderer renderer in sceneObject.GetAllBelow<MeshRenderer>())
            Add(renderer, renderer.Mesh);
        foreach (SkinnedMeshRenderer renderer in sceneObject.GetAllBelow<SkinnedMeshRenderer>())
            Add(renderer, renderer.Mesh);
        return surfaces;

        void Add(Renderer renderer, Mesh? mesh)
        {
            if (mesh is not null && mesh.TriangleCount > 0 && renderer.Materials.Length > 0 && renderer is { IsEnabled: true, IsBacking: false })
                surfaces.Add(new MeshSurface(mesh, renderer.Materials, renderer.Transform.ToWorld * toScan));
        }
    }

    private sealed record PieceOfWork(MeshScan Scan, VoxelPendingOperationQueue Queue) : I_Job
    {
        public void Execute() => Scan.Work(Queue);
    }
}
