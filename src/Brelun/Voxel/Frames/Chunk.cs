/*
 * Takes one block of voxels from mesh job to visible and, if wanted, solid object.
 * GenerateMeshWithJobSystem starts the job, its callback puts the mesh on the renderer, and a
 * baking job follows when a collider is wanted. Either way the path ends in Finish, which reports
 * to the owning frame. The two jobs run one after the other and so share a single handle.
 * ForceMeshJobComplete walks the same path at once, without waiting for the scheduler's callbacks.
 */
namespace Brelun.VoxelEngine;

/// <summary>A block of a frame with the scene object that shows it and, when wanted, carries its mesh collider.</summary>
internal sealed class Chunk
{
    private readonly Frame m_myOwner;
    private readonly SceneObject m_sceneObject;
    private readonly MeshRenderer m_renderer;
    private MeshCollider? m_meshCollider;
    private PhysicMaterial? m_meshColliderMaterial;
    /// <summary>
    /// What was last asked for, null for no collider. It outlives the mesh, so a chunk that is
    /// emptied and filled again becomes solid again.
    /// </summary>
    private (bool IsTrigger, bool IsConvex)? m_wantedCollider;
    private GenMeshJob? m_meshJob;
    /// <summary>
    /// Comes from the job that made the present mesh and is released together with that mesh.
    /// </summary>
    private FileMemory.Share? m_meshMemory;
    private JobHandle m_currentJobHandle;
    private bool m_colliderJobPending;

    internal Chunk(Frame owner, VoxelPoint id, SceneObject parent)
    {
        Volume volume = owner.ParentVolume;
        VoxelGrid size = volume.ChunkSize;
        (m_myOwner, Id, First) = (owner, id, new VoxelPoint(id.X * size.X, id.Y * size.Y, id.Z * size.Z));
        m_sceneObject = parent.World.CreateObject($"Ch ({id.X}, {id.Y}, {id.Z})", parent);
        m_sceneObject.Layer = volume.ChunkLayer;
        m_sceneObject.Transform.LocalPosition = First.ToFloatVector() * volume.VoxelSize;
        m_renderer = m_sceneObject.Add<MeshRenderer>(renderer =>
        {
            renderer.CastsShadows = volume.CastShadows;
            renderer.ReceivesShadows = volume.ReceiveShadows;
        });
    }

    /// <summary>Its place in the frame's grid.</summary>
    internal VoxelPoint Id { get; }

    internal VoxelPoint First { get; }

    /// <summary>
    /// Covers both stages, so that a change of collider is put off until Finish applies it.
    /// </summary>
    private bool HasJobPending => m_meshJob is not null || m_colliderJobPending;
    internal Mesh? GetMesh() => m_renderer.Mesh;
    internal int GetTriangleCount() => GetMesh()?.TriangleCount ?? 0;

    internal void GenerateMeshWithJobSystem(GenMeshJob job)
    {
        m_meshJob = job;
        m_currentJobHandle = JobSystemScheduler.Instance.ScheduleJob(job, MeshJobIsCompleteCallback);
    }

    /// <summary>
    /// Calls the callbacks itself and so counts on ForceCompleteJob not doing so: a second run
    /// would find m_meshJob null.
    /// </summary>
    internal void ForceMeshJobComplete()
    {
        if (m_meshJob is not null)
        {
            JobSystemScheduler.Instance.ForceCompleteJob(m_currentJobHandle);
            MeshJobIsCompleteCallback();
        }
        // Asked separately, not as an else, since the callback above may just have started a
        // baking job and stored its handle.
        if (m_colliderJobPending)
        {
            JobSystemScheduler.Instance.ForceCompleteJob(m_currentJobHandle);
            MeshColliderBakingJobIsCompleteCallback();
        }
    }

    private void MeshJobIsCompleteCallback()
    {
        AssembleMesh(m_meshJob!);
        m_meshJob = null;
        // A chunk without voxels to show has no mesh, so there is nothing to bake and it finishes
        // right away.
        if (m_wantedCollider is { } wanted && GetMesh() is { } mesh)
        {
            m_colliderJobPending = true;
            var bake = new BakeMeshJob(m_sceneObject.World.Physics.Baked, mesh, wanted.IsConvex);
            m_currentJobHandle = JobSystemScheduler.Instance.ScheduleJob(bake, MeshColliderBakingJobIsCompleteCallback);
            return;
        }
        Finish();
    }

    private void MeshColliderBakingJobIsCompleteCallback()
    {
        // Must be cleared before Finish: the frame may answer the report by calling
        // EnableMeshColliders, which does nothing further while a job counts as pending.
        m_colliderJobPending = false;
        Finish();
    }

    /// <summary>
    /// The report comes last, because the last chunk's report makes the frame ready and leads
    /// straight back into the chunks for their colliders. A chunk without a mesh has its scene
    /// object switched off.
    /// </summary>
    private void Finish()
    {
        EvaluateCollider();
        m_sceneObject.SetActive(GetMesh() is not null);
        m_myOwner.OnChunkFinished();
    }

    private void AssembleMesh(GenMeshJob job)
    {
        // The old mesh and its memory go first, since the next line overwrites the only reference
        // to that memory.
        DestroyMesh();
        m_meshMemory = job.Memory;
        if (job.IsRefused)
            m_myOwner.ParentVolume.PartIsLeftOut();
        // No vertices gives null instead of an empty mesh; Finish, EvaluateCollider and the
        // frame's MeshBounds all recognise an empty chunk by that.
        m_renderer.Mesh = job.Vertices.Length == 0 ? null : new Mesh(m_sceneObject.Name)
        {
            Normals = job.Normals,
            Colours = job.Colours,
            SubMeshes = [job.Indices],
            Vertices = job.Vertices,
        };
        UpdateChunkMaterial();
    }

    internal void UpdateChunkMaterial() => m_renderer.Material = m_myOwner.ParentVolume.Material;

    internal void SetShown(bool isShown) => m_renderer.IsEnabled = isShown;

    internal void SetCollisionLayer(int layer) => m_sceneObject.Layer = layer;

    /// <summary>Makes the chunk's mesh solid. While a job runs the change waits for its end.</summary>
    internal void EnableMeshColliders(bool isTrigger, bool isConvex, PhysicMaterial? material)
    {
        m_meshColliderMaterial = material;
        m_wantedCollider = (isTrigger, isConvex);
        if (!HasJobPending)
            EvaluateCollider();
    }

    internal void DisableMeshColliders()
    {
        m_wantedCollider = null;
        if (!HasJobPending)
            EvaluateCollider();
    }

    /// <summary>
    /// Brings the collider in line with the wish and the present mesh. If either is missing the
    /// collider is removed; otherwise the existing one is reused.
    /// </summary>
    private void EvaluateCollider()
    {
        if (m_wantedCollider is not { } wanted || GetMesh() is not { } mesh)
        {
            m_meshCollider.OrNull()?.DestroyNow();
            m_meshCollider = null;
            return;
        }
        m_meshCollider = m_meshCollider.OrNull() ?? m_sceneObject.Add<MeshCollider>();
        m_meshCollider.IsTrigger = wanted.IsTrigger;
        m_meshCollider.IsConvex = wanted.IsConvex;
        m_meshCollider.Material = m_meshColliderMaterial;
        // A collider that already has this mesh keeps it, so a repeated call only renews flags and
        // material.
        if (m_meshCollider.Mesh != mesh)
            m_meshCollider.Mesh = mesh;
    }

    /// <summary>
    /// Jobs must have ended before this, or their callback would bring a mesh back.
    /// </summary>
    internal void ClearMesh()
    {
        DestroyMesh();
        EvaluateCollider();
    }

    private void DestroyMesh()
    {
        m_renderer.Mesh?.Destroy();
        m_renderer.Mesh = null;
        m_meshMemory?.Dispose();
        m_meshMemory = null;
    }

    /// <summary>
    /// Doesn't report to the frame, so a frame that still counts on this chunk has to force its job
    /// to the end first.
    /// </summary>
    internal void AboutToBeDestroyed()
    {
        if (HasJobPending)
            JobSystemScheduler.Instance.OrNull()?.CancelJob(m_currentJobHandle);
        // The memory of an unfinished job hasn't passed to m_meshMemory yet, so DestroyMesh
        // wouldn't release it.
        m_meshJob?.Memory?.Dispose();
        (m_meshJob, m_colliderJobPending) = (null, false);
        DestroyMesh();
        m_sceneObject.DestroyNow();
    }
}
