/*
 * Turns a quality level into one of four presets and hands its values to the room's physics
 * setters. SetToDefaultQuality takes the level from the device's configuration and goes through
 * SetToQuality, which logs an error and changes nothing unless the level passes its checks; then
 * Apply runs. The chosen level is not stored: GetCurrentQualityLevel finds it again by the time
 * step, so each preset needs a rate of its own.
 */
namespace Brelun.Physics;

public sealed partial class PhysicsManager
{
    /// <summary>The presets: low, medium, high and mega.</summary>
    private static readonly PhysicsQualitySettings[] s_qualitySettings =
    [
        new(physicsFramerate: 40, sleepThreshold: 0.005f, contactOffset: 0.001f, solverIterations: 4, velocityIterations: 2, bounceThreshold: 0.4f),
        new(physicsFramerate: 50, sleepThreshold: 0.005f, contactOffset: 0.001f, solverIterations: 6, velocityIterations: 4, bounceThreshold: 0.4f),
        new(physicsFramerate: 100, sleepThreshold: 0.003f, contactOffset: 0.001f, solverIterations: 10, velocityIterations: 6, bounceThreshold: 0.15f),
        new(physicsFramerate: 200, sleepThreshold: 0.001f, contactOffset: 0.001f, solverIterations: 20, velocityIterations: 10, bounceThreshold: 0.15f),
    ];

    /// <summary>One preset. The rate is in steps a second.</summary>
    public sealed record PhysicsQualitySettings(float physicsFramerate, float sleepThreshold, float contactOffset,
        int solverIterations, int velocityIterations, float bounceThreshold);

    public void SetToDefaultQuality() => SetToQuality(DeviceManager.Instance.GetDeviceConfiguration().defaultPhysicsQuality);

    public void SetToQuality(int qualityLevel)
    {
        // Without a view there is no master to ask for, and the change goes ahead.
        if (m_myView.OrNull() is { } view && !view.IsMasterOfView())
        {
            Log.Error("can't change physics settings if you are not the room master");
            return;
        }
        if (qualityLevel < 0)
        {
            Log.Error("negative quality level?");
            return;
        }
        // Four presets make 0 to 3 valid; 4 stops here instead of overrunning the array.
        if (qualityLevel >= s_qualitySettings.Length)
        {
            Log.Error($"Unknown physics quality level! {qualityLevel}");
            return;
        }
        Apply(s_qualitySettings[qualityLevel]);
    }

    /// <summary>The preset with the present step rate, or -1.</summary>
    public int GetCurrentQualityLevel() =>
        Array.FindIndex(s_qualitySettings, preset => Scalar.Approximately(1 / preset.physicsFramerate, GetTimestep()));

    private void Apply(PhysicsQualitySettings preset)
    {
        // The setter takes seconds a step, not a rate: 50 steps a second become 0.02.
        SetPhysicsTimeStep(1 / preset.physicsFramerate);
        SetSleepThreshold(preset.sleepThreshold);
        SetContactOffset(preset.contactOffset);
        SetSolverIterations(preset.solverIterations);
        SetVelocityIterations(preset.velocityIterations);
        SetBounceThreshold(preset.bounceThreshold);
        // Comes last, when the whole preset has been handed over, and only while the settings are
        // not shared.
        if (!m_shared.AreShared)
            ApplySettings();
    }
}
