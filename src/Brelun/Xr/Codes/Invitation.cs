using Platform.Rooms.Udp;

namespace Brelun.Xr;

/// <summary>What leads friends into a room. It is a room's code that names the server too.</summary>
public readonly record struct Invitation(RelayAddress Server, string Room)
{
    /// <summary>The text of the invitation's code, escaped, since a code has no further colons.</summary>
    public string Code => DecodedQRCode.TextOf(DecodedQRCode.QRCodeType.MULTIPLAYER_ROOM, Uri.EscapeDataString($"{Server}/{Room}"));

    /// <summary>Reads an invitation from a code. Null for other codes, also for those of rooms that the cloud knows.</summary>
    public static Invitation? Read(in DecodedQRCode code)
    {
        if (code is not { status: DecodedQRCode.DecodedQRCodeStatus.OK, qrCodeType: DecodedQRCode.QRCodeType.MULTIPLAYER_ROOM, assetId: { } content })
            return null;
        return Uri.UnescapeDataString(content).Split('/', 2) is [var server, var room]
            && RelayAddress.TryRead(server, out RelayAddress address) && GameUtils.OneLine(room) is { Length: > 0 and <= RoomDetails.k_longestName } name
            ? new Invitation(address, name) : null;
    }
}
