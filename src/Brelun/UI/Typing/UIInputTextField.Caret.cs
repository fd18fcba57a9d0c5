using Platform.Input;

namespace Brelun.UI;

/// <summary>Where the next letter comes in: at the end, until the real keys or the mouse move it.</summary>
public partial class UIInputTextField
{
    private int m_caret;

    /// <summary>Where a click has met the text, while the field takes that click.</summary>
    private int? m_pressedPlace;

    private string TextBefore => m_isSelected ? "" : m_editingTextString[..m_caret];
    private string TextAfter => m_isSelected ? "" : m_editingTextString[m_caret..];

    /// <summary>How many characters stand before the caret.</summary>
    [Agreed]
    public int GetCaretPosition() => m_caret;

    public void OnCaretKey(TextKey key)
    {
        if (key == TextKey.Delete)
        {
            if (Remove(m_caret, CaretSteps.After(m_editingTextString, m_caret, m_holdsMarkup)))
                NotifyKeyPressed();
            return;
        }
        PutCaret(key switch
        {
            TextKey.Left or TextKey.Up or TextKey.Home when m_isSelected => 0,
            _ when m_isSelected => m_editingTextString.Length,
            TextKey.Left => CaretSteps.Before(m_editingTextString, m_caret, m_holdsMarkup),
            TextKey.Right => CaretSteps.After(m_editingTextString, m_caret, m_holdsMarkup),
            _ => PlaceOf(m_text.FindPlaceBeside(key)),
        });
    }

    /// <summary>Takes away a part of the text, or all that is selected.</summary>
    /// <returns>Whether there was anything.</returns>
    private bool Remove(int from, int to)
    {
        if (m_isSelected)
            (from, to) = (0, m_editingTextString.Length);
        if (from == to)
            return false;
        SetText(m_editingTextString.Remove(from, to - from), from);
        return true;
    }

    /// <summary>Where the caret goes when the field is opened or pressed: without arrows one would have to hit the end.</summary>
    private int FindPlaceFor(UIKeyboard keyboard) => keyboard.HasRealKeys && m_pressedPlace is { } place ? place : m_editingTextString.Length;

    private void PutCaret(int place)
    {
        (m_caret, m_isSelected) = (place, false);
        ShowValue();
    }

    /// <summary>The place in the text for one that is counted in what is shown.</summary>
    private int PlaceOf(int shown) => CaretSteps.OfShown(m_editingTextString, shown, m_holdsMarkup);
}
