using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>Asks the built-in cloud for a way to the user's imports in a browser, which needs no login then.</summary>
internal sealed class ImportPageCloudRequest : CloudRequest
{
    private Action<string?>? m_callback;
    private string? m_key;

    /// <param name="callback">Gets a key that opens the page once, or null.</param>
    internal static I_CloudRequest CreateRequest(Action<string?> callback)
    {
        var request = Create<ImportPageCloudRequest>("ImportPage");
        request.m_callback = callback;
        return request;
    }

    public override bool Validate() => m_callback is not null;
    public override bool RequiresAuthentication() => true;

    public override void ExecuteAsTask(string serverURL) => AskCloud(serverURL + "/page", "{}", answer =>
    {
        if (HasAnswer(answer))
            m_key = Json.Parse(answer.Text)["key"].Text;
    });

    public override void FinalizeRequest(bool shouldReportError) => m_callback!(m_key);
}
