/*
 * Gets the imports the logged-in user has collected and turns them into BrelunImport objects.
 * ExecuteAsTask asks by GraphQL with the current user id and keeps a GetImportsResult;
 * FinalizeRequest hands it to the callback, or an empty one if nothing was kept. The result starts
 * as ERROR and becomes SUCCESS only after the whole list was read, so each missing node leaves it
 * at ERROR.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_GetImportsCallback
{
    void FetchImportsComplete(GetImportsResult result);
}

/// <summary>Asks for what the user has collected on the web.</summary>
public sealed class GetImportsCloudRequest : CloudRequest
{
    private I_GetImportsCallback? m_callback;
    private GetImportsResult? m_fetchedImport;

    public static I_CloudRequest CreateRequest(I_GetImportsCallback callback)
    {
        var request = Create<GetImportsCloudRequest>("GetImports");
        request.m_callback = callback;
        return request;
    }

    public override bool Validate() => m_callback.IsAlive();
    public override bool RequiresAuthentication() => true;

    public override void ExecuteAsTask(string serverURL) => AskGraphQL(serverURL, GraphQL.Imports(CloudManager.Instance.GetUserID()), answer =>
    {
        m_fetchedImport = new GetImportsResult();
        if (HasAnswer(answer))
            m_fetchedImport.LoadFromJSON(answer.Text);
        else
            m_fetchedImport.result = CloudRequestResult.NETWORK_ERROR;
    });

    public override void FinalizeRequest(bool shouldReportError)
    {
        // Unlike a null result, the substitute lets the callback hear of a request that never got
        // an answer: it has no imports and the result ERROR.
        GetImportsResult imports = m_fetchedImport ?? new GetImportsResult();
        // Overrides whatever the answer said, even NETWORK_ERROR or SUCCESS. Imports that were
        // already read stay in the list.
        if (shouldReportError)
            imports.result = CloudRequestResult.UNAUTHORIZED;
        m_callback.OrNull()?.FetchImportsComplete(imports);
    }

    /// <summary>
    /// Forgets the first answer, so that a retry without one is reported as ERROR and not with the
    /// old imports.
    /// </summary>
    public override void PrepareForRetry() => (m_hasRetried, m_httpCode, m_fetchedImport) = (true, k_notAnswered, null);
}

public sealed class GetImportsResult
{
    private readonly List<BrelunImport> m_importList = [];

    public CloudRequestResult result = CloudRequestResult.ERROR;

    /// <summary>
    /// Gives out the list itself, not a copy: changes by the caller change this result.
    /// </summary>
    public List<BrelunImport> GetImportList() => m_importList;

    internal void LoadFromJSON(string text)
    {
        // Looks up all three levels before checking any; the checks then run from the outside in,
        // so the warning names the outermost node that is missing.
        Json data = Json.Parse(text)["data"], user = data["user"], imports = user["imports"];
        if (!data.Exists)
            Log.Warning("data node was null");
        else if (!user.Exists)
            Log.Warning("userNode node was null");
        else if (!imports.Exists)
            Log.Warning("importsNode node was null");
        else
        {
            // The cast doesn't check the number, so a type that the enum doesn't name is kept as
            // it is. Missing data or ids become empty strings, and the item is still added.
            foreach (Json item in imports.Items)
                m_importList.Add(new BrelunImport
                {
                    type = (BrelunImport.ImportType)item["type"].Number,
                    title = GameUtils.OneLine(item["name"].Text),
                    data = item["data"].Text ?? "",
                    importId = item["uid"].Text ?? "",
                });
            result = CloudRequestResult.SUCCESS;
        }
    }
}
