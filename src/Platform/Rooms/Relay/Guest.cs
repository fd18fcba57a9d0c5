namespace Platform.Rooms.Relay;

/// <summary>A connected peer, in a room or not.</summary>
/// <param name="origin">Whose connections have limits together.</param>
internal sealed class Guest(int peer, string version, string origin)
{
    internal int Peer { get; } = peer;
    internal string Version { get; } = version;
    internal string Origin { get; } = origin;
    internal string Nickname { get; set; } = "";
    internal RoomLogic? Room { get; set; }

    /// <summary>Its number as a player of the room.</summary>
    internal int Number { get; set; }

    internal int Seat { get; set; }

    /// <summary>Number that is told to nobody else. Whoever shows it is the same person, whose line broke unnoticed.</summary>
    internal int Ticket { get; set; }

    /// <summary>It is told which calls nobody else has heard. Programs of earlier versions don't know that message.</summary>
    internal bool KnowsWhispers { get; set; }

    /// <summary>Its part of the room that it is in.</summary>
    internal Share Share { get; set; } = null!;

    /// <summary>Bytes of messages that are still coming.</summary>
    internal int BytesBegun { get; set; }
}
