/*
 * Plays the cursor's short sounds, each from its own audio source. BuildSounds makes the sources
 * when the cursor is created; without a live DeviceManager they stay null and the play methods do
 * nothing.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditCursor
{
    private const float k_maxVolume = 0.3f;
    private const float k_dopplerLevel = 2;

    private AudioSource? m_sculptSound, m_paintSound, m_removeSound, m_beepSound;

    public void PlaySculptSound() => Play(m_sculptSound, k_maxVolume);
    public void PlayRemoveSound() => Play(m_removeSound, k_maxVolume);
    public void PlayBeepSound() => Play(m_beepSound, k_maxVolume);

    /// <param name="intensity">How hard the brush is pressed, 0 to 1.</param>
    public void PlayPaintSound(float intensity) => Play(m_paintSound, (Scalar.Clamp01(intensity) * 0.75f + 0.25f) * k_maxVolume);

    /// <summary>
    /// Sets the volume even while the sound is playing, so a held stroke can get louder or softer
    /// without starting again. Painting ranges from 0.075 at intensity 0 to 0.3 at intensity 1.
    /// </summary>
    private static void Play(AudioSource? sound, float volume)
    {
        if (sound is null)
            return;
        sound.Volume = volume;
        if (!sound.IsPlaying)
            sound.Play();
    }

    private void BuildSounds()
    {
        m_sculptSound = Build(EditSounds.s_sculpt);
        m_paintSound = Build(EditSounds.s_paint);
        m_removeSound = Build(EditSounds.s_remove);
        m_beepSound = Build(EditSounds.s_beep);

        AudioSource? Build(AudioClip clip) => DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, clip, loop: false, k_dopplerLevel);
    }
}
