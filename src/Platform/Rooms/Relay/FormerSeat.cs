namespace Platform.Rooms.Relay;

/// <summary>What somebody who comes back says of the last time.</summary>
/// <param name="Ticket">Only who sat there knows it. 0 for none.</param>
internal readonly record struct FormerSeat(int Seat, int Ticket)
{
    /// <summary>Of those who come for the first time.</summary>
    internal static readonly FormerSeat s_none = new(-1, 0);

    internal bool WasOf(Guest guest) => Ticket != 0 && Ticket == guest.Ticket;
}
