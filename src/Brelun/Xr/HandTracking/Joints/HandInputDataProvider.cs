using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Brings the bones of one hand, in the order of <see cref="HandBones"/>.</summary>
public abstract class HandInputDataProvider : Component
{
    private readonly Pose[] m_bones = new Pose[HandBones.k_count];

    /// <summary>Which hand it is, left or right.</summary>
    [Authored] public XrDeviceKinds m_deviceHand;

    public ReadOnlySpan<Pose> Bones => m_bones;

    /// <summary>0 to 1; at 0 the hand is out of sight.</summary>
    public float Confidence { get; protected set; }

    /// <summary>Metres before the real hand, along its palm, at which the hand is shown and counts.</summary>
    public float Lead { get; set; }

    public abstract void UpdateData();

    protected void SetBone(int index, XRKeyPoint keyPoint)
    {
        if (keyPoint.GetPose() is { } pose)
            m_bones[index] = pose;
    }
}
