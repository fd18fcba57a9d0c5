namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    private static readonly Colour s_wall = new(0.494f, 0.518f, 1);
    private static readonly Colour s_lines = new(0.62f, 0.82f, 1);

    internal static StageBoundary AddTo(BuildScope scope) => scope.Child("Boundary").Add<StageBoundary>(boundary =>
    {
        boundary.m_boundaryWallMaterial = Make(0.2f, 0.34f);
        boundary.m_boundaryWallInvisibleMaterial = Make(0, 0);
        boundary.m_wallPhysicMaterial = new PhysicMaterial { Bounciness = 0.4f };
    });

    private static Material Make(float wall, float lines) => new(Shading.Boundary, s_wall.WithAlpha(wall))
    {
        Accent = s_lines.WithAlpha(lines),
        IsTransparent = true,
        IsDoubleSided = true,
    };
}
