namespace Brelun.Xr;

/// <summary>How strong and how quick the bones of physics hands are. The tuning window changes it while they are in use.</summary>
public sealed class HandPhysicsConfiguration
{
    /// <param name="Mass">Kilograms.</param>
    /// <param name="MaxVelocity">Metres a second.</param>
    /// <param name="MaxAngularVelocity">Radians a second.</param>
    public sealed record Group(float Mass, float MaxVelocity, float MaxAngularVelocity, HandDrive Rotation)
    {
        /// <summary>Square metres by which a bone's mass becomes its inertia: one number is enough for all axes.</summary>
        private const float k_spread = 0.0005f;

        internal float Inertia => Mass * k_spread;
    }

    public Group Finger { get; set; } = MakeGroup(mass: 0.03f, frequency: 40, maxTurn: 30, maxForce: 0.3f);
    public Group Thumb { get; set; } = MakeGroup(mass: 0.03f, frequency: 40, maxTurn: 30, maxForce: 0.3f);
    public Group Wrist { get; set; } = MakeGroup(mass: 0.3f, frequency: 110, maxTurn: 20, maxForce: 4);

    /// <summary>The spring that carries the wrist. Fingers hang on theirs, with as much of it as they have of its mass.</summary>
    public HandDrive WristPosition { get; set; } = HandDrive.FromFrequency(mass: 0.3f, naturalFrequency: 70, dampingRatio: 1, maxForce: 40);

    /// <summary>Bones sweep their shape ahead of them, and don't only guess where it will be.</summary>
    public bool IsDynamicDetection { get; set; }

    private static Group MakeGroup(float mass, float frequency, float maxTurn, float maxForce)
    {
        var group = new Group(mass, MaxVelocity: 2, maxTurn, default);
        return group with { Rotation = HandDrive.FromFrequency(group.Inertia, frequency, dampingRatio: 1, maxForce) };
    }

    internal HandDrive PositionOf(Group group)
    {
        float share = group.Mass / Wrist.Mass;
        return new HandDrive(WristPosition.Spring * share, WristPosition.Damper * share, WristPosition.MaxForce * share);
    }
}
