namespace Brelun.Sharing;

/// <summary>Takes blobs nowhere and says so: for looking at what callers do.</summary>
[Agreed]
public sealed class BinaryBlobExchangeWebImplementation : Component, I_BinaryBlobExchangeImplementation
{
    public void JoinedRoom(string roomName) => Log.Error($"JoinedRoom {roomName}");
    public void PullBlob(long blobId, I_BlobExchangeCallback callback, string callbackKey) => Log.Error($"Pull {blobId}");
    public void PushBlob(byte[] blobValue, I_BlobExchangeCallback? callback, string callbackKey) => Log.Error($"Push {blobValue.Length}");
    public void RemoveBlob(long blobId) => Log.Error($"Remove {blobId}");
}
