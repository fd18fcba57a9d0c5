namespace Platform.Rooms;

/// <summary>
/// Other players may call this method by its name. No other method can be reached from outside. What nobody may take over
/// listens to its owner alone, and what is lasting to the master, too.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RemoteCallAttribute : Attribute
{
    /// <summary>Carries large data: it goes over a channel of its own, which small messages pass.</summary>
    public bool Bulk { get; init; }

    /// <summary>Counts only when the master of the room sends it.</summary>
    public bool OnlyFromMaster { get; init; }

    /// <summary>Says what its caller does or wants, and nothing of the object: it can be said to one player alone at any time.</summary>
    public bool OfCaller { get; init; }

    /// <summary>Says how things stand: it can be said to a newcomer alone, who wasn't there when all were told.</summary>
    public bool ForNewcomers { get; init; }
}

/// <summary>Who runs a remote call.</summary>
public enum To
{
    /// <summary>Everybody; the caller inside the call.</summary>
    All,

    /// <summary>Everybody in the same order; the caller too runs it when it comes back.</summary>
    AllThroughServer,

    Others,
}

/// <summary>An optional last parameter of a remote call: who sent it, as the relay stamped it.</summary>
/// <param name="IsWhisper">Nobody else was told. A relay of an earlier version doesn't say so.</param>
public readonly record struct Sender(int PlayerNumber, bool IsWhisper = false);
