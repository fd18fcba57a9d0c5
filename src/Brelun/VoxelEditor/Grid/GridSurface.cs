namespace Brelun.VoxelEditor;

/// <summary>One wall of the box around a voxel model, with a line for each voxel.</summary>
public sealed class GridSurface : Component
{
    private MeshRenderer? m_myRenderer;
    private Material? m_myMaterial;

    protected override void OnCreated() => InitializeOnDemand();

    public void InitializeOnDemand()
    {
        if (!m_myRenderer.IsAlive())
            SetMaterial(Get<MeshRenderer>()!.Material!);
    }

    /// <summary>Takes a copy of it.</summary>
    public void SetMaterial(Material material)
    {
        m_myRenderer = m_myRenderer.OrNull() ?? Get<MeshRenderer>()!;
        Vector2 tiling = m_myMaterial?.Tiling ?? Vector2.One;
        m_myRenderer.Material = m_myMaterial = material.Clone();
        m_myMaterial.Tiling = tiling;
    }

    /// <param name="ground">Between the lines, which have the same colour in full.</param>
    public void SetTint(Colour ground, float lines)
    {
        InitializeOnDemand();
        m_myMaterial!.Colour = ground;
        m_myMaterial.Accent = ground.WithAlpha(lines);
    }

    public void SetGrid(int xSize, int ySize)
    {
        InitializeOnDemand();
        m_myMaterial!.Tiling = new Vector2(xSize, ySize);
    }
}
