namespace Brelun.Core;

/// <summary>Mean and standard deviation over the latest samples. It takes none before <see cref="Init"/>.</summary>
public sealed class RollingStatisticsVector
{
    private Vector3[] m_samples = [];
    private int m_next;

    public Vector3 Average { get; private set; }
    public float CurrentStandardDeviation { get; private set; }

    /// <summary>The deviation before the latest sample minus the one after it.</summary>
    public float StandardDeviationDeltaAfterLatestSample { get; private set; }

    /// <summary>Distance of the latest sample from the mean before it, in deviations before it.</summary>
    public float StandardDeviationsAwayOfLatestSample { get; private set; }

    public int ActualSampleCount { get; private set; }

    public void Init(int sampleCount)
    {
        m_samples = new Vector3[sampleCount];
        Reset();
    }

    public void Reset()
    {
        m_next = ActualSampleCount = 0;
        Average = default;
        CurrentStandardDeviation = StandardDeviationDeltaAfterLatestSample = StandardDeviationsAwayOfLatestSample = 0;
    }

    public void AddSample(Vector3 value)
    {
        if (m_samples.Length == 0)
            return;
        m_samples[m_next] = value;
        m_next = (m_next + 1) % m_samples.Length;
        ActualSampleCount = Math.Min(m_samples.Length, ActualSampleCount + 1);

        float before = CurrentStandardDeviation;
        StandardDeviationsAwayOfLatestSample = before == 0 ? 0 : (Average - value).Length() / before;
        // Running sums would drift, and a still pointer would seem to shake. The window is short, so it is summed anew.
        ReadOnlySpan<Vector3> window = m_samples.AsSpan(0, ActualSampleCount);
        Vector3 sum = default, squares = default;
        foreach (Vector3 sample in window)
            sum += sample;
        Average = sum / window.Length;
        foreach (Vector3 sample in window)
            squares += (sample - Average) * (sample - Average);
        CurrentStandardDeviation = MathF.Sqrt((squares / window.Length).Length());
        StandardDeviationDeltaAfterLatestSample = before - CurrentStandardDeviation;
    }
}
