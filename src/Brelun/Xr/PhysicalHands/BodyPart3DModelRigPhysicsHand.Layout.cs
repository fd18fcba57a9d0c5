/*
 * Assembles a tracked hand in the order of its dependencies: the proxy takes the joints and the
 * mesh, the physics hand takes the proxy, and the rig takes them last. The mesh has a child object
 * of its own, so that the rig can switch between it and the physics hand.
 */
using Platform.Xr;

namespace Brelun.Xr;

public sealed partial class BodyPart3DModelRigPhysicsHand
{
    /// <summary>Makes a whole tracked hand of an empty object.</summary>
    internal static BodyPart3DModelRigPhysicsHand AddTo<TJoints>(SceneObject root, bool isLeft) where TJoints : HandInputDataProvider, new()
    {
        SceneObject master = root.World.CreateObject("Master hand", root);
        // Stays hidden until the rig's start delay is over and the rig shows one of the two hands.
        master.SetActive(false);
        HandModel mesh = HandModel.AddTo(master, isLeft);
        mesh.SceneObject.Add<GlassHand>();
        TJoints joints = root.Add<TJoints>(tracker => tracker.m_deviceHand = isLeft ? XrDeviceKinds.Left : XrDeviceKinds.Right);
        ProxyHand proxy = root.Add<ProxyHand>(hand => (hand.m_input, hand.m_masterHand, hand.m_isLeft) = (joints, mesh, isLeft));
        PhysicsHand physics = PhysicsHand.AddTo(root, proxy);
        return root.Add<BodyPart3DModelRigPhysicsHand>(rig =>
        {
            (rig.m_proxyHand, rig.m_masterHand, rig.m_physicsHand) = (proxy, master, physics);
            rig.m_wristContactDetector = AddDetector(0);
            rig.m_indexTipContactDetector = AddDetector(HandBones.Of(1, 2));
            rig.m_thumbTipContactDetector = AddDetector(HandBones.Of(0, 2));
        });

        // The physics hand must have a bone for this joint: otherwise Array.Find gives null and
        // the access throws.
        ContactDetectorPhysicsHandBrelun AddDetector(int joint) =>
            Array.Find(physics.m_bones, bone => bone.m_joint == joint)!.SceneObject.Add<ContactDetectorPhysicsHandBrelun>(detector =>
                (detector.m_proxyHand, detector.m_joint) = (proxy, joint));
    }
}
