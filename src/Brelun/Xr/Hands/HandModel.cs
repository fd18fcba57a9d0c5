using Platform.Xr;

namespace Brelun.Xr;

/// <summary>A gloved hand whose fingers take the shape of what it does. Its object lies at the wrist.</summary>
public sealed partial class HandModel : Component
{
    private const float k_blendTime = 0.12f;

    /// <summary>The beam begins this far before the tip of the index finger.</summary>
    private const float k_beamGap = 0.008f;

    private const float k_pointingRoll = 12;

    /// <summary>Alpha of a hand that covers something.</summary>
    private const float k_glass = 0.45f;

    private const int k_indexTip = 2 * HandSkeleton.k_bonesPerFinger - 1;

    private readonly Pose[] m_joints = new Pose[HandSkeleton.k_boneCount];

    [Authored] private bool m_isLeft;
    [Authored] private SceneObject[] m_bones = [];

    private float m_point = 1;
    private float m_pinch;
    private float m_fist;
    private float m_alpha = 1;
    private Material? m_glass;

    internal Vector3 Fingertip => m_bones[k_indexTip].Transform.Position;

    protected override void OnCreated() => Bend();

    /// <summary>Lights up for so many seconds.</summary>
    public void Flash(float seconds)
    {
        Cancel(EndFlash);
        Dress(GloveMeshes.FlashMaterial);
        After(seconds, EndFlash);
    }

    /// <summary>Goes on towards glass, through which one sees what lies behind, or back.</summary>
    internal void BlendToGlass(bool isGlass, float seconds)
    {
        float alpha = Scalar.MoveTowards(m_alpha, isGlass ? k_glass : 1, (1 - k_glass) * seconds / k_blendTime);
        if (alpha == m_alpha)
            return;
        bool changes = m_alpha == 1 || alpha == 1;
        m_alpha = alpha;
        m_glass ??= GloveMeshes.MakeGlass();
        m_glass.Colour = Colour.White.WithAlpha(alpha);
        if (changes)
            EndFlash();
    }

    private void EndFlash() => Dress(m_alpha < 1 ? m_glass! : GloveMeshes.Material);

    private void Dress(Material material)
    {
        foreach (MeshRenderer renderer in SceneObject.GetAllBelow<MeshRenderer>())
            renderer.Material = material;
    }

    /// <summary>Where the wrist lies, in the frame of a pointer that leaves the tip of a pointing index finger.</summary>
    public static Pose WristOfPointer(bool isLeft)
    {
        Span<Pose> joints = stackalloc Pose[HandSkeleton.k_boneCount];
        HandSkeleton.Bend(isLeft, point: 1, pinch: 0, fist: 0, joints);
        Pose tip = joints[k_indexTip];
        Quaternion turn = Rotation.FromEuler(0, 0, isLeft ? k_pointingRoll : -k_pointingRoll) * tip.Rotation.Inverse();
        return new Pose(new Vector3(0, 0, -k_beamGap) - turn.Rotate(tip.Position), turn);
    }

    /// <summary>Goes on towards a gesture; the shares add up to 1 at most.</summary>
    public void Blend(float point, float pinch, float fist, float seconds)
    {
        float step = seconds / k_blendTime;
        m_point = Scalar.MoveTowards(m_point, point, step);
        m_pinch = Scalar.MoveTowards(m_pinch, pinch, step);
        m_fist = Scalar.MoveTowards(m_fist, fist, step);
        Bend();
    }

    /// <summary>Puts the hand on joints that a headset sees, in the order of <see cref="HandBones"/>.</summary>
    public void Follow(ReadOnlySpan<Pose> joints)
    {
        Pose wrist = joints[HandBones.k_wrist];
        Transform.SetPose(wrist.Position, wrist.Rotation);
        for (int finger = 0; finger < m_bones.Length / HandSkeleton.k_bonesPerFinger; finger++)
            for (int joint = 0; joint < HandBones.k_jointsPerFinger - 1; joint++)
            {
                Pose bone = joints[HandBones.Of(finger, joint)];
                m_bones[finger * HandSkeleton.k_bonesPerFinger + joint + 1].Transform.SetPose(bone.Position, bone.Rotation);
            }
    }

    private void Bend()
    {
        HandSkeleton.Bend(m_isLeft, m_point, m_pinch, m_fist, m_joints);
        for (int i = 0; i < m_bones.Length; i++)
            m_bones[i].Transform.SetLocalPose(m_joints[i].Position, m_joints[i].Rotation);
    }
}
