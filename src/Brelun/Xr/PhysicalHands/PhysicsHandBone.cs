namespace Brelun.Xr;

/// <summary>One bone of a <see cref="PhysicsHand"/>: goes to where the tracked one is, as far as things let it.</summary>
public sealed class PhysicsHandBone : Component
{
    /// <summary>Metres from the tracked bone at which one is stuck, and starts anew.</summary>
    private const float k_lost = 0.12f;

    [Authored] public RigidBody m_body = null!;

    /// <summary>Number of the joint in the order of <see cref="HandBones"/>.</summary>
    [Authored] public int m_joint;

    [Authored] public bool m_isThumb;

    /// <summary>Puts it there at once, at rest.</summary>
    internal void Place(Pose target)
    {
        Transform.SetPose(target.Position, target.Rotation);
        m_body.Velocity = m_body.AngularVelocity = Vector3.Zero;
    }

    internal void Drive(Pose target, HandPhysicsConfiguration configuration, float step)
    {
        HandPhysicsConfiguration.Group settings = m_joint == HandBones.k_wrist ? configuration.Wrist : m_isThumb ? configuration.Thumb : configuration.Finger;
        m_body.Mass = settings.Mass;
        m_body.CollisionQuality = configuration.IsDynamicDetection ? CollisionQuality.ContinuousDynamic : CollisionQuality.ContinuousSpeculative;
        Vector3 way = target.Position - m_body.Position;
        if (way.Length() > k_lost)
        {
            Place(target);
            return;
        }
        m_body.Velocity = Vector3.Zero.MoveTowards(configuration.PositionOf(settings).Pull(m_body.Velocity, way, settings.Mass, step), settings.MaxVelocity);
        Vector3 turn = m_body.Rotation.WayTo(target.Rotation);
        m_body.AngularVelocity = Vector3.Zero.MoveTowards(settings.Rotation.Pull(m_body.AngularVelocity, turn, settings.Inertia, step), settings.MaxAngularVelocity);
    }
}
