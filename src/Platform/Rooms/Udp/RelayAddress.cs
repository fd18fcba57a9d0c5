using System.Net;
using System.Net.Sockets;
using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>Finds out where HOST or HOST:PORT is.</summary>
internal static class RelayAddress
{
    internal static async Task<IPEndPoint> Find(string address)
    {
        (string host, int port) = Split(address);
        IPAddress[] found = await Dns.GetHostAddressesAsync(host, AddressFamily.InterNetwork).ConfigureAwait(false);
        return new IPEndPoint(found[0], port);
    }

    private static (string Host, int Port) Split(string address)
    {
        int colon = address.LastIndexOf(':');
        if (colon < 0)
            return (address, Protocol.DefaultPort);
        return int.TryParse(address.AsSpan(colon + 1), out int port) && port is > 0 and <= ushort.MaxValue
            ? (address[..colon], port)
            : throw new FormatException($"{address} is no address: write HOST:PORT");
    }
}
