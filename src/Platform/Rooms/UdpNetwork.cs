/*
 * Connect throws NotSupportedException for whatever it is given, so no link ever comes about.
 */
namespace Platform.Rooms;

/// <summary>Reaches relays over UDP.</summary>
[Pending]
public sealed class UdpNetwork : I_RoomNetwork
{
    public I_RoomLink Connect(string address, string version, I_LinkListener listener) => throw new NotSupportedException();
}
