/*
 * Shows a login form or a logout panel, depending on the connection and on what SketchfabManager
 * says about the login. CheckStatus makes that choice; it runs when the page is enabled, after a
 * login attempt that couldn't start, after an answer, after logging out and on the library notice.
 * LoginPressed hands address and password to the manager with this page as callback. While the
 * answer is pending both panels are hidden, until LoginResult calls CheckStatus again.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Logs in to the model library with a password.</summary>
public sealed class SketchfabAccountPage : AccountPanels, I_UiLayout<SketchfabAccountPage>, I_SketchfabLoginCallback
{
    [Authored] public UIInputTextField m_emailInputField = null!, m_passwordInputField = null!;
    [Authored] public SceneObject m_loginPage = null!, m_logoutPage = null!;
    [Authored] public UIText3D m_userText = null!;

    /// <summary>
    /// Null while the login form is hidden. Otherwise the e-mail field as long as it is empty, then
    /// the password field, even if that has text already.
    /// </summary>
    public override UIInputTextField? MainField => !m_loginPage.IsActiveInHierarchy ? null
        : m_emailInputField.GetTextString().Length == 0 ? m_emailInputField : m_passwordInputField;

    public static void Layout(SketchfabAccountPage page, Ui ui) => page.LayoutPanels(ui, () =>
    {
        page.m_loginPage = ui.Group("Login", () =>
        {
            ui.Detail("E-mail");
            page.m_emailInputField = ui.TextField("you@example.org", static () => { });
            page.m_emailInputField.m_contentType = UIInputTextField.CONTENT_TYPE.EMAIL;
            page.m_passwordInputField = ui.TextField("Password", static () => { });
            page.m_passwordInputField.m_isMasked = true;
            // Enter takes the same way as the button, so the checks in LoginPressed hold for both.
            page.m_passwordInputField.m_onEnteredEvents.Add(page.LoginPressed);
            ui.MainButton("Log in", Icons.Confirm, page.LoginPressed);
        });
        page.m_logoutPage = ui.Group("Logout", () =>
        {
            page.m_userText = AddUser(ui);
            ui.MainButton("Log out", Icons.Logout, page.LogoutPressed);
        });
    });

    protected override void OnEnabled()
    {
        base.OnEnabled();
        CheckStatus();
    }

    public void LoginPressed()
    {
        string password = m_passwordInputField.GetTextString();
        if (!HasAddress(m_emailInputField))
            return;
        if (password.Length == 0)
        {
            Refuse(m_passwordInputField, "Enter password");
            return;
        }
        if (CloudManager.Instance.HasInternetConnection())
        {
            if (SketchfabManager.Instance.Login(m_emailInputField.GetTextString(), password, this))
            {
                // Emptied only once the manager has taken the request, since a login that didn't
                // start leaves the password there for another press.
                m_passwordInputField.SetTextString("");
                SetToRequestingState();
                return;
            }
            Log.Warning("login request didn't go through");
        }
        // Reached offline or when Login returned false. Offline this hides the form and says so;
        // otherwise it brings up the panel that fits the login state.
        CheckStatus();
    }

    public void LoginResult(bool didLogin, string errorMessage)
    {
        // Must come before ShowError: CheckStatus begins with ClearStatus, which would wipe the
        // error message again.
        CheckStatus();
        if (didLogin)
            GameManager.Instance.Analytics_SendCustomEvent("login_sk", new Dictionary<string, object>());
        else
            ShowError(errorMessage);
    }

    public void LogoutPressed()
    {
        SketchfabManager.Instance.Logout();
        m_passwordInputField.SetTextString("");
        CheckStatus();
    }

    /// <summary>Looks anew who is logged in. Guests need do nothing for it.</summary>
    [Notice]
    private void OnLibraryEntered() => CheckStatus();

    private void CheckStatus()
    {
        ClearStatus();
        bool isOnline = CloudManager.Instance.HasInternetConnection(), isLoggedIn = SketchfabManager.Instance.IsLoggedIn();
        // At most one panel is active. Offline both conditions are false, so even a user who is
        // logged in sees only the message.
        m_loginPage.SetActive(isOnline && !isLoggedIn);
        m_logoutPage.SetActive(isOnline && isLoggedIn);
        if (!isOnline)
            ShowError("No internet");
        else if (isLoggedIn && SketchfabManager.Instance.GetProfile() is { } profile)
            m_userText.SetPlainText(profile.username);
    }

    private void SetToRequestingState()
    {
        // With both panels hidden no second login can be pressed, and MainField is null until
        // CheckStatus brings a panel back.
        m_loginPage.SetActive(false);
        m_logoutPage.SetActive(false);
        ShowStatus("Logging in...");
    }
}
