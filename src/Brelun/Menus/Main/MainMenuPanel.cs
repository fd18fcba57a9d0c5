namespace Brelun.Menus;

/// <summary>The page buttons of one tab. It remembers the page that it showed last.</summary>
public sealed class MainMenuPanel : Component
{
    [Authored] public UIToggleGroup m_pagesToggleGroup = null!;
    [Authored] public MainMenuWindow m_myWindow = null!;

    private UIPage3D? m_activePage;

    /// <summary>The page that was shown until its button went with the mode. Some editors change the mode for a while.</summary>
    private (UIToggle3DMainMenu Button, UIPage3D Page)? m_putAside;

    public bool IsActive() => SceneObject.IsActive;

    public void Activate()
    {
        SceneObject.SetActive(true);
        if (!m_activePage.IsAlive())
            m_pagesToggleGroup.ClearAllToggleVisuals();
        m_myWindow.ShowMainMenuPage(m_activePage);
    }

    public void Deactivate() => SceneObject.SetActive(false);

    public void ShowPage(UIPage3D? page)
    {
        m_activePage = page;
        if (IsActive())
            m_myWindow.ShowMainMenuPage(page);
    }

    /// <summary>Shows a page if there is none: a tab opens with something on it.</summary>
    /// <param name="button">Its caption.</param>
    public void ShowIfEmpty(UIPage3D page, string button)
    {
        if (!m_activePage.IsAlive())
            ShowPage(page, m_pagesToggleGroup.m_togglesToPreregister.Find(toggle => toggle.SceneObject.Name == button)!);
    }

    private void ShowPage(UIPage3D page, UIToggle3D button)
    {
        m_pagesToggleGroup.SetToggleVisualByIndex(m_pagesToggleGroup.m_togglesToPreregister.IndexOf(button));
        ShowPage(page);
    }

    /// <summary>Leads the eye from a button to what it opened.</summary>
    [Agreed]
    public void DisplayBreadcrumb(Transform? start)
    {
        if (start is not null)
            FloatingTextManager.Instance.ShowBreadcrumb(start.Position, m_myWindow.m_pagesCentralWindow.Transform.Position, speed: 1, scale: 1.25f);
    }

    public void ClearActivePage()
    {
        m_pagesToggleGroup.ClearAllToggleVisuals();
        ShowPage(null);
    }

    /// <summary>Shows the buttons of this mode, without gaps.</summary>
    public void PlaymodeChanged(bool playMode)
    {
        var visible = new List<UIToggle3DMainMenu>();
        foreach (UIToggle3DMainMenu button in SceneObject.GetAllBelow<UIToggle3DMainMenu>(inactiveToo: true))
        {
            bool isVisible = button.GetIsVisibleInMode(playMode);
            button.SetActive(isVisible);
            if (isVisible)
                visible.Add(button);
            else if (button.IsToggled())
                PutAside(button);
        }
        if (m_putAside is { } aside && visible.Contains(aside.Button))
            ShowAgain(aside.Button, aside.Page);
        if (visible.Count == 0)
            return;
        List<Vector3> places = m_myWindow.GetPanelLayoutFor(visible.Count);
        if (places.Count != visible.Count)
        {
            Log.Error($"invalid panel layout for count {visible.Count}");
            return;
        }
        for (int i = 0; i < places.Count; i++)
            visible[i].Transform.LocalPosition = places[i];
    }

    private void PutAside(UIToggle3DMainMenu button)
    {
        m_putAside = m_activePage.OrNull() is { } page ? (button, page) : null;
        ClearActivePage();
    }

    private void ShowAgain(UIToggle3DMainMenu button, UIPage3D page)
    {
        m_putAside = null;
        if (!m_activePage.IsAlive())
            ShowPage(page, button);
    }
}
