namespace Brelun.Manipulation;

/// <summary>A line of text with a shadow, so that it is read on any ground.</summary>
[Agreed]
public sealed class UIText : UICanvasElement, I_UIText
{
    [Authored] public UIText3D m_myText = null!, m_myShadow = null!;

    public void SetText(string text)
    {
        m_myText.SetText(text);
        m_myShadow.SetText(text);
    }

    [Agreed]
    public void SetTextColor(Colour colour) => m_myText.SetColour(colour);
    [Agreed]
    public Colour GetTextColor() => m_myText.m_frontColor;
}
