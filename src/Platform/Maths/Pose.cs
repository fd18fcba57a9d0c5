namespace Platform.Maths;

/// <summary>Where something is and how it is turned.</summary>
public readonly record struct Pose(Vector3 Position, Quaternion Rotation)
{
    public static readonly Pose Identity = new(Vector3.Zero, Quaternion.Identity);

    public Vector3 Forward => Rotation.Rotate(Vector3.UnitZ);
    public Vector3 Up => Rotation.Rotate(Vector3.UnitY);
    public Vector3 Right => Rotation.Rotate(Vector3.UnitX);

    /// <summary>A point of this pose's own frame, in the world.</summary>
    public Vector3 ToWorld(Vector3 local) => Position + Rotation.Rotate(local);

    /// <summary>A pose of this pose's own frame, in the world.</summary>
    public Pose ToWorld(Pose local) => new(ToWorld(local.Position), Rotation * local.Rotation);

    /// <summary>A point of the world, in this pose's own frame.</summary>
    public Vector3 ToLocal(Vector3 world) => Rotation.Inverse().Rotate(world - Position);

    /// <summary>A pose of the world, in this pose's own frame.</summary>
    public Pose ToLocal(Pose world) => new(ToLocal(world.Position), Rotation.Inverse() * world.Rotation);

    public Pose LerpTo(Pose other, float fraction) =>
        new(Position.LerpTo(other.Position, fraction), Rotation.SlerpTo(other.Rotation, fraction));
}
