using System.Globalization;

namespace Brelun.UI;

public partial class UIInputTextField
{
    /// <summary>More are not shown.</summary>
    [Authored(optional: true)] public int m_mostDecimals = 15;

    /// <summary>The number that was set last, and how it is shown.</summary>
    private (string Text, float Value)? m_shownNumber;

    private protected float? LastNumber => m_shownNumber?.Value;

    /// <summary>False when the text is no number that can be calculated with. As long as nobody changes it, no decimal is lost.</summary>
    public bool GetNumericValue(out float value)
    {
        if (m_shownNumber is { } shown && shown.Text == m_editingTextString)
        {
            value = shown.Value;
            return true;
        }
        return float.TryParse(m_editingTextString, NumberStyles.AllowLeadingSign | NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out value)
            && float.IsFinite(value);
    }

    /// <summary>With as many decimals as the character limit at most, and none that are only zeros.</summary>
    public void SetNumericValue(float value)
    {
        try
        {
            // The step through decimal drops the digits that a float only seems to have.
            string format = $"F{(m_characterLimit > 0 ? Math.Min(m_characterLimit, m_mostDecimals) : m_mostDecimals)}";
            SetTextString(((decimal)value).ToString(format, CultureInfo.InvariantCulture).TrimEnd('0').TrimEnd('.'));
            m_shownNumber = (m_editingTextString, value);
        }
        catch (OverflowException)
        {
            Log.Error("it was not a number, can't set numeric value");
        }
    }
}
