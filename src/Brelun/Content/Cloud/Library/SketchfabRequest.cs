/*
 * Joins one web request with the callbacks for its outcome. The setters come first, then send
 * starts the transfer; once that is done, digest calls those who wait for success and getError
 * those who wait for failure, while getProgress can be called in between. The getters read from
 * the transfer, so they have something to tell only between send and dispose.
 */
using Platform.Web;

namespace Brelun.Sketchfab;

/// <summary>One request to the model library, with those who want to hear of it. <see cref="SketchfabAPI"/> sends it.</summary>
public sealed class SketchfabRequest(WebRequest question)
{
    /// <summary>
    /// Null before send and again after dispose; the getters below then answer with empty values or
    /// 0.
    /// </summary>
    private WebTransfer? m_request;
    /// <summary>
    /// There is one place for each kind of callback: setting the same kind again replaces the
    /// earlier one, while different kinds stand side by side.
    /// </summary>
    private UpdateCallback? m_callback, m_failedCallback;
    private TextRequestCallback? m_textCallback, m_failedTextCallback;
    private ResultCodeCallback? m_codeCallback, m_failedCodeCallback;
    private DataRequestCallback? m_dataCallback;
    private HeaderRequestCallback? m_headerCallback;
    private WebRequestCallback? m_webRequestCallback;
    private ProgressCallback? m_progressCallback;

    /// <summary>Asks for what lies at an address.</summary>
    public SketchfabRequest(string url, IReadOnlyDictionary<string, string>? headers = null)
        : this(new WebRequest(url) { Headers = ToList(headers) }) { }

    /// <summary>Sends a form.</summary>
    public SketchfabRequest(string url, IReadOnlyList<(string Name, string Value)> form)
        : this(url, null, form) { }

    /// <summary>Sends a form, or only asks when there is none.</summary>
    public SketchfabRequest(string url, IReadOnlyDictionary<string, string>? headers, IReadOnlyList<(string Name, string Value)>? form)
        : this(new WebRequest(url) { Headers = ToList(headers), Form = form, Method = form is null ? HttpMethod.Get : HttpMethod.Post }) { }

    public bool isValid() => m_request is not null;
    /// <summary>
    /// Done means ended, well or badly; success tells which.
    /// </summary>
    public bool isDone() => m_request is { IsDone: true };
    /// <summary>
    /// Only 200 and 201 count: an answer with 204 is done but no success.
    /// </summary>
    public bool success() => m_request is { IsDone: true, Code: 200 or 201 };

    [Agreed]
    public void setCallback(UpdateCallback callback) => m_callback = callback;
    public void setCallback(TextRequestCallback callback) => m_textCallback = callback;
    [Agreed]
    public void setCallback(ResultCodeCallback callback) => m_codeCallback = callback;
    [Agreed]
    public void setCallback(HeaderRequestCallback callback) => m_headerCallback = callback;
    [Agreed]
    public void setCallback(WebRequestCallback callback) => m_webRequestCallback = callback;
    public void setCallback(DataRequestCallback callback) => m_dataCallback = callback;
    public void setFailedCallback(UpdateCallback callback) => m_failedCallback = callback;
    public void setFailedCallback(TextRequestCallback callback) => m_failedTextCallback = callback;
    public void setFailedCallback(ResultCodeCallback callback) => m_failedCodeCallback = callback;
    public void setProgressCallback(ProgressCallback callback) => m_progressCallback = callback;

    /// <summary>Tells of the success.</summary>
    public void digest()
    {
        // Every kind that was set is called, in this order, each with its own view of the same
        // answer. An exception in one keeps the later ones from being called.
        m_callback?.Invoke();
        m_textCallback?.Invoke(getResponse());
        m_dataCallback?.Invoke(getResponseData());
        m_headerCallback?.Invoke(getResponseHeaders());
        m_codeCallback?.Invoke(getResponseCode());
        m_webRequestCallback?.Invoke(m_request!);
    }

    /// <summary>Tells of the failure, and answers what went wrong.</summary>
    public string getError()
    {
        // Put together before the callbacks run, so that one which disposes of the request can't
        // change the text. Without a transfer the code in it is 0.
        string error = $"{getResponseCode()} {m_request?.Error}";
        m_failedCallback?.Invoke();
        m_failedTextCallback?.Invoke(getResponse());
        m_failedCodeCallback?.Invoke(getResponseCode());
        return error;
    }

    /// <summary>Tells how far it is.</summary>
    public void getProgress()
    {
        if (m_progressCallback is null || m_request is null)
            return;
        // With a form the upload is what takes time, so its progress is told, 1 included.
        // Otherwise the download counts and is told only below 1: 0.5 is passed on, 1 is not, and
        // the end is heard through digest.
        if (question.Form is not null)
            m_progressCallback(m_request.UploadProgress);
        else if (m_request.DownloadProgress < 1)
            m_progressCallback(m_request.DownloadProgress);
    }

    public string getResponse() => m_request?.Text ?? "";
    public byte[] getResponseData() => m_request?.Bytes ?? [];
    public IReadOnlyDictionary<string, string> getResponseHeaders() => m_request?.Headers ?? new Dictionary<string, string>();
    public int getResponseCode() => m_request?.Code ?? 0;

    /// <summary>
    /// Keeps the transfer, which makes isValid true. The owner also provides the world whose web
    /// service sends the question.
    /// </summary>
    internal void send(Component owner) => m_request = owner.World.Web.Send(owner, question);

    /// <summary>Ends the request: nobody is called any more.</summary>
    internal void dispose()
    {
        m_request?.Cancel();
        // From here on isValid, isDone and success are all false, even if the transfer had already
        // succeeded.
        m_request = null;
    }

    /// <summary>
    /// Null becomes an empty list, so a request without headers needs no case of its own.
    /// </summary>
    private static (string, string)[] ToList(IReadOnlyDictionary<string, string>? headers) =>
        headers is null ? [] : [.. headers.Select(header => (header.Key, header.Value))];
}
