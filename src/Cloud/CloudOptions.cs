using System.Net;
using Cloud.Script;

namespace Cloud;

public sealed record CloudOptions
{
    /// <summary>Who may ask: by default this machine alone.</summary>
    public IPAddress Address { get; init; } = IPAddress.Loopback;

    /// <summary>0 for one that is free.</summary>
    public int Port { get; init; }

    /// <summary>What tests have it answer.</summary>
    public CloudScript? Script { get; init; }
}
