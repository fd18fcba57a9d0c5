/*
 * Keeps a list of recent entries that runs parallel to the buttons: the entry at index i is the
 * caption of button i and what a press on it passes to the callback. DeserializeHistory sets the
 * list's length, one slot per button, and must run before AddHistoryItem, which replaces entries
 * but hardly lengthens the list. Both end by rewriting the captions.
 */
using Platform.Text;

namespace Brelun.UI;

/// <summary>Lists the latest entries, newest first, and hands back the one that the user picks.</summary>
public sealed class UIHistoryWidget : UIButton3DPopupMenu
{
    /// <summary>One for each entry that is kept.</summary>
    [Authored] public UIButton3D[] m_historyButtons = [];

    private readonly List<string> m_currentHistory = [];
    private Action<string>? m_itemSelectedCallback;

    protected override void OnCreated()
    {
        base.OnCreated();
        for (int i = 0; i < m_historyButtons.Length; i++)
        {
            // A for loop has one variable for all its rounds; without this copy every listener
            // would pass the final count.
            int index = i;
            m_historyButtons[i].AddOnClickListener(() => HistoryItemPressed(index));
        }
    }

    public void SetOnItemSelectedCallback(Action<string> callback) => m_itemSelectedCallback = callback;

    public void DeserializeHistory(string? text)
    {
        if (text is null)
        {
            Log.Error("null history at DeserializeHistory");
            return;
        }
        List<string> entries = StoredList.Split(text);
        m_currentHistory.Clear();
        // Missing entries become empty ones and surplus ones are dropped: with three buttons, "a"
        // gives "a", "", "".
        for (int i = 0; i < m_historyButtons.Length; i++)
            m_currentHistory.Add(i < entries.Count ? entries[i] : "");
        RefreshCaptions();
    }

    public string SerializeHistory() => StoredList.Join(m_currentHistory);

    /// <summary>Puts the entry first. It leaves its old place, or else the last one drops out.</summary>
    public void AddHistoryItem(string item)
    {
        // From a, b, c, adding b gives b, a, c, and adding d gives d, a, b.
        if (!m_currentHistory.Remove(item) && m_currentHistory.Count > 0)
            m_currentHistory.RemoveAt(m_currentHistory.Count - 1);
        m_currentHistory.Insert(0, item);
        RefreshCaptions();
    }

    public void HistoryItemPressed(int index)
    {
        if (index < m_currentHistory.Count)
            m_itemSelectedCallback?.Invoke(m_currentHistory[index]);
        else
            Log.Error("how can they press a button index of an item we don't have?");
        DismissPopup();
    }

    private void RefreshCaptions()
    {
        for (int i = 0; i < m_historyButtons.Length; i++)
            m_historyButtons[i].SetButtonText(i < m_currentHistory.Count ? m_currentHistory[i].AsLetters() : "");
    }
}
