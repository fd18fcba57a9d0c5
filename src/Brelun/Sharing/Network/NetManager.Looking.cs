namespace Brelun.Sharing;

/// <summary>One's own room is only left once the server of the other has answered, whatever the user does meanwhile.</summary>
public sealed partial class NetManager
{
    private ServerCall? m_serverCall;

    /// <summary>The online room whose server is being called.</summary>
    internal RoomDetails? Sought { get; private set; }

    /// <summary>Enters the room as soon as the server answers.</summary>
    internal void LookFor(RoomDetails room)
    {
        StopLooking();
        Missed = null;
        Sought = room;
        m_serverCall = new ServerCall(World, ServerAddress);
    }

    internal void StopLooking()
    {
        m_serverCall?.Dispose();
        (m_serverCall, Sought) = (null, null);
    }

    protected override void OnFrame()
    {
        m_serverCall?.Poll();
        if (m_serverCall?.Answer is not { } answer)
            return;
        RoomDetails room = Sought!.Value;
        StopLooking();
        if (answer == RoomFailure.None)
        {
            ConnectToOnlineRoom(room);
            return;
        }
        Missed = (room, answer);
        Tell(Explain(answer));
    }
}
