namespace Brelun.Xr;

/// <summary>
/// One tracked hand: its joints come in, and what it does goes out. The master hand is a mesh that lies exactly on the
/// joints; the physics hand, when it is on, lies there as far as things let it.
/// </summary>
[FrameOrder(FrameOrder.TrackedHands)]
public sealed class ProxyHand : Component
{
    private const float k_pinchDistance = 0.022f;
    private const float k_unpinchDistance = 0.032f;
    private const float k_minimumFistStrength = 0.5f;

    public readonly ListenerList TrackingRegained = new(), TrackingLost = new();
    public readonly ListenerList Pinched = new(), Unpinched = new();
    public readonly ListenerList FistMade = new(), FistOpened = new();

    [Authored] public HandInputDataProvider m_input = null!;
    [Authored] public HandModel m_masterHand = null!;
    [Authored] public bool m_isLeft;

    private bool m_isTracked;
    private bool m_isPinching;
    private bool m_isFist;

    protected override void OnFrame()
    {
        m_input.UpdateData();
        Tell(m_input.Confidence > 0, ref m_isTracked, TrackingRegained, TrackingLost);
        // A hand out of sight keeps what it has until it is seen to let go.
        if (!m_isTracked)
            return;
        m_masterHand.Follow(m_input.Bones);
        float gap = Vector3.Distance(Tip(0), Tip(1));
        bool isFist = PhysicsHandFistRule.FindStrength(m_input.Bones) > k_minimumFistStrength;
        Tell(isFist, ref m_isFist, FistMade, FistOpened);
        Tell(!isFist && gap < (m_isPinching ? k_unpinchDistance : k_pinchDistance), ref m_isPinching, Pinched, Unpinched);
    }

    private Vector3 Tip(int finger) => m_input.Bones[HandBones.Of(finger, HandBones.k_jointsPerFinger - 1)].Position;

    private static void Tell(bool isSo, ref bool wasSo, ListenerList began, ListenerList ended)
    {
        if (isSo == wasSo)
            return;
        wasSo = isSo;
        (isSo ? began : ended).Run();
    }
}
