using Brelun.VoxelEngine;

namespace Brelun.Previews;

/// <summary>
/// Lends out spinning voxel thumbnails, which are costly to make and shown by the dozen. Whoever borrows one takes it
/// where it is needed and fills it.
/// </summary>
public sealed class PoolManager : Singleton<PoolManager>
{
    private const int k_size = 70;

    [Authored]
    public Template m_voxelPreviewPrefab = new("Voxel preview", scope =>
    {
        VoxelTemplates.BuildModel(scope);
        scope.Add<VoxelPreviewController>();
    });

    private readonly Queue<SceneObject> m_voxelPrefabCache = [];
    private SceneObject m_parentTransform = null!;

    protected override void OnCreated()
    {
        m_parentTransform = World.CreateObject("Pool Container", SceneObject);
        m_parentTransform.SetActive(false);
        for (int i = 0; i < k_size; i++)
            AddNewPrefabToCache();
    }

    /// <summary>The thumbnail that has been back longest, still hidden, as if it were new.</summary>
    public SceneObject GetVoxelPreviewInstance()
    {
        if (m_voxelPrefabCache.Count == 0)
        {
            Log.Warning("we ran out of voxel previews!");
            AddNewPrefabToCache();
        }
        SceneObject preview = m_voxelPrefabCache.Dequeue();
        preview.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        preview.Transform.LocalScale = Vector3.One;
        if (preview.Get<VoxelPreviewController>() is { } controller)
            (controller.m_finalScale, controller.m_isSpinning) = (Vector3.One, true);
        else
            Log.Error("no voxController");
        return preview;
    }

    /// <summary>The thumbnail that has been back longest, hung up below the object that shows it.</summary>
    internal VoxelPreviewController BorrowVoxelPreview(SceneObject parent)
    {
        SceneObject preview = GetVoxelPreviewInstance();
        preview.SetParent(parent, keepWorldPose: false);
        return preview.Get<VoxelPreviewController>()!;
    }

    /// <summary>Takes a preview back. One that ended with the widget it was on is replaced.</summary>
    public void ReturnVoxelPreviewToPool(VoxelPreviewController aPreview)
    {
        if (!aPreview.IsAlive())
        {
            AddNewPrefabToCache();
            return;
        }
        aPreview.ClearPreview();
        Keep(aPreview.SceneObject);
    }

    public void AddNewPrefabToCache()
    {
        SceneObject preview = World.Instantiate(m_voxelPreviewPrefab, m_parentTransform);
        preview.Get<Volume>()!.MinimizeMemoryReallocation();
        Keep(preview);
    }

    private void Keep(SceneObject preview)
    {
        preview.SetParent(m_parentTransform);
        preview.SetActive(false);
        m_voxelPrefabCache.Enqueue(preview);
    }
}
