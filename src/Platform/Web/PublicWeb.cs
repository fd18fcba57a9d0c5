using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Platform.Web;

/// <summary>
/// What strangers may name: addresses on the internet. Those of this machine and its network answer to whoever stands in it,
/// so nobody outside may send us there.
/// </summary>
public static class PublicWeb
{
    private static readonly IPNetwork[] s_near =
    [
        .. new[]
        {
            "0.0.0.0/8", "10.0.0.0/8", "100.64.0.0/10", "127.0.0.0/8", "169.254.0.0/16", "172.16.0.0/12", "192.168.0.0/16", "224.0.0.0/3",
            "::/127", "fc00::/7", "fe80::/9", "ff00::/8",
        }.Select(IPNetwork.Parse),
    ];

    /// <summary>What stands before the last four bytes of an IPv6 address that a gateway turns into one of IPv4.</summary>
    private static readonly IPNetwork s_translated = IPNetwork.Parse("64:ff9b::/96");

    private static readonly string[] s_nearNames = [".localhost", ".local", ".internal", ".home.arpa"];

    public static bool Has(IPAddress address)
    {
        if (address.IsIPv4MappedToIPv6)
            address = address.MapToIPv4();
        else if (s_translated.Contains(address))
            address = new IPAddress(address.GetAddressBytes().AsSpan(12));
        return !Array.Exists(s_near, network => network.Contains(address)) && !IsBesideUs(address);
    }

    /// <summary>
    /// Whether an address is in this machine's own network. One of the internet may be too, and serve something there to that network only. Addresses change.
    /// </summary>
    private static bool IsBesideUs(IPAddress address)
    {
        IEnumerable<UnicastIPAddressInformation> own = NetworkInterface.GetAllNetworkInterfaces().SelectMany(card => card.GetIPProperties().UnicastAddresses);
        return own.Any(its => AreNeighbours(its.Address, its.PrefixLength, address));
    }

    /// <param name="prefix">How many bits all addresses of the first one's network share.</param>
    internal static bool AreNeighbours(IPAddress own, int prefix, IPAddress other)
    {
        ReadOnlySpan<byte> a = own.GetAddressBytes(), b = other.GetAddressBytes();
        if (a.Length != b.Length)
            return false;
        // A line that leads everywhere is no network.
        (int whole, int rest) = Math.DivRem(prefix == 0 ? a.Length * 8 : prefix, 8);
        return a[..whole].SequenceEqual(b[..whole]) && (rest == 0 || (a[whole] ^ b[whole]) >> (8 - rest) == 0);
    }

    /// <summary>Whether strangers may name an address, by its form alone; where a name leads to shows when it is called.</summary>
    public static bool MayHave(Uri address)
    {
        if (!address.IsAbsoluteUri || address.Scheme is not ("http" or "https"))
            return false;
        string host = address.IdnHost.TrimEnd('.');
        return IPAddress.TryParse(host, out IPAddress? number)
            ? Has(number)
            : host.Contains('.') && !Array.Exists(s_nearNames, name => host.EndsWith(name, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>
    /// For <see cref="SocketsHttpHandler.ConnectCallback"/> of whoever fetches what strangers name, without a proxy: names and
    /// redirects come by here too.
    /// </summary>
    /// <exception cref="NearAddressException">It leads to this machine or its network.</exception>
    public static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        DnsEndPoint place = context.DnsEndPoint;
        IPAddress[] far = Array.FindAll(await Dns.GetHostAddressesAsync(place.Host, cancel), Has);
        return far.Length > 0 ? await Connect(socket => socket.ConnectAsync(far, place.Port, cancel)) : throw new NearAddressException();
    }

    internal static async ValueTask<Stream> Connect(Func<Socket, ValueTask> connect)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await connect(socket);
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }
}

/// <summary>Somebody named an address of this machine or its network.</summary>
public sealed class NearAddressException() : IOException("That address isn't on the internet");
