using Platform.Text;

namespace Brelun.UI;

/// <summary>The text in a field. While one types, its end stays in view, and the two signs behind it are drawn as a caret.</summary>
public sealed class UIFieldText : UIText3D
{
    internal const string k_caret = "[]";

    /// <summary>Width for letters while one types; 0 at rest.</summary>
    internal float m_typingWidth;

    /// <summary>Lines that are shown while one types.</summary>
    internal int m_typingLines;

    private UICaret? m_caret;

    private bool IsTyped => m_typingWidth > 0 && m_text.EndsWith(k_caret);

    internal override string Letters => IsTyped ? m_text[..^k_caret.Length] : m_text;

    internal override TextStyle GetStyle() => !IsTyped ? base.GetStyle() : base.GetStyle() with
    {
        KeepsEnd = true,
        LineWidth = m_typingWidth,
        MostLines = m_typingLines,
    };

    protected override void AdjustOffsetForAlignment()
    {
        base.AdjustOffsetForAlignment();
        m_caret.OrNull()?.SceneObject.SetActive(IsTyped);
        if (!IsTyped || !m_myTextData.IsAlive())
            return;
        TextSize size = TextService.Instance.Measure(this);
        m_caret = m_caret.OrNull() ?? World.CreateObject("Caret", SceneObject).Add<UICaret>();
        // A space at the end of a full line stands beyond it.
        float pen = MathF.Min(m_myTextData.Transform.LocalPosition.X - size.Width / 2 + size.Pen, m_typingWidth);
        m_caret.StandAt(pen, (m_size - size.Height) / 2);
    }
}
