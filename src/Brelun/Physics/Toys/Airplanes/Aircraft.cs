namespace Brelun.Physics;

/// <summary>The air around an airplane toy, and what all its parts share.</summary>
public sealed class Aircraft : Component, I_InteractibleExtension
{
    private const float k_density = 1.05f;
    private const float k_speedOfSound = 343;

    public enum AircraftChannel
    {
        NONE = 0, THROTTLE = 1, RUDDER = 2, AILERON = 3, ELEVATOR = 4, AUX1 = 5, AUX2 = 6, AUX3 = 7, AUX4 = 8, AILERON_L = 9, AILERON_R = 10, GEAR = 11,
    }

    private const int k_airSteps = 10;

    private float m_scale = 1;
    private Wing[] m_wings = [];

    public RigidBody Body { get; private set; } = null!;

    /// <summary>Thinner for large toys, so that all sizes fly alike.</summary>
    public float m_airDensity { get; private set; } = k_density;

    /// <summary>Metres a second.</summary>
    public float m_terminalSpeed { get; private set; } = SpeedLimitAt(1);

    protected override void OnCreated()
    {
        Body = Get<RigidBody>()!;
        m_wings = [.. SceneObject.GetAllBelow<Wing>()];
        Get<Interactible>()!.RegisterExtension(this);
    }

    protected override void OnPhysicsStep()
    {
        if (Body.IsKinematic || Body.IsSleeping || IsParked)
            return;
        var motion = new AirMotion(Body);
        for (int i = 0; i < k_airSteps; i++)
        {
            foreach (Wing wing in m_wings)
                wing.Push(ref motion);
            motion.Advance(World.Clock.Delta / k_airSteps);
        }
        motion.Apply();
    }

    /// <summary>Air that is met so slowly carries nothing, but its pushes would keep the airplane awake for good.</summary>
    private bool IsParked => Body.Velocity.Length() < 0.1f && Body.AngularVelocity.Length() < 0.3f;

    public void ScaleTo(float newScale, float deltaScale)
    {
        (m_scale, m_airDensity, m_terminalSpeed) = (newScale, k_density / (newScale * newScale), SpeedLimitAt(newScale));
    }

    /// <summary>Of the speed of sound, and always below it.</summary>
    public float GetMachNumber(float speed) => MathF.Min(speed / MathF.Sqrt(m_scale) / k_speedOfSound, 0.9f);

    private static float SpeedLimitAt(float scale) => 161.56006f * MathF.Sqrt(scale) - 2.3120103f;
}
