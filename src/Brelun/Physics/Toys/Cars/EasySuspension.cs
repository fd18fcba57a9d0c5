namespace Brelun.Physics;

/// <summary>
/// Gives the wheels below it springs that suit what they carry: a car swings alike at any size and weight.
/// </summary>
public sealed class EasySuspension : Component
{
    /// <summary>By what part a spring may be wrong, and its length, before a wheel gets another one: a change would wake the car.</summary>
    private const float k_tolerance = 0.02f;

    private const float k_normalGravity = 9.81f;

    /// <summary>Radians a second.</summary>
    [Authored(optional: true)] public float naturalFrequency = 10;

    /// <summary>How much springs are damped: at 1 the car comes to rest without swinging.</summary>
    [Authored(optional: true)] public float dampingRatio = 0.8f;

    /// <summary>Metres below the centre of mass at which the tyres push.</summary>
    [Authored(optional: true)] public float forceShift = 0.03f;

    /// <summary>Wheels then hang as far down as the car's weight needs.</summary>
    [Authored(optional: true)] public bool setSuspensionDistance = true;

    private RigidBody m_rigidbody = null!;
    private PhysicsComponent m_gravity = null!;
    private WheelCollider[] m_wheels = [];

    protected override void OnStart()
    {
        m_rigidbody = SceneObject.GetAbove<RigidBody>()!;
        m_gravity = SceneObject.GetAbove<PhysicsComponent>()!;
        m_wheels = [.. SceneObject.GetAllBelow<WheelCollider>()];
        m_rigidbody.WheelLoadsChanged += () => IsIdle = false;
        m_gravity.GravityChanged += () => IsIdle = false;
    }

    protected override void OnFrame()
    {
        if (m_rigidbody.IsSleeping)
            return;
        bool areRight = true;
        foreach (WheelCollider wheel in m_wheels)
            areRight &= Suits(wheel);
        IsIdle = areRight;
    }

    /// <summary>Whether a wheel's spring is right for what it carries. Else it gets another one, which the next frame looks at again.</summary>
    private bool Suits(WheelCollider wheel)
    {
        float mass = wheel.SprungMass, stiffness = naturalFrequency * naturalFrequency * mass;
        if (mass <= 0)
            return false;
        // Wheels measure in their own scale, as what they carry is drawn.
        float scale = wheel.Transform.WorldScale.Y, distance = wheel.SuspensionDistance;
        // In little gravity wheels would hang so short that they never reach the ground again.
        float weight = mass * MathF.Max(m_gravity.GetGravity().Length(), k_normalGravity * m_gravity.GetGravityIntensity());
        if (setSuspensionDistance && wheel.TargetPosition > 0 && weight > 0)
            distance = weight / (wheel.TargetPosition * stiffness) / scale;
        if (IsNearly(wheel.Spring, stiffness) && IsNearly(wheel.SuspensionDistance, distance))
            return true;
        (wheel.Spring, wheel.Damper, wheel.SuspensionDistance) = (stiffness, 2 * dampingRatio * MathF.Sqrt(stiffness * mass), distance);

        // The body is drawn a little behind its true place, and so are its wheels.
        Transform body = m_rigidbody.Transform;
        Vector3 centre = body.Position + body.Rotation.Rotate(m_rigidbody.CenterOfMass);
        float height = Vector3.Dot(centre - wheel.Transform.Position, body.Up) / scale;
        wheel.ForceApplicationPointDistance = height + wheel.Radius - forceShift;
        return false;
    }

    private static bool IsNearly(float value, float wanted) => MathF.Abs(value - wanted) <= k_tolerance * wanted;
}
