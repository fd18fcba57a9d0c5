namespace Brelun.Core;

/// <summary>
/// Large byte arrays go round the tables: a table carries their blob id, and the bytes follow on their own channel.
/// </summary>
internal sealed partial class PropertyClassComponent : I_BlobExchangeCallback
{
    private readonly Dictionary<string, BinaryBlobEntry> m_binaryBlobEntries = [];

    /// <param name="BlobId">0 while the upload is pending.</param>
    /// <param name="Value">Null while the bytes are on their way here.</param>
    private readonly record struct BinaryBlobEntry(long BlobId, byte[]? Value);

    /// <summary>Bytes that another peer announced are not here yet.</summary>
    public bool AwaitsBlob
    {
        get
        {
            foreach (BinaryBlobEntry entry in m_binaryBlobEntries.Values)
                if (entry.Value is null)
                    return true;
            return false;
        }
    }

    public void RemoveBlobs()
    {
        foreach (BinaryBlobEntry entry in m_binaryBlobEntries.Values)
            BinaryBlobExchange.Instance.OrNull()?.RemoveBlob(entry.BlobId);
    }

    /// <summary>Puts blob ids in place of bytes. What is not uploaded yet is left out: its id follows.</summary>
    public PropertyTable ForTransmission(PropertyTable table)
    {
        var sent = new PropertyTable(table);
        foreach ((string key, object? value) in table)
        {
            if (!IsBlob(key))
                continue;
            if (value is null)
                Forget(key);
            else if (value is not byte[] bytes)
                Log.Error("You can't mark a property as BINARY_BLOB and not have it be a byte array");
            else if (FindUploaded(key, bytes) is { } blobId)
                sent[key] = blobId;
            else
                sent.Remove(key);
        }
        return sent;
    }

    void I_BlobExchangeCallback.BlobPushComplete(string callbackKey, long blobId)
    {
        if (!m_owner.IsAlive())
        {
            BinaryBlobExchange.Instance.RemoveBlob(blobId);
            return;
        }
        if (!m_binaryBlobEntries.TryGetValue(callbackKey, out BinaryBlobEntry entry))
        {
            Log.Error($"how did we get a callback on BlobPushComplete and we don't have an entry? {callbackKey}");
            BinaryBlobExchange.Instance.RemoveBlob(blobId);
            return;
        }
        m_binaryBlobEntries[callbackKey] = entry with { BlobId = blobId };
        m_owner.SendToAll(Id, new PropertyTable { [callbackKey] = blobId });
        // Two values in quick succession: nobody needs the first any more.
        if (entry.BlobId != blobId)
            BinaryBlobExchange.Instance.RemoveBlob(entry.BlobId);
    }

    void I_BlobExchangeCallback.BlobPullComplete(string callbackKey, long blobId, byte[] value)
    {
        if (!m_binaryBlobEntries.TryGetValue(callbackKey, out BinaryBlobEntry entry))
        {
            Log.Error($"how did we get a callback on BlobPullComplete and we don't have an entry? {callbackKey}");
            return;
        }
        if (entry.BlobId != blobId)
        {
            Log.Warning("how did we have a different blobId entry than expected on BlobPullComplete? did we send two updates too quick or something? "
                + $"{callbackKey} had {entry.BlobId} got {blobId}");
            return;
        }
        m_binaryBlobEntries[callbackKey] = entry with { Value = value };
        var arrived = new PropertyTable { [callbackKey] = value };
        Cache(arrived);
        NotifyChanged(arrived);
    }

    private long? FindUploaded(string key, byte[] bytes)
    {
        bool isKnown = m_binaryBlobEntries.TryGetValue(key, out BinaryBlobEntry entry);
        if (isKnown && entry.Value == bytes)
            return entry.BlobId == 0 ? null : entry.BlobId;
        if (isKnown && m_owner.View!.IsMasterOfView())
            BinaryBlobExchange.Instance.RemoveBlob(entry.BlobId);
        m_binaryBlobEntries[key] = new BinaryBlobEntry(0, bytes);
        BinaryBlobExchange.Instance.PushBlob(bytes, this, key);
        return null;
    }

    /// <summary>Puts bytes in place of blob ids. What is not here yet is asked for and comes in a table of its own.</summary>
    private PropertyTable FromTransmission(PropertyTable table)
    {
        var received = new PropertyTable(table);
        foreach ((string key, object? value) in table)
        {
            if (!IsBlob(key))
                continue;
            if (value is null)
            {
                Forget(key);
                continue;
            }
            if (value is not long blobId)
            {
                Log.Error($"{key} came with a {value.GetType().Name} in place of a blob id");
                received.Remove(key);
            }
            else if (m_binaryBlobEntries.TryGetValue(key, out BinaryBlobEntry entry) && entry is { Value: { } bytes } && entry.BlobId == blobId)
            {
                received[key] = bytes;
            }
            else
            {
                m_binaryBlobEntries[key] = new BinaryBlobEntry(blobId, null);
                received.Remove(key);
                BinaryBlobExchange.Instance.PullBlob(blobId, this, key);
            }
        }
        return received;
    }

    private void Forget(string key)
    {
        if (m_binaryBlobEntries.Remove(key, out BinaryBlobEntry entry) && m_owner.View is { } view && view.IsMasterOfView())
            BinaryBlobExchange.Instance.RemoveBlob(entry.BlobId);
    }

    private bool IsBlob(string key) => (m_delegate.GetMetadataFlagsFor(key) & PROPERTY_METADATA.BINARY_BLOB) != 0;
}
