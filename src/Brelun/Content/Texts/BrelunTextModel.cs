namespace Brelun.Content;

/// <summary>Thick letters. What is set counts from the next <see cref="Rebuild"/> on.</summary>
public sealed class BrelunTextModel : BrelunModel, I_HasGaps
{
    /// <summary>Longest line in multiples of the letters' size: what one reads without turning the head.</summary>
    private const float k_longestLine = 28;

    [Authored] private UIText3D m_myText = null!;

    internal static readonly Template Template = new("Text model", scope =>
    {
        var text = scope.Add<UIText3D>(text => (text.m_isSolid, text.m_anchorZ) = (true, Platform.Text.ZAnchor.Middle));
        scope.Add<BrelunTextModel>(model => model.m_myText = text);
    });

    public void SetTextData(string text) => m_myText.m_text = text;
    public void SetSizeData(float size) => (m_myText.m_size, m_myText.m_lineWidth) = (size, k_longestLine * size);
    public void SetDepthData(float depth) => m_myText.m_depth = depth;
    public void SetFontData(int fontId) => m_myText.m_font = fontId;
    public void SetFrontColor(Colour colour) => m_myText.m_frontColor = colour;

    /// <summary>Colours the sides of the letters and the plate behind them, which lets them be read before any wall.</summary>
    public void SetSideColor(Colour colour) => m_myText.m_plateColor = m_myText.m_sideColor = colour;

    /// <summary>Counts at once.</summary>
    public void SetMaterialIndex(int index)
    {
        Material material = GameManager.Instance.GetVoxelMaterialByIndex(index);
        m_myText.ChangeMaterials(material, material);
    }

    public void Rebuild()
    {
        m_myText.Rebuild();
        MeshChangedAdjustCollider(GetTextBoundsUnscaled());
    }

    internal Platform.Text.TextStyle Style => m_myText.GetStyle();

    /// <summary>What the next build will make, with the plates behind the letters.</summary>
    internal long CountCorners() => TextService.Instance.CountCorners(m_myText);

    bool I_HasGaps.IsInGap(in Ray ray, float length) => !m_myText.IsMetBy(ray, length);
    Vector3? I_HasGaps.Rim => m_myText.PlateRim * GetCurrentScale();

    public Bounds GetTextBoundsUnscaled() => m_myText.GetTextBoundsUnscaled();
}
