namespace Brelun.Core;

/// <inheritdoc cref="RollingStatisticsVector"/>
public sealed class RollingStatisticsFloat
{
    private readonly RollingStatisticsVector m_line = new();

    public float Average => m_line.Average.X;
    [Agreed]
    public float CurrentStandardDeviation => m_line.CurrentStandardDeviation;

    /// <inheritdoc cref="RollingStatisticsVector.StandardDeviationDeltaAfterLatestSample"/>
    [Agreed]
    public float StandardDeviationDeltaAfterLatestSample => m_line.StandardDeviationDeltaAfterLatestSample;

    /// <summary>
    /// Distance of the latest sample from the mean before it, in deviations before it; negative when it lay above.
    /// </summary>
    public float StandardDeviationsAwayOfLatestSample { get; private set; }

    [Agreed]
    public int ActualSampleCount => m_line.ActualSampleCount;

    public void Init(int sampleCount)
    {
        m_line.Init(sampleCount);
        StandardDeviationsAwayOfLatestSample = 0;
    }

    [Agreed]
    public void Reset()
    {
        m_line.Reset();
        StandardDeviationsAwayOfLatestSample = 0;
    }

    public void AddSample(float value)
    {
        bool isAbove = value > Average;
        m_line.AddSample(new Vector3(value, 0, 0));
        float away = m_line.StandardDeviationsAwayOfLatestSample;
        StandardDeviationsAwayOfLatestSample = isAbove ? -away : away;
    }
}
