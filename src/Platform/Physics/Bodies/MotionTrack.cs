namespace Platform.Physics;

/// <summary>
/// How a hand-moved body moved in the last tenth of a second. Frames and steps don't fall together, so single moves
/// are uneven: a throw takes the mean.
/// </summary>
internal sealed class MotionTrack
{
    private const int k_slots = 5;
    private const float k_slotTime = 0.02f;

    private readonly (float Time, Vector3 Way, Vector3 Turn)[] m_slots = new (float, Vector3, Vector3)[k_slots];
    private int m_at;

    internal Vector3 Velocity { get; private set; }
    internal Vector3 AngularVelocity { get; private set; }

    internal void Add(float time, Vector3 way, Vector3 turn)
    {
        if (m_slots[m_at].Time > k_slotTime * 0.9f)
        {
            m_at = (m_at + 1) % k_slots;
            m_slots[m_at] = default;
        }
        m_slots[m_at].Time += time;
        m_slots[m_at].Way += way;
        m_slots[m_at].Turn += turn;
        (float Time, Vector3 Way, Vector3 Turn) sum = default;
        foreach ((float slotTime, Vector3 slotWay, Vector3 slotTurn) in m_slots)
            sum = (sum.Time + slotTime, sum.Way + slotWay, sum.Turn + slotTurn);
        (Velocity, AngularVelocity) = (sum.Way / sum.Time, sum.Turn / sum.Time);
    }

    internal void Clear()
    {
        Array.Clear(m_slots);
        (Velocity, AngularVelocity) = (default, default);
    }
}
