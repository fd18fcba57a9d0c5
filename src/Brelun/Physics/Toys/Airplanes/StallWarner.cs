namespace Brelun.Physics;

/// <summary>Hoots when the wing on the same object soon won't carry any more.</summary>
public sealed class StallWarner : AircraftAttachment
{
    /// <summary>Degrees between wing and air from which on it warns.</summary>
    [Authored(optional: true)] public float AngleOfAttackToTrigger = 12;

    private Wing m_attachedWing = null!;
    private AudioSource? m_stallWarner;

    protected override void OnStart()
    {
        m_attachedWing = Get<Wing>()!;
        m_stallWarner = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, ToySounds.StallHorn, loop: true, dopplerLevel: 0);
    }

    protected override void OnFrame()
    {
        if (m_stallWarner.OrNull() is not { } horn)
            return;
        // Who stands, or is carried about, has no need of it.
        bool warns = m_attachedWing.AngleOfAttackAtRoot >= AngleOfAttackToTrigger && Aircraft.Body.Velocity.Length() > 0.01f && !Aircraft.Body.IsKinematic
            && !Aircraft.IsOnWheels && Aircraft.Get<InputSocket>()!.IsConnected();
        if (warns == horn.IsPlaying)
            return;
        if (warns)
            horn.Play();
        else
            horn.Stop();
    }
}
