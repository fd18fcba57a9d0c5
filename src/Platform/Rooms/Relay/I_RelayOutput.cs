using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

/// <summary>Carries the relay's answers to its peers.</summary>
internal interface I_RelayOutput
{
    /// <summary>A state packet is copied before this returns; any other message is kept as it is and never changes.</summary>
    /// <param name="receivers">So many peers get it, and share its memory.</param>
    void Send(int peer, Lane lane, ReadOnlyMemory<byte> message, int receivers = 1);

    /// <summary>Ends the connection of a peer that broke the rules.</summary>
    void Drop(int peer, string reason);
}
