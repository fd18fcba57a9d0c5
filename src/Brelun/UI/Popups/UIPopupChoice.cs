namespace Brelun.UI;

/// <summary>A button that says which of several is chosen, and lists them all when it is pressed.</summary>
public sealed class UIPopupChoice : UIButton3DPopupMenu
{
    [Authored] public UIToggleGroup m_choices = null!;
    [Authored] public string[] m_names = null!;

    public int GetActiveIndex() => m_choices.GetActiveToggleIndex();

    /// <summary>Tells nobody.</summary>
    public void SetIndexVisual(int index)
    {
        m_choices.SetToggleVisualByIndex(index);
        SetButtonText(m_names[index]);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // The popup is not open yet: its toggles exist all the same.
        m_choices.ForceInitialize();
        m_choices.OnTogglePressedEvents.Add(() =>
        {
            SetButtonText(m_names[GetActiveIndex()]);
            DismissPopup();
        });
    }
}
