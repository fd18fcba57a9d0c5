namespace Brelun.UI;

public sealed partial class Ui
{
    private const float k_crumbSize = 0.004f;

    /// <summary>Where cord and bead begin, or their ends would stand out of the window's face.</summary>
    private const float k_behindWindow = 0.01f;

    private static readonly Template s_crumb = new("Speck", scope => scope.Child("Ball").Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = Primitives.Sphere;
        renderer.Material = scope.World.Service<UiAssets>().Flat(UiStyle.s_body);
        renderer.CastsShadows = false;
        renderer.Transform.LocalScale = new Vector3(k_crumbSize);
    }));

    /// <summary>A cord that leads from the window, or the page, to something in the room.</summary>
    public LaserPointerArrow PointerArrow() => Child("Pointer arrow").Add<LaserPointerArrow>(arrow =>
    {
        arrow.Transform.LocalPosition = new Vector3(0, 0, k_behindWindow);
        arrow.m_lineStartPos = Child("Start", arrow.SceneObject);
        arrow.m_breadCrumbPrefab = s_crumb;
    });
}
