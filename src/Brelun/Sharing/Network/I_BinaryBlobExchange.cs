namespace Brelun.Sharing;

/// <summary>Who pushes or pulls a blob; the key is the caller's own and comes back unchanged.</summary>
public interface I_BlobExchangeCallback
{
    void BlobPushComplete(string callbackKey, long blobId);
    void BlobPullComplete(string callbackKey, long blobId, byte[] value);
}

/// <summary>How blobs travel.</summary>
public interface I_BinaryBlobExchangeImplementation
{
    void PushBlob(byte[] blobValue, I_BlobExchangeCallback? callback, string callbackKey);
    void PullBlob(long blobId, I_BlobExchangeCallback callback, string callbackKey);
    void RemoveBlob(long blobId);
    void JoinedRoom(string roomName);
}
