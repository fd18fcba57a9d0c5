/*
 * Holds a window's look as source materials and hands out copies of them. Initialize makes the
 * copies, so until it has run the material getters give null. The beam colour is not copied and
 * can be read at once.
 */
namespace Brelun.UI;

/// <summary>
/// The materials and the beam colour of a window. Widgets get copies of the materials, one for all windows of the theme.
/// </summary>
public sealed class WindowTheme
{
    public string name = "";
    public Colour m_projectionColor = UiStyle.s_periwinkle;

    /// <summary>
    /// Sources for Initialize. Putting another material here later does not reach the getters until
    /// it runs again.
    /// </summary>
    public Material? m_defaultMaterial;
    public Material? m_highlightedMaterial;
    public Material? m_selectedMaterial;
    public Material? m_frameMaterial;
    public Material? m_fontFrontMaterial;
    public Material? m_fontSideMaterial;

    /// <summary>
    /// One copy per source, shared by all who ask: a change to it shows on every widget that uses
    /// it.
    /// </summary>
    private Material? m_defaultMaterialInstance;
    private Material? m_highlightedMaterialInstance;
    private Material? m_selectedMaterialInstance;
    private Material? m_frameMaterialInstance;
    private Material? m_fontFrontMaterialInstance;
    private Material? m_fontSideMaterialInstance;

    public Colour GetProjectionColor() => m_projectionColor;
    public Material? GetDefaultMaterial() => m_defaultMaterialInstance;
    public Material? GetHighlightedMaterial() => m_highlightedMaterialInstance;

    /// <summary>Material of what is pressed, or on.</summary>
    public Material? GetSelectedMaterial() => m_selectedMaterialInstance;

    public Material? GetFrameMaterial() => m_frameMaterialInstance;
    public Material? GetFontFrontMaterial() => m_fontFrontMaterialInstance;
    public Material? GetFontSideMaterial() => m_fontSideMaterialInstance;

    /// <summary>
    /// A source that is not set leaves its copy null. Running this again makes new copies, while
    /// widgets keep the ones they already took.
    /// </summary>
    internal void Initialize()
    {
        m_defaultMaterialInstance = m_defaultMaterial?.Clone();
        m_highlightedMaterialInstance = m_highlightedMaterial?.Clone();
        m_selectedMaterialInstance = m_selectedMaterial?.Clone();
        m_frameMaterialInstance = m_frameMaterial?.Clone();
        m_fontFrontMaterialInstance = m_fontFrontMaterial?.Clone();
        m_fontSideMaterialInstance = m_fontSideMaterial?.Clone();
    }
}
