namespace Brelun.UI;

/// <summary>A slider made of toggles, one for each value that it can have.</summary>
public abstract class UISteppedSlider : UIToggleGroup, I_UISlider
{
    [Authored(optional: true)] public float m_maxValue = 100;

    public readonly ListenerList m_onValueChanged = new();

    private UIToggle3D[] m_myToggles = [];
    private int m_currentSelectionIdx;

    protected virtual float MinValue => 0;

    protected override void OnCreated() => MakeTogglesOnDemand();

    public void SetValue(float aValue)
    {
        if (FindIndex(aValue) is { } index)
            m_myToggles[index].SetToggleState(true, performCallbacks: true);
    }

    /// <summary>Shows a value and tells nobody; the slider keeps the one it had.</summary>
    [Agreed]
    public void SetValueVisual(float aValue)
    {
        if (FindIndex(aValue) is { } index)
            SetToggleVisualByIndex(index);
    }

    public float GetValue() => MinValue + m_currentSelectionIdx / (m_myToggles.Length - 1f) * (m_maxValue - MinValue);

    public float GetMaxValue() => m_maxValue;

    public void SetMaxValue(float value)
    {
        if (value > 0)
            m_maxValue = value;
        else
            Log.Error("max value must be greater than 0");
    }

    /// <summary>Takes over the value of a toggle that was pressed, and tells the listeners.</summary>
    public void SliderSelect(int index)
    {
        m_currentSelectionIdx = index;
        m_onValueChanged.Run();
        UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }

    protected int SelectedIndex => m_currentSelectionIdx;

    /// <summary>The toggles in the order of their values.</summary>
    protected abstract UIToggle3D[] MakeToggles();

    private int? FindIndex(float value)
    {
        MakeTogglesOnDemand();
        if (m_myToggles.Length == 0)
        {
            Log.Error("no toggles");
            return null;
        }
        float fraction = (Math.Clamp(value, MinValue, m_maxValue) - MinValue) / (m_maxValue - MinValue);
        return (int)(fraction * (m_myToggles.Length - 1));
    }

    private void MakeTogglesOnDemand()
    {
        if (m_myToggles.Length > 0)
            return;
        m_myToggles = MakeToggles();
        for (int i = 0; i < m_myToggles.Length; i++)
        {
            int index = i;
            m_myToggles[i].AddOnClickListener(() => SliderSelect(index));
            m_myToggles[i].SetGroup(this);
        }
    }
}
