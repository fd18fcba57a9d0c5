using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The first see-through headset: hands that only come and go, and a head that points for them.</summary>
public sealed class BodyPartManagerHololens1Implementation : BodyPartManagerGenericXRImplementation
{
    private const double k_secondsToEnable = 1;

    private double? m_leftTimeToEnable;
    private double? m_rightTimeToEnable;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (XrNodeState state in World.Xr.Nodes)
            if (state.IsTracked)
                OnTrackingAquired(state);
    }

    public override Quaternion GetRotation(BPNode bodyPart) => GameCamera.main.Transform.Rotation;

    /// <summary>Where a hand points from. Who sits at a desk looks at the mouse, wherever the head is turned.</summary>
    public override Pose? GetPointer(BPNode bodyPart)
    {
        if (!DeskControls.Instance.IsAlive() || bodyPart is not (BPNode.LeftHand or BPNode.RightHand))
            return base.GetPointer(bodyPart);
        SimulatedHand hand = World.Xr.Rig.Hand(bodyPart == BPNode.LeftHand);
        return new Pose(GetPosition(bodyPart), GetRotation(bodyPart)).ToLocal(hand.Seen.ToWorld(hand.Pointer ?? Pose.Identity));
    }

    public override bool IsBodyPartActive(BPNode bodyPart) => bodyPart switch
    {
        BPNode.LeftHand => World.Clock.Time > m_leftTimeToEnable,
        BPNode.RightHand => World.Clock.Time > m_rightTimeToEnable,
        _ => base.IsBodyPartActive(bodyPart),
    };

    protected override void OnTrackingAquired(XrNodeState state) => SetTimeToEnable(state.Node, World.Clock.Time + k_secondsToEnable);

    protected override void OnTrackingLost(XrNodeState state) => SetTimeToEnable(state.Node, null);

    private void SetTimeToEnable(XrNode node, double? time)
    {
        if (node == XrNode.LeftHand)
            m_leftTimeToEnable = time;
        else if (node == XrNode.RightHand)
            m_rightTimeToEnable = time;
    }
}
