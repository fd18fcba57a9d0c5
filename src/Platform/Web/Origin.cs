using System.Net;
using System.Net.Sockets;

namespace Platform.Web;

/// <summary>Where somebody calls from, as far as a network tells.</summary>
public static class Origin
{
    private const int k_bytesOfLine = 7;

    /// <summary>The origin of an address. A home line has up to all long addresses that begin with the same 56 bits to itself: they count as one.</summary>
    public static string Of(IPAddress address) => address switch
    {
        { IsIPv4MappedToIPv6: true } => $"{address.MapToIPv4()}",
        { AddressFamily: AddressFamily.InterNetworkV6 } => Convert.ToHexString(address.GetAddressBytes().AsSpan(0, k_bytesOfLine)),
        _ => $"{address}",
    };
}
