/*
 * Moves a kept pose part of the way to each new raw pose; how large that part is depends on how
 * much recent samples scatter. UpdateStability feeds two rolling statistics, then asks
 * FindLerpFactor for one factor and uses it for position and rotation alike. StableRay is worked
 * out from that pose on each read.
 */
namespace Brelun.Xr;

/// <summary>Smooths a pointer hard while it is held still and hardly at all while it moves.</summary>
public sealed class CursorStabilizer
{
    private const float k_positionStandardDeviationReset = 0.2f;
    private const float k_directionStandardDeviationReset = 0.1f;
    private const int k_minimumSamplesRequiredToStabilize = 30;

    private readonly RollingStatisticsVector m_positionRollingStats = new();
    private readonly RollingStatisticsVector m_directionRollingStats = new();
    private readonly float m_unstabilizedLerpFactor;
    private readonly float m_stabilizedLerpBoost;

    public CursorStabilizer(int sampleCount, float unstabilizedLerpFactor, float lerpBoost)
    {
        m_unstabilizedLerpFactor = unstabilizedLerpFactor;
        m_stabilizedLerpBoost = lerpBoost;
        m_positionRollingStats.Init(sampleCount);
        m_directionRollingStats.Init(sampleCount);
    }

    public Vector3 StablePosition { get; private set; }
    public Quaternion StableRotation { get; private set; } = Quaternion.Identity;
    [Agreed]
    public Ray StableRay => new(StablePosition, StableRotation.Rotate(Vector3.UnitZ));

    public void UpdateStability(Vector3 position, Quaternion rotation)
    {
        m_positionRollingStats.AddSample(position);
        // Only the forward axis is sampled, so a roll about the ray adds no spread.
        m_directionRollingStats.AddSample(rotation.Rotate(Vector3.UnitZ));
        float factor = FindLerpFactor();
        StablePosition = StablePosition.LerpTo(position, factor);
        StableRotation = StableRotation.LerpTo(rotation, factor);
    }

    private float FindLerpFactor()
    {
        if (m_positionRollingStats.ActualSampleCount <= k_minimumSamplesRequiredToStabilize)
            return m_unstabilizedLerpFactor;
        float positionSpread = m_positionRollingStats.CurrentStandardDeviation;
        float directionSpread = m_directionRollingStats.CurrentStandardDeviation;
        // The factor grows with the scatter: spreads of 0.01 and 0.02 give 0.03 times the boost.
        // No spread gives 0, and the pose stays put.
        if (positionSpread <= k_positionStandardDeviationReset && directionSpread <= k_directionStandardDeviationReset)
            return m_stabilizedLerpBoost * (positionSpread + directionSpread);
        // One spread above its limit restarts both, so that samples from the old place don't slow
        // a real move.
        m_positionRollingStats.Reset();
        m_directionRollingStats.Reset();
        return m_unstabilizedLerpFactor;
    }
}
