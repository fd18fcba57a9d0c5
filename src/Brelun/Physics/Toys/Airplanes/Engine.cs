namespace Brelun.Physics;

/// <summary>A propeller that pulls along its z axis.</summary>
public sealed class Engine : Component
{
    private const float k_soundPitchAtIdle = 0.5f;

    /// <summary>Spins with the engine.</summary>
    [Authored] public SceneObject AnimatedPropellerPivot = null!;

    [Authored(optional: true)] public float IdleRPM = 400, MaxRPM = 2800;

    /// <summary>Newtons, at scale 1.</summary>
    [Authored(optional: true)] public float ForceAtMaxRPM = 0.25f;

    private Aircraft m_aircraft = null!;
    private AudioSource? m_engineRun;
    private float m_throttle;

    public bool IsRunning { get; private set; }
    public float CurrentRPM => IsRunning ? Scalar.Lerp(IdleRPM, MaxRPM, m_throttle) : 0;

    protected override void OnCreated()
    {
        m_aircraft = SceneObject.GetAbove<Aircraft>()!;
        m_engineRun = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, ToySounds.Propeller, loop: true, dopplerLevel: 5);
    }

    public void StartEngine()
    {
        if (IsRunning)
            return;
        IsRunning = true;
        m_engineRun.OrNull()?.Play();
    }

    public void StopEngine()
    {
        IsRunning = false;
        m_engineRun.OrNull()?.Stop();
    }

    /// <param name="throttle">-1 to 1, as the stick stands: in the middle it gives half its power.</param>
    public void SetThrottle(float throttle) => m_throttle = Math.Clamp((throttle + 1) / 2, 0, 1);

    protected override void OnFrame()
    {
        if (!IsRunning)
            return;
        AnimatedPropellerPivot.Transform.LocalRotation *= Rotation.AngleAxis(World.Clock.FrameDelta * CurrentRPM * 6, Vector3.UnitZ);
        if (m_engineRun.OrNull() is { } sound)
            sound.Pitch = Scalar.Lerp(k_soundPitchAtIdle, 1, m_throttle);
    }

    protected override void OnPhysicsStep()
    {
        RigidBody body = m_aircraft.Body;
        if (IsRunning && !body.IsKinematic)
            body.AddForce(body.Rotation.Rotate(Vector3.UnitZ) * (m_throttle * ForceAtMaxRPM * Transform.WorldScale.X));
    }
}
