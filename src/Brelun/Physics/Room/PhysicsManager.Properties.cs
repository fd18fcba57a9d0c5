namespace Brelun.Physics;

public sealed partial class PhysicsManager
{
    private const string k_bounceThresholdKey = "BT";
    private const string k_timeStepKey = "TS";
    private const string k_sleepThresholdKey = "ST";
    private const string k_contactOffsetKey = "CO";
    private const string k_solverIterationsKey = "SI";
    private const string k_velocityIterationsKey = "VI";
    private const string k_gravityDirectionKey = "GD";
    private const string k_gravityIntensityKey = "GI";
    private const string k_fullGravityMagnitudeKey = "FGM";

    // These take effect on every peer, this one too, when they come back.
    public void SetPhysicsTimeStep(float seconds) => Write(k_timeStepKey, seconds);
    public void SetSleepThreshold(float threshold) => Write(k_sleepThresholdKey, threshold);
    public void SetContactOffset(float offset) => Write(k_contactOffsetKey, offset);
    public void SetSolverIterations(int iterations) => Write(k_solverIterationsKey, iterations);
    public void SetVelocityIterations(int iterations) => Write(k_velocityIterationsKey, iterations);
    public void SetBounceThreshold(float speed) => Write(k_bounceThresholdKey, speed);
    public void SetGravityDirection(Vector3 direction) => Write(k_gravityDirectionKey, direction);
    public void SetGravityMagnitude(float intensity) => Write(k_gravityIntensityKey, intensity);
    public void SetMaxGravityMag(float magnitude) => Write(k_fullGravityMagnitudeKey, magnitude);

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.PHYSICS_MANAGER_COMPONENT;
    public int GetDataModelVersion() => 2;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;

    public void OnPropertiesChanged(PropertyTable changed)
    {
        changed.Take(k_bounceThresholdKey, ref m_currentBounceThreshold);
        changed.Take(k_gravityDirectionKey, ref m_gravityDirection);
        changed.Take(k_gravityIntensityKey, ref m_currentGravityIntensity);
        changed.Take(k_fullGravityMagnitudeKey, ref m_fullGravityMagnitude);
        TakePositive(changed, k_timeStepKey, (float seconds) => World.Clock.StepTime = seconds);
        TakePositive(changed, k_sleepThresholdKey, (float threshold) => Space.SleepThreshold = threshold);
        TakePositive(changed, k_contactOffsetKey, (float offset) => Space.ContactOffset = offset);
        TakePositive(changed, k_solverIterationsKey, (int iterations) => Space.SolverIterations = iterations);
        TakePositive(changed, k_velocityIterationsKey, (int iterations) => Space.VelocityIterations = iterations);
        // Where things fall slowly, they bounce down to lower speeds.
        Space.BounceThreshold = m_currentBounceThreshold * m_currentGravityIntensity;
        CalculateGravity();
        m_onSettingsChangedEvents.Run();
    }

    /// <summary>Old rooms had no contact offset of their own and one bounce threshold for all step rates.</summary>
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

    private void WriteFirstSet() => m_myProperties.SetProperties(this, new PropertyTable
    {
        [k_bounceThresholdKey] = m_currentBounceThreshold,
        [k_timeStepKey] = GetTimestep(),
        [k_sleepThresholdKey] = Space.SleepThreshold,
        [k_contactOffsetKey] = Space.ContactOffset,
        [k_solverIterationsKey] = Space.SolverIterations,
        [k_velocityIterationsKey] = Space.VelocityIterations,
        [k_gravityDirectionKey] = m_gravityDirection,
        [k_gravityIntensityKey] = m_currentGravityIntensity,
        [k_fullGravityMagnitudeKey] = m_fullGravityMagnitude,
    });

    private void Write(string key, object value) => m_myProperties.UpdateProperty(this, key, value);

    /// <summary>A step or a number of rounds of nothing would hang the physics of every peer.</summary>
    private static void TakePositive<T>(PropertyTable changed, string key, Action<T> apply) where T : struct, INumber<T>
    {
        T value = T.Zero;
        if (!changed.Take(key, ref value))
            return;
        if (value > T.Zero)
            apply(value);
        else
            Log.Warning($"Refused {value} for {key} of the room's physics");
    }
}
