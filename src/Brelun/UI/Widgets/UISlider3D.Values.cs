/*
 * Converts between values, fractions of the model's length and what is shown. Setters turn a value
 * into a fraction, and SetFillPercentageValues clamps and snaps it, places a handle and the text,
 * and returns the value that results. PointAt enters at that same method, so pointing and setting
 * follow the same steps. CalculateInternals must have supplied size, steps and text format before;
 * only SetValue and SetValues notify listeners here.
 */
using System.Globalization;

namespace Brelun.UI;

/// <summary>From a fraction of the model's length to a value, its handle and its text, and back.</summary>
public sealed partial class UISlider3D
{
    /// <summary>
    /// Steps as fractions of the range, not in units of the value; 0 means no snapping.
    /// </summary>
    private float m_xStep, m_yStep;
    private Vector3 m_modelSize;
    private string m_textFormat = "0.00";
    /// <summary>
    /// The pair last written to the text; null forces the next write.
    /// </summary>
    private (float X, float Y)? m_valuesInText;

    public void SetValue(float aValue)
    {
        (float x, float y) = GetValues();
        SetValueVisual(aValue);
        NotifyIfChangedFrom(x, y);
    }

    /// <summary>Tells nobody.</summary>
    public void SetValueVisual(float aValue)
    {
        // The value is passed for both axes, and the flags let only the used one take it.
        if (IsOneAxis)
            SetValuesInternal(aValue, aValue, m_useXAxis, m_useYAxis);
        else
            Log.Error("can't set value if it's a 2 dimensional slider, use SetValues");
    }

    [Agreed]
    public void SetValues(float x, float y)
    {
        (float oldX, float oldY) = GetValues();
        SetValuesVisual(x, y);
        NotifyIfChangedFrom(oldX, oldY);
    }

    /// <summary>Tells nobody.</summary>
    public void SetValuesVisual(float x, float y)
    {
        if (m_useXAxis && m_useYAxis)
            SetValuesInternal(x, y, setX: true, setY: true);
        else
            Log.Error("can't set values if it's a 1 dimensional slider, use SetValue");
    }

    /// <summary>
    /// Also pulls the value into a changed range: with the maximum lowered from 10 to 5, a stepless
    /// 8 becomes 5. Listeners aren't told.
    /// </summary>
    public void RecalculateValueVisuals() => SetValuesInternal(m_currentXValue, m_currentYValue, m_useXAxis, m_useYAxis);

    private void SetValuesInternal(float x, float y, bool setX, bool setY)
    {
        // A value may be set before OnCreated. Initializing later would overwrite it with the
        // default.
        InitializeOnDemand();
        float xFraction = setX ? FractionOf(x, m_minXValue, m_maxXValue) : 0;
        float yFraction = setY ? FractionOf(y, m_minYValue, m_maxYValue) : 0;
        (x, y) = SetFillPercentageValues(xFraction, yFraction, useMainHandle: true);
        if (setX && m_useXAxis)
            m_currentXValue = x;
        if (setY && m_useYAxis)
            m_currentYValue = y;
    }

    /// <summary>
    /// Stores no value, so it can serve the preview too; the callers decide whether to keep the
    /// result. An unused axis yields 0.
    /// </summary>
    private (float X, float Y) SetFillPercentageValues(float xFraction, float yFraction, bool useMainHandle)
    {
        xFraction = Snap(xFraction, m_xStep);
        yFraction = Snap(yFraction, m_yStep);
        float x = m_useXAxis ? m_minXValue + xFraction * (m_maxXValue - m_minXValue) : 0;
        float y = m_useYAxis ? m_minYValue + yFraction * (m_maxYValue - m_minYValue) : 0;
        var place = new Vector3(xFraction * m_modelSize.X, yFraction * m_modelSize.Y, 0);
        SetTextValues(x, y, place);
        (useMainHandle ? m_handle : m_previewHandle).Transform.LocalPosition = place;
        return (x, y);

        // The last step may lie beyond the end.
        static float Snap(float fraction, float step)
        {
            fraction = Scalar.Clamp01(fraction);
            return step > 0 ? Scalar.Clamp01(GameUtils.RoundWithStep(fraction, step)) : fraction;
        }
    }

    /// <summary>
    /// Doesn't clamp: 15 in a range from 0 to 10 gives 1.5. An empty range is logged and gives 0
    /// instead of a division by zero.
    /// </summary>
    private static float FractionOf(float value, float min, float max)
    {
        if (min != max)
            return (value - min) / (max - min);
        Log.Error($"can't calculate that fill perc! {min} max {max}");
        return 0;
    }

    private void CalculateInternals()
    {
        // Brings the size into the slider's axes. A turned model may yield negative lengths, hence
        // the absolute value.
        if (m_myModel.OrNull() is { } model)
            m_modelSize = Vector3.Abs(model.Transform.LocalRotation.Inverse().Rotate(GameUtils.GetLocalSize(model.SceneObject)));
        // A value step of 2 on a range of 8 becomes 0.25.
        m_xStep = StepOf(m_useXAxis, m_maxXValue - m_minXValue);
        m_yStep = StepOf(m_useYAxis, m_maxYValue - m_minYValue);
        int decimals = m_valueStep == 0 ? 2 : GameUtils.CountDecimalDigits(m_valueStep);
        m_textFormat = decimals == 0 ? "0" : "0." + new string('0', decimals);
        // The format may have changed, so even an unchanged value must be written again.
        m_valuesInText = null;

        float StepOf(bool isUsed, float range) => isUsed && range != 0 ? m_valueStep / range : 0;
    }

    private void SetTextValues(float x, float y, Vector3 localPosition)
    {
        if (!m_textContainer.IsAlive() || !m_myText.IsAlive())
            return;
        // The text follows the handle even where its wording stays the same.
        m_textContainer.Transform.LocalPosition = localPosition;
        if (m_valuesInText == (x, y))
            return;
        m_valuesInText = (x, y);
        m_myText.SetText((m_useXAxis, m_useYAxis) switch
        {
            (true, false) => Format(x),
            (true, true) => $"{Format(x)} ; {Format(y)}",
            (false, true) => Format(y),
            _ => "",
        });
    }

    /// <summary>
    /// Percentages treat 1 as 100% and drop the remainder: 0.999 shows as 99%. Other values have a
    /// decimal point whatever the system's language.
    /// </summary>
    private string Format(float value)
    {
        if (!m_displayAsPercentage)
            return value.ToString(m_textFormat, CultureInfo.InvariantCulture);
        // Cut off, but not for a rounding error: 0.05 x 100 may be 4.9999995.
        int percent = (int)(value * 100 + MathF.CopySign(0.001f, value));
        return $"{percent}%";
    }

    /// <summary>
    /// Runs the listeners once even if both axes changed, and not at all if snapping led back to
    /// the old value.
    /// </summary>
    private void NotifyIfChangedFrom(float x, float y)
    {
        if (!Scalar.Approximately(x, m_currentXValue) || !Scalar.Approximately(y, m_currentYValue))
            m_onValueChanged.Run();
    }
}
