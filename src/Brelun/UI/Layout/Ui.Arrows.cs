namespace Brelun.UI;

public sealed partial class Ui
{
    private const float k_crumbSize = 0.004f;

    private static readonly Template s_crumb = new("Speck", scope => scope.Child("Ball").Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = Primitives.Sphere;
        renderer.Material = scope.World.Service<UiAssets>().Flat(UiStyle.s_periwinkle);
        renderer.CastsShadows = false;
        renderer.Transform.LocalScale = new Vector3(k_crumbSize);
    }));

    /// <summary>A beam that leads from the window, or the page, to something in the room.</summary>
    public LaserPointerArrow PointerArrow() => Child("Pointer arrow").Add<LaserPointerArrow>(arrow =>
    {
        arrow.m_lineStartPos = Child("Start", arrow.SceneObject);
        arrow.m_breadCrumbPrefab = s_crumb;
    });
}
