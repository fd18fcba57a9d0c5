using System.Text;
using Brelun.Sketchfab;

namespace Brelun.Content.Cloud;

public interface I_SketchfabLoginCallback
{
    void LoginResult(bool didLogin, string errorMessage);
}

public interface I_SketchfabModelInfoCallback
{
    /// <param name="aModel">What is known of it; null for nothing at all.</param>
    /// <param name="responseCode">200 when the details are there, 0 without a network.</param>
    void ModelDetailsRetrieved(SketchfabModel? aModel, int responseCode);
}

/// <summary>The way to the model library: login, search, and what is known of each model.</summary>
public sealed partial class SketchfabManager : Singleton<SketchfabManager>
{
    private const float k_untilNextTry = 5;

    private readonly Dictionary<string, List<I_SketchfabModelInfoCallback>> m_pendingModelDetailsCallbacks = [];
    private SketchfabAPI m_api = null!;
    private SketchfabLogger m_auth = null!;
    private SketchfabBrowserManager m_browserManager = null!;
    private I_SketchfabLoginCallback? m_pendingLoginCallback;
    private SketchfabBrowserManager.SketchfabSearchCallback? m_pendingSearchCallback;

    public SketchfabAPI GetAPI() => m_api;
    public SketchfabLogger GetLogger() => m_auth;

    internal DrawnPictures DrawnPictures { get; private set; } = null!;

    public bool IsLoggedIn() => m_auth.isUserLogged();

    /// <summary>Whether a login is under way; it will soon show whether anybody is logged in.</summary>
    internal bool IsLoggingIn => m_auth.IsLoggingIn;

    /// <summary>Logs into the model library. False when it can't begin; else the callback is answered once.</summary>
    public bool Login(string? email, string? password, I_SketchfabLoginCallback? callback)
    {
        if (!CloudManager.Instance.HasInternetConnection())
        {
            Log.Warning("No internet!, check before calling me!");
            return false;
        }
        if (callback is null)
        {
            Log.Error("null callback!");
            return false;
        }
        if (string.IsNullOrEmpty(email) || string.IsNullOrEmpty(password))
        {
            Log.Error("invalid email or access code!");
            return false;
        }
        if (m_auth.isUserLogged())
        {
            Log.Error($"already logged {m_auth.getCurrentSession()?.displayName}");
            return false;
        }
        m_pendingLoginCallback = callback;
        m_auth.requestAccessToken(email, password);
        return true;
    }

    public void Logout()
    {
        Cancel(EnterAgain);
        if (m_auth.isUserLogged())
            m_auth.logout();
    }

    public SketchfabProfile? GetProfile()
    {
        if (m_auth.isUserLogged())
            return m_auth.getCurrentSession();
        Log.Error("Not logged in!, ask first");
        return null;
    }

    /// <summary>Kinds of models to search for. Empty until they have arrived.</summary>
    [Agreed]
    public List<string> GetSearchCategories() => m_browserManager.getCategories();

    /// <param name="callback">Hears of this search and of all its pages, until the next search.</param>
    public void PerformSearch(string text, bool featured, bool animated, SORT_BY sortby, TRIANGLES_FILTER maxTriangles,
        SketchfabBrowserManager.SketchfabSearchCallback callback)
    {
        m_pendingSearchCallback = callback;
        m_browserManager.search(text, featured, animated, sortby, "", maxTriangles, TRIANGLES_FILTER.ANY, myModels: false);
    }

    public void RepeatSearch() => m_browserManager.RequestSameResults();
    public bool HasNextSearchResults() => m_browserManager.hasNextResults();
    public bool HasPreviousSearchResults() => m_browserManager.hasPreviousResults();
    public void RequestNextSearchResults() => m_browserManager.requestNextResults();
    public void RequestPreviousSearchResults() => m_browserManager.requestPreviousResults();

    /// <summary>Answers at once when the details are known.</summary>
    public void FetchModelDetails(string modelId, I_SketchfabModelInfoCallback? aCallback)
    {
        if (m_browserManager.IsModelDetailsReady(modelId))
        {
            aCallback?.ModelDetailsRetrieved(m_browserManager.getModel(modelId), 200);
            return;
        }
        if (aCallback is not null)
        {
            if (!m_pendingModelDetailsCallbacks.TryGetValue(modelId, out List<I_SketchfabModelInfoCallback>? waiting))
                m_pendingModelDetailsCallbacks[modelId] = waiting = [];
            waiting.Add(aCallback);
        }
        m_browserManager.fetchModelDetails(modelId, code => OnFetchModelDetailsFailed(modelId, code));
    }

    /// <summary>Puts each sentence on a line of its own.</summary>
    public static string SplitPeriodsAsNewLines(string? text)
    {
        var lines = new StringBuilder();
        foreach (string sentence in (text ?? "").Split(". ", StringSplitOptions.RemoveEmptyEntries))
            lines.Append(sentence).Append(".\n");
        return lines.ToString();
    }

    internal void OnLoginComplete()
    {
        World.NotifyAll("OnLibraryEntered");
        if (TakeLoginCallback() is not { } callback)
            return;
        callback.LoginResult(true, "");
        m_browserManager.checkValidity();
    }

    internal void OnLoginFail(string reason) => TakeLoginCallback()?.LoginResult(false, reason);

    /// <summary>Tries to log in again after a while: where everybody may enter, only the line can have failed.</summary>
    internal void EnterLater()
    {
        Cancel(EnterAgain);
        After(k_untilNextTry, EnterAgain);
    }

    private void EnterAgain()
    {
        if (m_auth.IsLoggingIn)
            EnterLater();
        else if (!m_auth.isUserLogged())
            m_auth.EnterAsGuest();
    }

    protected override void OnCreated()
    {
        DrawnPictures = SceneObject.Add<DrawnPictures>();
        m_api = new SketchfabAPI(this);
        m_auth = new SketchfabLogger(this);
        m_browserManager = new SketchfabBrowserManager(this, HandleSearchResults, OnModelDetailsFetched);
    }

    protected override void OnFrame() => m_api.Update();

    [Notice]
    private void OnServicesChanged()
    {
        // Whoever was asked before the services stood didn't answer.
        if (m_auth.IsElsewhere || !m_auth.isUserLogged())
            m_auth = new SketchfabLogger(this);
    }

    private I_SketchfabLoginCallback? TakeLoginCallback()
    {
        I_SketchfabLoginCallback? callback = m_pendingLoginCallback;
        m_pendingLoginCallback = null;
        return callback.OrNull();
    }

    private void HandleSearchResults(int resultCode, List<SketchfabModel>? results)
    {
        if (m_pendingSearchCallback is null)
            Log.Error("Got results but no callback?");
        m_pendingSearchCallback?.Invoke(resultCode, results);
    }

    private void OnModelDetailsFetched(SketchfabModel model) => AnswerWaiting([.. m_pendingModelDetailsCallbacks.Keys.Where(m_browserManager.IsModelDetailsReady)], 200);

    /// <summary>
    /// Tells who waits that a model's details don't come. Without a network, or beyond the limit, all fail; a model
    /// that is gone concerns nobody else.
    /// </summary>
    private void OnFetchModelDetailsFailed(string modelId, long responseCode) =>
        AnswerWaiting(responseCode is 0 or 429 ? [.. m_pendingModelDetailsCallbacks.Keys] : [modelId], (int)responseCode);

    private void AnswerWaiting(string[] models, int responseCode)
    {
        foreach (string uid in models)
        {
            if (!m_pendingModelDetailsCallbacks.Remove(uid, out List<I_SketchfabModelInfoCallback>? waiting))
                continue;
            SketchfabModel? model = m_browserManager.getModel(uid);
            foreach (I_SketchfabModelInfoCallback callback in waiting)
                if (callback.IsAlive())
                    Callbacks.RunGuarded(() => callback.ModelDetailsRetrieved(model, responseCode), "exception at m_completedModelInfoCallbacks");
        }
    }
}
