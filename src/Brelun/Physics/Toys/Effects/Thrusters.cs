namespace Brelun.Physics;

/// <summary>All flames that carry a toy, with their sound.</summary>
internal sealed class Thrusters(ThrusterVFX[] flames, Transform place)
{
    private readonly AudioSource? m_sound = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(place, ToySounds.Thruster, loop: true, dopplerLevel: 1);

    internal void Switch(bool areOn)
    {
        if (areOn)
        {
            // It may fall asleep in the air before anybody pushes it.
            Push(0);
            m_sound.OrNull()?.Play();
            return;
        }
        foreach (ThrusterVFX flame in flames)
            flame.Stop();
        m_sound.OrNull()?.Stop();
    }

    /// <param name="thrust">-1 to 1.</param>
    internal void Push(float thrust)
    {
        foreach (ThrusterVFX flame in flames)
            flame.SetThrust(thrust);
        if (m_sound.OrNull() is { } sound)
            sound.Volume = MathF.Abs(thrust) * 0.6f + 0.26f;
    }
}
