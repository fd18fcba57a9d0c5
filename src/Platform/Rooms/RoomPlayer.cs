namespace Platform.Rooms;

public sealed class RoomPlayer
{
    /// <summary>Number of the player, from 1 up; no two players of a room ever share one.</summary>
    public int Number { get; internal set; }

    /// <summary>0 to 9: whoever is in the room has one alone. Who comes back gets the old one if it is free.</summary>
    public int Seat { get; internal set; }

    public string Nickname { get; internal set; } = "";
    public bool IsLocal { get; internal init; }

    /// <summary>How long the states that come from this player were on their way.</summary>
    internal Wire.TransitMeter Transit = new();

    public override string ToString() => $"{Nickname} ({Number})";
}
