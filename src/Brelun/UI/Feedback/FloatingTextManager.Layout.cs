/*
 * Defines three templates in code: text, breadcrumb and keystroke. Their components then drive
 * what is built here: FloatingText writes the letters and fits the ground behind them,
 * FloatingBreadcrumb moves its object and stops the specks.
 */
using Platform.Text;

namespace Brelun.UI;

public sealed partial class FloatingTextManager
{
    [Authored] public Template m_textPrefab = new("Floating text", scope =>
    {
        UIText3D text = scope.Child("Text").Add<UIText3D>(t =>
        {
            t.m_font = Fonts.Round;
            t.m_sideColor = UiStyle.s_ink;
        });
        // Hangs below the text, so that it opens and shrinks with the letters and FitGround can
        // place it in their space.
        MeshRenderer ground = scope.Child("Ground", parent: text.SceneObject).Add<MeshRenderer>(renderer =>
        {
            renderer.Material = scope.World.Service<UiAssets>().Flat(UiStyle.s_ink);
            renderer.CastsShadows = false;
        });
        scope.Add<FloatingText>(floating => (floating.m_myText, floating.m_ground) = (text, ground));
    });

    [Authored] public Template m_breadcrumbPrefab = new("Breadcrumb", scope =>
    {
        scope.Add<FloatingBreadcrumb>();
        // The specks sit on a child, where FloatingBreadcrumb finds them below its object to stop
        // them at the end.
        scope.Child("Specks").Add<ParticleSystem>(particles =>
        {
            particles.Material = s_speckMaterial;
            particles.Rate = 60;
            particles.StartSpeed = 0.02f;
        });
    });

    [Authored] public Template m_keystrokePrefab = new("Keystroke", scope =>
    {
        scope.Add<FloatingVFX>();
        scope.Add<ParticleSystem>(particles =>
        {
            particles.Material = s_speckMaterial;
            // No steady stream as with the breadcrumb: the ten specks come in one burst.
            particles.Rate = 0;
            particles.Burst = 10;
            particles.Lifetime = 0.35f;
            particles.StartSpeed = 0.06f;
            particles.StartSize = 0.0012f;
            particles.Spread = 90;
        });
    });

    /// <summary>Material of all specks that tell of something.</summary>
    internal static readonly Material s_speckMaterial = new(Shading.Unlit, UiStyle.s_honey);
}
