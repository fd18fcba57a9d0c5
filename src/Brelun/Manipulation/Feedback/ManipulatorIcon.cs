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

/// <summary>One axis of a <see cref="ManipulatorIcon"/>. Its value can be read from everywhere.</summary>
public sealed class ManipulatorAxis : Component
{
    /// <summary>Metres that the value stands before its axis: what is moved or lies around must not hide it.</summary>
    private const float k_before = 0.15f;

    private float? m_currentValue;
    private Vector3 m_place;

    [Authored] internal UIText3D m_myLabel = null!;

    public void SetValue(float currentValue)
    {
        if (currentValue == m_currentValue)
            return;
        m_currentValue = currentValue;
        m_myLabel.SceneObject.SetActive(true);
        m_myLabel.SetText(currentValue.ToString("0.###", System.Globalization.CultureInfo.InvariantCulture));
    }

    protected override void OnCreated()
    {
        m_place = m_myLabel.Transform.LocalPosition;
        // Without a value it would be an empty tag.
        m_myLabel.SceneObject.SetActive(m_currentValue is not null);
    }

    protected override void OnLateFrame()
    {
        m_myLabel.Transform.Position = Transform.ToWorldPoint(m_place).MoveTowards(GameUtils.Eye.Transform.Position, k_before);
        GameUtils.TurnToEyes(m_myLabel.Transform);
    }
}
