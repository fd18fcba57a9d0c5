namespace Brelun.Content.Cloud;

public sealed partial class CloudManager : I_LoginWithAccessCodeCallback
{
    private const string k_refreshTokenStorageKey = "CloudRT";

    private string? m_refreshToken;

    /// <summary>Present means logged in.</summary>
    private string? m_idToken;

    private string? m_userEmail;
    private I_LoginCallback? m_pendingLoginCallback;

    /// <summary>The code was right: the next refresh answers the pending login.</summary>
    private bool m_isCodeVerified;

    public string? m_userID { get; private set; }

    private string RefreshTokenKey => SecretOf(m_serverURL, k_refreshTokenStorageKey);

    public bool IsAuthenticated() => m_idToken is not null;
    public bool HasRefreshToken() => !string.IsNullOrEmpty(m_refreshToken);
    public string? GetEmail() => m_userEmail;
    public string? GetUserID() => m_userID;

    /// <summary>Logs in, or begins to. False when it can't begin; else the callback is answered once.</summary>
    public bool Login(string? email, string? accessCode, I_LoginCallback? callback)
    {
        if (!HasInternetConnection())
        {
            Log.Warning("No internet!, check before calling me!");
            return false;
        }
        if (callback is null)
        {
            Log.Error("null callback!");
            return false;
        }
        if (string.IsNullOrEmpty(email) || string.IsNullOrEmpty(accessCode))
        {
            Log.Error("invalid email or access code!");
            return false;
        }
        if (!PerformCloudRequest(LoginWithAccessCodeCloudRequest.CreateRequest(email, accessCode, this)))
            return false;
        m_pendingLoginCallback = callback;
        return true;
    }

    public void LoginWithAccessCodeComplete(LoginWithAccessCodeResult result)
    {
        m_isCodeVerified = result.status == LoginWithAccessCodeResult.RequestStatus.OK;
        if (m_isCodeVerified)
            HandleNewRefreshToken(result.m_refreshToken!);
        else
            AnswerLogin(false, result.m_httpCode);
    }

    /// <summary>Keeps the token and logs in with it.</summary>
    public void HandleNewRefreshToken(string refreshToken)
    {
        World.Data.Secrets.Set(RefreshTokenKey, refreshToken);
        LogInWith(refreshToken);
    }

    private void LogInWith(string refreshToken)
    {
        (m_refreshToken, m_isNewcomer) = (refreshToken, false);
        // A refresh of the token before is followed by one of this.
        if (m_refresh is null)
            RefreshToken();
    }

    /// <summary>Forgets the login, also on the disk. In a room's services everybody is a guest at least.</summary>
    public void Logout()
    {
        EnterHomeToo(email: null);
        EndLogin();
        if (IsBuiltIn && m_place is { Welcome: null } place)
            EnterAsNewcomer(place);
    }

    /// <summary>The service doesn't know the token any more.</summary>
    private void HandleRefusal()
    {
        Log.Warning("refresh token invalid, logging out");
        bool wasNewcomer = m_isNewcomer;
        EndLogin();
        if (IsBuiltIn && !wasNewcomer && m_place is { } place)
            EnterAsNewcomer(place);
    }

    private void EndLogin()
    {
        World.Data.Secrets.Set(RefreshTokenKey, "");
        ForgetLogin();
    }

    private void ForgetLogin()
    {
        (m_userID, m_refreshToken, m_idToken, m_userEmail) = (null, null, null, null);
        ForgetRefresh();
        InvalidateAllPendingTokenRefreshOperations();
    }

    private void RestoreLogin()
    {
        // Preferences can be read by anyone. When tokens were kept there, there was one place for all.
        string plain = World.Data.Preferences.Get(k_refreshTokenStorageKey, "");
        if (plain.Length > 0)
        {
            World.Data.Secrets.Set(IsBuiltIn ? k_refreshTokenStorageKey : RefreshTokenKey, plain);
            World.Data.Preferences.Remove(k_refreshTokenStorageKey);
        }
        if (World.Data.Secrets.Get(RefreshTokenKey) is { Length: > 0 } stored)
            HandleNewRefreshToken(stored);
    }

    private void AnswerLogin(bool didLogin, int resultCode)
    {
        I_LoginCallback? callback = m_pendingLoginCallback;
        (m_pendingLoginCallback, m_isCodeVerified) = (null, false);
        if (didLogin && m_userEmail is { Length: > 0 } email)
            EnterHomeToo(email);
        callback.OrNull()?.LoginResult(didLogin, resultCode);
    }
}
