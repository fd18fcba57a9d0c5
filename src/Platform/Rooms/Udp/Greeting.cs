using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>What the ends say before they are connected, and when one of them hangs up.</summary>
internal static class Greeting
{
    private const string k_name = "rooms";

    internal static byte[] Hello(string version) =>
        new WireWriter().Text(k_name).Number(Protocol.Version).Text(version).ToArray();

    /// <summary>Null when the greeting is in order.</summary>
    internal static RoomFailure? Check(ReadOnlySpan<byte> hello, out string version)
    {
        version = "";
        try
        {
            var reader = new WireReader(hello);
            if (reader.Text() != k_name)
                return RoomFailure.Refused;
            if (reader.Number() != Protocol.Version)
                return RoomFailure.VersionDiffers;
            version = reader.Text();
            return null;
        }
        catch (InvalidDataException)
        {
            return RoomFailure.Refused;
        }
    }

    internal static byte[] Goodbye(RoomFailure reason, string text) =>
        new WireWriter().Byte((byte)reason).Text(Protocol.Shorten(text)).ToArray();

    internal static (RoomFailure Reason, string Text)? ReadGoodbye(ReadOnlySpan<byte> bytes)
    {
        try
        {
            var reader = new WireReader(bytes);
            return ((RoomFailure)reader.Byte(), reader.Text());
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }
}
