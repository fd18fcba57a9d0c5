namespace Brelun.Content;

/// <summary>One set of colliders at a time: a box or a sphere around the model, or one collider for each of its meshes.</summary>
public partial class BrelunModel
{
    private const float k_leastThickness = 0.005f;

    /// <summary>Triangles from which on it takes longer than a frame may to find a shape.</summary>
    private protected const int k_heavy = 50_000;

    /// <summary>The collider on the model itself; none in the mesh modes.</summary>
    private Collider? m_currentCollider;

    private readonly List<MeshCollider> m_currentMeshColliders = [];
    private readonly Dictionary<SkinnedMeshRenderer, Mesh> m_stillShapes = [];
    private CollisionMode m_collisionMode;
    private int m_collisionLayer;
    private PhysicMaterial? m_physicMaterial;

    public bool ModelCanHavePhysics() => m_collisionMode is not (CollisionMode.None or CollisionMode.MeshColliderConcave);

    [Agreed]
    public PhysicMaterial? GetPhysicMaterial() => m_physicMaterial;

    public void SetPhysicMaterial(PhysicMaterial material)
    {
        if (material == m_physicMaterial)
            return;
        m_physicMaterial = material;
        ApplyPhysicMaterial();
    }

    public void SetCollisionLayer(int layer)
    {
        m_collisionLayer = layer;
        SceneObject.Layer = layer;
        foreach (MeshCollider collider in m_currentMeshColliders)
            collider.SceneObject.Layer = layer;
    }

    public void SetCollisionMode(CollisionMode mode)
    {
        m_collisionMode = mode;
        DestroyColliders();
        switch (mode)
        {
            case CollisionMode.None:
                m_currentCollider = SceneObject.Add<BoxCollider>(box => box.IsTrigger = true);
                SceneObject.Layer = Layers.PhysicsIgnoreLayer;
                break;
            case CollisionMode.BasicBox:
                m_currentCollider = SceneObject.Add<BoxCollider>(box => box.Solids = Solids);
                SceneObject.Layer = m_collisionLayer;
                break;
            case CollisionMode.BasicSphere:
                m_currentCollider = SceneObject.Add<SphereCollider>();
                SceneObject.Layer = m_collisionLayer;
                break;
            default:
                AddMeshColliders(isConvex: mode == CollisionMode.MeshColliderConvex);
                break;
        }
        MeshChangedAdjustCollider();
        ApplyPhysicMaterial();
    }

    /// <summary>The shape of a heavy model is found beside the scene. Until then it has a box.</summary>
    internal void SetCollisionModeInTime(CollisionMode mode)
    {
        bool isConvex = mode == CollisionMode.MeshColliderConvex;
        Mesh[] meshes = isConvex || mode == CollisionMode.MeshColliderConcave ? [.. FindSolids().Select(static solid => solid.Shape).Distinct()] : [];
        if (meshes.Sum(static mesh => mesh.TriangleCount) < k_heavy)
        {
            SetCollisionMode(mode);
            return;
        }
        SetCollisionMode(CollisionMode.BasicBox);
        m_collisionMode = mode;
        BakedMeshes baked = World.Physics.Baked;
        World.Background.Run(this, () =>
        {
            Array.ForEach(meshes, mesh => baked.Bake(mesh, isConvex));
            return mode;
        }, found =>
        {
            if (m_collisionMode == found)
                SetCollisionMode(found);
        });
    }

    public void MeshChangedAdjustCollider()
    {
        if (m_currentCollider.IsAlive())
            MeshChangedAdjustCollider(GetMeshBounds());
    }

    /// <param name="bounds">In the model's own frame.</param>
    public void MeshChangedAdjustCollider(Bounds bounds)
    {
        switch (m_currentCollider)
        {
            case null:
                break;
            case BoxCollider box:
                box.Center = bounds.Center;
                box.Size = Vector3.Max(bounds.Size, new Vector3(k_leastThickness / GetCurrentScale()));
                break;
            case SphereCollider sphere:
                sphere.Center = bounds.Center;
                sphere.Radius = MathF.Min(bounds.Extents.X, MathF.Min(bounds.Extents.Y, bounds.Extents.Z));
                break;
            default:
                Log.Error("unhandled collider type");
                break;
        }
    }

    /// <summary>What others touch of its box; none for all of that.</summary>
    private protected virtual IReadOnlyList<Bounds> Solids => [];

    private protected void SolidsChanged()
    {
        if (m_collisionMode == CollisionMode.BasicBox && m_currentCollider.OrNull() is BoxCollider box)
            box.Solids = Solids;
    }

    /// <summary>The box around everything drawn, in the model's own frame.</summary>
    public Bounds GetMeshBounds()
    {
        Bounds bounds = Measure(Transform);
        float scale = GetCurrentScale();
        return new Bounds(bounds.Center / scale, bounds.Extents / scale);
    }

    /// <summary>The box around the model in world size, as if this object, which is the model's own or one above it, were not turned.</summary>
    internal virtual Bounds Measure(Transform transform) => GameUtils.GetUnturnedBounds(transform);

    public float GetCurrentScale()
    {
        Vector3 scale = Transform.WorldScale;
        float largest = MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        if (largest > 0)
            return largest;
        Log.Error("Failed to get lossy scale!!");
        return SceneObject.Parent?.Transform.LocalScale.X ?? 1;
    }

    private void CloneColliders(BrelunModel original, CloneMap copies)
    {
        m_collisionMode = original.m_collisionMode;
        m_collisionLayer = original.m_collisionLayer;
        m_physicMaterial = original.m_physicMaterial;
        m_currentCollider = copies.Of(original.m_currentCollider.OrNull());
        m_currentMeshColliders.AddRange(original.m_currentMeshColliders.Where(collider => collider.IsAlive()).Select(collider => copies.Of(collider)));
    }

    private protected List<(SceneObject Part, Mesh Shape)> FindSolids()
    {
        List<(SceneObject, Mesh)> solids = [];
        foreach (SurfaceRenderer renderer in SceneObject.GetAllBelow<SurfaceRenderer>(inactiveToo: true))
            if (!renderer.IsBacking && (renderer is SkinnedMeshRenderer figure ? StillShapeOf(figure) : renderer.Mesh) is { } shape)
                solids.Add((renderer.SceneObject, shape));
        return solids;
    }

    /// <summary>The shape of a figure as it stood at first: what bones move is as solid as that.</summary>
    private Mesh? StillShapeOf(SkinnedMeshRenderer figure)
    {
        if (!m_stillShapes.TryGetValue(figure, out Mesh? shape) && figure.ToStill() is { } still)
            m_stillShapes[figure] = shape = still;
        return shape;
    }

    private void AddMeshColliders(bool isConvex)
    {
        foreach ((SceneObject part, Mesh shape) in FindSolids())
        {
            MeshCollider collider = part.Add<MeshCollider>(collider => collider.IsConvex = isConvex);
            part.Layer = m_collisionLayer;
            m_currentMeshColliders.Add(collider);
            collider.Mesh = shape;
        }
    }

    /// <summary>Takes all colliders away at once, so that new ones can take their place in the same call.</summary>
    private void DestroyColliders()
    {
        Get<Collider>()?.DestroyNow();
        foreach (MeshCollider collider in m_currentMeshColliders)
        {
            // The model's own has gone already, and others may have gone with a part of the model.
            if (!collider.IsAlive())
                continue;
            collider.SceneObject.Layer = Layers.PhysicsIgnoreLayer;
            collider.DestroyNow();
        }
        m_currentMeshColliders.Clear();
        m_currentCollider = null;
    }

    private void ApplyPhysicMaterial()
    {
        if (m_physicMaterial is not { } material)
            return;
        m_currentCollider.OrNull()?.Material = material;
        foreach (MeshCollider collider in m_currentMeshColliders)
            collider.Material = material;
    }
}
