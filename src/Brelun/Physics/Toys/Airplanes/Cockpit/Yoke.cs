/*
 * Leans the stick by pitch and roll at once, counted from its rotation at the start: half pitch
 * input gives -10 degrees at the default of 20. While Controllable is false the last lean stays.
 */
namespace Brelun.Physics;

/// <summary>The pilot's stick, which leans as the real one does.</summary>
public sealed class Yoke : AircraftAttachment
{
    [Authored(optional: true)] public float MaxPitchDegrees = 20, MaxRollDeflectionDegrees = 25;
    [Authored] public InputController PitchController = null!, RollController = null!;

    private Quaternion m_initialRotation;

    protected override void OnStart() => m_initialRotation = Transform.LocalRotation;

    protected override void OnFrame()
    {
        if (Controllable)
            Transform.LocalRotation = m_initialRotation * Rotation.FromEuler(-PitchController.GetAxisInput() * MaxPitchDegrees, 0,
                -RollController.GetAxisInput() * MaxRollDeflectionDegrees);
    }
}
