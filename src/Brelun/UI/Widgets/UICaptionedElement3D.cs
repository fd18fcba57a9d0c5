using Platform.Text;

namespace Brelun.UI;

/// <summary>
/// What buttons and toggles share: a caption and an icon, each in a container that follows the middle of the shape,
/// and values that tie the widget to the thing it stands for.
/// </summary>
public abstract partial class UICaptionedElement3D : UIElement3D, I_UIButton
{
    [Authored(optional: true)] public SceneObject? m_iconContainer;
    [Authored(optional: true)] public SceneObject? m_textContainer;
    [Authored(optional: true)] public UIText3D? m_myText;

    /// <summary>Icon and caption stand together in the middle, whatever they say.</summary>
    [Authored(optional: true)] internal bool m_isCentred;

    /// <summary>The caption shows only while a pointer is on the widget.</summary>
    [Authored(optional: true)] public bool m_showTextOnHighlight;

    /// <summary>How far such a caption stands from its place at rest.</summary>
    [Authored(optional: true)] public Vector3 m_highlightOffset = new(0, 0, -0.0025f);

    /// <summary>What a press does, for widgets whose name can't tell. It shows once a pointer rests on them.</summary>
    [Authored(optional: true)] public string m_explanation = "";

    private Vector3 m_textLocalPos;
    private object? m_metadata1;
    private object? m_metadata2;

    protected override void OnCreated()
    {
        m_textLocalPos = m_textContainer.OrNull()?.Transform.LocalPosition ?? default;
        base.OnCreated();
    }

    public override void On3DModelChanged()
    {
        Vector3 center = GetCenterLocalPosition();
        PlaceText(center);
        PlaceIcon(center);
    }

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        ShowTag();
        base.OnPointerEnter(eventData);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        HideTag();
        base.OnPointerExit(eventData);
    }

    public override void SetInteractionEnabled(bool isEnabled)
    {
        base.SetInteractionEnabled(isEnabled);
        if (isEnabled)
            return;
        // It would not hear that the pointer leaves.
        HideTag();
        ShowHoverCaption(false);
    }

    /// <summary>Keeps the materials.</summary>
    public void SetButtonText(string text)
    {
        if (m_myText.OrNull() is not { } caption)
            return;
        if (m_isCentred)
            CentreFor(text, caption);
        caption.SetText(text);
    }

    /// <summary>Centres icon and caption. A longer caption reaches as far as there is room, and is cut there.</summary>
    private void CentreFor(string text, UIText3D caption)
    {
        float present = MathF.Min(WidthOf(caption.m_text), caption.m_lineWidth), room = 2 * caption.m_lineWidth - present;
        float aside = (present - MathF.Min(WidthOf(text), room)) / 2;
        caption.m_lineWidth -= aside;
        foreach (UIText3D? part in (ReadOnlySpan<UIText3D?>)[caption, m_iconContainer!.GetBelow<UIText3D>(inactiveToo: true)])
            part?.Transform.LocalPosition += new Vector3(aside, 0, 0);

        float WidthOf(string letters) => World.Service<TextMeshGenerator>().Measure(letters, caption.GetStyle() with { LineWidth = 0 }).Width;
    }

    /// <summary>Changes icon and text of a widget that was made with an icon.</summary>
    /// <param name="icon">One of <see cref="Icons"/>.</param>
    public void SetLabel(string icon, string text)
    {
        SetButtonText(text);
        m_iconContainer!.GetBelow<UIText3D>(inactiveToo: true)!.SetText(icon);
    }

    public virtual void SetTextLocalPosition(Vector3 position) => PlaceText(position);
    public virtual void SetIconLocalPosition(Vector3 position) => PlaceIcon(position);
    public void SetTextColor(Colour colour) => throw new NotSupportedException("Captions take their colours from materials");
    public Colour GetTextColor() => throw new NotSupportedException("Captions take their colours from materials");
    public void SetMetadata1(object? value) => m_metadata1 = value;
    public void SetMetadata2(object? value) => m_metadata2 = value;
    public object? GetMetadata1() => m_metadata1;
    public object? GetMetadata2() => m_metadata2;

    protected override void SetLooksOff(bool looksOff)
    {
        base.SetLooksOff(looksOff);
        foreach (UIText3D text in SceneObject.GetAllBelow<UIText3D>(inactiveToo: true))
            text.SetLooksOff(looksOff);
    }

    /// <summary>Shows or hides a caption that shows only on highlight.</summary>
    protected void ShowHoverCaption(bool isShown)
    {
        if (!m_showTextOnHighlight || !m_textContainer.IsAlive())
            return;
        isShown &= HasRoomForTag;
        if (isShown)
            m_textContainer.Transform.LocalPosition = m_textLocalPos + m_highlightOffset;
        m_textContainer.SetActive(isShown);
    }

    private void PlaceText(Vector3 position)
    {
        m_textLocalPos = position;
        if (m_textContainer.IsAlive())
            m_textContainer.Transform.LocalPosition = position;
    }

    private void PlaceIcon(Vector3 position)
    {
        if (m_iconContainer.IsAlive())
            m_iconContainer.Transform.LocalPosition = position;
    }
}
