/*
 * Turns the engine's state, throttle and speed into sound, jet particles and a spinning propeller,
 * anew in each frame. It also has a say in the flight: OnFrame takes the engine from Starting to
 * Running, and only a running one gives thrust. MakeSounds must have run before, from OnCreated;
 * sounds and models that are missing are passed over.
 */
namespace Brelun.Physics;

/// <summary>What is seen and heard of an engine.</summary>
public sealed partial class Engine
{
    /// <summary>Spins about its z axis.</summary>
    [Authored(optional: true)] public SceneObject? AnimatedPropellerPivot;

    /// <summary>Blades, and the disc in their place when they spin too fast to be seen.</summary>
    [Authored(optional: true)] public SceneObject? SlowPropeller, FastPropeller;

    [Authored(optional: true)] public float RPMToUseFastProp = 900;

    [Authored(optional: true)] public ParticleThrustJetController? m_jetParticles;

    [Authored(optional: true)] public AudioClip? EngineStartClip, EngineRunClip;

    [Authored(optional: true)] public float PitchAtIdleRPM = 0.5f, PitchAtMaxRPM = 1;

    /// <summary>What a knot of speed adds to the pitch, as revolutions.</summary>
    [Authored(optional: true)] public float RPMToAddPerKTOfSpeed = 40;

    [Authored(optional: true)] public float EngineRunVolume = 0.6f;

    private AudioSource? m_engineStart, m_engineRun;

    private void MakeSounds()
    {
        // Without a device both sources stay null, and a starting engine is Running at its next
        // frame.
        if (DeviceManager.Instance.OrNull() is not { } device)
            return;
        if (EngineStartClip is not null)
        {
            m_engineStart = device.BuildAudioSourceFor(Transform, EngineStartClip, loop: false, dopplerLevel: 5);
            // All start at once.
            m_engineStart.Volume = 1f / EngineCount;
        }
        if (EngineRunClip is not null)
            m_engineRun = device.BuildAudioSourceFor(Transform, EngineRunClip, loop: true, dopplerLevel: 5);
    }

    protected override void OnFrame()
    {
        if (CurrentEngineState == EngineState.Starting && m_engineStart.OrNull() is not { IsPlaying: true })
            CurrentEngineState = EngineState.Running;
        // StopEngine only sets the state, so a starting sound that still plays is ended here.
        if (!IsRunning && m_engineStart.OrNull() is { IsPlaying: true } starting)
            starting.Stop();
        // With an afterburner the jet keeps room for it: a throttle of 0.9 shows 0.405, and above
        // 0.95 it jumps to 1.
        m_jetParticles.OrNull()?.SetThrust(!IsRunning ? 0 : BurnsAfter ? 1 : m_afterburner > 0 ? m_throttle * 0.45f : m_throttle);
        Sound();
        if (SlowPropeller.IsAlive() && FastPropeller.IsAlive())
        {
            bool isFast = CurrentRPM > RPMToUseFastProp;
            if (FastPropeller.IsActive != isFast)
            {
                SlowPropeller.SetActive(!isFast);
                FastPropeller.SetActive(isFast);
            }
        }
        // Revolutions a minute times 360 / 60 are degrees a second, hence the 6: 2800 for 0.01
        // seconds turn it by 168 degrees.
        if (AnimatedPropellerPivot.IsAlive() && IsRunning)
            AnimatedPropellerPivot.Transform.LocalRotation *= Rotation.AngleAxis(World.Clock.FrameDelta * CurrentRPM * 6, Vector3.UnitZ);
    }

    private void Sound()
    {
        if (m_engineRun.OrNull() is not { } sound)
            return;
        if (IsRunning != sound.IsPlaying)
        {
            if (IsRunning)
                sound.Play();
            else
                sound.Stop();
        }
        float knots = Aircraft.Airspeed.Length() * Conversions.MetersPerSecondToKnots;
        // A share between idle and full power, so MaxRPM must differ from IdleRPM. By the
        // defaults, 10 knots at idle add 400 of 2400, and the pitch is about 0.58; speed at full
        // power takes it above PitchAtMaxRPM.
        float revolutions = (CurrentRPM + knots * RPMToAddPerKTOfSpeed - IdleRPM) / (MaxRPM - IdleRPM);
        sound.Pitch = PitchAtIdleRPM + (PitchAtMaxRPM - PitchAtIdleRPM) * revolutions;
        sound.Volume = EngineRunVolume;
    }
}
