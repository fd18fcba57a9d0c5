namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    private static readonly Colour s_wall = new(0.494f, 0.518f, 1);
    private static readonly Colour s_lines = new(0.62f, 0.82f, 1);

    internal static StageBoundary AddTo(BuildScope scope) => scope.Child("Boundary").Add<StageBoundary>(boundary =>
    {
        boundary.m_boundaryWallMaterial = new Material(Shading.Boundary, s_wall.WithAlpha(0.2f)) { Accent = s_lines.WithAlpha(0.34f), IsTransparent = true };
        boundary.m_boundaryWallInvisibleMaterial = new Material(Shading.Boundary, s_wall.WithAlpha(0)) { Accent = s_lines.WithAlpha(0), IsTransparent = true };
        boundary.m_wallPhysicMaterial = new PhysicMaterial { Bounciness = 0.4f };
    });
}
