/*
 * Describes the topics of the help and keeps, for each, whether the user has seen it or wants it
 * no more. A Tooltip joins a shipped entry with two flags, which it reads from the preferences
 * when it is made and writes back on each mark or reset. Listeners hear only of resets, not of
 * marks.
 */
using Platform.Storage;

namespace Brelun.Core;

/// <summary>
/// The values index the array of TooltipManager, so they run from 0 without gaps and COUNT stays
/// last. The names are part of the preference keys: a renamed topic loses what was stored for it.
/// </summary>
public enum TooltipID
{
    MAIN_PANEL,
    COLLECTION,
    VOXEL_CREATE,
    MODE,
    SCENE,
    EXPORT,
    STARTUP_SCENE_CENTER,
    SCENE_CENTER,
    SKETCHFAB_LOGIN,
    PHYSICS_EDITOR,
    VOXEL_EDITOR_BASICS,
    VOXEL_EDITOR_BRUSHES,
    VOXELIZER,
    TUTORIAL_MOVE,
    TUTORIAL_RESIZE,
    TUTORIAL_REMOVE,
    VOXEL_EDITOR_SCALE,
    COLLIDER,
    COUNT,
}

/// <summary>One topic of the device's help as it is shipped.</summary>
public sealed record TooltipEntry(TooltipID m_tooltipID, string m_tooltipTitle, HowTo? m_tooltipText = null, TooltipVideoInfo? m_videoInfo = null);

/// <summary>Shipped files of a help video: an MP4 and its SubRip text.</summary>
public sealed record TooltipVideoInfo(string clip, string subtitles);

/// <summary>One topic of the help, and whether the user has seen it or wants to see it no more.</summary>
public sealed class Tooltip
{
    private readonly Preferences m_preferences;
    private readonly string m_preferencesKey;
    private readonly TooltipEntry m_entry;
    private readonly ListenerList m_tooltipResetListener = new();

    /// <summary>
    /// Setting a flag directly changes it only in memory; the Mark methods also store it.
    /// </summary>
    public bool m_isSeen;
    public bool m_dontShowAgain;

    internal Tooltip(TooltipEntry entry, Preferences preferences)
    {
        m_entry = entry;
        m_preferences = preferences;
        m_preferencesKey = $"T_{entry.m_tooltipID}";
        // Only a text of exactly two parts is taken. "1:0" means seen but still wanted, while the
        // empty default splits into one part and leaves both flags false.
        if (preferences.Get(m_preferencesKey, "").Split(':') is [var seen, var dontShowAgain])
            (m_isSeen, m_dontShowAgain) = (seen != "0", dontShowAgain != "0");
    }

    public string GetTitle() => m_entry.m_tooltipTitle;
    public TooltipVideoInfo? GetVideoInfo() => m_entry.m_videoInfo;
    public HowTo? GetTooltipText() => m_entry.m_tooltipText;
    public bool HasBeenSeen() => m_isSeen;
    public bool IsMarkedAsDontShowAgain() => m_dontShowAgain;

    public void MarkAsSeen()
    {
        m_isSeen = true;
        PersistToPreferences();
    }

    public void MarkAsDontShowAgain()
    {
        m_dontShowAgain = true;
        PersistToPreferences();
    }

    /// <summary>
    /// The cleared flags are stored before the listeners run, so these find the new state in both
    /// places.
    /// </summary>
    public void Reset()
    {
        m_isSeen = m_dontShowAgain = false;
        PersistToPreferences();
        m_tooltipResetListener.Run();
    }

    public void PersistToPreferences() =>
        m_preferences.Set(m_preferencesKey, $"{(m_isSeen ? 1 : 0)}:{(m_dontShowAgain ? 1 : 0)}");

    public void AddOnResetListener(Action listener) => m_tooltipResetListener.Add(listener);
    public void RemoveOnResetListener(Action listener) => m_tooltipResetListener.Remove(listener);
}
