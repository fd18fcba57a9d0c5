/*
 * Adds up the bytes and messages that RoomClient passes to its link and gets from it, since it was
 * made or last reset.
 */
using System.Diagnostics;

namespace Platform.Rooms;

/// <summary>How much a connection has carried, without the headers of the network below.</summary>
public sealed class RoomTraffic
{
    private long m_start = Stopwatch.GetTimestamp();

    public long BytesIn { get; private set; }
    public long BytesOut { get; private set; }
    public long MessagesIn { get; private set; }
    public long MessagesOut { get; private set; }

    /// <summary>
    /// Not counted here: RoomClient overwrites it with the link's own total whenever it receives,
    /// or with 0 without a link.
    /// </summary>
    public int Resends { get; internal set; }

    public TimeSpan Elapsed => Stopwatch.GetElapsedTime(m_start);

    public void Reset()
    {
        BytesIn = BytesOut = MessagesIn = MessagesOut = Resends = 0;
        m_start = Stopwatch.GetTimestamp();
    }

    internal void CountIn(int bytes)
    {
        BytesIn += bytes;
        MessagesIn++;
    }

    internal void CountOut(int bytes)
    {
        BytesOut += bytes;
        MessagesOut++;
    }
}
