namespace Brelun.Manipulation;

/// <summary>Names a page or an axis.</summary>
public sealed class UILabel : UICanvasElement, I_UILabel
{
    private UIText3D Text => Get<UIText3D>()!;

    public void SetText(string text) => Text.SetText(text);
    public string GetText() => Text.GetTextString();
}
