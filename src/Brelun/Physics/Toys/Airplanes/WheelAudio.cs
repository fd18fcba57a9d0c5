/*
 * Loops a rolling sound whose volume follows the wheel's speed, and stops it while the wheel is in
 * the air or barely turns.
 */
namespace Brelun.Physics;

/// <summary>The rolling of the wheel on the same object.</summary>
public sealed class WheelAudio : AircraftAttachment
{
    [Authored(optional: true)] public float RPMForMaxVolume = 1000, MaxVolume = 0.25f;

    private WheelCollider m_wheel = null!;
    private AudioSource? m_wheelRoll;

    protected override void OnStart()
    {
        m_wheel = Get<WheelCollider>()!;
        m_wheelRoll = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, ToySounds.Rolling, loop: true, dopplerLevel: 0);
    }

    protected override void OnFrame()
    {
        if (m_wheelRoll.OrNull() is not { } sound)
            return;
        // With the defaults, 500 turns a minute either way give 0.125.
        sound.Volume = m_wheel.IsGrounded ? Scalar.Clamp01(MathF.Abs(m_wheel.Rpm) / RPMForMaxVolume * MaxVolume) : 0;
        // Acts only on a change, so a playing loop isn't started anew in each frame.
        if (sound.Volume > 0.01f != sound.IsPlaying)
        {
            if (sound.IsPlaying)
                sound.Stop();
            else
                sound.Play();
        }
    }
}
