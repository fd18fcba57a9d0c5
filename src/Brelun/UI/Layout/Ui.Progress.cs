/*
 * Builds two displays of progress: a bar below a line of text, and a ring. The bar's filled part
 * consists of a fixed beginning, a stretch and a movable end, which the UIProgressBar receives
 * along with the track's length. The ring lays a growing arc over a whole one. Both start out
 * empty, and their parts are kept in fields of the returned component.
 */
namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A bar that fills, below a line with its name and, at the right, how far it is.</summary>
    public UIProgressBar Progress(string name = "")
    {
        // Set inside the column's content, which has to run before Column returns for the bar to
        // be there.
        UIProgressBar bar = null!;
        Column(() =>
        {
            (UIText3D nameText, UIText3D value) = NamedValue(name, "", UiStyle.k_labelText, UiStyle.s_cream);
            bar = ProgressTrack();
            (bar.m_name, bar.m_value) = (nameText, value);
        });
        return bar;
    }

    private UIProgressBar ProgressTrack()
    {
        SceneObject sceneObject = Child("Progress");
        UIProgressBar bar = sceneObject.Add<UIProgressBar>();
        bar.m_filled = Child("Filled", sceneObject);
        Material honey = m_assets.Flat(UiStyle.s_honey);
        Slab end = UiStyle.Groove(new Vector2(UIProgressBar.k_end));
        // Half its own length on from the origin, the beginning starts just where the filled part
        // does. End and stretch get no place along the bar here.
        CoverAt(bar.m_filled, "Begin", UIProgressBar.k_end / 2, end, honey);
        bar.m_lastEnd = Child("End", bar.m_filled);
        CoverAt(bar.m_lastEnd, "Slab", 0, end, honey);
        bar.m_stretch = Child("Stretch", bar.m_filled);
        CoverAt(bar.m_stretch, "Slab", 0, UIProgressBar.s_stretch, honey);
        Add(new UiLeaf(UiKind.Slab, UiStyle.k_leastSliderWidth, UiStyle.k_trackHeight, (middle, size) =>
        {
            sceneObject.Transform.LocalPosition = new Vector3(middle, 0);
            CoverAt(sceneObject, "Track", 0, UiStyle.Groove(size), m_assets.Flat(UiStyle.s_groove));
            bar.m_length = size.X;
            // Puts the origin of the filled part at the track's left end, so lengths within it
            // count from 0 to m_length. The hair keeps it in front of the track.
            bar.m_filled.Transform.LocalPosition = new Vector3(-size.X / 2, 0, -UiStyle.k_hair);
        }));
        return bar;
    }

    /// <summary>A ring that fills, in the middle of <paramref name="parent"/> and on its ground.</summary>
    public UIProgressRing ProgressRing(SceneObject parent, float radius)
    {
        UIProgressRing ring = Child("Progress", parent).Add<UIProgressRing>();
        // A radius of 0.05 gives an inner one of 0.038, so the band is 0.012 wide.
        ShapeRing(ring, radius * 0.76f, radius);
        return ring;
    }

    internal void ShapeRing(UIProgressRing ring, float inner, float outer)
    {
        (ring.m_innerRadius, ring.m_outerRadius) = (inner, outer);
        // The whole arc lies two hairs behind the done one, so it shows only where that is
        // missing. It doesn't change, and so only the done arc is kept in the ring.
        AddArc("Whole", 100, UiStyle.s_slab, 2 * UiStyle.k_hair);
        ring.m_arc = AddArc("Done", 0, UiStyle.s_honey, 4 * UiStyle.k_hair);

        MeshRenderer AddArc(string name, int percent, Colour colour, float lift)
        {
            SceneObject arc = Child(name, ring.SceneObject);
            arc.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_plateHeight - lift);
            return arc.Add<MeshRenderer>(renderer =>
            {
                renderer.Mesh = m_assets.ArcOf(inner, outer, percent);
                renderer.Material = m_assets.Flat(colour);
                renderer.CastsShadows = false;
            });
        }
    }

    /// <summary>
    /// Knob takes a diameter, hence twice the radius.
    /// </summary>
    internal void AddDisc(SceneObject parent, float radius) =>
        CoverAt(parent, "Disc", 0, UiStyle.Knob(2 * radius), m_assets.Flat(UiStyle.s_body));
}
