/*
 * Logs in by two steps: an address is sent to ask for a code, then address and code are sent
 * together. CheckStatus chooses the panel from the connection, the cloud's login,
 * m_requestedAccessCode and m_wantsAddress, and runs again after answers and changes of user or
 * services. While a request runs, SetToRequestingState hides the panels, and
 * RequestAccessCodeComplete or LoginResult brings one back. Address and time of a pending code are
 * kept in Preferences, from where CheckStatus restores the code step.
 */
using Brelun.Content.Cloud;
using Platform.Storage;

namespace Brelun.Menus;

/// <summary>
/// Logs in with a code that comes by mail. That a code is on its way is remembered for five minutes, because the user may
/// have to leave to read it.
/// </summary>
public sealed class BrelunAccountPage : AccountPanels, I_UiLayout<BrelunAccountPage>, I_LoginRequestAccessCodeCallback, I_LoginCallback
{
    private const string k_pendingEmail = "BAP_EM", k_pendingTime = "BAP_TI", k_terminal = "BAP_TE";
    private const int k_minutesToWait = 5;
    private const int k_codeLength = 8;
    private const int k_tooMany = 429;

    /// <summary>
    /// Subtracting dates ignores their Kind, so GetTimeStamp gives the same count in every time
    /// zone.
    /// </summary>
    private static readonly DateTime s_start = new(2021, 1, 1, 0, 0, 0, DateTimeKind.Local);

    [Authored] public UIInputTextField m_loginInputField = null!, m_accessCodeInputField = null!;
    [Authored] public SceneObject m_loginPage = null!, m_verifyPage = null!, m_logoutPage = null!;
    [Authored] public UIText3D m_verifyText = null!, m_code = null!, m_userText = null!;
    [Authored] public UIButton3D m_logoutButton = null!;

    /// <summary>
    /// True while a code is asked for or awaited. Without a login that counts, it picks the code
    /// panel over the address panel.
    /// </summary>
    private bool m_requestedAccessCode;
    /// <summary>
    /// What was last shown or seen, so that OnFrame acts only on a change.
    /// </summary>
    private string? m_shownCode, m_shownUser;

    /// <summary>The user wants an account with an address. The program's account of its own does for most.</summary>
    private bool m_wantsAddress;

    private Preferences Preferences => World.Data.Preferences;

    /// <summary>The name under which a secret of this cloud is kept: a code lets in where it comes from.</summary>
    private static string KeyOf(string name) => CloudManager.Instance.SecretOf(ServiceAddresses.Current.Cloud, name);

    public static void Layout(BrelunAccountPage page, Ui ui) => page.LayoutPanels(ui, () =>
    {
        page.m_loginPage = ui.Group("Login", () =>
        {
            ui.Detail("E-mail");
            page.m_loginInputField = ui.TextField("you@example.org", static () => { });
            page.m_loginInputField.m_contentType = UIInputTextField.CONTENT_TYPE.EMAIL;
            page.m_loginInputField.m_onEnteredEvents.Add(page.LoginPressed);
            ui.MainButton("Send me a code", Icons.Mail, page.LoginPressed);
        });
        page.m_verifyPage = ui.Group("Verify", () =>
        {
            page.m_verifyText = ui.Text("An access code has been sent to:<br>you@example.org", lines: 2);
            page.m_accessCodeInputField = ui.TextField("Access code", static () => { }, Icons.Code);
            page.m_accessCodeInputField.m_contentType = UIInputTextField.CONTENT_TYPE.ALPHANUMERIC;
            page.m_accessCodeInputField.m_characterLimit = k_codeLength;
            page.m_accessCodeInputField.m_onKeyPressedEvents.Add(page.RaiseCode);
            page.m_accessCodeInputField.m_onEnteredEvents.Add(page.VerifyPressed);
            ui.Row(() =>
            {
                ui.MainButton("Log in", Icons.Confirm, page.VerifyPressed);
                ui.MainButton("Cancel", Icons.Close, page.CancelVerifyPressed);
            });
        });
        page.m_logoutPage = ui.Group("Logout", () =>
        {
            page.m_userText = AddUser(ui);
            page.m_logoutButton = ui.MainButton("Use an address", Icons.Logout, page.LogoutPressed);
        });
    }, () =>
    {
        page.m_code = ui.Text("", lines: 1);
        ui.Gap();
    });

    /// <summary>
    /// Goes by what is visible, so it is null while a request runs or the logout panel is shown,
    /// and BeginTyping then does nothing.
    /// </summary>
    public override UIInputTextField? MainField => m_loginInputField.SceneObject.IsActiveInHierarchy ? m_loginInputField
        : m_accessCodeInputField.SceneObject.IsActiveInHierarchy ? m_accessCodeInputField : null;

    /// <summary>
    /// A login without an email address counts as a guest.
    /// </summary>
    private static bool IsGuest => CloudManager.Instance is var cloud && cloud.IsAuthenticated() && string.IsNullOrEmpty(cloud.GetEmail());

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Must be set before CheckStatus reads it. A guest with a saved request thus comes back to
        // the code step, or to the address step if the five minutes are over.
        m_wantsAddress = Preferences.Has(KeyOf(k_pendingEmail));
        CheckStatus();
    }

    /// <summary>Follows who is logged in, and shows the code that would come by mail elsewhere: that for a browser is read here, too.</summary>
    protected override void OnFrame()
    {
        if (m_shownUser != CloudManager.Instance.GetUserID())
            CheckStatus();
        var finder = World.ServiceOrNull<I_ServiceFinder>();
        // In the code step of a hosted cloud, only the code for the typed address is looked up;
        // otherwise it is the last one found. Without a finder this is null, which empties the
        // line.
        string? code = m_verifyPage.IsActive && CloudManager.Instance.IsHosted ? finder?.FindRoomCode(m_loginInputField.GetTextString()) : finder?.LastCode;
        if (code == m_shownCode)
            return;
        m_shownCode = code;
        m_code.SetText(code is null ? "" : FormattableString.Invariant($"<size={UiStyle.k_titleText}>Here the mail says: {code}"));
    }

    public void LoginPressed()
    {
        // HasAddress also writes the address back without the spaces around it, so the text read
        // below is the trimmed one.
        if (!HasAddress(m_loginInputField))
            return;
        m_requestedAccessCode = CloudManager.Instance.PerformCloudRequest(
            LoginRequestAccessCodeCloudRequest.CreateRequest(m_loginInputField.GetTextString(), this));
        if (m_requestedAccessCode)
            SetToRequestingState();
        else
            ShowError("Failed to login<br>No internet?");
    }

    public void RequestAccessCodeComplete(bool requestSuccess, bool isOnTerminal, int resultCode)
    {
        m_requestedAccessCode = requestSuccess;
        if (requestSuccess)
        {
            // Comes before CheckStatus, which reads the terminal mark from Preferences to say
            // where the code is. For a hosted cloud the mark is 0 even if the answer says
            // terminal.
            RememberRequestingCodeState(isOnTerminal && !CloudManager.Instance.IsHosted);
            m_accessCodeInputField.SetTextString("");
        }
        // The order counts: CheckStatus clears errors, so ShowError must follow it, and
        // BeginTyping finds a field only once a panel is shown again.
        CheckStatus();
        BeginTyping();
        if (!requestSuccess)
            ShowError(resultCode == k_tooMany ? "Those were many codes.<br>Wait five minutes" : "Failed to login<br>No internet?");
    }

    public void VerifyPressed()
    {
        // The address is read from the login panel's field, which is hidden by now. It was typed
        // there or put back by SetToSavedRequestingStateIfNeeded.
        string code = m_accessCodeInputField.GetTextString(), email = m_loginInputField.GetTextString();
        if (code.Length == 0)
            Refuse(m_accessCodeInputField, "Enter Access Code");
        else if (email.Length == 0)
            Log.Error("why was the email empty?");
        else if (CloudManager.Instance.Login(email, code, this))
            SetToRequestingState();
        else
            ShowError("Failed to verify<br>No internet?");
    }

    public void LoginResult(bool didLogin, int resultCode)
    {
        // ForgetUser ends in CheckStatus, which now shows the logout panel. m_wantsAddress may
        // still be true, but it counts only for a guest.
        if (didLogin)
        {
            ForgetUser();
            GameManager.Instance.Analytics_SendCustomEvent("login_brl", new Dictionary<string, object>());
            return;
        }
        bool isWrong = resultCode == 400;
        // Only a wrong code is cleared; after another failure it stays and can be sent again as it
        // is.
        if (isWrong)
            m_accessCodeInputField.SetTextString("");
        CheckStatus();
        BeginTyping();
        // Speaks up only if the code step is back. If CheckStatus found no connection or a login
        // instead, what it shows is left alone.
        if (m_verifyPage.IsActive)
            ShowError(isWrong ? "Invalid code" : resultCode == k_tooMany ? "Those were many tries.<br>Wait five minutes" : $"Login failed<br>Error code: {resultCode}");
    }

    /// <summary>
    /// The address stays in its field, so another code can be asked for at once. A guest lands on
    /// the address step too, because m_wantsAddress holds until OnEnabled sets it anew.
    /// </summary>
    public void CancelVerifyPressed() => ResetPage();

    public void LogoutPressed()
    {
        // A guest is not logged out: the flag alone makes CheckStatus treat him as not logged in,
        // which brings up the address step.
        if (IsGuest)
            m_wantsAddress = true;
        else
            CloudManager.Instance.Logout();
        ForgetUser();
    }

    /// <summary>Leaves no address to who logs in next: typing would go on behind it.</summary>
    private void ForgetUser()
    {
        m_loginInputField.SetTextString("");
        ResetPage();
    }

    /// <summary>Looks anew who is logged in: somebody may be by now, or elsewhere.</summary>
    [Notice]
    private void OnServicesChanged()
    {
        // Cleared so that CheckStatus looks for a saved request under the keys of the present
        // cloud; one that still holds there sets it again.
        m_requestedAccessCode = false;
        CheckStatus();
    }

    /// <summary>
    /// Online, exactly one of the three panels is shown; offline, none of them, only the error.
    /// </summary>
    private void CheckStatus()
    {
        ClearStatus();
        m_shownUser = CloudManager.Instance.GetUserID();
        bool isGuest = IsGuest, isOnline = CloudManager.Instance.HasInternetConnection();
        bool isAuthenticated = CloudManager.Instance.IsAuthenticated() && !(isGuest && m_wantsAddress);
        // May turn m_requestedAccessCode on, so it must run before the panels are chosen by that
        // flag.
        if (isOnline && !isAuthenticated && !m_requestedAccessCode)
            SetToSavedRequestingStateIfNeeded();
        m_loginPage.SetActive(isOnline && !isAuthenticated && !m_requestedAccessCode);
        m_verifyPage.SetActive(isOnline && !isAuthenticated && m_requestedAccessCode);
        m_logoutPage.SetActive(isOnline && isAuthenticated);
        // A first choice only: TellWhereCodeIs replaces it in the code step, and ShowError hides
        // it when offline.
        m_smallPrint.SetText(isGuest ? "You can publish and import here as you are.<br>With an address you can do so from elsewhere too."
            : isAuthenticated ? "What you publish belongs to this account,<br>and so does what you collect on the web."
            : "No password: you get a code by mail.<br>Needed to publish and to import from the web.");
        if (!isOnline)
            ShowError("No internet");
        else if (isAuthenticated)
        {
            m_userText.SetText(isGuest ? "a guest" : CloudManager.Instance.GetEmail() ?? "");
            m_logoutButton.SetLabel(isGuest ? Icons.Mail : Icons.Logout, isGuest ? "Use an address" : "Log out");
        }
        else if (m_requestedAccessCode)
            TellWhereCodeIs(Preferences.Get(KeyOf(k_terminal), 0) != 0);
    }

    private void TellWhereCodeIs(bool isOnTerminal)
    {
        m_verifyText.SetText($"{(isOnTerminal ? "The room server has an access code for:" : "An access code has been sent to:")}<br>{m_loginInputField.GetTextString()}");
        m_smallPrint.SetText(isOnTerminal ? "It sends no mail: ask whoever runs it.<br>The code stands on its terminal." : "It holds for 5 minutes.");
    }

    private void SetToRequestingState()
    {
        // Comes first because it hides the status line that ShowStatus turns on, and takes away
        // the error of the last try.
        ClearStatus();
        foreach (SceneObject panel in (ReadOnlySpan<SceneObject>)[m_loginPage, m_verifyPage, m_logoutPage])
            panel.SetActive(false);
        ShowStatus("Requesting...");
    }

    private void SetToSavedRequestingStateIfNeeded()
    {
        if (!Preferences.Has(KeyOf(k_pendingEmail)) || !Preferences.Has(KeyOf(k_pendingTime)))
            return;
        // Both are whole minutes, and only more than 5 is too old: a code remembered at minute 100
        // is still offered at 105 and forgotten at 106.
        if (GetTimeStamp() - Preferences.Get(KeyOf(k_pendingTime), 0f) > k_minutesToWait)
        {
            ForgetRequestingCodeState();
            return;
        }
        m_loginInputField.SetTextString(Preferences.Get(KeyOf(k_pendingEmail), ""));
        m_requestedAccessCode = true;
    }

    /// <summary>Whole minutes since 2021 began, as a code's time is kept.</summary>
    private static float GetTimeStamp() => (DateTime.UtcNow - s_start).Ticks / TimeSpan.TicksPerMinute;

    private void RememberRequestingCodeState(bool isOnTerminal)
    {
        Preferences.Set(KeyOf(k_terminal), isOnTerminal ? 1 : 0);
        Preferences.Set(KeyOf(k_pendingEmail), m_loginInputField.GetTextString());
        // Counted from when the answer arrived, not from when the code was asked for. A float
        // holds whole numbers exactly up to 16,777,216, which is over 31 years of minutes.
        Preferences.Set(KeyOf(k_pendingTime), GetTimeStamp());
        Preferences.Save();
    }

    /// <summary>
    /// The terminal mark may stay: it is read only in the code step, and
    /// RememberRequestingCodeState overwrites it with the next code.
    /// </summary>
    private void ForgetRequestingCodeState()
    {
        Preferences.Remove(KeyOf(k_pendingEmail));
        Preferences.Remove(KeyOf(k_pendingTime));
    }

    private void ResetPage()
    {
        // The flag and the saved request must both be gone before CheckStatus runs, or it would go
        // straight back to the code step.
        m_requestedAccessCode = false;
        m_accessCodeInputField.SetTextString("");
        ForgetRequestingCodeState();
        CheckStatus();
    }

    /// <summary>Lets the next keys be for the one field that is shown, unless somebody types elsewhere by now.</summary>
    private void BeginTyping()
    {
        if (MainField is { } field && World.Text.Receiver is null)
            UIManager.Instance.ConnectKeyboardTo(field);
    }

    private void RaiseCode() => m_accessCodeInputField.SetTextString(m_accessCodeInputField.GetTextString().ToUpperInvariant());
}
