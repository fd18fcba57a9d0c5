/*
 * Passes a flat panel's slider calls on to a UISlider3D, which holds the value and its maximum;
 * only the enabled flag is kept here. Calls that would change nothing are not passed on.
 */
namespace Brelun.Manipulation;

[Agreed]
public sealed class UISlider : UICanvasElement, I_UISlider
{
    [Authored] public UISlider3D m_mySlider = null!;

    private bool m_isEnabled = true;

    public void SetValue(float aValue)
    {
        if (aValue != GetValue())
            m_mySlider.SetValue(aValue);
    }

    public float GetValue() => m_mySlider.GetValue();
    public float GetMaxValue() => m_mySlider.GetMaxValue();
    public void SetMaxValue(float value) => m_mySlider.SetMaxValue(value);
    [Agreed]
    public bool GetEnabled() => m_isEnabled;

    public override void SetInteractionEnabled(bool isEnabled)
    {
        // The flag starts as true, so a first call with true never reaches the 3D slider.
        if (isEnabled == m_isEnabled)
            return;
        m_isEnabled = isEnabled;
        m_mySlider.SetInteractionEnabled(isEnabled);
    }

    public override Rect GetRect() => throw Unsupported("rectangle");
}
