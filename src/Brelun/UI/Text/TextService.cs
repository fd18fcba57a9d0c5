using Platform.Text;

namespace Brelun.UI;

/// <summary>The one way to 3D texts: it makes and changes the text objects of <see cref="UIText3D"/>.</summary>
public sealed class TextService : Singleton<TextService>
{
    private const string k_commonLetters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890 ";

    /// <summary>What users call the fonts. Saved texts hold the index.</summary>
    [Authored] public string[] m_fontDisplayNames = ["Plain", "Round", "Slab", "Typewriter", "Bold"];

    private TextMeshGenerator Generator => World.Service<TextMeshGenerator>();

    protected override void OnStart() => Generator.Prime(k_commonLetters, Fonts.Plain);

    /// <summary>A new text object below the widget's own.</summary>
    public SceneObject GetTextObject(UIText3D text)
    {
        SceneObject made = Generator.MakeText(text.Letters, text.GetStyle(), text.m_frontMaterial, text.m_sideMaterial, text.SceneObject);
        made.Get<TextObjectData>()?.SetIsRuntimeGenerated(true);
        return made;
    }

    public void UpdateTextObject(UIText3D widget, string text) =>
        Generator.UpdateText(widget.GetTextObject(), text, widget.GetStyle(), widget.m_frontMaterial, widget.m_sideMaterial);

    /// <summary>What the text takes up, whether or not it has been built.</summary>
    public TextSize Measure(UIText3D text) => Generator.Measure(text.Letters, text.GetStyle());

    internal long CountCorners(UIText3D text) => Generator.CountCorners(text.Letters, text.GetStyle());

    public void RebuildTextObject(UIText3D widget) => UpdateTextObject(widget, widget.Letters);

    public void ChangeMaterials(UIText3D widget, Material? front, Material? side)
    {
        if (widget.GetTextObject() is { } textObject)
            Generator.UpdateMaterials(textObject, true, front ?? GetDefaultFrontMaterial(), side ?? GetDefaultSideMaterial());
    }

    public Material GetDefaultFrontMaterial() => Generator.DefaultMaterial;
    public Material GetDefaultSideMaterial() => Generator.DefaultEdgeMaterial;

    /// <summary>Name of a font. Empty beyond the last one that users can choose.</summary>
    public string GetFontName(int fontId) => fontId >= 0 && fontId < m_fontDisplayNames.Length ? m_fontDisplayNames[fontId] : "";
}
