using System.Globalization;

namespace Brelun.UI;

public partial class UIInputTextField
{
    /// <summary>Limits of a number; equal ones mean none.</summary>
    [Authored(optional: true)] public float m_minValue, m_maxValue;

    /// <summary>Most decimals of a number: more are not shown.</summary>
    [Authored(optional: true)] public int m_mostDecimals = 15;

    /// <summary>The number that was set last, and how it is shown.</summary>
    private (string Text, float Value)? m_shownNumber;

    private protected float? LastNumber => m_shownNumber?.Value;

    /// <summary>
    /// Reads the number. False when the text is none that can be calculated with. As long as nobody changes it, no
    /// decimal is lost.
    /// </summary>
    public bool GetNumericValue(out float value)
    {
        if (m_shownNumber is { } shown && shown.Text == m_editingTextString)
        {
            value = shown.Value;
            return true;
        }
        return ReadsAsNumber(out value) && float.IsFinite(value);
    }

    /// <summary>What is typed, or else another number, within the limits.</summary>
    private protected float FindNumber(float otherwise)
    {
        if (!GetNumericValue(out float value) && !ReadsAsNumber(out value))
            value = otherwise;
        if (!Scalar.Approximately(m_minValue, m_maxValue))
            value = Math.Clamp(value, m_minValue, m_maxValue);
        return value;
    }

    /// <summary>Whether the text reads as a number; a very long one is infinite.</summary>
    private bool ReadsAsNumber(out float value) =>
        float.TryParse(m_editingTextString, NumberStyles.AllowLeadingSign | NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out value)
        && !float.IsNaN(value);

    private void TidyNumber()
    {
        float value = FindNumber(float.NaN);
        if (!float.IsFinite(value))
            SetTextString("");
        else if (!GetNumericValue(out float typed) || typed != value)
            SetNumericValue(value);
    }

    /// <summary>Writes a number with as many decimals as the character limit at most, and none that are only zeros.</summary>
    public void SetNumericValue(float value)
    {
        try
        {
            // The step through decimal drops the digits that a float only seems to have.
            var decimals = new string('#', m_characterLimit > 0 ? Math.Min(m_characterLimit, m_mostDecimals) : m_mostDecimals);
            SetTextString(((decimal)value).ToString($"0.{decimals}", CultureInfo.InvariantCulture));
            m_shownNumber = (m_editingTextString, value);
        }
        catch (OverflowException)
        {
            Log.Error("it was not a number, can't set numeric value");
        }
    }
}
