using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Brelun.Sharing;

/// <summary>
/// Any peer may say that a blob is not needed any more, or send some that nobody needs. So each looks for itself: what an
/// object here uses stays, and the rest goes.
/// </summary>
public sealed partial class BinaryBlobExchangeRealtimeNetwork
{
    private const double k_pauseWithUnwanted = 1, k_usualPause = 10;

    /// <summary>
    /// Seconds after which promised bytes are given up that haven't come. A large model over a slow line takes less; a
    /// newcomer may get much more, one after the other.
    /// </summary>
    private const double k_patience = 120;

    /// <summary>Seconds that a new blob stays although no object uses it: by then the table that names it has come.</summary>
    private const double k_timeToBeUsed = 60;

    /// <summary>How many low bits of an id tell blobs of the same bytes apart; the others are their hash.</summary>
    private const int k_freeBits = 16;

    private readonly Dictionary<long, (int Player, double Time)> m_origins = [];
    private readonly HashSet<long> m_unwanted = [];
    private readonly ByteShares m_shares = new() { Limit = 48 << 20 };
    private double m_nextCheck;
    private double m_lastHelp;

    private bool TryKeep(long blobId, byte[] value, Sender sender)
    {
        if ((blobId ^ HashOf(value)) >> k_freeBits != 0)
        {
            Log.Warning($"Player {sender.PlayerNumber} sent other bytes than blob {blobId}");
            return false;
        }
        int player = sender.PlayerNumber == World.Room.LocalPlayer.Number || IsHelper(sender.PlayerNumber) ? 0 : sender.PlayerNumber;
        if (player != 0 && !m_shares.TryTake(player, value.Length))
        {
            Log.Warning($"Player {player} sends more than the others can hold");
            return false;
        }
        if (player == 0)
            m_lastHelp = World.Clock.Time;
        m_lastBytes = World.Clock.Time + UploadTime(value);
        m_origins[blobId] = (player, World.Clock.Time);
        m_blobIdToValueMap[blobId] = value;
        HandOnTo(blobId, value);
        return true;
    }

    private void TidyUp()
    {
        double now = World.Clock.Time;
        if (now < m_nextCheck || m_origins.Count + m_unwanted.Count + m_pendingPullCallbacks.Count == 0)
            return;
        m_nextCheck = now + (m_unwanted.Count > 0 ? k_pauseWithUnwanted : k_usualPause);
        ForgetUnused(now);
        AskForMissing(now);
    }

    private void ForgetUnused(double now)
    {
        List<PropertyClass> all = World.FindAll<PropertyClass>();
        HashSet<long> used = [.. all.Where(properties => properties.IsAlive()).SelectMany(properties => properties.UsedBlobs)];
        foreach (long blobId in m_unwanted.Where(blobId => !used.Contains(blobId)).ToArray())
            Forget(blobId);
        foreach ((long blobId, (int _, double time)) in m_origins)
            if (now > time + k_timeToBeUsed && !used.Contains(blobId))
                Forget(blobId);
        foreach (long blobId in m_pendingPullCallbacks.Keys)
            if (!used.Contains(blobId))
            {
                m_pendingPullCallbacks.Remove(blobId);
                m_pullCallbacksReadyForDelivery.Remove(blobId);
            }
        if (now > m_lastHelp + k_patience)
            all.ForEach(properties => properties.GiveUpBytesSince(now - k_patience));
    }

    private void Forget(long blobId)
    {
        m_unwanted.Remove(blobId);
        m_pendingPushCallbacks.Remove(blobId);
        m_pendingPullCallbacks.Remove(blobId);
        m_pushCallbacksReadyForDelivery.Remove(blobId);
        m_pullCallbacksReadyForDelivery.Remove(blobId);
        if (m_origins.Remove(blobId, out (int Player, double Time) origin) && m_blobIdToValueMap.Remove(blobId, out byte[]? value) && origin.Player != 0)
            m_shares.Return(origin.Player, value.Length);
    }

    private void ForgetAll()
    {
        foreach (long blobId in m_origins.Keys)
            Forget(blobId);
        m_unwanted.Clear();
        World.Service<ByteShares>().ForgetPromises();
    }

    /// <summary>
    /// Makes an id from the bytes, so that nobody can put others in their place. Even and never 0, which stands for an
    /// upload that is still pending.
    /// </summary>
    private long NewBlobId(byte[] value)
    {
        long hash = HashOf(value);
        long blobId;
        do
            blobId = hash ^ (Random.Shared.Next(1 << (k_freeBits - 1)) << 1);
        while (blobId == 0 || m_blobIdToValueMap.ContainsKey(blobId) || m_pendingPushCallbacks.ContainsKey(blobId));
        return blobId;
    }

    private static long HashOf(byte[] value) => BinaryPrimitives.ReadInt64LittleEndian(SHA256.HashData(value)) >> k_freeBits << k_freeBits;
}
