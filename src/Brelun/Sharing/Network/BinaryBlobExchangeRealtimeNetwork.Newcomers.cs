namespace Brelun.Sharing;

/// <summary>
/// Who comes late gets all blobs from the master. When that one leaves meanwhile, whoever has been in the room longest
/// goes on: he has everything that anybody has.
/// </summary>
public sealed partial class BinaryBlobExchangeRealtimeNetwork
{
    private const float k_waitForNewcomer = 1;

    /// <summary>Seconds after which all has come that was on its way when somebody came.</summary>
    private const double k_longestWay = 10;

    /// <summary>Seconds after which bytes that have come are handed over, which happens a frame later.</summary>
    private const float k_timeToTake = 0.2f;

    /// <summary>Seconds without bytes, beside those that the last ones took, after which a newcomer asks for what is missing.</summary>
    private const double k_longestPause = 20;

    private readonly List<Arrival> m_arrivals = [];
    private double m_lastBytes;
    private bool m_hasAsked;

    /// <param name="Helper">Number of the player who sends the newcomer everything.</param>
    private readonly record struct Arrival(Player Player, int Helper, double Time);

    private RoomPlayer Eldest => World.Room.Players[0];

    /// <summary>Whether blobs from this player count as everybody's: they are only handed on.</summary>
    private bool IsHelper(int player) => player == World.Room.Master?.Number || player == Eldest.Number;

    [Notice]
    private void OnRemotePlayerSpawned(Player newPlayer)
    {
        if (!m_networkView.IsAlive() || !NetManager.Instance.IsOnline)
        {
            Log.Info("On remote player spawned and not online?");
            return;
        }
        m_arrivals.Add(new Arrival(newPlayer, World.Room.Master?.Number ?? 0, World.Clock.Time));
        if (NetManager.Instance.IsMasterClient)
            SendAllTo(newPlayer);
    }

    protected override void OnPlayerLeft(RoomPlayer player)
    {
        if (!NetManager.Instance.IsOnline)
            return;
        ReplaceHelper(player.Number);
        if (Eldest.IsLocal)
            m_networkView!.Call(nameof(RPCLastBytesSent), To.AllThroughServer);
    }

    /// <summary>
    /// Called by oneself through the room: it follows all bytes that the relay had from whoever left, so what hasn't
    /// come by now never does.
    /// </summary>
    [RemoteCall(Bulk = true)]
    private void RPCLastBytesSent(Sender sender)
    {
        if (sender.PlayerNumber == World.Room.LocalPlayer.Number)
            After(k_timeToTake, EndLostBytes);
    }

    private void EndLostBytes() => World.FindAll<PropertyClass>().ForEach(properties => properties.EndLostBytes());

    private void ReplaceHelper(int leaver)
    {
        double now = World.Clock.Time;
        double sendingTakes = k_waitForNewcomer + m_blobIdToValueMap.Values.Sum(UploadTime);
        m_arrivals.RemoveAll(arrival => !arrival.Player.IsAlive() || now > arrival.Time + 2 * sendingTakes + k_longestWay);
        for (int i = 0; i < m_arrivals.Count; i++)
        {
            if (m_arrivals[i].Helper != leaver)
                continue;
            m_arrivals[i] = m_arrivals[i] with { Helper = Eldest.Number, Time = now };
            if (Eldest.IsLocal)
                SendAllTo(m_arrivals[i].Player);
        }
    }

    /// <summary>Asks who has been here longest, if the master keeps bytes to himself.</summary>
    private void AskForMissing(double now)
    {
        if (m_hasAsked || now < m_lastBytes + k_longestPause || !World.Room.IsInRoom || Eldest.IsLocal || Eldest == World.Room.Master
            || m_pendingPullCallbacks.Keys.All(m_blobIdToValueMap.ContainsKey))
            return;
        m_hasAsked = true;
        m_networkView!.Call(nameof(RPCBytesMissing), Eldest);
    }

    /// <summary>Called by a newcomer to whom nothing comes. Each is helped once.</summary>
    [RemoteCall(OfCaller = true)]
    private void RPCBytesMissing(Sender sender)
    {
        int own = World.Room.LocalPlayer.Number;
        int i = m_arrivals.FindIndex(arrival => arrival.Player.IsAlive() && arrival.Player.GetID() == sender.PlayerNumber && arrival.Helper != own);
        if (i < 0 || !Eldest.IsLocal)
            return;
        m_arrivals[i] = m_arrivals[i] with { Helper = own, Time = World.Clock.Time };
        SendAllTo(m_arrivals[i].Player);
    }

    private void SendAllTo(Player newcomer)
    {
        foreach ((long blobId, byte[] value) in m_blobIdToValueMap)
            m_pushesForNewcomers.Enqueue(new PendingPush(blobId, value, newcomer, World.Clock.Time + k_waitForNewcomer));
    }

    /// <summary>Sends new bytes to newcomers, too: the relay may have passed them on before these came in.</summary>
    private void HandOnTo(long blobId, byte[] value)
    {
        foreach (Arrival arrival in m_arrivals)
            if (arrival.Helper == World.Room.LocalPlayer.Number && World.Clock.Time < arrival.Time + k_longestWay)
                m_pushesForNewcomers.Enqueue(new PendingPush(blobId, value, arrival.Player));
    }
}
