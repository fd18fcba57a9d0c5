using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Cloud.Accounts;

internal enum TokenUse { Id, Access, Refresh, Library, Archive, Page }

/// <summary>Signed words of this service: nobody else can make them, and each ends.</summary>
internal sealed class Tokens(byte[] key, TimeProvider clock)
{
    private static readonly string s_head = Base64Url.EncodeToString("""{"alg":"HS256","typ":"JWT"}"""u8);

    private sealed record Claims(
        [property: JsonPropertyName("use")] TokenUse Use,
        [property: JsonPropertyName("cognito:username")] string Subject,
        [property: JsonPropertyName("email")] string Email,
        [property: JsonPropertyName("exp")] long Ends);

    internal string Make(TokenUse use, string subject, TimeSpan life, string email = "")
    {
        var claims = new Claims(use, subject, email, (clock.GetUtcNow() + life).ToUnixTimeSeconds());
        string text = $"{s_head}.{Base64Url.EncodeToString(JsonSerializer.SerializeToUtf8Bytes(claims))}";
        return $"{text}.{Base64Url.EncodeToString(Sign(text))}";
    }

    /// <summary>Finds whom or what a token speaks of; null for a forged or ended one and one for another use.</summary>
    internal string? Check(string? token, TokenUse use)
    {
        int end = token?.LastIndexOf('.') ?? -1;
        if (end < 0)
            return null;
        try
        {
            if (!CryptographicOperations.FixedTimeEquals(Sign(token![..end]), Base64Url.DecodeFromChars(token.AsSpan(end + 1))))
                return null;
            Claims claims = JsonSerializer.Deserialize<Claims>(Base64Url.DecodeFromChars(token.AsSpan(s_head.Length + 1, end - s_head.Length - 1)))!;
            return claims.Use == use && claims.Ends > clock.GetUtcNow().ToUnixTimeSeconds() ? claims.Subject : null;
        }
        catch (FormatException)
        {
            return null;
        }
    }

    /// <summary>The service's own name, by which programs know whose words they keep, whoever has the address by then.</summary>
    internal string Name => Seal("name")[..16];

    /// <summary>What to keep in place of a code, so that whoever reads the data can't use it.</summary>
    internal string Seal(string code) => Convert.ToHexString(Sign(code));

    private byte[] Sign(string text) => HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(text));
}
