namespace Brelun.Physics;

public sealed partial class PhysicsManager
{
    /// <summary>Far more than anybody chooses. What is much heavier goes through the table, and all toys are gone.</summary>
    private const float k_mostGravity = 20;

    /// <summary>Times normal: the weakest and the strongest gravity that users can choose for the room.</summary>
    internal const float k_weakestToChoose = 0, k_strongestToChoose = 2;

    private const string k_bounceThresholdKey = "BT";
    private const string k_timeStepKey = "TS";
    private const string k_contactOffsetKey = "CO";

    private readonly SharedValues m_shared;
    private readonly SharedValue<float> m_bounceThreshold;
    private readonly SharedValue<float> m_timeStep;
    private readonly SharedValue<float> m_sleepThreshold;
    private readonly SharedValue<float> m_contactOffset;
    private readonly SharedValue<int> m_solverIterations;
    private readonly SharedValue<int> m_velocityIterations;

    /// <summary>Direction of the room's gravity. Its length counts too.</summary>
    private readonly SharedValue<Vector3> m_gravityDirection;

    private readonly SharedValue<float> m_gravityIntensity;
    private readonly SharedValue<float> m_fullGravityMagnitude;

    /// <summary>Declares the shared settings. A step or a number of rounds of nothing would hang the physics of every peer, so they aren't taken.</summary>
    public PhysicsManager()
    {
        m_shared = new SharedValues(this);
        m_bounceThreshold = m_shared.Add(k_bounceThresholdKey, 0.15f, ApplySettings);
        m_timeStep = m_shared.Add(k_timeStepKey, 0.02f, ApplySettings, allows: seconds => seconds > 0);
        m_sleepThreshold = m_shared.Add("ST", 0.005f, ApplySettings, allows: threshold => threshold > 0);
        m_contactOffset = m_shared.Add(k_contactOffsetKey, 0.001f, ApplySettings, allows: metres => metres > 0);
        m_solverIterations = m_shared.Add("SI", 6, ApplySettings, allows: rounds => rounds > 0);
        m_velocityIterations = m_shared.Add("VI", 4, ApplySettings, allows: rounds => rounds > 0);
        m_gravityDirection = m_shared.Add("GD", -Vector3.UnitY, ApplySettings, allows: direction => direction.Length() <= 2);
        m_gravityIntensity = m_shared.Add("GI", 1f, ApplySettings, allows: times => MathF.Abs(times) <= k_mostGravity);
        m_fullGravityMagnitude = m_shared.Add("FGM", 9.8f, ApplySettings, allows: metres => MathF.Abs(metres) <= k_mostGravity);
    }

    // These take effect with the end of the frame, on every peer.
    public void SetPhysicsTimeStep(float seconds) => m_timeStep.Set(seconds);
    public void SetSleepThreshold(float threshold) => m_sleepThreshold.Set(threshold);
    public void SetContactOffset(float offset) => m_contactOffset.Set(offset);
    public void SetSolverIterations(int iterations) => m_solverIterations.Set(iterations);
    public void SetVelocityIterations(int iterations) => m_velocityIterations.Set(iterations);
    public void SetBounceThreshold(float speed) => m_bounceThreshold.Set(speed);
    public void SetGravityDirection(Vector3 direction) => m_gravityDirection.Set(direction);
    public void SetGravityMagnitude(float intensity) => m_gravityIntensity.Set(intensity);
    [Agreed]
    public void SetMaxGravityMag(float magnitude) => m_fullGravityMagnitude.Set(magnitude);

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PHYSICS_MANAGER_COMPONENT;
    public int GetDataModelVersion() => 2;

    public void OnPropertiesChanged(PropertyTable changed) => m_shared.Take(changed);

    /// <summary>Brings a saved table up to date. Format 0 has no contact offset, and format 1 one bounce threshold for all step rates.</summary>
    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var table = new PropertyTable(oldProperties);
        if (oldVersion < 1)
            table[k_contactOffsetKey] = 0.001f;
        if (oldVersion >= 2)
            return table;
        if (table.GetValueOrDefault(k_timeStepKey) is not float timeStep)
            return null;
        // Steps of a hundredth of a second are no multiple of a float: let the hair not decide.
        table[k_bounceThresholdKey] = timeStep > 0 && 1 / timeStep < 99.99f ? 0.4f : 0.15f;
        return table;
    }

    private void ApplySettings()
    {
        World.Clock.StepTime = m_timeStep.Value;
        Space.SleepThreshold = m_sleepThreshold.Value;
        Space.ContactOffset = m_contactOffset.Value;
        Space.SolverIterations = m_solverIterations.Value;
        Space.VelocityIterations = m_velocityIterations.Value;
        // Where things fall slowly, they bounce down to lower speeds.
        Space.BounceThreshold = m_bounceThreshold.Value * m_gravityIntensity.Value;
        Space.Gravity = m_gravityDirection.Value * (m_gravityIntensity.Value * m_fullGravityMagnitude.Value);
        foreach (PhysicsComponent thing in World.FindAll<PhysicsComponent>())
            thing.NoteGravityChanged();
        m_onSettingsChangedEvents.Run();
    }
}
