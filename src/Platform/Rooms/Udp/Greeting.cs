using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>What the ends say before they are connected, and when one of them hangs up.</summary>
internal static class Greeting
{
    private const string k_name = "rooms";

    /// <summary>Stands where a goodbye has its reason, and says that a token follows.</summary>
    private const byte k_tokenFollows = 255;

    /// <param name="token">What the relay has answered to a first greeting without one.</param>
    internal static byte[] Hello(string version, ReadOnlySpan<byte> token) =>
        new WireWriter().Text(k_name).Number(Protocol.Version).Text(version).Bytes(token).ToArray();

    /// <summary>Finds out why a greeting is refused. Null when it is in order.</summary>
    internal static RoomFailure? Check(ReadOnlySpan<byte> hello, out string version, out ReadOnlySpan<byte> token)
    {
        version = "";
        token = default;
        try
        {
            var reader = new WireReader(hello);
            if (reader.Text() != k_name)
                return RoomFailure.Refused;
            if (reader.Number() != Protocol.Version)
                return RoomFailure.VersionDiffers;
            version = reader.Text();
            token = reader.Rest;
            return null;
        }
        catch (InvalidDataException)
        {
            return RoomFailure.Refused;
        }
    }

    internal static byte[] ComeAgainWith(ReadOnlySpan<byte> token) => [k_tokenFollows, .. token];

    /// <summary>Reads the token out of an answer. False when this is a goodbye.</summary>
    internal static bool TryReadToken(ReadOnlySpan<byte> answer, out byte[] token)
    {
        token = answer is [k_tokenFollows, ..] ? answer[1..].ToArray() : [];
        return token.Length > 0;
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
