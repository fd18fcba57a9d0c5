using Platform.Text;

namespace Brelun.UI;

/// <summary>An icon as an object of its own, for places that take a template.</summary>
public static class IconTemplate
{
    /// <param name="size">Side of the icon's square.</param>
    public static Template Make(string name, string icon, float size = UiStyle.k_ringIcon) => new(name, scope => scope.Add<UIText3D>(text =>
    {
        text.m_text = icon;
        text.m_font = Fonts.Icons;
        text.m_size = size;
        text.m_depth = UiStyle.k_letterDepth;
        text.m_anchorZ = ZAnchor.Back;
    }));
}
