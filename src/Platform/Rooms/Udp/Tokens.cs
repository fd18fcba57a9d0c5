using System.Net;
using System.Security.Cryptography;

namespace Platform.Rooms.Udp;

/// <summary>
/// Proofs of address for those who greet the relay: whoever sends one back can be reached where it says. The relay remembers none of them: it can tell its own.
/// </summary>
internal sealed class Tokens
{
    private const double k_secondsOfPeriod = 30;

    private readonly byte[] m_secret = RandomNumberGenerator.GetBytes(32);

    internal byte[] Make(IPEndPoint address, double now) => Make(address, (long)(now / k_secondsOfPeriod));

    /// <summary>Whether a token was given to this address lately, in this period or the one before.</summary>
    internal bool IsSound(ReadOnlySpan<byte> token, IPEndPoint address, double now)
    {
        long period = (long)(now / k_secondsOfPeriod);
        return CryptographicOperations.FixedTimeEquals(token, Make(address, period))
            || CryptographicOperations.FixedTimeEquals(token, Make(address, period - 1));
    }

    private byte[] Make(IPEndPoint address, long period)
    {
        byte[] facts = [.. address.Address.GetAddressBytes(), .. BitConverter.GetBytes(address.Port), .. BitConverter.GetBytes(period)];
        return HMACSHA256.HashData(m_secret, facts);
    }
}
