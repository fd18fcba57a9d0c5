using Platform.Xr;

namespace Brelun.Xr;

/// <summary>A bare hand as the headset sees it. Out of sight, its points stay where they were.</summary>
public sealed class XRHand
{
    private readonly Pose[] m_bones = new Pose[HandSkeleton.k_boneCount];

    /// <summary>The fingers in the order in which devices report them.</summary>
    private readonly XRFinger[] m_fingers;

    private readonly Quaternion m_deviceToPalmRotation;

    public XRHand(BoneToIndexMap fingers, BoneToIndexMap thumb, Quaternion deviceToPalmRotation)
    {
        m_fingers = [new(thumb), new(fingers), new(fingers), new(fingers), new(fingers)];
        m_deviceToPalmRotation = deviceToPalmRotation;
    }

    public XRFinger Thumb => m_fingers[0];
    public XRFinger Index => m_fingers[1];
    public XRFinger Middle => m_fingers[2];
    public XRFinger Ring => m_fingers[3];
    public XRFinger Pinky => m_fingers[4];
    public XRKeyPoint Wrist { get; } = new();
    public XRKeyPoint PalmCenter { get; } = new();
    public bool IsTracked { get; private set; }

    /// <param name="lead">So many metres before the real hand, along its palm, all its points lie.</param>
    public void Update(XrDeviceKinds deviceHand, float lead)
    {
        IsTracked = World.Current.Xr.FindDevice(deviceHand | XrDeviceKinds.HandTracking) is { } device
            && device.TryGetHandBones(m_bones) && device.TryGetPose(out Pose palm) && Take(palm, lead);
    }

    private bool Take(Pose palm, float lead)
    {
        Quaternion rotation = palm.Rotation * m_deviceToPalmRotation;
        Vector3 ahead = rotation.Rotate(new Vector3(0, 0, lead));
        PalmCenter.Populate(new Pose(palm.Position + ahead, rotation));
        foreach (ref Pose bone in m_bones.AsSpan())
            bone = bone with { Position = bone.Position + ahead };
        for (int i = 0; i < m_fingers.Length; i++)
            m_fingers[i].Update(m_bones.AsSpan(i * HandSkeleton.k_bonesPerFinger, HandSkeleton.k_bonesPerFinger));
        Wrist.Populate(m_bones[0]);
        return true;
    }
}
