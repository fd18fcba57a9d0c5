namespace Brelun.Menus;

/// <summary>What takes the place of the import window's content: why there is none, or a question.</summary>
public sealed partial class ImportWindow
{
    [Authored] public SceneObject m_errorPage = null!, m_confirmPage = null!, m_tooltipContainer = null!;
    [Authored] public TutorialTooltipWidget m_tooltip = null!;
    [Authored] public UIMessage m_errorText = null!, m_confirmText = null!;

    /// <param name="tooltip">Explained behind a small button; <see cref="TooltipID.COUNT"/> for none.</param>
    public void DisplayMessage(string title, string description, TooltipID tooltip = TooltipID.COUNT)
    {
        ShowMessagePage(tooltip);
        if (tooltip == TooltipID.SKETCHFAB_LOGIN)
            m_errorText.Show(Join(title, description), Icons.Account, "Open account", OpenAccount);
        else
            m_errorText.Show(Join(title, description));
    }

    private void OpenAccount()
    {
        DismissButtonPressed();
        UIManager.Instance.GetMainMenu()?.OpenAccount(ofLibrary: true);
    }

    /// <summary>Shows that something went wrong which may go better the next time.</summary>
    public void DisplayFailure(string title, string description)
    {
        ShowMessagePage(TooltipID.COUNT);
        m_errorText.Show(Join(title, description), Icons.Refresh, "Try again", () => DisplayImport(m_shown!));
    }

    /// <summary>Asks a question. The content gets the answer.</summary>
    public void SetToConfirmMode(string title, string description)
    {
        HideAllContentPages();
        m_errorPage.SetActive(false);
        m_confirmPage.SetActive(true);
        m_confirmText.Show(Join(title, description));
    }

    public void ConfirmButtonPressed()
    {
        m_confirmPage.SetActive(false);
        m_mainPage.OrNull()?.ConfirmPressed();
    }

    public void CancelButtonPressed()
    {
        m_confirmPage.SetActive(false);
        m_mainPage.OrNull()?.CancelPressed();
    }

    private void ShowMessagePage(TooltipID tooltip)
    {
        HideAllContentPages();
        m_confirmPage.SetActive(false);
        m_errorPage.SetActive(true);
        m_tooltipContainer.SetActive(tooltip != TooltipID.COUNT);
        if (tooltip != TooltipID.COUNT)
            m_tooltip.SetNewTooltipID(tooltip);
    }

    private void HideMessages()
    {
        m_errorPage.SetActive(false);
        m_confirmPage.SetActive(false);
    }

    private static string Join(string title, string description) => title.Length == 0 ? description : $"{title}<br>{description}";
}
