/*
 * Holds a filtered copy of the log and shows the part of it that starts at m_index. OnEnabled
 * refills the copy from LogHistory and then listens for more, until OnDisabled. New lines and
 * scrolling only set m_index and m_mustRedraw; OnLateFrame makes the text from them. While
 * m_manualScroll is false, the view follows the newest line.
 */
namespace Brelun.Manipulation;

/// <summary>Shows the newest lines of the log, or older ones, a screen at a time.</summary>
public sealed class DeveloperLogConsole : Component
{
    /// <summary>Lines on the screen.</summary>
    public const int k_maxVisible = 22;

    private const int k_longestLine = 78, k_linesOfTrace = 2;

    private readonly List<LogHistory.Line> m_entries = [];

    /// <summary>The first line shown.</summary>
    private int m_index;

    private bool m_showStackTrace;
    private bool m_manualScroll;
    /// <summary>
    /// Starts true, so that an empty log is drawn too, as "0 of 0".
    /// </summary>
    private bool m_mustRedraw = true;

    [Authored] public UIText3D logText = null!;

    /// <summary>Says which lines of the log are on the screen.</summary>
    [Authored] public UIText3D placeText = null!;

    [Authored] public SceneObject logCanvas = null!;

    /// <summary>Which kinds of lines are shown.</summary>
    [Authored(optional: true)] public bool logs = true, warnings = true, errors = true;

    /// <summary>
    /// With traces an entry takes up to three lines, so 22 / 3 leaves room for 7 entries.
    /// </summary>
    private int Visible => m_showStackTrace ? k_maxVisible / (1 + k_linesOfTrace) : k_maxVisible;
    private int BottomIndex => Math.Max(0, m_entries.Count - Visible);

    /// <summary>Shows below each message what wrote it, or no longer.</summary>
    public void ShowStackTrace(bool isShown)
    {
        m_showStackTrace = isShown;
        // Runs after the switch is set, since that moves the bottom: with 100 entries from 78 to
        // 93.
        ScrollTo(m_manualScroll ? m_index : BottomIndex, m_manualScroll);
    }

    public void ScrollUp() => ScrollTo(m_index - Visible, isManual: true);
    /// <summary>
    /// Reaching the bottom turns following on again: with 100 entries and no traces, 60 + 22 is
    /// past 78, so the view stops at 78 and stays with new lines.
    /// </summary>
    public void ScrollDown() => ScrollTo(m_index + Visible, isManual: m_index + Visible < BottomIndex);
    public void JumpToBottom() => ScrollTo(BottomIndex, isManual: false);
    public void ToggleVisibility() => logCanvas.SetActive(!logCanvas.IsActive);

    protected override void OnEnabled()
    {
        var history = World.Service<LogHistory>();
        // Lines logged while this was disabled were not heard, so the copy is built anew instead
        // of being continued.
        m_entries.Clear();
        foreach (LogHistory.Line line in history.Lines)
            HandleLog(line);
        history.Added += HandleLog;
    }

    protected override void OnDisabled() => World.Service<LogHistory>().Added -= HandleLog;

    /// <summary>Draws the lines once in a frame, however many it brings.</summary>
    protected override void OnLateFrame()
    {
        if (!m_mustRedraw)
            return;
        m_mustRedraw = false;
        int end = Math.Min(m_index + Visible, m_entries.Count);
        logText.SetText(string.Join('\n', m_entries[m_index..end].Select(Describe)));
        placeText.SetText($"{end} of {m_entries.Count}");
    }

    private void HandleLog(LogHistory.Line line)
    {
        // Filters on arrival: entries already in the list stay when a switch changes, until the
        // next refill.
        if (line.Level switch { LogLevel.Error => !errors, LogLevel.Warning => !warnings, _ => !logs })
            return;
        if (m_entries.Count == LogHistory.k_mostKept)
        {
            m_entries.RemoveAt(0);
            // Everything has moved up by one, so the index follows and a reader who has scrolled
            // keeps the same lines in view.
            m_index = Math.Max(0, m_index - 1);
        }
        m_entries.Add(line);
        if (!m_manualScroll)
            m_index = BottomIndex;
        m_mustRedraw = true;
    }

    private void ScrollTo(int index, bool isManual)
    {
        m_index = Math.Clamp(index, 0, BottomIndex);
        m_manualScroll = isManual;
        m_mustRedraw = true;
    }

    private string Describe(LogHistory.Line line)
    {
        string colour = line.Level switch { LogLevel.Error => "#ff0000ff", LogLevel.Warning => "#ffff00ff", _ => "#ffffffff" };
        string message = $"<color={colour}>{Plain(line.Text)}";
        // A trace of 200 characters splits into 78, 78 and 44, of which the first two are shown.
        // An empty trace adds no line.
        return m_showStackTrace
            ? $"{message}<color=#c0c0c0ff>{string.Concat(line.Trace.Chunk(k_longestLine).Take(k_linesOfTrace).Select(static part => '\n' + Plain(new string(part))))}"
            : message;
    }

    /// <summary>Makes one line without tags of a text.</summary>
    private static string Plain(string text)
    {
        text = text.Replace("<br>", " ").ReplaceLineEndings(" ");
        // Cuts before doubling the brackets, so that no doubled pair is split.
        return (text.Length > k_longestLine ? text[..k_longestLine] : text).Replace("<", "<<").Replace(">", ">>");
    }
}
