namespace Brelun.Xr;

/// <summary>How strong and how quick the bones of physics hands are. The tuning window changes it while they are in use.</summary>
public sealed class HandPhysicsConfiguration
{
    /// <param name="Mass">Kilograms.</param>
    /// <param name="MaxVelocity">Metres a second.</param>
    /// <param name="MaxAngularVelocity">Radians a second.</param>
    public sealed record Group(float Mass, float MaxVelocity, float MaxAngularVelocity, HandDrive Rotation)
    {
        /// <summary>Square metres: one number is enough for all axes.</summary>
        private const float k_spread = 0.0005f;

        internal float Inertia => Mass * k_spread;
    }

    public Group Finger { get; set; } = new(0.03f, 2, 30, new HandDrive(0.02f, 0.0006f, 0.3f));
    public Group Thumb { get; set; } = new(0.03f, 2, 30, new HandDrive(0.02f, 0.0006f, 0.3f));
    public Group Wrist { get; set; } = new(0.3f, 2, 20, new HandDrive(2, 0.06f, 4));

    /// <summary>Carries the wrist. Fingers hang on theirs, with as much of it as they have of its mass.</summary>
    public HandDrive WristPosition { get; set; } = new(1500, 42, 40);

    /// <summary>Bones sweep their shape ahead of them, and don't only guess where it will be.</summary>
    public bool IsDynamicDetection { get; set; }

    internal HandDrive PositionOf(Group group)
    {
        float share = group.Mass / Wrist.Mass;
        return new HandDrive(WristPosition.Spring * share, WristPosition.Damper * share, WristPosition.MaxForce * share);
    }
}
