using System.Net;

namespace Platform.Rooms.Udp;

/// <summary>Reaches relays over UDP.</summary>
/// <param name="find">Knows where an address leads, and may first open rooms there. By default <see cref="RelayAddress.Read"/>.</param>
/// <param name="limits">Of the relays. No client sends faster than they take it; the rest waits.</param>
public sealed class UdpNetwork(Func<string, Task<RelayAddress>>? find = null, RelayLimits? limits = null) : I_RoomNetwork
{
    public I_RoomLink Connect(string address, string version, I_LinkListener listener) =>
        new UdpLink(Find(address), version, listener, limits ?? new RelayLimits());

    private async Task<IPEndPoint> Find(string address)
    {
        RelayAddress relay = find is null ? RelayAddress.Read(address) : await find(address).ConfigureAwait(false);
        return await relay.Find().ConfigureAwait(false);
    }
}
