/*
 * Asks the video service about one film and hands the outcome to a callback. CreateRequest stores
 * the callback and a fresh YoutubeInfoResult, ExecuteAsTask fills that result from the answer, and
 * FinalizeRequest passes it on. Failures travel in the result's status and httpCode, so a receiver
 * has to look at these before it uses the films.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_YoutubeInfoCallback
{
    void YoutubeInfoComplete(YoutubeInfoResult result);
}

/// <summary>Asks what a film is called, who made it, and how it may be shown.</summary>
public sealed class YouTubeInfoCloudRequest : CloudRequest
{
    private I_YoutubeInfoCallback? m_callback;
    private YoutubeInfoResult m_infoResult = new("");

    public static I_CloudRequest CreateRequest(I_YoutubeInfoCallback callback, string videoId)
    {
        var request = Create<YouTubeInfoCloudRequest>("YTInfo");
        (request.m_callback, request.m_infoResult) = (callback, new YoutubeInfoResult(videoId));
        return request;
    }

    public override bool Validate() => m_callback.IsAlive();

    public override void ExecuteAsTask(string serverURL)
    {
        ServiceAddresses services = ServiceAddresses.Current;
        // Escaping keeps the id a single query value: "a&b" is sent as "a%26b" and can't add a
        // parameter.
        string id = Uri.EscapeDataString(m_infoResult.videoId);
        // The parts named here are those that LoadFromJSON reads. Statistics aren't among them, so
        // they stay null in each film's YTData.
        var request = new WebRequest($"{services.VideoData}/youtube/v3/videos/?id={id}&part=snippet,contentDetails,status&key={services.VideoKey}")
        {
            LargestAnswer = SearchAnswers.k_largestPage,
        };
        Ask(request, answer =>
        {
            m_infoResult.httpCode = answer.Code;
            if (HasAnswer(answer))
                m_infoResult.LoadFromJSON(answer.Text);
            else
                m_infoResult.status = YoutubeInfoResult.RequestStatus.NETWORK_ERROR;
        });
    }

    /// <summary>
    /// Without the callback FinalizeRequest has nobody to tell.
    /// </summary>
    public override void CancelRequest() => m_callback = null;

    public override void FinalizeRequest(bool shouldReportError) => m_callback.OrNull()?.YoutubeInfoComplete(m_infoResult);
}

/// <param name="videoId">The one that was asked about.</param>
public sealed class YoutubeInfoResult(string videoId)
{
    private readonly List<BrelunImport> m_results = [];

    public RequestStatus status = RequestStatus.OK;
    /// <summary>
    /// Stands until an answer brings its own code.
    /// </summary>
    public int httpCode = 400;

    public enum RequestStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    public string videoId { get; } = videoId;
    public IReadOnlyList<BrelunImport> GetResults() => m_results;

    internal void LoadFromJSON(string text)
    {
        // The films are appended to m_results, so a second call on the same result would add to
        // the first one's.
        Json items = Json.Parse(text)["items"];
        foreach (Json item in items.Items)
        {
            YouTubeDataStructures.SetSnippet(item["snippet"], out YTSnippet snippet);
            YouTubeDataStructures.SetContentDetails(item["contentDetails"], out YTContentDetails details);
            YouTubeDataStructures.SetStatus(item["status"], out YTStatus filmStatus);
            m_results.Add(new YTData(item["id"].Text, snippet, details, filmStatus).ToImport());
        }
        // Depends on whether "items" exists, not on how many films were read from it.
        status = items.Exists ? RequestStatus.OK : RequestStatus.INVALID;
    }
}
