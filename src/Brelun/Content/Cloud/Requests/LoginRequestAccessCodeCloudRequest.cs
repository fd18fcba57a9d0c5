using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_LoginRequestAccessCodeCallback
{
    /// <param name="isOnTerminal">The services send no mail: they show the code to whoever runs them.</param>
    /// <param name="resultCode">That of the web.</param>
    void RequestAccessCodeComplete(bool requestSuccess, bool isOnTerminal, int resultCode);
}

/// <summary>Has an access code sent to an e-mail address.</summary>
public sealed class LoginRequestAccessCodeCloudRequest : CloudRequest
{
    private string m_email = "";
    private bool m_isOnTerminal;
    private I_LoginRequestAccessCodeCallback? m_callback;

    public static I_CloudRequest CreateRequest(string email, I_LoginRequestAccessCodeCallback callback)
    {
        var request = Create<LoginRequestAccessCodeCloudRequest>("LoginRequestAccessCode");
        (request.m_email, request.m_callback) = (email, callback);
        return request;
    }

    public override bool Validate() => m_email.Length > 0;

    public override void ExecuteAsTask(string serverURL) =>
        Ask(WebRequest.PostJson(serverURL + "/login", $$"""{"email":{{Json.Quote(m_email)}}}"""),
            answer => m_isOnTerminal = HasAnswer(answer) && Json.Parse(answer.Text)["codeIs"].Text == "Terminal");

    public override void FinalizeRequest(bool shouldReportError) => m_callback.OrNull()?.RequestAccessCodeComplete(m_httpCode == 200, m_isOnTerminal, (int)m_httpCode);
}
