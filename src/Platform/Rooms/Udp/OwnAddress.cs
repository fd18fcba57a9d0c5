using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Platform.Rooms.Udp;

/// <summary>Where others of the same network reach this machine.</summary>
public static class OwnAddress
{
    /// <summary>Finds this machine's address in its network. Null without one. A gateway only helps to choose.</summary>
    public static IPAddress? Find() =>
        (from card in NetworkInterface.GetAllNetworkInterfaces()
         where card.OperationalStatus != OperationalStatus.Down && card.NetworkInterfaceType != NetworkInterfaceType.Loopback
         let facts = card.GetIPProperties()
         from own in facts.UnicastAddresses
         where !IPAddress.IsLoopback(own.Address) && !own.Address.IsIPv6LinkLocal
         orderby card.NetworkInterfaceType is not (NetworkInterfaceType.Ethernet or NetworkInterfaceType.Wireless80211),
             facts.GatewayAddresses.Count == 0, own.Address.AddressFamily != AddressFamily.InterNetwork
         select own.Address).FirstOrDefault();
}
