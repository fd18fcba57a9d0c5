/*
 * Answers what the user's options amount to, by joining the stored values with two overrides held
 * in memory. Setters store first and notify afterwards, so a listener that calls a getter sees the
 * new state. Snapping, physics hands and the grab toggle all depend on play mode, which is why
 * both ways of changing it end in InvokePlaymodeCallbacks. Depending on the option, a change runs
 * a listener list, is broadcast through the World, does both, or is told to nobody.
 */
namespace Brelun.Core;

/// <summary>
/// The user's options. Setting one stores it at once. Edit services lay overrides over some of them that are never
/// stored; the getters answer what holds in the end.
/// </summary>
public sealed partial class GameSettings : Singleton<GameSettings>
{
    /// <summary>How far loaded images are scaled down.</summary>
    public enum TextureQuality { FULL, HALF, QUARTER }

    private readonly ListenerList m_playmodeChangedCallbacks = new();
    private readonly ListenerList m_physicsHandsChangedCallbacks = new();
    private readonly ListenerList m_quickModeChangedCallbacks = new();
    private readonly ListenerList m_preferencesResetCallbacks = new();
    private TooltipManager? m_tooltipManager;
    /// <summary>
    /// A flag and not a count of requests: the latest call to SetEnablePlaymodeOverride decides,
    /// whoever made earlier ones.
    /// </summary>
    private bool m_playmodeOverride;
    private bool m_disablePhysicsHandOverride;

    public DeviceConfiguration.ApplicationMode GetApplicationMode() => (DeviceConfiguration.ApplicationMode)m_applicationMode.Value;
    internal bool IsAtTable => GetApplicationMode() == DeviceConfiguration.ApplicationMode.TABLE;
    /// <summary>
    /// The store holds the enum's number, so FULL is 0, HALF 1 and QUARTER 2. Reordering the
    /// members would change what saved choices mean.
    /// </summary>
    public TextureQuality GetTextureQuality() => (TextureQuality)m_textureQuality.Value;
    public bool GetHandTrackingEnabled() => m_handTracking.IsOn;
    public bool GetAssistantVisible() => m_assistantVisible.IsOn;
    public bool GetVoxelBrushSnapMode() => m_voxelBrushSnap.IsOn;
    public bool GetEnableDebugImageCamera() => m_debugImageCamera.IsOn;
    [Agreed]
    public bool GetPreferenceMapAtStart() => m_prefMapAtStart.IsOn;
    public bool GetPreferenceTutorialAtStart() => m_prefTutorialAtStart.IsOn;
    public bool GetPreferenceAcceptedYoutube() => m_prefYoutubeAccepted.IsOn;
    public bool GetPreferenceQuickModeSwitch() => m_prefQuickModeSwitch.IsOn;

    /// <summary>Objects are used, not edited.</summary>
    public bool GetPlayModeEnabled() => m_playMode.IsOn || m_playmodeOverride;

    /// <summary>The user has chosen play mode, and doesn't only play because a service needs it.</summary>
    internal bool HasChosenPlayMode => m_playMode.IsOn;

    /// <summary>
    /// Play mode only masks snapping. The stored choice stays, so snapping that was on is back as
    /// soon as play mode ends.
    /// </summary>
    public bool GetSnappingEnabled() => m_snappingEnabled.IsOn && !GetPlayModeEnabled();

    /// <summary>
    /// Physics hands need play mode, the user's consent and no override. With the option stored as
    /// 1, they are still off while editing, and come on when play mode starts.
    /// </summary>
    public bool GetUsePhysicsHands() => GetPlayModeEnabled() && m_physicsHands.IsOn && !m_disablePhysicsHandOverride;

    /// <summary>Whether select grabs until it is pressed again.</summary>
    public bool GetSelectGrabToggleEnabled() =>
        m_grabToggle.IsOn && (Device.allowGrabToggleInPlayMode || !GetPlayModeEnabled()) || Device.grabToggleIsForced;

    /// <summary>
    /// The setters from here to SetPreferenceAcceptedYoutube notify nobody; a reader sees the new
    /// value only when it asks again.
    /// </summary>
    public void SetSnappingEnabled(bool isEnabled) => m_snappingEnabled.Set(isEnabled);
    public void SetHandTrackingEnabled(bool isEnabled) => m_handTracking.Set(isEnabled);
    public void SetVoxelBrushSnapMode(bool isOn) => m_voxelBrushSnap.Set(isOn);
    public void SetEnableDebugImageCamera(bool isEnabled) => m_debugImageCamera.Set(isEnabled);
    public void SetTextureQuality(TextureQuality texQuality) => m_textureQuality.Set((int)texQuality);
    public void SetPreferenceMapAtStart(bool doMap) => m_prefMapAtStart.Set(doMap);
    public void SetPreferenceTutorialAtStart(bool doShow) => m_prefTutorialAtStart.Set(doShow);
    public void SetPreferenceAcceptedYoutube(bool didAccept) => m_prefYoutubeAccepted.Set(didAccept);

    public void SetEnablePlayMode(bool isEnabled)
    {
        m_playMode.Set(isEnabled);
        InvokePlaymodeCallbacks();
    }

    public void SetEnableSelectGrabToggle(bool isEnabled)
    {
        m_grabToggle.Set(isEnabled);
        TellOfChange();
    }

    public void SetAssistantVisible(bool isVisible)
    {
        m_assistantVisible.Set(isVisible);
        TellOfChange();
    }

    [Agreed]
    public void SetUsePhysicsHands(bool hasPhysics)
    {
        m_physicsHands.Set(hasPhysics);
        m_physicsHandsChangedCallbacks.Run();
    }

    public void SetPreferenceQuickModeSwitch(bool isOn)
    {
        m_prefQuickModeSwitch.Set(isOn);
        m_quickModeChangedCallbacks.Run();
    }

    /// <summary>Keeps play mode on whatever the user chose, as long as a service needs it.</summary>
    public void SetEnablePlaymodeOverride(bool isOverridenToPlaymode)
    {
        // Not stored, so the next session starts from the user's own choice. Listeners run even
        // when the result is the same, as when the user is already in play mode, so they can't
        // take a call as proof of a switch.
        m_playmodeOverride = isOverridenToPlaymode;
        InvokePlaymodeCallbacks();
    }

    /// <summary>Keeps physics hands off whatever the user chose, as long as a service needs it.</summary>
    public void SetDisablePhysicsHandOverride(bool disablePhysicsHands)
    {
        m_disablePhysicsHandOverride = disablePhysicsHands;
        m_physicsHandsChangedCallbacks.Run();
    }

    /// <summary>
    /// Goes straight to the store, past the cache of the options. Writing the key of an option that
    /// has already been read would not change what its getter answers in this session.
    /// </summary>
    public string GetCustomPreference(string key, string defaultValue) => World.Data.Preferences.Get(key, defaultValue);
    public void SetCustomPreference(string key, string value) => World.Data.Preferences.Set(key, value);

    /// <summary>
    /// Made at the first request and then kept, so everybody shares one manager.
    /// </summary>
    public TooltipManager GetTooltipManager() => m_tooltipManager ??= new TooltipManager(Device.tooltipDatabase, World.Data.Preferences);
    public Tooltip? GetTooltip(TooltipID id) => GetTooltipManager().GetTooltip(id);

    public void AddOnPlaymodeChangedListener(Action listener) => m_playmodeChangedCallbacks.Add(listener);
    public void AddOnPhysicsHandsChangedListener(Action listener) => m_physicsHandsChangedCallbacks.Add(listener);
    public void RemoveOnPhysicsHandsChangedListener(Action listener) => m_physicsHandsChangedCallbacks.Remove(listener);
    public void AddOnQuickModeSwitchChangedListener(Action listener) => m_quickModeChangedCallbacks.Add(listener);
    public void RemoveOnQuickModeSwitchChangedListener(Action listener) => m_quickModeChangedCallbacks.Remove(listener);
    public void AddOnPreferencesResetListener(Action listener) => m_preferencesResetCallbacks.Add(listener);

    public void RemoveOnPlaymodeChangedListener(Action listener)
    {
        // Only this removal reports a listener that wasn't found; those for physics hands and
        // quick mode ignore the result.
        if (!m_playmodeChangedCallbacks.Remove(listener))
            Log.Warning("Couldn't remove playmode listener");
    }

    /// <summary>Offers everything anew that is offered at the first start. The options stay.</summary>
    public void ResetPreferences()
    {
        // The values repeat the standards set in the constructor, and must be changed along with
        // them. Going through the setters also tells quick mode listeners and broadcasts the
        // assistant's change.
        SetPreferenceMapAtStart(true);
        SetPreferenceTutorialAtStart(true);
        SetPreferenceAcceptedYoutube(false);
        SetPreferenceQuickModeSwitch(false);
        SetAssistantVisible(true);
        GetTooltipManager().ResetTooltips();
        // Comes last, so that listeners find the preferences and the tooltips already reset.
        m_preferencesResetCallbacks.Run();
    }

    private DeviceConfiguration Device => DeviceManager.Instance.GetDeviceConfiguration();

    /// <summary>
    /// Physics hands listeners are told too, because GetUsePhysicsHands depends on play mode: with
    /// the option on and no override, entering play mode turns the hands on without
    /// SetUsePhysicsHands being called. The broadcast reaches those who read snapping or the grab
    /// toggle, which have no listener list here.
    /// </summary>
    private void InvokePlaymodeCallbacks()
    {
        m_playmodeChangedCallbacks.Run();
        TellOfChange();
        m_physicsHandsChangedCallbacks.Run();
    }

    /// <summary>
    /// The message is named by a string, so renaming it on one side only would not be caught by the
    /// compiler.
    /// </summary>
    private void TellOfChange() => World.NotifyAll("OnGameSettingsChanged");
}
