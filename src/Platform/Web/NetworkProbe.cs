using System.Net.NetworkInformation;

namespace Platform.Web;

/// <summary>Says whether this machine is on a network at all.</summary>
public interface I_NetworkProbe
{
    bool IsReachable { get; }
}

public sealed class NetworkProbe : I_NetworkProbe
{
    public bool IsReachable => NetworkInterface.GetIsNetworkAvailable();
}
