namespace Brelun.Sharing;

/// <summary>The channel for byte arrays that are too large for property tables.</summary>
public sealed class BinaryBlobExchange : Singleton<BinaryBlobExchange>
{
    /// <summary>Another way for blobs to travel; without one they go through the room.</summary>
    [Authored(optional: true)]
    public Template? m_implementationPrefab;

    private I_BinaryBlobExchangeImplementation m_implementation = null!;

    protected override void OnCreated() => m_implementation = m_implementationPrefab is { } template
        ? World.Instantiate(template, SceneObject).Get<I_BinaryBlobExchangeImplementation>()!
        : SceneObject.Add<BinaryBlobExchangeRealtimeNetwork>();

    /// <summary>Hands bytes to every peer. Their id comes with the callback.</summary>
    public void PushBlob(byte[] blobValue, I_BlobExchangeCallback? callback, string callbackKey) =>
        m_implementation.PushBlob(blobValue, callback, callbackKey);

    /// <summary>Asks for bytes, which come with the callback once they are here.</summary>
    public void PullBlob(long blobId, I_BlobExchangeCallback callback, string callbackKey) =>
        m_implementation.PullBlob(blobId, callback, callbackKey);

    public void RemoveBlob(long blobId) => m_implementation.RemoveBlob(blobId);
    public void JoinedRoom(string roomName) => m_implementation.JoinedRoom(roomName);
}
