namespace Brelun.Sharing;

/// <summary>
/// Tells which change of a value was the latest. All peers end with what reached the room last. An own change counts
/// here at once and comes back in the room's order; until then, what others did is older than that.
/// </summary>
internal struct RoomOrder
{
    private int m_onTheirWay;

    internal readonly bool HasSent => m_onTheirWay > 0;

    internal void Send(NetView view, string method, params object?[] arguments)
    {
        m_onTheirWay++;
        view.Call(method, To.AllThroughServer, arguments);
    }

    /// <summary>Whether a change that has come is news here.</summary>
    internal bool Takes(Sender sender)
    {
        if (sender.PlayerNumber != World.Current.Room.LocalPlayer.Number)
            return m_onTheirWay == 0;
        m_onTheirWay--;
        return false;
    }
}
