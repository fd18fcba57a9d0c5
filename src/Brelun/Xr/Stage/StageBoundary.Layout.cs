/*
 * Adds the boundary's object with its materials: one colour at alpha 0.2 and 0.1, and a slightly
 * bouncy surface for the wall colliders. The walls themselves are made later, by
 * InitializeOnDemand.
 */
namespace Brelun.Xr;

public sealed partial class StageBoundary
{
    private static readonly Colour s_wall = new(0.494f, 0.518f, 1);

    internal static StageBoundary AddTo(BuildScope scope) => scope.Child("Boundary").Add<StageBoundary>(boundary =>
    {
        boundary.m_boundaryWallMaterial = new Material(Shading.Unlit, s_wall.WithAlpha(0.2f)) { IsTransparent = true };
        boundary.m_boundaryWallInvisibleMaterial = new Material(Shading.Unlit, s_wall.WithAlpha(0.1f)) { IsTransparent = true };
        boundary.m_wallPhysicMaterial = new PhysicMaterial { Bounciness = 0.4f };
    });
}
