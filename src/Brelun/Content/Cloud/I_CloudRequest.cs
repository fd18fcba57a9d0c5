namespace Brelun.Content.Cloud;

/// <summary>Something that <see cref="CloudManager"/> asks for somebody, whose callback is answered once.</summary>
public interface I_CloudRequest
{
    /// <summary>Whether it has all it needs to run.</summary>
    bool Validate();

    /// <param name="serverURL">The product's own cloud; requests to other services don't use it.</param>
    void ExecuteAsTask(string serverURL);

    /// <summary>Code of the answer: 400 until there is one, 0 when there was none.</summary>
    long GetHTTPResultCode();

    /// <param name="shouldReportError">The login was refused while the request waited for it.</param>
    void FinalizeRequest(bool shouldReportError);

    void CancelRequest();
    bool RequiresAuthentication();
    void PrepareForRetry();
    bool HasRetried();
    SceneObject GetSceneObject();
}

public enum CloudRequestResult { ERROR = 0, SUCCESS = 1, NETWORK_ERROR = 2, UNAUTHORIZED = 3 }
