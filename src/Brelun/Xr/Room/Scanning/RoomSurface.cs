namespace Brelun.Xr;

/// <summary>One piece of the scanned room: drawn and solid by the same mesh.</summary>
internal sealed class RoomSurface : Component
{
    private MeshRenderer m_renderer = null!;
    private MeshCollider m_collider = null!;

    internal Mesh Mesh { get; private set; } = null!;

    internal Material? Material
    {
        set => m_renderer.Material = value;
    }

    internal bool IsShown
    {
        get => m_renderer.IsEnabled;
        set => m_renderer.IsEnabled = value;
    }

    internal PhysicMaterial? PhysicsMaterial
    {
        set => m_collider.Material = value;
    }

    protected override void OnCreated()
    {
        m_renderer = SceneObject.Add<MeshRenderer>(renderer =>
        {
            renderer.IsEnabled = false;
            renderer.CastsShadows = renderer.ReceivesShadows = false;
        });
        m_collider = SceneObject.Add<MeshCollider>();
    }

    protected override void OnDestroyed() => Mesh.Destroy();

    /// <summary>Begins anew as another piece, unseen until its mesh is there.</summary>
    internal void Await(UInt128 id)
    {
        SceneObject.Name = $"SpatialMesh - {id}";
        Mesh = new Mesh(SceneObject.Name);
        SceneObject.SetActive(true);
    }

    internal void Show(Material? material, bool isShown)
    {
        (m_renderer.Mesh, m_collider.Mesh) = (Mesh, Mesh);
        (Material, IsShown) = (material, isShown);
    }

    /// <summary>Takes the surface out of the room until it is wanted again.</summary>
    internal void Rest()
    {
        (m_renderer.Mesh, m_collider.Mesh) = (null, null);
        IsShown = false;
        Mesh.Destroy();
        SceneObject.Name = "Unused Spatial Mesh";
        SceneObject.SetActive(false);
    }
}
