namespace Brelun.Manipulation;

/// <summary>Stands on an object that a game controller moves: the axes that take part, each with its value.</summary>
public sealed partial class ManipulatorIcon : Component
{
    [Authored] internal ManipulatorAxis m_xAxis = null!, m_yAxis = null!, m_zAxis = null!;

    public void SetCurrentValues(Vector3 values)
    {
        m_xAxis.SetValue(values.X);
        m_yAxis.SetValue(values.Y);
        m_zAxis.SetValue(values.Z);
    }

    internal void ShowAxes(bool x, bool y, bool z)
    {
        m_xAxis.SceneObject.SetActive(x);
        m_yAxis.SceneObject.SetActive(y);
        m_zAxis.SceneObject.SetActive(z);
    }
}

/// <summary>One axis of it. Its value can be read from everywhere.</summary>
public sealed class ManipulatorAxis : Component
{
    private float? m_currentValue;

    [Authored] internal UIText3D m_myLabel = null!;

    public void SetValue(float currentValue)
    {
        if (currentValue == m_currentValue)
            return;
        m_currentValue = currentValue;
        m_myLabel.SetText(currentValue.ToString("0.###", System.Globalization.CultureInfo.InvariantCulture));
    }

    protected override void OnLateFrame() => GameUtils.TurnToEyes(m_myLabel.Transform);
}
