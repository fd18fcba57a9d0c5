namespace Brelun.Xr;

/// <summary>
/// A hand of solid bones, each pulled to where the tracked one is. It pushes things and is stopped by them, never harder
/// or faster than its settings allow. Off, it is no part of the simulation.
/// </summary>
public sealed partial class PhysicsHand : Component
{
    private readonly Pose[] m_shown = new Pose[HandBones.k_count];

    [Authored] public ProxyHand m_proxyHand = null!;
    [Authored] public HandModel m_mesh = null!;
    [Authored] public PhysicsHandBone[] m_bones = [];

    private ReadOnlySpan<Pose> Tracked => m_proxyHand.m_input.Bones;

    protected override void OnEnabled()
    {
        foreach (PhysicsHandBone bone in m_bones)
            bone.Place(Tracked[bone.m_joint]);
    }

    protected override void OnPhysicsStep()
    {
        var settings = World.Service<HandPhysicsConfiguration>();
        foreach (PhysicsHandBone bone in m_bones)
            bone.Drive(Tracked[bone.m_joint], settings, World.Clock.StepTime);
    }

    protected override void OnLateFrame()
    {
        Tracked.CopyTo(m_shown);
        foreach (PhysicsHandBone bone in m_bones)
            m_shown[bone.m_joint] = new Pose(bone.Transform.Position, bone.Transform.Rotation);
        m_mesh.Follow(m_shown);
    }
}
