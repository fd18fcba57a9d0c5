namespace Brelun.Xr;

/// <summary>A joint or another point of a tracked hand.</summary>
public class XRKeyPoint(bool isSupported = true)
{
    private Pose? m_pose;

    /// <summary>The device reports it.</summary>
    [Agreed]
    public bool IsSupported { get; } = isSupported;

    /// <summary>Where the point is; null until it was seen.</summary>
    public virtual Pose? GetPose() => m_pose;

    public void Populate(Pose bone) => m_pose = bone;
}

/// <summary>A point that the device leaves out: half way between two that it reports, turned as the first of them.</summary>
public sealed class SimulatedXRKeypoint(XRKeyPoint firstJoint, XRKeyPoint secondJoint, Quaternion additionalRot) : XRKeyPoint
{
    public override Pose? GetPose() => firstJoint.GetPose() is { } first && secondJoint.GetPose() is { } second
        ? new Pose((first.Position + second.Position) / 2, first.Rotation * additionalRot)
        : null;
}
