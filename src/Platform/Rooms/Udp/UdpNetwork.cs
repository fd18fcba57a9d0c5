namespace Platform.Rooms.Udp;

/// <summary>Reaches relays over UDP.</summary>
public sealed class UdpNetwork : I_RoomNetwork
{
    public I_RoomLink Connect(string address, string version, I_LinkListener listener) => new UdpLink(address, version, listener);
}
