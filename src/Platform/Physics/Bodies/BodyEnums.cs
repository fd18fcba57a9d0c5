namespace Platform.Physics;

public enum ForceMode
{
    /// <summary>Acts through the coming step: mass counts.</summary>
    Force,

    /// <summary>Acts through the coming step: mass does not count.</summary>
    Acceleration,

    /// <summary>Changes the momentum at the beginning of the coming step.</summary>
    Impulse,

    /// <summary>Changes the velocity at the beginning of the coming step.</summary>
    VelocityChange,
}

/// <summary>World axes that a body can't move along or turn about. Stored as numbers.</summary>
[Flags]
public enum BodyConstraints
{
    None = 0,
    PositionX = 2,
    PositionY = 4,
    PositionZ = 8,
    Position = PositionX | PositionY | PositionZ,
    RotationX = 16,
    RotationY = 32,
    RotationZ = 64,
    Rotation = RotationX | RotationY | RotationZ,
}

/// <summary>How closely a body is followed, so that it passes through nothing. Stored as numbers.</summary>
public enum CollisionQuality : byte { Discrete = 0, Continuous = 1, ContinuousDynamic = 2, ContinuousSpeculative = 3 }
