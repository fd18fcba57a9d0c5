/*
 * Runs the life of one shown window at a time. ShowUI releases the old window, then activates and
 * observes the new one, colours the beam by its theme, plays a sound, tells the listener and
 * starts the projector. ReleaseUI undoes this, and also runs when the source is destroyed. Both
 * are virtual, and ShowUI calls the overridden ReleaseUI, so a subclass must set its own state for
 * a new window after the base call.
 */
namespace Brelun.UI;

/// <summary>
/// Base of everything that shows a window: it opens and closes the window, aims a beam at it and plays the sounds that
/// go with it.
/// </summary>
public abstract class UIProjectionSource : Component, I_UIWindowObserver
{
    private const float k_volume = 0.3f;
    private const float k_dopplerLevel = 2;

    [Authored] public HologramProjector m_myProjector = null!;
    [Authored(optional: true)] public AudioClip? m_myContentChangedClip = UiSounds.s_changed;
    [Authored(optional: true)] public AudioClip? m_myShowUIClip = UiSounds.s_open;
    [Authored(optional: true)] public AudioClip? m_myHideUIClip = UiSounds.s_close;

    private SceneObject? m_currentUI;
    private AudioSource? m_myContentChangedSound, m_myShowUISound, m_myHideUISound;
    private I_UIProjectionSourceListener? m_myListener;

    protected SceneObject SoundContainer { get; private set; } = null!;

    /// <summary>
    /// The clips are read only here; subclasses that override this must call it, or there are no
    /// sounds and no SoundContainer.
    /// </summary>
    protected override void OnCreated()
    {
        SoundContainer = World.CreateObject("Sounds", SceneObject);
        m_myContentChangedSound = MakeSound(m_myContentChangedClip);
        m_myShowUISound = MakeSound(m_myShowUIClip);
        m_myHideUISound = MakeSound(m_myHideUIClip);
    }

    protected override void OnDestroyed() => ReleaseUI();

    public SceneObject? GetCurrentUI() => m_currentUI.OrNull();
    public void SetListener(I_UIProjectionSourceListener? listener) => m_myListener = listener;

    /// <summary>Shows a window. Null only takes down the one shown.</summary>
    public virtual void ShowUI(SceneObject? theUI)
    {
        ReleaseUI();
        m_currentUI = theUI.OrNull();
        if (!m_currentUI.IsAlive())
            return;
        if (m_currentUI.Get<I_UIWindow>() is { } window)
        {
            window.OnActivate();
            // Observing begins after OnActivate, so content changes raised during activation play
            // no sound here.
            window.AddWindowObserver(this);
            // ReleaseUI has already restored the default colour, which stays for a window without
            // a theme.
            if (window.GetTheme() is { } theme)
                SetProjectionColor(theme.GetProjectionColor());
        }
        SoundContainer.Transform.Position = m_currentUI.Transform.Position;
        m_myShowUISound.OrNull()?.Play();
        m_myListener.OrNull()?.OnProjectorShowingUI();
        m_myProjector.StartProjecting(m_currentUI, Transform.WorldScale.X);
    }

    public virtual void ReleaseUI()
    {
        // A window destroyed while shown still counts as held: it gets no calls, but the sound and
        // the listener's notice follow.
        if (m_currentUI.IsHeld())
        {
            SceneObject shown = m_currentUI;
            // Cleared before OnDeactivate, so that a call back into ReleaseUI doesn't close the
            // window twice, and a content change raised there doesn't restart the beam.
            m_currentUI = null;
            if (shown.IsAlive() && shown.Get<I_UIWindow>() is { } window)
            {
                window.OnDeactivate();
                window.RemoveWindowObserver(this);
            }
            if (SceneObject.IsActiveInHierarchy)
                m_myHideUISound.OrNull()?.Play();
            m_myListener.OrNull()?.OnProjectorHidingUI();
        }
        ResetProjectionColor();
        m_myProjector.StopProjecting();
    }

    /// <summary>
    /// Starts the projection again to measure the window anew, as its size may have changed with
    /// its content.
    /// </summary>
    public void OnContentChanged()
    {
        m_myContentChangedSound.OrNull()?.Play();
        if (GetCurrentUI() is { } shown)
            m_myProjector.StartProjecting(shown, Transform.WorldScale.X);
    }

    public virtual void OnTitleChanged() { }

    public virtual void SetVisualsEnabled(bool areEnabled) => m_myProjector.SetVisualsEnabled(areEnabled);
    public virtual void SetProjectionColor(Colour colour) => m_myProjector.SetProjectionColor(colour);
    public virtual void ResetProjectionColor() => m_myProjector.ResetProjectionColor();

    private AudioSource? MakeSound(AudioClip? clip)
    {
        // Without a clip or a device manager there is no source, and the callers skip the sound.
        if (clip is null || DeviceManager.Instance.OrNull() is not { } devices)
            return null;
        AudioSource source = devices.BuildAudioSourceFor(SoundContainer.Transform, clip, false, k_dopplerLevel);
        source.Volume = k_volume;
        return source;
    }
}
