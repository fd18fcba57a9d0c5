/*
 * Asks the GraphQL service about one room and hands the answer to a callback. CreateRequest stores
 * the room id and callback, ExecuteAsTask turns the web answer into a RemoteRoomDetails, and
 * FinalizeRequest passes that on. The two later steps share only m_fetchedDetails, so the answer
 * must be read before the request is finalized. Failures travel in the status of the details:
 * NETWORK_ERROR without a usable answer, INVALID when the answer lacks something.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_FetchRoomDetailsCallback
{
    void FetchRoomDetailsComplete(RemoteRoomDetails details);
}

/// <summary>Asks whose room a code means, and what it is called.</summary>
public sealed class FetchRoomDetailsCloudRequest : CloudRequest
{
    private string? m_roomId;
    private I_FetchRoomDetailsCallback? m_callback;
    private RemoteRoomDetails? m_fetchedDetails;

    public static I_CloudRequest CreateRequest(string roomId, I_FetchRoomDetailsCallback callback)
    {
        var request = Create<FetchRoomDetailsCloudRequest>("FetchRoomDetails");
        (request.m_roomId, request.m_callback) = (roomId, callback);
        return request;
    }

    public override bool Validate() => m_roomId is not null;
    public override bool RequiresAuthentication() => true;

    public override void ExecuteAsTask(string serverURL) => AskGraphQL(serverURL, GraphQL.Room(m_roomId!), answer =>
    {
        m_fetchedDetails = new RemoteRoomDetails();
        if (HasAnswer(answer))
            m_fetchedDetails.LoadFromJSON(m_roomId!, answer.Text);
        else
            m_fetchedDetails.status = RemoteRoomDetails.RoomCodeStatus.NETWORK_ERROR;
    });

    public override void FinalizeRequest(bool shouldReportError)
    {
        // Without any details, as after PrepareForRetry when no new answer came, the callback
        // isn't called at all.
        if (m_fetchedDetails is not null)
            m_callback.OrNull()?.FetchRoomDetailsComplete(m_fetchedDetails);
    }

    /// <summary>
    /// Drops the details of the first try, so that they can't be reported as the result of the
    /// second.
    /// </summary>
    public override void PrepareForRetry() => (m_hasRetried, m_httpCode, m_fetchedDetails) = (true, k_notAnswered, null);
}

public sealed class RemoteRoomDetails
{
    public string roomId = "";
    public string title = "";
    public string description = "";
    public string ownerId = "";
    public RoomCodeStatus status;

    public enum RoomCodeStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    /// <summary>
    /// Begins with INVALID, because the zero value of the status is OK and the early returns would
    /// otherwise report success.
    /// </summary>
    internal void LoadFromJSON(string id, string text)
    {
        (roomId, status) = (id, RoomCodeStatus.INVALID);
        Json data = Json.Parse(text)["data"], room = data["room"];
        if (!data.Exists)
        {
            Log.Warning("could not find data node");
            return;
        }
        if (!room.Exists)
        {
            Log.Warning("could not find room node");
            return;
        }
        // A missing owner doesn't end the reading: title and description are still filled in, but
        // the null owner id below keeps the status INVALID.
        if (!room["owner"].Exists)
            Log.Warning("could not find owner node");
        string? itsTitle = room["title"].Text, itsDescription = room["description"].Text, itsOwner = room["owner"]["uid"].Text;
        (title, description, ownerId) = (GameUtils.OneLine(itsTitle), itsDescription ?? "", itsOwner ?? "");
        // Only null counts as missing. A room with the description "" is OK, one without a
        // description node is INVALID.
        if (itsTitle is null || itsDescription is null || itsOwner is null)
            Log.Warning($"something was null:{itsTitle} d {itsDescription} o {itsOwner}");
        else
            status = RoomCodeStatus.OK;
    }
}
