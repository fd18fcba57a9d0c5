/*
 * Finds materials by index, relying on both arrays having the same order.
 */
namespace Brelun.Sharing;

public sealed partial class GameManager
{
    public PhysicMaterial GetDefaultPhysicsMaterial() => m_defaultPhysicsMaterial;

    /// <summary>
    /// Out-of-range indices take the nearest end: with five materials, -1 gives 0 and 9 gives 4.
    /// </summary>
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
