/*
 * Plays the click and snap sounds of the interface. MakeSounds builds one source for each when the
 * manager is created, and PlayAt moves that source to wherever the sound is wanted.
 */
namespace Brelun.UI;

public sealed partial class UIManager
{
    [Authored] public AudioClip m_clickClip = UiSounds.s_click;
    [Authored] public AudioClip m_snapClip = UiSounds.s_snap;

    private AudioSource? m_clickAudioSource;
    private AudioSource? m_snapAudioSource;

    public void PlayClick(Vector3 position) => PlayAt(m_clickAudioSource, position);

    public void PlaySnapSound(Vector3 position) => PlayAt(m_snapAudioSource, position);

    private void MakeSounds()
    {
        m_clickAudioSource = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, m_clickClip, false, 0);
        m_snapAudioSource = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, m_snapClip, false, 0);
    }

    private static void PlayAt(AudioSource? source, Vector3 position)
    {
        if (!source.IsAlive())
            return;
        // With one source per sound, a quick second click cuts off the first.
        source.Stop();
        source.Transform.Position = position;
        source.Play();
    }
}
