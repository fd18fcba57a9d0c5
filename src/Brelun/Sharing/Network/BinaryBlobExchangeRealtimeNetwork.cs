namespace Brelun.Sharing;

/// <summary>
/// Sends blobs through the room, one a frame and spaced by their size, so that small messages are not held up. Every
/// peer keeps what it has seen until it is removed or the room changes.
/// </summary>
public sealed partial class BinaryBlobExchangeRealtimeNetwork : RoomListener, I_BinaryBlobExchangeImplementation
{
    private readonly Dictionary<long, byte[]> m_blobIdToValueMap = [];
    private readonly Dictionary<long, PendingCallback> m_pendingPushCallbacks = [];

    /// <summary>Two peers may send the same bytes under one id: each property that waits for them gets them.</summary>
    private readonly Dictionary<long, HashSet<PendingCallback>> m_pendingPullCallbacks = [];

    private readonly Queue<PendingPush> m_pendingPushes = [];

    /// <summary>They wait for all that is new: somebody who comes again and again would keep that from everybody.</summary>
    private readonly Queue<PendingPush> m_pushesForNewcomers = [];

    private List<long> m_pushCallbacksReadyForDelivery = [];
    private List<long> m_pullCallbacksReadyForDelivery = [];
    private NetView? m_networkView;
    private string m_currentRoom = "";
    private double m_nextUploadTimestamp;

    public int m_maxUploadSpeed_KBPS = 1000;

    /// <summary>Blobs that this peer holds.</summary>
    internal int BlobCount => m_blobIdToValueMap.Count;

    private readonly record struct PendingCallback(I_BlobExchangeCallback? Callback, string CallbackKey);

    /// <param name="Target">Null for all peers.</param>
    /// <param name="Due">When it may leave, in the world's time.</param>
    private readonly record struct PendingPush(long BlobId, byte[] Value, Player? Target = null, double Due = 0);

    protected override void OnCreated() => m_networkView = Get<NetView>();

    protected override void OnFrame()
    {
        Upload();
        DeliverPushes();
        DeliverPulls();
        TidyUp();
    }

    public void PushBlob(byte[]? blobValue, I_BlobExchangeCallback? callback, string callbackKey)
    {
        if (blobValue is null)
        {
            Log.Error("why are you pushing a null blob?");
            return;
        }
        long blobId = NewBlobId(blobValue);
        if (callback is not null)
            m_pendingPushCallbacks[blobId] = new PendingCallback(callback, callbackKey);
        m_pendingPushes.Enqueue(new PendingPush(blobId, blobValue));
    }

    public void PullBlob(long blobId, I_BlobExchangeCallback? callback, string callbackKey)
    {
        if (callback is null)
        {
            Log.Error("why are you pulling a blob with no callback?");
            return;
        }
        if (!m_pendingPullCallbacks.TryGetValue(blobId, out HashSet<PendingCallback>? waiting))
            m_pendingPullCallbacks.Add(blobId, waiting = []);
        waiting.Add(new PendingCallback(callback, callbackKey));
        if (m_blobIdToValueMap.ContainsKey(blobId))
            MarkDue(m_pullCallbacksReadyForDelivery, blobId);
    }

    public void RemoveBlob(long blobId)
    {
        if (blobId != 0 && NetManager.Instance.OrNull() is { IsConnected: true })
            m_networkView.OrNull()?.Call(nameof(RPCRemoveBlob), To.All, blobId);
    }

    public void JoinedRoom(string roomName)
    {
        (m_lastBytes, m_hasAsked) = (World.Clock.Time, false);
        if (roomName == m_currentRoom)
            return;
        m_currentRoom = roomName;
        ForgetAll();
        m_pendingPushCallbacks.Clear();
        m_pendingPullCallbacks.Clear();
        m_pushCallbacksReadyForDelivery.Clear();
        m_pullCallbacksReadyForDelivery.Clear();
        m_pendingPushes.Clear();
        m_pushesForNewcomers.Clear();
        m_arrivals.Clear();
    }

    [RemoteCall(Bulk = true)]
    private void RPCPushBlob(long blobId, byte[] value, Sender sender)
    {
        if (!m_blobIdToValueMap.ContainsKey(blobId) && !TryKeep(blobId, value, sender))
            return;
        if (m_pendingPushCallbacks.ContainsKey(blobId))
            MarkDue(m_pushCallbacksReadyForDelivery, blobId);
        if (m_pendingPullCallbacks.ContainsKey(blobId))
            MarkDue(m_pullCallbacksReadyForDelivery, blobId);
    }

    /// <summary>
    /// Called when another peer says that a blob isn't needed any more. This goes on the channel of the blobs, which it
    /// must not overtake.
    /// </summary>
    [RemoteCall(Bulk = true)]
    private void RPCRemoveBlob(long blobId)
    {
        if ((m_blobIdToValueMap.ContainsKey(blobId) || m_pendingPullCallbacks.ContainsKey(blobId)) && m_unwanted.Add(blobId))
            m_nextCheck = World.Clock.Time;
    }

    private void Upload()
    {
        Queue<PendingPush> pushes = m_pendingPushes.Count > 0 ? m_pendingPushes : m_pushesForNewcomers;
        if (pushes.Count == 0 || World.Clock.Time < Math.Max(m_nextUploadTimestamp, pushes.Peek().Due)
            || NetManager.Instance.IsNetworkOutgoingDataOverloaded)
            return;
        PendingPush push = pushes.Dequeue();
        // The newcomer may have left, or the blob may have been removed.
        if (push.Target.IsHeld() && !(push.Target.IsAlive() && m_blobIdToValueMap.ContainsKey(push.BlobId)))
            return;
        m_nextUploadTimestamp = World.Clock.Time + UploadTime(push.Value);
        if (push.Target.OrNull() is { } target)
            m_networkView!.RPC_Player(nameof(RPCPushBlob), target, push.BlobId, push.Value);
        else
            m_networkView!.Call(nameof(RPCPushBlob), To.All, push.BlobId, push.Value);
        NetManager.Instance.SendRPCsOnLateUpdate();
    }

    /// <summary>Seconds that an upload takes, by whole kilobytes: small blobs hold nothing back.</summary>
    private double UploadTime(byte[] value) => m_maxUploadSpeed_KBPS <= 0 ? 0 : value.Length / 1024 / (double)m_maxUploadSpeed_KBPS;

    private void DeliverPushes()
    {
        foreach (long blobId in Take(ref m_pushCallbacksReadyForDelivery))
        {
            if (!m_pendingPushCallbacks.Remove(blobId, out PendingCallback pending))
                Log.Error("woah how did we have a push callback ready for delivery and not have a pending push callback?");
            else if (!pending.Callback.IsAlive())
                Log.Error("Our callback was null!, did it get deleted?");
            else
                pending.Callback.BlobPushComplete(pending.CallbackKey, blobId);
        }
    }

    private void DeliverPulls()
    {
        foreach (long blobId in Take(ref m_pullCallbacksReadyForDelivery))
        {
            if (!m_pendingPullCallbacks.Remove(blobId, out HashSet<PendingCallback>? waiting))
                Log.Error($"woah how did we have a pull callback ready for delivery and not have a pending pull callback? {blobId}");
            else
                foreach (PendingCallback pending in waiting)
                    DeliverPull(blobId, pending);
        }
    }

    private void DeliverPull(long blobId, PendingCallback pending)
    {
        if (!pending.Callback.IsAlive())
            Log.Error("Our callback was null!, did it get deleted?");
        else if (m_blobIdToValueMap.TryGetValue(blobId, out byte[]? value))
            pending.Callback.BlobPullComplete(pending.CallbackKey, blobId, value);
        else
            Log.Error($"while trying to pull we didn't know the contents of blobid {blobId} for {pending.CallbackKey}");
    }

    /// <summary>Takes out the list of what is due. Callbacks may make others due: those come with the next frame.</summary>
    private static List<long> Take(ref List<long> due)
    {
        if (due.Count == 0)
            return due;
        List<long> taken = due;
        due = [];
        return taken;
    }

    private static void MarkDue(List<long> due, long blobId)
    {
        if (!due.Contains(blobId))
            due.Add(blobId);
    }
}
