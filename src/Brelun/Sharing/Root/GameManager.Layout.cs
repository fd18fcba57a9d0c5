using Brelun.Physics;

namespace Brelun.Sharing;

public sealed partial class GameManager
{
    private static readonly Colour s_white = Colour.White;

    /// <summary>
    /// Voxel models store the index of their material: the order is fixed for good. Each has a counterpart for flat
    /// pictures at the same index.
    /// </summary>
    [Authored]
    public readonly Material[] m_voxelMaterials =
    [
        new(Shading.Lit, s_white) { Roughness = 0.55f },
        new(Shading.Lit, s_white) { Metallic = 1, Roughness = 0.2f },
        new(Shading.Unlit, s_white),
        new(Shading.MatCap, s_white),
        new(Shading.Hologram, s_white) { IsTransparent = true },
    ];

    [Authored]
    public readonly Material[] m_2dImageMaterials =
    [
        new(Shading.Lit, s_white) { Roughness = 0.55f, IsDoubleSided = true },
        new(Shading.Lit, s_white) { Metallic = 1, Roughness = 0.2f, IsDoubleSided = true },
        new(Shading.Unlit, s_white) { IsDoubleSided = true },
        new(Shading.MatCap, s_white) { IsDoubleSided = true },
        new(Shading.Hologram, s_white) { IsTransparent = true, IsDoubleSided = true },
    ];

    /// <summary>What shows how far a gravity field reaches.</summary>
    [Authored]
    public readonly Template m_gravitySphereVisual = ForceFieldVisual.Sphere, m_gravityBoxVisual = ForceFieldVisual.Box;

    [Authored]
    public readonly PhysicMaterial m_defaultPhysicsMaterial = new();

    /// <summary>How a stick's way turns into speed: gentle near the middle.</summary>
    [Authored]
    public readonly Curve m_manipulatorExpo = new((0, 0), (0.25f, 0.08f), (0.5f, 0.28f), (0.75f, 0.58f), (1, 1));
}
