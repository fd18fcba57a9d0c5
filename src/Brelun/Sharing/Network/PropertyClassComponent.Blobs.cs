namespace Brelun.Sharing;

/// <summary>
/// Large byte arrays go round the tables: a table carries their blob id, and the bytes follow on their own channel.
/// </summary>
internal sealed partial class PropertyClassComponent
{
    /// <summary>Seconds after which bytes count as given up by who promised them, when others take their place.</summary>
    private const double k_longWait = 100;

    private readonly Dictionary<string, BinaryBlobEntry> m_binaryBlobEntries = [];

    /// <param name="BlobId">What the others know: during an upload still the id of the bytes before. 0 for none.</param>
    /// <param name="Value">Null while the bytes are on their way here.</param>
    /// <param name="IsUploading">The value has no id yet.</param>
    /// <param name="IsOwn">The id was made here.</param>
    /// <param name="Sender">Who promised bytes that are on their way.</param>
    /// <param name="Since">When.</param>
    private readonly record struct BinaryBlobEntry(long BlobId, byte[]? Value, bool IsUploading = false, bool IsOwn = false, int Sender = 0, double Since = 0);

    /// <summary>Waits for the bytes of one property to be sent or to come.</summary>
    /// <param name="Uploaded">By the end of the upload the property may hold others.</param>
    private sealed record Transfer(PropertyClassComponent Owner, byte[]? Uploaded = null) : I_BlobExchangeCallback
    {
        public void BlobPushComplete(string callbackKey, long blobId) => Owner.Announce(callbackKey, blobId, Uploaded!);
        public void BlobPullComplete(string callbackKey, long blobId, byte[] value) => Owner.TakeBytes(callbackKey, blobId, value);
    }

    /// <summary>Since when bytes that another peer announced have been on their way; null when all are here.</summary>
    public double? AwaitsBlobSince
    {
        get
        {
            double? since = null;
            foreach (BinaryBlobEntry entry in m_binaryBlobEntries.Values)
                if (entry.Value is null && Members.KeepsPromises(entry.Sender))
                    since = Math.Min(since ?? double.PositiveInfinity, entry.Since);
            return since;
        }
    }

    public bool IsUploading => m_binaryBlobEntries.Values.Any(entry => entry.IsUploading);

    /// <summary>Bytes are missing whose sender has left.</summary>
    public bool HasLostBytes => m_binaryBlobEntries.Values.Any(IsLost);

    public bool HasBytes => Properties.Keys.Any(IsBlob);

    private ByteShares Members => m_owner.World.Service<ByteShares>();

    public IEnumerable<long> UsedBlobs => m_binaryBlobEntries.Values.Select(entry => entry.BlobId);

    /// <summary>
    /// Gives up bytes that were promised since a time: who promised them can't keep others from saving any more. What
    /// the property held before is shared again.
    /// </summary>
    public void GiveUpBytesSince(double time)
    {
        foreach ((string key, BinaryBlobEntry entry) in m_binaryBlobEntries.ToArray())
        {
            if (entry.Value is not null || entry.Since > time)
                continue;
            Members.NoteBrokenPromise(entry.Sender);
            if (Properties.TryGetValue(key, out object? before) && m_owner.View is { } view && view.IsMasterOfView())
                Set(new PropertyTable { [key] = before });
        }
    }

    /// <summary>Shares again what the properties held before bytes that never came.</summary>
    public void PutBackLost() =>
        Set(m_binaryBlobEntries.Where(pair => IsLost(pair.Value)).ToDictionary(pair => pair.Key, pair => Properties.GetValueOrDefault(pair.Key)));

    private bool IsLost(BinaryBlobEntry entry) => entry.Value is null && entry.Sender != 0 && m_owner.World.Room.FindPlayer(entry.Sender) is null;

    /// <summary>Removes the blobs of an object that ends. Its master may not have heard of all that was uploaded for it.</summary>
    public void RemoveBlobs(bool isMaster)
    {
        foreach (BinaryBlobEntry entry in m_binaryBlobEntries.Values)
            if (isMaster || entry.IsOwn)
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
        return LeaveOutSenseless(sent);
    }

    /// <summary>All present values, as a newcomer gets them.</summary>
    public PropertyTable ForNewcomer() => ForNewcomer(Properties.Keys.Union(m_binaryBlobEntries.Keys));

    /// <summary>
    /// Present values of some keys, as a newcomer gets them; null for what was removed. Of bytes that are still being
    /// uploaded everybody hears later.
    /// </summary>
    public PropertyTable ForNewcomer(IEnumerable<string> keys)
    {
        var told = new PropertyTable();
        foreach (string key in keys)
            if (m_binaryBlobEntries.TryGetValue(key, out BinaryBlobEntry entry) && entry.BlobId != 0)
                told[key] = entry.BlobId;
            else if (!IsBlob(key) || !Properties.TryGetValue(key, out object? value))
                told[key] = Properties.GetValueOrDefault(key);
            else if (value is byte[] bytes)
                FindUploaded(key, bytes);
        return LeaveOutSenseless(told);
    }

    private void Announce(string key, long blobId, byte[] bytes)
    {
        BinaryBlobEntry entry = m_binaryBlobEntries.GetValueOrDefault(key);
        if (!entry.IsUploading || entry.Value != bytes || !m_owner.IsAlive())
        {
            BinaryBlobExchange.Instance.RemoveBlob(blobId);
            return;
        }
        m_binaryBlobEntries[key] = new BinaryBlobEntry(blobId, bytes, IsOwn: true);
        Send(new PropertyTable { [key] = blobId }, []);
        Discard(entry.BlobId);
    }

    private void TakeBytes(string key, long blobId, byte[] value)
    {
        if (!m_binaryBlobEntries.TryGetValue(key, out BinaryBlobEntry entry))
        {
            Log.Warning($"how did we get a callback on BlobPullComplete and we don't have an entry? {key}");
            return;
        }
        if (entry.BlobId != blobId || entry.IsUploading)
        {
            Log.Warning("how did we have a different blobId entry than expected on BlobPullComplete? did we send two updates too quick or something? "
                + $"{key} had {entry.BlobId} got {blobId}");
            return;
        }
        m_binaryBlobEntries[key] = entry with { Value = value };
        var arrived = new PropertyTable { [key] = value };
        Cache(arrived);
        NotifyChanged(arrived);
    }

    private long? FindUploaded(string key, byte[] bytes)
    {
        if (m_binaryBlobEntries.TryGetValue(key, out BinaryBlobEntry entry) && entry.Value == bytes)
            return entry.IsUploading ? null : entry.BlobId;
        m_binaryBlobEntries[key] = new BinaryBlobEntry(entry.BlobId, bytes, IsUploading: true, entry.IsOwn);
        BinaryBlobExchange.Instance.PushBlob(bytes, new Transfer(this, bytes), key);
        return null;
    }

    /// <summary>Puts bytes in place of blob ids. What is not here yet is asked for and comes in a table of its own.</summary>
    private PropertyTable FromTransmission(PropertyTable table, int sender)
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
            else if (m_binaryBlobEntries.TryGetValue(key, out BinaryBlobEntry entry) && entry is { Value: { } bytes, IsUploading: false } && entry.BlobId == blobId)
            {
                received[key] = bytes;
            }
            else
            {
                if (entry is { BlobId: not 0, Value: null } && m_owner.World.Clock.Time > entry.Since + k_longWait)
                    Members.NoteBrokenPromise(entry.Sender);
                if (entry.BlobId != blobId)
                    Forget(key);
                m_binaryBlobEntries[key] = new BinaryBlobEntry(blobId, null, Sender: sender, Since: m_owner.World.Clock.Time);
                received.Remove(key);
                BinaryBlobExchange.Instance.PullBlob(blobId, new Transfer(this), key);
            }
        }
        return received;
    }

    private void Forget(string key)
    {
        if (m_binaryBlobEntries.Remove(key, out BinaryBlobEntry entry))
            Discard(entry.BlobId);
    }

    /// <summary>Lets go of bytes that nobody needs any more; one peer tells the others.</summary>
    private void Discard(long blobId)
    {
        if (m_owner.View is { } view && view.IsMasterOfView())
            BinaryBlobExchange.Instance.RemoveBlob(blobId);
    }

    private bool IsBlob(string key) => (m_delegate.GetMetadataFlagsFor(key) & PROPERTY_METADATA.BINARY_BLOB) != 0;
}
