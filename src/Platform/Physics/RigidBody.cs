namespace Platform.Physics;

/// <summary>Gives an object and the colliders below it mass and motion. World units throughout.</summary>
public sealed partial class RigidBody : Component
{
    public float Mass { get; set; } = 1;
    public float Drag { get; set; }
    public float AngularDrag { get; set; } = 0.05f;
    public bool UsesGravity { get; set; } = true;

    /// <summary>Moved by <see cref="MovePosition"/> and <see cref="MoveRotation"/> only; pushes others.</summary>
    public bool IsKinematic { get; set; }

    public Vector3 Velocity { get; set; }

    /// <summary>Radians a second.</summary>
    public Vector3 AngularVelocity { get; set; }

    /// <summary>In the object's frame.</summary>
    public Vector3 CenterOfMass { get; set; }

    public Vector3 WorldCenterOfMass => Transform.ToWorldPoint(CenterOfMass);

    /// <summary>Diagonal, in the object's axes.</summary>
    public Vector3 InertiaTensor { get; set; } = Vector3.One;

    public BodyConstraints Constraints { get; set; }
    public CollisionQuality CollisionQuality { get; set; }
    public bool IsInterpolated { get; set; }
    public bool IsSleeping { get; private set; }

    public void ResetCenterOfMass() { }
    public void ResetInertiaTensor() { }

    /// <summary>Goes there in the next physics step, with the velocity that takes.</summary>
    public void MovePosition(Vector3 position) => Transform.Position = position;

    public void MoveRotation(Quaternion rotation) => Transform.Rotation = rotation;

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force) { }
    public void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode.Force) { }
    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force) { }
    public void AddLocalTorque(Vector3 torque, ForceMode mode = ForceMode.Force) { }
    public Vector3 VelocityAt(Vector3 worldPoint) => Velocity + Vector3.Cross(AngularVelocity, worldPoint - WorldCenterOfMass);
    public void Sleep() => IsSleeping = true;
    public void WakeUp() => IsSleeping = false;
}

public enum ForceMode
{
    /// <summary>Acts through the coming step: mass counts.</summary>
    Force,

    /// <summary>Acts through the coming step: mass does not count.</summary>
    Acceleration,

    /// <summary>Changes the momentum at once.</summary>
    Impulse,

    /// <summary>Changes the velocity at once.</summary>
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
    RotationX = 16,
    RotationY = 32,
    RotationZ = 64,
}

/// <summary>Stored as numbers.</summary>
public enum CollisionQuality { Discrete = 0, Continuous = 1, ContinuousDynamic = 2, ContinuousSpeculative = 3 }
