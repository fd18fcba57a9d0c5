/*
 * Keeps each option as one integer in the preference store. The constructor only ties options to
 * their keys and to functions that give a standard value; nothing is read until a getter of the
 * class asks. From then on an option answers from its cached number, and setting it changes cache
 * and store together. Switches are held as 0 and 1, enums as their number.
 */
namespace Brelun.Core;

public sealed partial class GameSettings
{
    private readonly Option m_applicationMode;
    private readonly Option m_snappingEnabled;
    private readonly Option m_playMode;
    private readonly Option m_grabToggle;
    private readonly Option m_assistantVisible;
    private readonly Option m_handTracking;
    private readonly Option m_debugImageCamera;
    private readonly Option m_physicsHands;
    private readonly Option m_textureQuality;
    private readonly Option m_prefMapAtStart;
    private readonly Option m_prefTutorialAtStart;
    private readonly Option m_prefYoutubeAccepted;
    private readonly Option m_prefQuickModeSwitch;
    private readonly Option m_voxelBrushSnap;

    /// <summary>
    /// A saved choice is found by its key alone, so a changed key falls back to the standard.
    /// Standards that depend on the device are lambdas, which leaves Device untouched during
    /// construction.
    /// </summary>
    public GameSettings()
    {
        m_applicationMode = new Option(this, "GameOptions_AM", () => (int)Device.defaultApplicationMode);
        m_snappingEnabled = new Option(this, "GameOptions_Snapping", Off);
        m_playMode = new Option(this, "GameOptions_PlayMode", On);
        m_grabToggle = new Option(this, "GameOptions_GrabToggle", () => Device.grabToggleIsDefault ? 1 : 0);
        m_assistantVisible = new Option(this, "GameOptions_AssistantVisible", On);
        m_handTracking = new Option(this, "GameOptions_HT", Off);
        m_debugImageCamera = new Option(this, "GameOptions_DIC", Off);
        m_physicsHands = new Option(this, "GameOptions_PH", On);
        m_textureQuality = new Option(this, "GameOptions_TQ", () => (int)Device.defaultTextureQuality);
        m_prefMapAtStart = new Option(this, "GamePref_MAP", On);
        m_prefTutorialAtStart = new Option(this, "GamePref_TUT", On);
        m_prefYoutubeAccepted = new Option(this, "GamePref_YTT", Off);
        m_prefQuickModeSwitch = new Option(this, "GamePref_QMC", Off);
        m_voxelBrushSnap = new Option(this, "Vox_BrushSnap", Off);

        static int On() => 1;
        static int Off() => 0;
    }

    /// <summary>A number in the preference store, read when first asked for.</summary>
    private sealed class Option(GameSettings owner, string key, Func<int> standard)
    {
        /// <summary>
        /// Null means not read yet, since 0 is a valid value.
        /// </summary>
        private int? m_value;

        /// <summary>
        /// A standard is cached but not stored: without a saved choice, the device's standard is
        /// asked for again in the next session.
        /// </summary>
        internal int Value => m_value ??= Preferences.Has(key) ? Preferences.Get(key, 0) : standard();
        internal bool IsOn => Value != 0;

        internal void Set(bool isOn) => Set(isOn ? 1 : 0);

        internal void Set(int value)
        {
            m_value = value;
            Preferences.Set(key, value);
        }

        /// <summary>
        /// Looked up at each use, so making an option needs no World.
        /// </summary>
        private Platform.Storage.Preferences Preferences => owner.World.Data.Preferences;
    }
}
