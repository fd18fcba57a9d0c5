using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>Where a relay is.</summary>
/// <param name="Host">A name or an address, without brackets.</param>
public readonly record struct RelayAddress(string Host, int Port = Protocol.DefaultPort)
{
    /// <summary>It leads to the machine that asks, whichever that is.</summary>
    public bool IsHere => Host == "localhost" || (IPAddress.TryParse(Host, out IPAddress? address) && IPAddress.IsLoopback(address));

    /// <summary>The address as people write it: without the port where that is the usual one.</summary>
    public string ShortText => Port == Protocol.DefaultPort ? Host : ToString();

    /// <param name="text">HOST or HOST:PORT. An IPv6 address stands in brackets if a port follows.</param>
    public static bool TryRead(string text, out RelayAddress address)
    {
        int colon = text.LastIndexOf(':');
        bool hasPort = colon > 0 && (text[colon - 1] == ']' || text.IndexOf(':') == colon);
        string host = (hasPort ? text[..colon] : text).Trim('[', ']');
        int port = Protocol.DefaultPort;
        bool isSound = Uri.CheckHostName(host) != UriHostNameType.Unknown
            && (!hasPort || (int.TryParse(text.AsSpan(colon + 1), NumberStyles.None, null, out port) && port is > 0 and <= ushort.MaxValue));
        address = isSound ? new RelayAddress(host, port) : default;
        return isSound;
    }

    /// <exception cref="FormatException">It is no address.</exception>
    public static RelayAddress Read(string text) =>
        TryRead(text, out RelayAddress address) ? address : throw new FormatException($"{text} is no address: write HOST:PORT");

    public override string ToString() => Host.Contains(':') ? $"[{Host}]:{Port}" : $"{Host}:{Port}";

    internal async Task<IPEndPoint> Find()
    {
        IPAddress[] found = await Dns.GetHostAddressesAsync(Host).ConfigureAwait(false);
        return new IPEndPoint(found.MinBy(static address => address.AddressFamily != AddressFamily.InterNetwork)!, Port);
    }
}
