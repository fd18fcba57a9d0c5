using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Platform.Web;

/// <summary>Says whether this machine is on a network at all.</summary>
public interface I_NetworkProbe
{
    bool IsReachable { get; }
}

public sealed class NetworkProbe : I_NetworkProbe
{
    public bool IsReachable => NetworkInterface.GetIsNetworkAvailable();

    /// <summary>By which other machines near this one reach it; null without a network.</summary>
    public static IPAddress? FindOwnAddress() => NetworkInterface.GetAllNetworkInterfaces()
        .Where(static network => network is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback })
        .Select(static network => network.GetIPProperties())
        // That of a virtual machine leads nowhere.
        .OrderByDescending(static network => network.GatewayAddresses.Count)
        .SelectMany(static network => network.UnicastAddresses)
        .FirstOrDefault(static address => address.Address.AddressFamily == AddressFamily.InterNetwork)?.Address;
}
