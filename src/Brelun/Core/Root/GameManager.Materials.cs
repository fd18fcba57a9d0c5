namespace Brelun.Core;

public sealed partial class GameManager
{
    /// <summary>
    /// A voxel model stores the index of its material: the order is fixed for good. Each has a counterpart for flat
    /// pictures at the same index.
    /// </summary>
    [Authored] public Material[] m_voxelMaterials = null!;

    [Authored] public Material[] m_2dImageMaterials = null!;
    [Authored] public PhysicMaterial m_defaultPhysicsMaterial = null!;

    public PhysicMaterial GetDefaultPhysicsMaterial() => m_defaultPhysicsMaterial;

    public Material GetVoxelMaterialByIndex(int index) => m_voxelMaterials[Math.Clamp(index, 0, m_voxelMaterials.Length - 1)];

    public Material GetImageMaterialFromVoxelMaterial(Material voxelMat)
    {
        int index = Array.FindIndex(m_voxelMaterials, material => material.IsSameKindAs(voxelMat));
        if (index >= 0)
            return m_2dImageMaterials[index];
        Log.Error("Couldn't find matching material!");
        return m_2dImageMaterials[0];
    }
}
