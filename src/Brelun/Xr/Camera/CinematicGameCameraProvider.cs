using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The head's pose without its sideways tilt.</summary>
public sealed class CinematicGameCameraProvider : Component, I_PoseProvider
{
    private Pose m_lastPose;

    internal bool m_frozenRotation;

    /// <summary>Turns the view to a direction, for who begins anew and looks at the scene.</summary>
    internal void Face(Quaternion direction) => m_lastPose = m_lastPose with { Rotation = WithoutRoll(direction) };

    protected override void OnCreated() => m_lastPose = new Pose(Transform.Position, WithoutRoll(Transform.Rotation));

    public PoseParts GetPoseFromProvider(out Pose pose)
    {
        PoseParts known = World.Xr.GetHeadPose(out pose);
        if (known == PoseParts.None)
            return known;
        pose = m_lastPose = pose with { Rotation = m_frozenRotation ? m_lastPose.Rotation : WithoutRoll(pose.Rotation) };
        return known;
    }

    private static Quaternion WithoutRoll(Quaternion rotation) => Rotation.FromEuler(rotation.ToEuler() with { Z = 0 });
}
