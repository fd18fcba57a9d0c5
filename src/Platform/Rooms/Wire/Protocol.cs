namespace Platform.Rooms.Wire;

/// <summary>All numbers that both ends of a room connection must agree on.</summary>
internal static class Protocol
{
    /// <summary>Raise it with every change of a message: both ends must have the same.</summary>
    public const int Version = 4;

    public const int DefaultPort = 5058;

    /// <summary>States, calls and the like leave this often in a second.</summary>
    public const int TicksPerSecond = 30;

    /// <summary>What one packet carries; fits the smallest path that a packet must pass unsplit.</summary>
    public const int MaxPacket = 1000;

    /// <summary>Longer states travel on the ordered lane. Leaves room for what the relay adds.</summary>
    public const int MaxStateRecord = MaxPacket - 8;

    /// <summary>The number of a state that the relay kept. Owners count on from it.</summary>
    public const int FirstState = 1;

    public const int MaxMessage = 4 << 20;
    public const int MaxBulkMessage = 32 << 20;

    /// <summary>Bytes that the relay adds to a message to name its sender. It has to fit with them, too.</summary>
    private const int k_stamp = 8;

    /// <summary>Characters of a name or a reason.</summary>
    public const int MaxText = 200;

    public const int MaxPlayers = 10;

    /// <summary>The upper bits of a view id are the number of the player who made it, 0 for views of the scene.</summary>
    public const int ViewsPerPlayer = 1 << 16;

    /// <summary>Milliseconds. A busy machine may stand still for some seconds.</summary>
    public const int MaxSilence = 10_000;

    /// <summary>Stands at the end of a wish to enter a room: its sender knows <see cref="Message.Whisper"/>.</summary>
    public const int KnowsWhispers = 1;

    public const int MaxPlayerNumber = short.MaxValue;

    /// <summary>Bytes that a client may send in one message.</summary>
    public static int LongestFromClient(Lane lane) => (lane == Lane.Bulk ? MaxBulkMessage : MaxMessage) - k_stamp;

    /// <summary>Words for people, short enough for a message: what is too long loses its end.</summary>
    public static string Shorten(string text) => text.Length <= MaxText ? text : text[..MaxText];
}

/// <summary>Messages overtake each other only across lanes.</summary>
public enum Lane : byte
{
    /// <summary>Everything arrives, in order.</summary>
    Ordered,

    /// <summary>Large data: everything arrives, in order, but small messages pass it.</summary>
    Bulk,

    /// <summary>One packet each; may be lost or late.</summary>
    State,
}

/// <summary>The first byte of every message.</summary>
internal enum Message : byte
{
    Join = 1,
    Create,
    Leave,
    Joined,
    JoinFailed,
    CreateFailed,
    PlayerEntered,
    PlayerLeft,
    Nickname,
    Master,
    Instantiate,
    Destroy,
    DestroyAll,
    Owner,
    Call,
    State,

    /// <summary>A call that was said to its receiver alone, for programs that know this message.</summary>
    Whisper,
}

/// <summary>What other players may do with an object.</summary>
internal enum ViewKind : byte
{
    /// <summary>Others may take it over and remove it.</summary>
    Free,

    /// <summary>Others may neither take it over nor remove it while its owner is there.</summary>
    Fixed,

    /// <summary>Nobody may take it over or remove it, not even its owner.</summary>
    Lasting,
}

/// <summary>Who receives a remote call.</summary>
internal enum CallTarget : byte { Others, All, One }
