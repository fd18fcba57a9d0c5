namespace Brelun.Menus;

/// <summary>One login: a panel for the present step, and what happened.</summary>
public abstract class AccountPanels : UIPage3D, I_HasMainField
{
    /// <summary>What is going on, in the place of the panels, while something runs.</summary>
    [Authored] public UIText3D m_statusText = null!;

    /// <summary>Text that says what went wrong.</summary>
    [Authored] public UIText3D m_errorText = null!;

    /// <summary>The plate behind what went wrong, in the place of <see cref="m_smallPrint"/>.</summary>
    [Authored] public SceneObject m_errorPlate = null!;

    [Authored] public UIText3D m_smallPrint = null!;

    public abstract UIInputTextField? MainField { get; }

    /// <param name="panels">Makes them all.</param>
    /// <param name="below">What stands right below them in every state.</param>
    protected void LayoutPanels(Ui ui, Action panels, Action? below = null)
    {
        ui.Stack(() =>
        {
            panels();
            ui.Group("Status", () => m_statusText = ui.Text("Requesting..."));
        }, growsHigh: false);
        ui.Gap();
        below?.Invoke();
        ui.Stack(() =>
        {
            m_smallPrint = ui.Detail("", lines: 2);
            m_errorPlate = ui.Error(out m_errorText);
        }, growsHigh: false);
    }

    /// <summary>Adds the line that says who is logged in.</summary>
    protected static UIText3D AddUser(Ui ui)
    {
        UIText3D user = null!;
        ui.Row(() =>
        {
            ui.Icon(Icons.Account, UiStyle.k_tileIcon);
            ui.Column(() =>
            {
                ui.Gap(UiStyle.k_betweenEquals);
                ui.Detail("You are logged in as");
                user = ui.Text("you@example.org", lines: 1);
            });
        });
        return user;
    }

    /// <summary>Shows only a line of text.</summary>
    protected void ShowStatus(string text)
    {
        m_statusText.SetText(text);
        m_statusText.SceneObject.Parent!.SetActive(true);
    }

    protected void ShowError(string text)
    {
        m_errorText.SetText(text);
        m_errorPlate.SetActive(true);
        m_smallPrint.SetActive(false);
    }

    protected void ClearStatus()
    {
        m_statusText.SceneObject.Parent!.SetActive(false);
        m_errorPlate.SetActive(false);
        m_smallPrint.SetActive(true);
    }

    /// <summary>Tells a mistake in what was typed where it stands, and lets the next keys be for that field. Always false.</summary>
    protected static bool Refuse(UIInputTextField field, string why)
    {
        field.Demand(why);
        UIManager.Instance.ConnectKeyboardTo(field);
        return false;
    }

    protected static bool HasAddress(UIInputTextField field)
    {
        string email = field.GetTextString().Trim();
        field.SetTextString(email);
        return email.Length == 0 ? Refuse(field, "Enter email") : GameUtils.ValidateEmail(email) || Refuse(field, "Invalid email");
    }
}
