/*
 * Gets the temporary address of a model's packed file and shares one request among those who ask
 * while it runs. FetchDownloadURL queues the callbacks and sends only when nothing is under way;
 * TakeLink stores the address with its lifetime, and AnswerWaiting then empties the queue with
 * success or failure. HasDownloadURL tells whether the stored address can still be used.
 */
using Platform.Web;

namespace Brelun.Sketchfab;

public sealed partial class SketchfabModel
{
    private readonly List<(UpdateCallback? Success, ResultCodeCallback? Fail)> m_pendingFetchCallbacks = [];
    private SketchfabRequest? m_currentFetchURLRequest;

    /// <summary>It holds for a while only.</summary>
    public string tempDownloadUrl { get; private set; } = "";

    /// <summary>Seconds for which the address can be used.</summary>
    public int urlValidityDuration { get; private set; }

    /// <summary>When the address came, in seconds since the start.</summary>
    public double downloadRequestTime { get; private set; }

    /// <summary>
    /// An address taken at second 100 with a validity of 300 counts until just before second 400.
    /// </summary>
    public bool HasDownloadURL() => tempDownloadUrl.Length > 0 && m_manager.World.Clock.UnscaledTime - downloadRequestTime < urlValidityDuration;

    /// <summary>Asks where the packed model lies. All who ask meanwhile get the same answer.</summary>
    public void FetchDownloadURL(UpdateCallback? onSuccess, ResultCodeCallback? onFail)
    {
        m_pendingFetchCallbacks.Add((onSuccess, onFail));
        // The stored address is not consulted, so with no request under way this asks again even
        // while HasDownloadURL is true.
        if (m_currentFetchURLRequest is not null)
            return;
        SketchfabRequest request = m_currentFetchURLRequest = m_manager.GetLogger().Ask(Utils.buildModelFetchUrl(uid) + "/download");
        request.setCallback((string answer) =>
        {
            Json archive = Utils.JSONParse(answer)["gltf"];
            if (!archive.Exists)
                Log.Error("Unexpected Error: Model download URL is not available");
            else
                TakeLink(archive);
            AnswerWaiting(archive.Exists, request.getResponseCode());
        });
        request.setFailedCallback(() => AnswerWaiting(false, request.getResponseCode()));
        m_manager.GetAPI().registerRequest(request);
    }

    private void TakeLink(Json archive)
    {
        tempDownloadUrl = archive["url"].Text ?? "";
        urlValidityDuration = archive["expires"].Number;
        archiveSize = archive["size"].Number;
        downloadRequestTime = m_manager.World.Clock.UnscaledTime;
    }

    private void AnswerWaiting(bool hasLink, int code)
    {
        // Field and list are cleared before anybody is called, so a callback may call
        // FetchDownloadURL again: that starts a new request and fills the list anew, while this
        // loop runs over its copy.
        m_currentFetchURLRequest = null;
        (UpdateCallback? Success, ResultCodeCallback? Fail)[] waiting = [.. m_pendingFetchCallbacks];
        m_pendingFetchCallbacks.Clear();
        foreach ((UpdateCallback? success, ResultCodeCallback? fail) in waiting)
            Callbacks.RunGuarded(hasLink ? () => success?.Invoke() : () => fail?.Invoke(code), "Callback caused exception");
    }
}
