using Platform.Input;
using Platform.Text;

namespace Brelun.UI;

/// <summary>The text in a field. While one types, the part around the caret stays in view.</summary>
public sealed class UIFieldText : UIText3D
{
    /// <summary>Stands in the text for the caret, which is drawn in its place.</summary>
    private const string k_caret = "[]";

    /// <summary>Width for letters while one types; 0 at rest.</summary>
    internal float m_typingWidth;

    /// <summary>Lines that are shown while one types.</summary>
    internal int m_typingLines;

    private UICaret? m_caret;
    private int m_caretPlace;
    private int m_firstShown;

    private bool IsTyped => m_typingWidth > 0 && m_caretPlace >= 0;

    internal override string Letters =>
        IsTyped ? $"{m_text.AsSpan(0, m_caretPlace)}{TypedText.k_caret}{m_text.AsSpan(m_caretPlace + k_caret.Length)}" : m_text;

    internal override TextStyle GetStyle() => !IsTyped ? base.GetStyle() : base.GetStyle() with
    {
        KeepsCaret = true,
        FirstShown = m_firstShown,
        LineWidth = m_typingWidth,
        MostLines = m_typingLines,
    };

    /// <summary>Shows a text with the caret between its two parts.</summary>
    internal void ShowTyped(string before, string after)
    {
        m_caretPlace = before.Length;
        string text = before + k_caret + after;
        // Brackets like the caret's may have been typed beside it.
        if (text == m_text)
            Rebuild();
        else
            SetText(text);
    }

    internal void ShowAtRest(string text)
    {
        (m_caretPlace, m_firstShown) = (-1, 0);
        SetText(text);
    }

    /// <summary>The place between letters, counted in what is shown, that is nearest to a point in the room.</summary>
    internal int FindPlace(Vector3 point)
    {
        Vector3 place = m_myTextData.OrNull()?.Transform.ToLocalPoint(point) ?? default;
        return World.Service<TextMeshGenerator>().FindPlace(Letters, GetStyle(), new Vector2(place.X, place.Y));
    }

    /// <summary>The place to which an arrow, Home or End leads from the caret.</summary>
    internal int FindPlaceBeside(TextKey key)
    {
        TextStyle whole = GetStyle() with { MostLines = int.MaxValue, LineWidth = m_typingLines > 1 ? m_typingWidth : 0 };
        TextMeshGenerator generator = World.Service<TextMeshGenerator>();
        float line = TextStyle.k_linePitch * m_size;
        return generator.FindPlace(Letters, whole, generator.Measure(Letters, whole).Caret + key switch
        {
            TextKey.Home => new Vector2(float.NegativeInfinity, 0),
            TextKey.End => new Vector2(float.PositiveInfinity, 0),
            TextKey.Up => new Vector2(0, line),
            _ => new Vector2(0, -line),
        });
    }

    protected override void AdjustOffsetForAlignment()
    {
        base.AdjustOffsetForAlignment();
        m_caret.OrNull()?.SceneObject.SetActive(IsTyped);
        if (!IsTyped || !m_myTextData.IsAlive())
            return;
        TextSize size = TextService.Instance.Measure(this);
        m_firstShown = size.FirstShown;
        m_caret = m_caret.OrNull() ?? World.CreateObject("Caret", SceneObject).Add<UICaret>();
        // A space at the end of a full line stands beyond it.
        float pen = MathF.Min(m_myTextData.Transform.LocalPosition.X + size.Caret.X, m_typingWidth);
        m_caret.StandAt(pen, size.Caret.Y + m_size / 2);
    }
}
