/*
 * Holds the session with the model library and supplies the authorization header for its requests.
 * Construction checks a stored token by asking for the user's data, or else tries to enter as a
 * guest. A password login and a guest login both store a token and then ask for the user's data,
 * whose arrival opens the session and tells the manager. Failures of the password or user data
 * request pass through onLoginFailed. The token's key and home are fixed at construction, so the
 * manager makes a new logger when the library's place changes.
 */
using Brelun.Content.Cloud;
using Platform.Storage;
using Platform.Web;

namespace Brelun.Sketchfab;

/// <summary>The login to the model library. Its token outlasts the program, the password never stays.</summary>
public sealed class SketchfabLogger
{
    /// <summary>
    /// Names the old entry among the preferences and is also the base of the secret's key, so
    /// changing it would lose stored logins.
    /// </summary>
    public const string accessTokenKey = "skfb_access_token";

    private const string k_userNameKey = "skfb_username";
    /// <summary>
    /// A stored or guest token shorter than this counts as none.
    /// </summary>
    private const int k_shortestToken = 30;
    private const int k_avatarSize = 50;
    private const int k_wantedAvatarWidth = 100;

    private readonly SketchfabManager m_manager;
    private readonly RefreshCallback? m_refresh;

    /// <summary>Name under which the token is kept: each library has its own.</summary>
    private readonly string m_tokenKey;

    /// <summary>Where the token is good for something; null where the library's address says it.</summary>
    private readonly Uri? m_home;

    /// <summary>Made before it was known whose library this is: no token may go there, and another login follows.</summary>
    private readonly bool m_isTooEarly;

    private SketchfabProfile? m_current;
    private bool m_isUserLogged;
    /// <summary>
    /// Raised while a guest token or the user's data are awaited. Each way out of those requests
    /// must lower it, or IsLoggingIn stays true and EnterAgain only keeps postponing.
    /// </summary>
    private bool m_isEntering;

    internal SketchfabLogger(SketchfabManager manager, RefreshCallback? refresh = null)
    {
        (m_manager, m_refresh) = (manager, refresh);
        (m_tokenKey, m_home, m_isTooEarly) = (PresentTokenKey, CloudManager.Instance.HomeOf(Library), IsPlaceUnknown);
        // Needs m_tokenKey, and must run before Token is read, so that a moved token can already
        // serve this start.
        MoveOldToken();
        username = Preferences.Get(k_userNameKey, "");
        // Nothing is sent from here; the manager's OnServicesChanged replaces this logger, since
        // nobody is logged in with it.
        if (m_isTooEarly)
            return;
        if (Token.Length >= k_shortestToken)
            requestUserData();
        else
            EnterAsGuest();
    }

    public string username { get; private set; }

    /// <summary>The program reaches another library now than the one this login is for.</summary>
    internal bool IsElsewhere => m_tokenKey != PresentTokenKey;

    /// <summary>Whether nobody can say yet if there is a login.</summary>
    internal bool IsLoggingIn => m_isEntering || IsPlaceUnknown;

    private static string Library => ServiceAddresses.Current.Library;
    private static string PresentTokenKey => CloudManager.Instance.SecretOf(Library, accessTokenKey);
    /// <summary>
    /// An address that is a mere path has no host of its own, so while services are still being
    /// looked for it can't be said whose it is.
    /// </summary>
    private static bool IsPlaceUnknown => Library.StartsWith('/') && CloudManager.Instance.IsLookingForServices;

    private Preferences Preferences => m_manager.World.Data.Preferences;
    private Secrets Secrets => m_manager.World.Data.Secrets;
    /// <summary>
    /// Read from the secrets each time, so a token that was stored or deleted counts from the next
    /// request on.
    /// </summary>
    private string Token => m_isTooEarly ? "" : Secrets.Get(m_tokenKey) ?? "";

    public bool isUserLogged() => m_isUserLogged;
    public SketchfabProfile? getCurrentSession() => m_current;

    public void requestAccessToken(string user_name, string user_password)
    {
        // Set before the answer because HandleToken saves this name once the login succeeds.
        username = user_name;
        var request = new SketchfabRequest(new WebRequest(SketchfabManager.Urls.oauth)
        {
            Method = HttpMethod.Post,
            Form = [("username", user_name), ("password", user_password)],
            Home = m_home,
        });
        request.setCallback(HandleToken);
        request.setFailedCallback((string answer) => onLoginFailed(answer, request.getResponseCode()));
        m_manager.GetAPI().registerRequest(request);
    }

    /// <summary>What names the user in a request. Without a login its token is empty.</summary>
    public Dictionary<string, string> getHeader() => new() { ["Authorization"] = $"Bearer {Token}" };

    /// <summary>Asks with the login, if it is this library that is asked.</summary>
    internal SketchfabRequest Ask(string url) => new(new WebRequest(url)
    {
        Headers = SketchfabManager.Urls.IsOwn(m_manager.World, url) ? [.. getHeader().Select(static header => (header.Key, header.Value))] : [],
        Home = m_home,
    });

    public void logout()
    {
        // Only the token and the session go; the user name stays for the next login.
        Secrets.Set(m_tokenKey, null);
        (m_current, m_isUserLogged) = (null, false);
    }

    /// <summary>
    /// Stores only. The session begins when requestUserData has been answered.
    /// </summary>
    public void registerAccessToken(string token) => Secrets.Set(m_tokenKey, token);

    /// <summary>
    /// Having no session counts as basic, so canAccessOwnModels is false then too.
    /// </summary>
    public bool isUserBasic() => m_current is null or { accountLabel: "BASIC" };
    [Agreed]
    public bool canAccessOwnModels() => !isUserBasic();
    /// <summary>
    /// Holds only after requestCanPrivate has been answered with yes for the present session.
    /// </summary>
    [Agreed]
    public bool canPrivate() => m_current is { _userCanPrivate: 1 };
    /// <summary>
    /// The limit itself is already too large: with a limit of 100, 99 passes and 100 doesn't.
    /// Without a session nothing passes.
    /// </summary>
    [Agreed]
    public bool checkUserPlanFileSizeLimit(long size) => m_current is { } user && size < user.maxUploadSize;

    [Agreed]
    public void requestCanPrivate()
    {
        SketchfabRequest request = Ask(SketchfabManager.Urls.userAccount);
        request.setCallback((string answer) =>
        {
            // The session may have ended while the request was under way; the answer is then
            // dropped.
            if (m_current is { } user)
                user._userCanPrivate = Utils.JSONParse(answer)["canProtectModels"].Flag ? 1 : 0;
        });
        m_manager.GetAPI().registerRequest(request);
    }

    /// <summary>Tokens once lay among the preferences, which anybody can read. There was one place for all then.</summary>
    private void MoveOldToken()
    {
        if (!Preferences.Has(accessTokenKey))
            return;
        // Where the library is a mere path, the old token goes under the plain name instead of
        // this library's key, as it wasn't necessarily issued there.
        Secrets.Set(Library.StartsWith('/') ? accessTokenKey : m_tokenKey, Preferences.Get(accessTokenKey, ""));
        // Removed only after it is stored, so a failure in between doesn't lose it. Its absence
        // then ends the moving for good.
        Preferences.Remove(accessTokenKey);
    }

    /// <summary>The library that the program brings along is open to everybody.</summary>
    internal void EnterAsGuest()
    {
        // Without a guest address an account is needed, and m_isEntering must stay unset as no
        // answer would lower it.
        if (SketchfabManager.Urls.guest is not { } address)
            return;
        m_isEntering = true;
        var request = new SketchfabRequest(new WebRequest(address) { Home = m_home });
        request.setFailedCallback(() =>
        {
            m_isEntering = false;
            m_manager.EnterLater();
        });
        request.setCallback((string answer) =>
        {
            m_isEntering = false;
            // Somebody may have got one meanwhile.
            if (Token.Length == 0 && Utils.JSONParse(answer)["access_token"].Text is { Length: >= k_shortestToken } token)
                registerAccessToken(token);
            // Also taken when a token was already stored, for example after a network failure. The
            // flag keeps a refusal from asking for another guest token at once.
            if (Token.Length > 0 && m_current is null)
                requestUserData(isGuest: true);
        });
        m_manager.GetAPI().registerRequest(request);
    }

    private void HandleToken(string answer)
    {
        Preferences.Set(k_userNameKey, username);
        if (Utils.JSONParse(answer)["access_token"].Text is { Length: > 0 } token)
            registerAccessToken(token);
        if (m_current is null)
            requestUserData();
    }

    private void requestUserData(bool isGuest = false)
    {
        m_isEntering = true;
        SketchfabRequest request = Ask(SketchfabManager.Urls.userMe);
        request.setCallback(HandleUserData);
        request.setFailedCallback((string answer) =>
        {
            // Must come first: it deletes a refused token, and the next check relies on that. A
            // refused user token leads straight to the guest login, while a network failure keeps
            // the token and tries again later.
            onLoginFailed(answer, request.getResponseCode());
            if (Token.Length == 0 && !isGuest)
                EnterAsGuest();
            else
                m_manager.EnterLater();
        });
        m_manager.GetAPI().registerRequest(request);
    }

    private void HandleUserData(string answer)
    {
        Json user = Utils.JSONParse(answer);
        // The profile must be in place before the avatar arrives, as ShowAvatar drops a picture
        // without a session.
        m_current = new SketchfabProfile(user["username"].Text ?? "", user["displayName"].Text ?? "", user["account"].Text);
        // Only an image exactly 100 wide is fetched, to be reduced to 50 by 50. If there is none,
        // the empty address makes requestAvatar return without asking.
        requestAvatar(user["avatar"]["images"].Items.FirstOrDefault(static image => image["width"].Number == k_wantedAvatarWidth)["url"].Text ?? "");
        (m_isUserLogged, m_isEntering) = (true, false);
        // Comes last, so that whoever is told finds the session open.
        m_manager.OnLoginComplete();
    }

    private void requestAvatar(string url)
    {
        if (Token.Length < k_shortestToken)
        {
            Log.Info("Access token is invalid or inexistant");
            return;
        }
        if (url.Length == 0)
            return;
        SketchfabRequest request = Ask(url);
        // Decoding and resizing run as background work, and ShowAvatar receives the result.
        request.setCallback((byte[] picture) => m_manager.World.Background.Run(m_manager, () => MakeAvatar(picture), ShowAvatar));
        m_manager.GetAPI().registerRequest(request);
    }

    private static Texture? MakeAvatar(byte[] file) =>
        PictureFile.Load(file) is { } picture ? TextureResampler.Resample(picture, k_avatarSize, k_avatarSize) : null;

    private void ShowAvatar(Texture? picture)
    {
        // The user may have logged out meanwhile, or the file may not have been a readable
        // picture.
        if (m_current is null || picture is null)
        {
            Log.Info("Invalid call avatar");
            return;
        }
        m_current.setAvatar(picture);
        m_refresh?.Invoke();
    }

    /// <summary>Ends the stored login if it was refused: without a network it must outlast the start.</summary>
    private void onLoginFailed(string answer, int code)
    {
        string? description = Utils.JSONParse(answer)["error_description"].Text;
        // An empty answer is taken for a missing network; otherwise the library's own description
        // is preferred to the general text.
        string reason = answer.Length == 0 ? "No internet?" : string.IsNullOrEmpty(description) ? "Unknown Sketchfab error" : description;
        // These codes count as a refusal. With others, such as 0 or 500, the token stays for
        // another try.
        if (code is 400 or 401 or 403)
            Secrets.Set(m_tokenKey, null);
        (m_current, m_isUserLogged, m_isEntering) = (null, false, false);
        m_manager.OnLoginFail(reason);
    }
}
