namespace Brelun.UI;

/// <summary>
/// Sets a value on one axis, or two, by pointing at its model. The model spans from the slider's origin along +x and
/// +y; hovering shows where a press would put the handle.
/// </summary>
public sealed partial class UISlider3D : UIElement3D, I_UISlider, I_OnPointerUpdate
{
    [Authored] public SceneObject m_handle = null!;
    [Authored] public SceneObject m_previewHandle = null!;

    /// <summary>End pieces that jump to the minimum and to the maximum.</summary>
    [Authored(optional: true)] public UIElement3D? m_cornerPieceLeft, m_cornerPieceRight;

    [Authored(optional: true)] public bool m_enableStepButtons = true;
    [Authored(optional: true)] public UIButton3D? m_plusButton, m_minusButton;
    [Authored(optional: true)] public SceneObject? m_textContainer;
    [Authored(optional: true)] public UIText3D? m_myText;

    /// <summary>The value shows only while the slider is in focus.</summary>
    [Authored(optional: true)] public bool m_showTextOnHighlight;

    /// <summary>A copy of the value floats away when the slider is let go.</summary>
    [Authored(optional: true)] public bool m_emitFloatingText = true;

    [Authored(optional: true)] public bool m_displayAsPercentage;

    [Authored(optional: true)] public bool m_useXAxis = true;
    [Authored(optional: true)] public float m_defaultXValue = 1, m_minXValue, m_maxXValue = 1;
    [Authored(optional: true)] public bool m_useYAxis;
    [Authored(optional: true)] public float m_defaultYValue, m_minYValue, m_maxYValue;

    /// <summary>Step in units of the value; 0 for any value.</summary>
    [Authored(optional: true)] public float m_valueStep;

    /// <summary>The value changed, or a press ended.</summary>
    public readonly ListenerList m_onValueChanged = new();

    private float m_currentXValue, m_currentYValue;
    private bool m_initialized;

    private bool IsOneAxis => m_useXAxis != m_useYAxis;

    protected override void OnCreated()
    {
        base.OnCreated();
        InitializeOnDemand();
    }

    protected override void OnEnabled() => ShowStepButtons(false);

    protected override void OnStart()
    {
        if (m_useXAxis && IsOutside(m_currentXValue, m_minXValue, m_maxXValue))
        {
            Log.Error($"x value out of range {m_currentXValue}");
            m_currentXValue = m_maxXValue;
        }
        if (m_useYAxis && IsOutside(m_currentYValue, m_minYValue, m_maxYValue))
        {
            Log.Error($"y value out of range {m_currentYValue}");
            m_currentYValue = m_maxYValue;
        }
        RecalculateValueVisuals();

        static bool IsOutside(float value, float min, float max) => value < min || value > max;
    }

    public override void On3DModelChanged() => CalculateInternals();

    public float GetValue()
    {
        if (IsOneAxis)
            return m_useXAxis ? m_currentXValue : m_currentYValue;
        Log.Error("can't return value if it's a 2 dimensional slider, use GetValues");
        return 0;
    }

    public (float X, float Y) GetValues() => (m_currentXValue, m_currentYValue);

    public float GetMaxValue()
    {
        if (IsOneAxis)
            return m_useXAxis ? m_maxXValue : m_maxYValue;
        Log.Error("can't return max value if it's a 2 dimensional slider");
        return 0;
    }

    [Agreed]
    public float GetMinValue()
    {
        if (IsOneAxis)
            return m_useXAxis ? m_minXValue : m_minYValue;
        Log.Error("can't return min value if it's a 2 dimensional slider");
        return 0;
    }

    public void SetMaxValue(float value)
    {
        if (!IsOneAxis)
            Log.Error("can't set max value if it's a 2 dimensional slider");
        else if (m_useXAxis)
            SetMaxValues(value, m_maxYValue);
        else
            SetMaxValues(m_maxXValue, value);
    }

    public void SetMaxValues(float maxX, float maxY)
    {
        m_maxXValue = maxX;
        m_maxYValue = maxY;
        CalculateInternals();
        RecalculateValueVisuals();
    }

    private void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        if (m_valueStep < 0)
        {
            Log.Error("negative step value");
            m_valueStep = 0;
        }
        CalculateInternals();
        m_currentXValue = m_defaultXValue;
        m_currentYValue = m_defaultYValue;
        m_previewHandle.SetActive(false);
        m_modelBoxCollider = m_myModel.OrNull()?.Get<BoxCollider>();
        m_boxColliderDefaultSize = m_modelBoxCollider.OrNull()?.Size ?? default;
        WireCornerPieces();
        WireStepButtons();
        ShowStepButtons(false);
    }
}
