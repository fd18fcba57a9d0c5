namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    /// <summary>Of the light on the walls and of their flags, of which the third ones are cream.</summary>
    private static readonly Colour s_wall = Colour.Hex("#8F95F2"), s_flag = Colour.Hex("#8CC8E8");

    internal static StageBoundary AddTo(BuildScope scope) => scope.Child("Boundary").Add<StageBoundary>(boundary =>
    {
        boundary.m_boundaryWallMaterial = Make(0.12f, 0.34f);
        boundary.m_boundaryWallInvisibleMaterial = Make(0, 0);
        boundary.m_wallPhysicMaterial = new PhysicMaterial { Bounciness = 0.4f };
    });

    private static Material Make(float wall, float flags) => new(Shading.Boundary, s_wall.WithAlpha(wall))
    {
        Accent = s_flag.WithAlpha(flags),
        IsTransparent = true,
        IsDoubleSided = true,
    };
}
