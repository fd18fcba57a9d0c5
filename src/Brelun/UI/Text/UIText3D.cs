using Platform.Text;

namespace Brelun.UI;

/// <summary>
/// A text in the room, built as a child object when it is first seen or measured. Fields written directly count from
/// the next <see cref="Rebuild"/> on.
/// </summary>
public partial class UIText3D : Component, I_UIText
{
    private const float k_defaultSize = 0.01f;
    private const float k_defaultDepth = 0.0075f;

    [Authored(optional: true)] public string m_text = "";

    /// <summary>Height of the capital letters in metres.</summary>
    [Authored(optional: true)] public float m_size = k_defaultSize;

    [Authored(optional: true)] public float m_depth = k_defaultDepth;

    /// <summary>Number of the font in <see cref="Fonts.All"/>.</summary>
    [Authored(optional: true)] public int m_font;

    [Authored(optional: true)] public Material? m_frontMaterial;
    [Authored(optional: true)] public Material? m_sideMaterial;
    [Authored(optional: true)] public Colour m_frontColor = UiStyle.s_cream;
    [Authored(optional: true)] public Colour m_sideColor = UiStyle.s_letterSide;

    /// <summary>Colour of a plate behind each letter, for texts that stand before any wall. Clear for none.</summary>
    [Authored(optional: true)] public Colour m_plateColor = Colour.Clear;

    /// <summary>Width of the longest line: longer ones are broken; 0 leaves them whole.</summary>
    [Authored(optional: true)] public float m_lineWidth;

    /// <summary>What goes beyond them is cut with "…"; 0 for no limit.</summary>
    [Authored(optional: true)] public int m_mostLines;

    [Authored(optional: true)] public TextJustify m_alignment = TextJustify.Center;
    [Authored(optional: true)] public ZAnchor m_anchorZ = ZAnchor.Front;
    [Authored(optional: true)] public bool m_verticalLayout;
    [Authored(optional: true)] public float m_lineSpacing = 1;
    [Authored(optional: true)] public TextAnchor m_textAnchor = TextAnchor.MiddleCenter;

    /// <summary>Closes the letters at the back and gives them finer curves, for texts that people walk around.</summary>
    [Authored(optional: true)] public bool m_isSolid;

    /// <summary>The text that was made of it.</summary>
    protected SceneObject? m_myTextData;

    /// <summary>What is built of the text.</summary>
    internal virtual string Letters => m_text;

    private MeshRenderer? m_textMeshFilter;
    private bool m_initialized;
    private bool m_looksOff;

    protected override void OnEnabled() => InitializeOnDemand();

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (UIText3D)source;
        m_text = original.m_text;
        CopyLookFrom(original);
        m_frontMaterial = original.m_frontMaterial;
        m_sideMaterial = original.m_sideMaterial;
        m_frontColor = original.m_frontColor;
        m_sideColor = original.m_sideColor;
        m_plateColor = original.m_plateColor;
        m_myTextData = copies.Of(original.m_myTextData.OrNull());
    }

    /// <summary>Shows words that people typed or that come from elsewhere: their brackets begin no tags.</summary>
    public void SetPlainText(string text) => SetText(text.AsLetters());

    public void SetText(string text) => SetText(text, m_frontMaterial, m_sideMaterial);

    /// <summary>Says it in the words of what the user has in the hands, also when that changes.</summary>
    /// <param name="before">Stands there for every device, as an icon.</param>
    internal void Tell(HowTo how, string before = "") => ToldText.Tell(this, how, before);

    public void SetText(string text, Material? frontMaterial, Material? sideMaterial)
    {
        if (text == m_text && frontMaterial == m_frontMaterial && sideMaterial == m_sideMaterial)
            return;
        m_text = text;
        m_frontMaterial = frontMaterial;
        m_sideMaterial = sideMaterial;
        if (!m_initialized)
            InitializeOnDemand();
        else if (m_myTextData.IsAlive() && TextService.Instance.OrNull() is { } letters)
        {
            letters.UpdateTextObject(this, Letters);
            AdjustOffsetForAlignment();
            ShowIfOff();
        }
    }

    /// <summary>Changes the colour and builds the letters anew, since it is a part of them.</summary>
    public void SetColour(Colour colour)
    {
        if (m_frontColor == colour)
            return;
        m_frontColor = colour;
        Rebuild();
    }

    public string GetTextString() => m_text;
    public bool HasVisibleText() => m_text.Length > 0;

    public void ChangeMaterials(Material? front, Material? side)
    {
        m_frontMaterial = front;
        m_sideMaterial = side;
        if (m_initialized && m_myTextData.IsAlive())
            TextService.Instance.ChangeMaterials(this, front, side);
    }

    /// <summary>Draws the letters as those of a widget that can't be used, or as usual.</summary>
    public void SetLooksOff(bool looksOff)
    {
        m_looksOff = looksOff;
        if (m_initialized)
            TextService.Instance.ChangeMaterials(this, m_frontMaterial, m_sideMaterial);
        ShowIfOff();
    }

    private void ShowIfOff()
    {
        if (m_looksOff && m_initialized && World.Service<UiAssets>().OffLetters is var dim)
            TextService.Instance.ChangeMaterials(this, dim, dim);
    }

    /// <summary>Copies text, materials and shape to another text, which keeps its colours.</summary>
    public void Clone(UIText3D destination)
    {
        destination.CopyLookFrom(this);
        destination.Uninitialize();
        destination.m_text = "";
        destination.SetText(m_text, m_frontMaterial, m_sideMaterial);
    }

    /// <summary>The text as built, in its own frame; nothing when it is empty.</summary>
    public Bounds GetTextBoundsUnscaled()
    {
        InitializeOnDemand();
        return m_myTextData.IsAlive() ? m_myTextData.Get<MeshRenderer>()?.Mesh?.Bounds ?? default : default;
    }

    public void SetActive(bool value) => SceneObject.SetActive(value);
    public bool GetActive() => SceneObject.IsActive;
    public void SetInteractionEnabled(bool isEnabled) { }
    public Rect GetRect() => throw new NotSupportedException("A 3D text has no rectangle: ask its page or window");
    public SceneObject GetSceneObject() => SceneObject;

    internal SceneObject? GetTextObject() => m_myTextData.OrNull();

    private void CopyLookFrom(UIText3D original)
    {
        m_size = original.m_size;
        m_depth = original.m_depth;
        m_font = original.m_font;
        m_lineWidth = original.m_lineWidth;
        m_mostLines = original.m_mostLines;
        m_alignment = original.m_alignment;
        m_verticalLayout = original.m_verticalLayout;
        m_lineSpacing = original.m_lineSpacing;
        m_textAnchor = original.m_textAnchor;
        m_anchorZ = original.m_anchorZ;
        m_isSolid = original.m_isSolid;
    }
}
