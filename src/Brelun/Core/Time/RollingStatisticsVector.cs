namespace Brelun.Core;

/// <summary>Mean and standard deviation over the latest samples. It takes none before <see cref="Init"/>.</summary>
public sealed class RollingStatisticsVector
{
    private Vector3[] m_samples = [];
    private int m_next;
    private int m_added;
    private Vector3 m_sum;
    private Vector3 m_sumOfSquares;

    public Vector3 Average { get; private set; }
    public float CurrentStandardDeviation { get; private set; }

    /// <summary>The deviation before the latest sample minus the one after it.</summary>
    public float StandardDeviationDeltaAfterLatestSample { get; private set; }

    /// <summary>Distance of the latest sample from the mean before it, in deviations before it.</summary>
    public float StandardDeviationsAwayOfLatestSample { get; private set; }

    public int ActualSampleCount => Math.Min(m_samples.Length, m_added);

    public void Init(int sampleCount)
    {
        m_samples = new Vector3[sampleCount];
        Reset();
    }

    public void Reset()
    {
        Array.Clear(m_samples);
        m_next = m_added = 0;
        m_sum = m_sumOfSquares = Average = default;
        CurrentStandardDeviation = StandardDeviationDeltaAfterLatestSample = StandardDeviationsAwayOfLatestSample = 0;
    }

    public void AddSample(Vector3 value)
    {
        if (m_samples.Length == 0)
            return;
        Vector3 old = m_samples[m_next];
        m_samples[m_next] = value;
        m_next = (m_next + 1) % m_samples.Length;
        m_added++;
        m_sum += value - old;
        m_sumOfSquares += value * value - old * old;

        float before = CurrentStandardDeviation;
        StandardDeviationsAwayOfLatestSample = before == 0 ? 0 : (Average - value).Length() / before;
        Average = m_sum / ActualSampleCount;
        // Rounding may leave a hair less than nothing.
        Vector3 variance = Vector3.Max(m_sumOfSquares / ActualSampleCount - Average * Average, Vector3.Zero);
        CurrentStandardDeviation = MathF.Sqrt(variance.Length());
        StandardDeviationDeltaAfterLatestSample = before - CurrentStandardDeviation;
    }
}
