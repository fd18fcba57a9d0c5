/*
 * Exchanges an e-mail address and the access code for it for an access, a refresh and an id token.
 * ExecuteAsTask posts both to the verify path and builds a LoginWithAccessCodeResult from the
 * answer, which FinalizeRequest gives to the callback. The result carries the web code as well as
 * a status, so the receiver can tell a refused code from a failed connection. Nothing here stores
 * the tokens; that is left to the receiver.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_LoginWithAccessCodeCallback
{
    void LoginWithAccessCodeComplete(LoginWithAccessCodeResult result);
}

public interface I_LoginCallback
{
    void LoginResult(bool didLogin, int resultCode);
}

/// <summary>Changes an access code into tokens.</summary>
public sealed class LoginWithAccessCodeCloudRequest : CloudRequest
{
    private string m_email = "";
    private string m_accessCode = "";
    private I_LoginWithAccessCodeCallback? m_callback;
    private LoginWithAccessCodeResult m_loginResult = new();

    public static I_CloudRequest CreateRequest(string email, string accessCode, I_LoginWithAccessCodeCallback callback)
    {
        var request = Create<LoginWithAccessCodeCloudRequest>("LoginRequestAccessCode");
        (request.m_email, request.m_accessCode, request.m_callback) = (email, accessCode, callback);
        return request;
    }

    /// <summary>
    /// Both texts must have at least one letter; their form isn't checked here.
    /// </summary>
    public override bool Validate() => m_email.Length > 0 && m_accessCode.Length > 0;

    public override void ExecuteAsTask(string serverURL)
    {
        string body = $$"""{"email":{{Json.Quote(m_email)}},"code":{{Json.Quote(m_accessCode)}}}""";
        Ask(WebRequest.PostJson(serverURL + "/verify", body), answer =>
        {
            m_loginResult = new LoginWithAccessCodeResult { m_httpCode = answer.Code };
            // Code 400 is taken as a refusal of what the user typed and becomes INVALID. Other
            // failures, 500 for example, become NETWORK_ERROR.
            if (HasAnswer(answer))
                m_loginResult.LoadFromJSON(answer.Text);
            else
                m_loginResult.status = answer.Code == 400 ? LoginWithAccessCodeResult.RequestStatus.INVALID : LoginWithAccessCodeResult.RequestStatus.NETWORK_ERROR;
        });
    }

    public override void FinalizeRequest(bool shouldReportError) => m_callback.OrNull()?.LoginWithAccessCodeComplete(m_loginResult);
}

public sealed class LoginWithAccessCodeResult
{
    public string? m_accessToken;
    public string? m_refreshToken;
    public string? m_idToken;
    public int m_httpCode;
    public RequestStatus status;

    public enum RequestStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    internal void LoadFromJSON(string text)
    {
        // Set before parsing, because the zero value is OK and the return below would leave it at
        // that.
        status = RequestStatus.INVALID;
        Json tokens = Json.Parse(text)["AuthenticationResult"];
        if (!tokens.Exists)
        {
            Log.Warning("could not find AuthenticationResult node");
            return;
        }
        (m_accessToken, m_refreshToken, m_idToken) = (tokens["AccessToken"].Text, tokens["RefreshToken"].Text, tokens["IdToken"].Text);
        // All three tokens are required. If one is null or empty the status stays INVALID, though
        // the others are already in their fields, so check the status before using them.
        if (string.IsNullOrEmpty(m_accessToken) || string.IsNullOrEmpty(m_refreshToken) || string.IsNullOrEmpty(m_idToken))
            Log.Warning("Invalid tokens");
        else
            status = RequestStatus.OK;
    }
}
