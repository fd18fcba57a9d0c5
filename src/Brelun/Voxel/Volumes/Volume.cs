namespace Brelun.VoxelEngine;

/// <summary>
/// A voxel model: its frames, of which one is current, and what they share. Reads and writes go to the current frame.
/// </summary>
public partial class Volume : Component
{
    private readonly ListenerList m_statusChangedCallback = new();
    private PhysicMaterial? m_physicMaterial;
    private bool m_minimizeMemoryReallocation;
    private bool m_isBeingEdited;
    private bool m_is2DVoxel;

    [Authored]
    public Template FramePrefab = VoxelTemplates.Frame;

    /// <summary>Size of a chunk in voxels. Chunks that are there keep theirs until new ones are created.</summary>
    public VoxelGrid ChunkSize = new(16, 16, 16);

    [Agreed] public int XChunkSize => ChunkSize.X;
    [Agreed] public int YChunkSize => ChunkSize.Y;
    [Agreed] public int ZChunkSize => ChunkSize.Z;

    public float VoxelSize = 0.1f;
    public float OverlapAmount;

    /// <summary>Where the model's origin lies between its voxels.</summary>
    public Vector3 Pivot;

    public MeshingMode MeshingMode = MeshingMode.Greedy;
    public Material Material = null!;
    public bool CollisionTrigger;
    public CollisionMode m_collisionMode = CollisionMode.MeshColliderConvex;
    public float SelfShadingIntensity = 0.2f;
    public bool CastShadows = true;
    public bool ReceiveShadows = true;
    public int ChunkLayer;

    /// <summary>Encloses the whole model, for pointing at it.</summary>
    public BoxCollider Hitbox => SceneObject.FindChild("Hitbox")!.Get<BoxCollider>()!;

    /// <summary>Size of the current frame in voxels.</summary>
    public VoxelGrid Size { get; private set; } = new(32, 32, 32);

    public int XSize => Size.X;
    public int YSize => Size.Y;
    public int ZSize => Size.Z;

    protected override void OnCreated() => Material ??= GameManager.Instance.GetVoxelMaterialByIndex(0);

    public PhysicMaterial GetPhysicMaterial() => m_physicMaterial ??= GameManager.Instance.GetDefaultPhysicsMaterial();

    public void SetPhysicMaterial(PhysicMaterial material)
    {
        if (material == m_physicMaterial)
            return;
        m_physicMaterial = material;
        Frames.ForEach(frame => frame.SetPhysicMaterial());
    }

    public void SetCollisionLayer(int layer)
    {
        ChunkLayer = layer;
        SceneObject.Layer = layer;
        Frames.ForEach(frame => frame.SetCollisionLayer(layer));
    }

    public void SetMaterial(Material material)
    {
        Material = material;
        Frames.ForEach(frame => frame.UpdateMaterial());
    }

    public void ChangeCollisionMode(CollisionMode mode, bool evaluateImmediately)
    {
        m_collisionMode = mode;
        if (evaluateImmediately)
            Frames.ForEach(frame => frame.EvaluateCollisionMode());
    }

    public bool GetIsBeingEdited() => m_isBeingEdited;

    /// <summary>The user has worked on it: it is shown whatever it takes.</summary>
    internal bool IsDrawnHere { get; private set; }

    /// <summary>Hears when there is no memory for all of its meshes.</summary>
    internal Action PartIsLeftOut { get; set; } = static () => { };

    /// <summary>Hears when voxels of a frame have changed, but not when others are read in.</summary>
    internal Action FrameHasChanged { get; set; } = static () => { };

    public void SetIsBeingEdited(bool isEdited)
    {
        m_isBeingEdited = isEdited;
        IsDrawnHere = true;
        Frames.ForEach(frame => frame.SetBeingEdited(isEdited));
    }

    public bool Is2DVoxel() => m_is2DVoxel;

    /// <summary>Makes the model flat. Only one that is a voxel thick can be.</summary>
    public void MarkAs2DVoxel(bool is2D)
    {
        m_is2DVoxel = is2D && (XSize == 1 || YSize == 1 || ZSize == 1);
        Frames.ForEach(frame => frame.SetRenderAs2DImage(m_is2DVoxel));
    }

    /// <summary>Makes hidden voxels solid in all frames.</summary>
    [Agreed]
    public void Rebuild() => Frames.ForEach(frame => frame.Rebuild());

    public bool GetMinimizeMemoryReallocation() => m_minimizeMemoryReallocation;

    /// <summary>Keeps more memory than is needed now, for models that change their size often.</summary>
    public void MinimizeMemoryReallocation() => m_minimizeMemoryReallocation = true;

    public bool IsMeshReady() => Frames.TrueForAll(frame => frame.IsSettled);
    public bool IsReady() => Frames.Count > 0 && IsMeshReady();

    public void ForceCompleteAndBeReady()
    {
        foreach (Frame frame in Frames)
            if (!frame.IsSettled)
                frame.ForceComplete();
    }

    /// <summary>Calls all observers at once, the new one too.</summary>
    public void AddStatusChangedObserver(Action callback)
    {
        m_statusChangedCallback.Add(callback);
        NotifyObservers();
    }

    internal void FrameIsProcessing(Frame frame) => NotifyObservers();

    internal void FrameIsReady(Frame frame)
    {
        if (IsReady())
            NotifyObservers();
    }

    private void NotifyObservers() => m_statusChangedCallback.Run();
}
