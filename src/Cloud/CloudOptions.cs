using System.Net;
using Cloud.Script;
using Platform.Storage;

namespace Cloud;

public sealed record CloudOptions
{
    /// <summary>Who may ask: by default this machine alone. <see cref="IPAddress.IPv6Any"/> is everybody, also where there is only IPv4.</summary>
    public IPAddress Address { get; init; } = IPAddress.Loopback;

    /// <summary>0 for one that is free.</summary>
    public int Port { get; init; }

    /// <summary>Where everything is kept, below "cloud"; in memory without one.</summary>
    public DataFolder? Data { get; init; }

    /// <summary>Where the services of the same user's rooms keep their data, below <see cref="Data"/>: what was published there is found here too.</summary>
    public string? Rooms { get; init; }

    /// <summary>The folder with what came with the program.</summary>
    public string? Shelf { get; init; }

    /// <summary>A picture of the room, which lies behind the pages; without one they lie on a plain ground.</summary>
    public string? Photo { get; init; }

    /// <summary>The service of one program, whose user is always the same.</summary>
    public bool IsForOne { get; init; }

    /// <summary>It ends with the program of somebody who has opened rooms for others.</summary>
    public bool IsHosted { get; init; }

    /// <summary>Brings an access code to an address.</summary>
    public Action<string, string> DeliverCode { get; init; } = static (_, _) => { };

    public CodePlace CodePlace { get; init; }

    /// <summary>Makes a PNG of a thing's voxel preview, or null.</summary>
    public Func<byte[], byte[]?> PaintPreview { get; init; } = static _ => null;

    /// <summary>The clock by which codes and logins end.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Where links lead in tests; null is the internet.</summary>
    public HttpMessageHandler? Web { get; init; }

    /// <summary>What tests have it answer.</summary>
    public CloudScript? Script { get; init; }
}
