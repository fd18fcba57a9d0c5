/*
 * Builds the objects of a physics hand: a wrist bone with a box for the palm, and three capsule
 * bones for each of five fingers, 16 in all. AddTo makes the bones through AddBone, gives them
 * their shapes and hands the list to the PhysicsHand component. The bones are siblings with no
 * joint added between them; each is pulled into place by its own Drive.
 */
using Platform.Xr;

namespace Brelun.Xr;

public sealed partial class PhysicsHand
{
    private const int k_fingers = 5;
    private const float k_palmLength = 0.085f;

    // From the root of a finger to its tip.
    private static readonly float[] s_radii = [0.0105f, 0.0095f, 0.0085f];

    /// <summary>Adds it below an object, switched off.</summary>
    internal static PhysicsHand AddTo(SceneObject holder, ProxyHand proxy)
    {
        SceneObject hand = holder.World.CreateObject("Physics hand", holder);
        // Off while it is being built: OnEnabled places the bones by the tracked joints, and needs
        // m_proxyHand and m_bones for that.
        hand.SetActive(false);
        HandModel mesh = HandModel.AddTo(hand, proxy.m_isLeft);
        var bones = new List<PhysicsHandBone> { AddBone(hand, HandBones.k_wrist, isThumb: false) };
        bones[0].SceneObject.Add<BoxCollider>(palm =>
        {
            palm.Center = new Vector3(0, 0, k_palmLength / 2);
            palm.Size = new Vector3(0.075f, 0.024f, k_palmLength);
        });
        Span<Pose> joints = stackalloc Pose[HandSkeleton.k_boneCount];
        HandSkeleton.Bend(proxy.m_isLeft, 0, 0, 0, joints);
        for (int finger = 0; finger < k_fingers; finger++)
            for (int joint = 0; joint < s_radii.Length; joint++)
            {
                // Index into the skeleton's joints: finger 0 has 1 to 4, so its three lengths are
                // those from 1 to 2, 2 to 3 and 3 to 4.
                int first = finger * HandSkeleton.k_bonesPerFinger + joint + 1;
                PhysicsHandBone bone = AddBone(hand, HandBones.Of(finger, joint), isThumb: finger == 0);
                AddCapsule(bone.SceneObject, Vector3.Distance(joints[first].Position, joints[first + 1].Position), s_radii[joint]);
                bones.Add(bone);
            }
        return hand.Add<PhysicsHand>(physics =>
        {
            physics.m_proxyHand = proxy;
            physics.m_mesh = mesh;
            physics.m_bones = [.. bones];
        });
    }

    private static PhysicsHandBone AddBone(SceneObject hand, int joint, bool isThumb)
    {
        SceneObject part = hand.World.CreateObject($"Bone {joint}", hand);
        part.Layer = Layers.PlayerHands;
        RigidBody body = part.Add<RigidBody>(body =>
        {
            body.UsesGravity = false;
            // PhysicsHand poses its mesh from the bone's transform each frame, and frames fall
            // between physics steps.
            body.IsInterpolated = true;
        });
        return part.Add<PhysicsHandBone>(bone =>
        {
            bone.m_body = body;
            bone.m_joint = joint;
            bone.m_isThumb = isThumb;
        });
    }

    /// <summary>Adds the capsule of a bone. Bones lie along their z axis, capsules along y.</summary>
    private static void AddCapsule(SceneObject bone, float length, float radius)
    {
        // A child of its own, so that the quarter turn that lays the capsule along z leaves the
        // bone's rotation equal to the joint's.
        SceneObject shape = bone.World.CreateObject("Shape", bone);
        shape.Layer = Layers.PlayerHands;
        shape.Transform.SetLocalPose(new Vector3(0, 0, length / 2), Rotation.FromEuler(90, 0, 0));
        shape.Add<CapsuleCollider>(capsule => (capsule.Radius, capsule.Height) = (radius, length + radius));
    }
}
