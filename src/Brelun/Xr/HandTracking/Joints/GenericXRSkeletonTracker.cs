/*
 * Copies the device's hand into numbered bones and answers where palm, wrist, fingertip and the
 * points between fingers are. OnCreated must run first: it builds the XRHand and the table that
 * gives each bone its key point. UpdateData then refreshes the hand and writes the bones, while
 * the Get methods read the same key points directly and go through Find, which knows nothing while
 * the hand is untracked.
 */
namespace Brelun.Xr;

/// <summary>The joints of a hand that the headset tracks by itself.</summary>
public class GenericXRSkeletonTracker : HandInputDataProvider, I_HandSkeletonTracker
{
    /// <summary>Numbers of the bones of all fingers but the thumb.</summary>
    [Authored(optional: true)] public BoneToIndexMap m_fingerBoneMapping = new(0, 1, 2, 3, 4);

    /// <summary>Numbers of the thumb's bones, of which the first is the wrist.</summary>
    [Authored(optional: true)] public BoneToIndexMap m_thumbBoneMapping = new(1, 2, -1, 3, 4);

    /// <summary>Degrees from the device to the palm.</summary>
    [Authored(optional: true)] public Vector3 m_deviceToPalmRotation;

    /// <summary>
    /// Extra turn for the simulated bone at the root of the pinky. It is read only in OnCreated, so
    /// later changes have no effect.
    /// </summary>
    [Authored(optional: true)] public Vector3 m_bone15ExtraRot = new(0, 0, 50);

    private XRHand m_hand = null!;
    private XRKeyPoint?[] m_layout = [];

    protected override void OnCreated()
    {
        m_hand = new XRHand(m_fingerBoneMapping, m_thumbBoneMapping, Rotation.FromEuler(m_deviceToPalmRotation));
        (XRFinger thumb, XRFinger index, XRFinger middle, XRFinger ring, XRFinger pinky) = (m_hand.Thumb, m_hand.Index, m_hand.Middle, m_hand.Ring, m_hand.Pinky);
        // The place in this table is the bone number given to SetBone, so the order must stay:
        // index.MCP is 6, the simulated pinky bone 15, the thumb's tip 19. The null keeps number 1
        // free and is skipped.
        m_layout =
        [
            m_hand.Wrist, null,
            thumb.CM, new SimulatedXRKeypoint(thumb.CM, thumb.MCP, Quaternion.Identity), thumb.MCP, thumb.DIP,
            index.MCP, index.PIP, index.DIP,
            middle.MCP, middle.PIP, middle.DIP,
            ring.MCP, ring.PIP, ring.DIP,
            new SimulatedXRKeypoint(pinky.CM, pinky.MCP, Rotation.FromEuler(m_bone15ExtraRot)), pinky.MCP, pinky.PIP, pinky.DIP,
            thumb.Tip, index.Tip, middle.Tip, ring.Tip, pinky.Tip,
        ];
    }

    public override void UpdateData()
    {
        // Must come before the loop, or the bones would get the poses of the previous update.
        m_hand.Update(m_deviceHand, Lead);
        for (int i = 0; i < m_layout.Length; i++)
            if (m_layout[i] is { } point)
                SetBone(i, point);
        Confidence = m_hand.IsTracked ? 1 : 0;
    }

    public bool GetPalmRotation(out Quaternion palmRotation)
    {
        bool isKnown = Find(m_hand.PalmCenter, out Pose palm);
        palmRotation = palm.Rotation;
        return isKnown;
    }

    public bool GetPalmCenter(out Vector3 palmCenter)
    {
        bool isKnown = Find(m_hand.PalmCenter, out Pose palm);
        palmCenter = palm.Position;
        return isKnown;
    }

    public bool GetPinchCenter(out Vector3 pinchCenter) => FindBetween(m_hand.Thumb.Tip, m_hand.Index.Tip, out pinchCenter);
    public bool GetThroatCenter(out Vector3 throatCenter) => FindBetween(m_hand.Thumb.MCP, m_hand.Index.MCP, out throatCenter);

    public bool GetIndexFingerTip(out Vector3 position)
    {
        bool isKnown = Find(m_hand.Index.Tip, out Pose tip);
        position = tip.Position;
        return isKnown;
    }

    public bool GetWrist(out Pose wrist) => Find(m_hand.Wrist, out wrist);

    private bool Find(XRKeyPoint point, out Pose pose)
    {
        // Unknown means either that the hand is untracked or that this one point has no pose.
        Pose? known = m_hand.IsTracked ? point.GetPose() : null;
        pose = known ?? Pose.Identity;
        return known is not null;
    }

    private bool FindBetween(XRKeyPoint a, XRKeyPoint b, out Vector3 middle)
    {
        // A single & runs both calls, so that both poses are assigned; && could skip the second.
        bool isKnown = Find(a, out Pose first) & Find(b, out Pose second);
        // Points at x 0.10 and 0.14 give 0.12. With only one known, the answer is zero, not that
        // point.
        middle = isKnown ? (first.Position + second.Position) / 2 : Vector3.Zero;
        return isKnown;
    }
}
