/*
 * Holds the group's choice, which is kept in the toggles themselves and not in a field. Clicks
 * arrive at OnToggleClicked, which updates every member, then the twin group, then the listeners.
 * ShowIndex does the silent part and parks an index that has no toggle yet in m_pendingToggleIdx,
 * which OnStart applies and clears.
 */
namespace Brelun.UI;

public partial class UIToggleGroup
{
    /// <summary>
    /// Lies outside any list of usual size; ask HasActiveToggle before using an index.
    /// </summary>
    private const int k_noActiveToggle = 10000;

    /// <summary>Makes that member the only one on. One that is no member switches all off.</summary>
    public void OnToggleClicked(I_UIToggle theToggle)
    {
        foreach (I_UIToggle toggle in m_toggles)
            toggle.SetToggleVisual(toggle == theToggle);
        if (!ToggleIsRegistered(theToggle))
            return;
        // Calls ShowIndex, which doesn't pass the choice on, so two groups that are each other's
        // twin don't call back and forth endlessly.
        m_twinToggleGroup.OrNull()?.ShowIndex(GetActiveToggleIndex());
        OnTogglePressedEvents.Run();
    }

    /// <summary>Shows a choice without telling anyone; a negative index shows none.</summary>
    public void SetToggleVisualByIndex(int index)
    {
        ShowIndex(index);
        m_twinToggleGroup.OrNull()?.ShowIndex(index);
    }

    /// <summary>Picks a member as the user would.</summary>
    public void SetActiveToggleByIndex(int index)
    {
        if (index >= 0 && index < m_toggles.Count)
            m_toggles[index].SetToggleState(true, performCallbacks: true);
        else
            Log.Error($"i don't have that index: {index} {SceneObject.Name}");
    }

    /// <summary>
    /// Leaves the twin and a waiting index as they are.
    /// </summary>
    public void ClearAllToggleVisuals()
    {
        foreach (I_UIToggle toggle in m_toggles)
            toggle.SetToggleVisual(false);
    }

    public bool HasActiveToggle() => m_pendingToggleIdx >= 0 || ActiveIndex() >= 0;

    public int GetActiveToggleIndex()
    {
        // A toggle that is on takes precedence over a waiting index.
        int index = ActiveIndex();
        if (index >= 0)
            return index;
        if (m_pendingToggleIdx >= 0)
            return m_pendingToggleIdx;
        Log.Error($"Could not find active toggle index {SceneObject.Name} use HasActiveToggle() first? ");
        return k_noActiveToggle;
    }

    [Agreed]
    public int GetToggleIndex(I_UIToggle toggle)
    {
        int index = m_toggles.IndexOf(toggle);
        if (index < 0)
            Log.Error($"I don't know about this toggle: {toggle}");
        // Is -1 for an unknown toggle.
        return index;
    }

    private int ActiveIndex() => m_toggles.FindIndex(static toggle => toggle.IsToggled());

    private void ShowIndex(int index)
    {
        // With three toggles, index 5 is kept for later and the present choice stays. A negative
        // index passes and matches no toggle, which turns all off.
        if (index >= m_toggles.Count)
        {
            m_pendingToggleIdx = index;
            return;
        }
        for (int i = 0; i < m_toggles.Count; i++)
            m_toggles[i].SetToggleVisual(i == index);
    }
}
