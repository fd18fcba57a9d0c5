namespace Brelun.Physics;

/// <summary>The wind that a moving body hears: louder and higher with its speed.</summary>
public sealed class WindAudio : Component
{
    [Authored(optional: true)] public AudioClip? WindClip = ToySounds.Wind;

    /// <summary>Metres a second at which the wind is loudest.</summary>
    [Authored(optional: true)] public float VelocityForMaxVolume = 100;

    [Authored(optional: true)] public float MaxVolume = 0.5f, MinPitch = 0.5f, MaxPitch = 1.5f;

    /// <summary>Metres a second below which a body hears no wind.</summary>
    private const float k_still = 0.01f;

    private AudioSource? m_wind;
    private RigidBody? m_body;

    protected override void OnStart()
    {
        m_body = Get<RigidBody>();
        if (WindClip is null || DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, WindClip, loop: true, dopplerLevel: 5) is not { } source)
            return;
        m_wind = source;
        source.SceneObject.Name = "windAudio";
        source.Volume = 0;
        source.Play();
        if (m_body.IsAlive())
            m_body.Stirred += () => IsIdle = false;
    }

    protected override void OnFrame()
    {
        if (m_wind.OrNull() is not { } source || m_body.OrNull() is not { } body)
            return;
        float speed = body.Velocity.Length(), share = speed / VelocityForMaxVolume;
        IsIdle = speed < k_still;
        source.Volume = IsIdle ? 0 : Scalar.Clamp01(share * MaxVolume);
        source.Pitch = Scalar.Lerp(MinPitch, MaxPitch, share);
    }
}
