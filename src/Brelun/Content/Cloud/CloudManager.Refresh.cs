/*
 * Trades the lasting refresh token for a new ID token, which AddAuthorizationHeaders then sends
 * along. RefreshToken sends the question and HandleRefresh takes the answer, but the outcome is
 * acted on only when OnFrame next calls HandleRefreshTokenStatus: requests that waited run again
 * or fail, and a login in progress gets its answer. While m_refresh is set, no second renewal
 * starts.
 */
using System.Buffers.Text;
using System.Text;
using Platform.Web;

namespace Brelun.Content.Cloud;

public sealed partial class CloudManager
{
    /// <summary>The login's renewal that is on its way.</summary>
    private WebTransfer? m_refresh;

    /// <summary>A refresh has ended and its outcome waits for the next frame.</summary>
    private bool m_didRefeshToken;

    private int m_refreshTokenResultCode;

    /// <summary>Asks for a fresh login, by the token that outlives it. False when none was started.</summary>
    public bool RefreshToken()
    {
        if (!HasRefreshToken())
        {
            Log.Warning("Can't refresh token if i don't have one!");
            return false;
        }
        if (m_refresh is not null)
        {
            Log.Warning("I was already refreshing the token, we don't support this operation in parallel yet");
            return false;
        }
        // Stands until an answer comes, so a login given up by ForgetRefresh is answered with 400.
        m_refreshTokenResultCode = 400;
        string asked = m_refreshToken!;
        WebRequest question = WebRequest.PostJson(m_serverURL + k_refreshTokenPath, $$"""{"token":{{Json.Quote(asked)}}}""");
        m_refresh = World.Web.Send(this, question with { Home = HomeOf(m_serverURL) }, answer => HandleRefresh(answer, asked));
        return true;
    }

    private void HandleRefresh(WebTransfer answer, string asked)
    {
        // Must be cleared before the RefreshToken call below, which refuses while a renewal is on
        // its way.
        m_refresh = null;
        m_refreshTokenResultCode = answer.Code;
        // A failed answer makes the ID token null, by which HandleRefreshTokenStatus knows the
        // failure. If another token has come meanwhile, the answer is dropped and the waiting
        // requests stay for the next one.
        if (m_refreshToken == asked)
            m_idToken = ReadRefresh(answer);
        else if (HasRefreshToken())
        {
            // Somebody has logged in meanwhile: only that login counts.
            RefreshToken();
            return;
        }
        if (m_idToken is not null)
            ReadIdToken(m_idToken);
        m_didRefeshToken = true;
    }

    /// <summary>Gives up a refresh that nobody answers, so that it holds up no other login.</summary>
    private void ForgetRefresh()
    {
        if (m_refresh is not { } refresh)
            return;
        m_refresh = null;
        refresh.Cancel();
        if (m_isCodeVerified)
            AnswerLogin(false, m_refreshTokenResultCode);
    }

    /// <summary>The ID token. What the answer says is never logged.</summary>
    private static string? ReadRefresh(WebTransfer answer)
    {
        if (!answer.HasSucceeded)
        {
            Log.Warning(answer.Error);
            return null;
        }
        // Both tokens must be there, though only the ID token is kept.
        Json result = Json.Parse(answer.Text)["AuthenticationResult"];
        if (!result.Exists)
            Log.Warning("malformed refresh response");
        else if (result["IdToken"].Text is not { Length: > 0 } idToken)
            Log.Warning("couldn't get IdToken");
        else if (result["AccessToken"].Text is not { Length: > 0 })
            Log.Warning("couldn't get AccessToken");
        else
            return idToken;
        return null;
    }

    private void ReadIdToken(string token)
    {
        // Needs at least three parts between dots and reads the second: "a.b" changes nothing.
        if (token.Split('.') is not [_, var payload, _, ..])
            return;
        try
        {
            Json claims = Json.Parse(Encoding.UTF8.GetString(Base64Url.DecodeFromChars(payload)));
            if (claims.Exists)
                (m_userEmail, m_userID) = (claims["email"].Text, claims["cognito:username"].Text);
        }
        catch (FormatException e)
        {
            Log.Warning($"Failed to decode id token?{e.Message}");
        }
    }

    private void HandleRefreshTokenStatus()
    {
        if (!m_didRefeshToken)
            return;
        m_didRefeshToken = false;
        if (m_idToken is not null)
            RetryAllPendingTokenRefreshOperations();
        else
        {
            // Only a refusal counts against the login. After a 503 the refresh token stays for a
            // later try, while the waiting requests fail all the same.
            if (m_refreshTokenResultCode is 400 or 401 && HasRefreshToken())
                HandleRefusal();
            InvalidateAllPendingTokenRefreshOperations();
        }
        if (m_isCodeVerified)
            AnswerLogin(IsAuthenticated(), m_refreshTokenResultCode);
    }
}
