using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Brelun.Core;

public static partial class GameUtils
{
    public static string Shorten(string text, int mostLetters) => text.Length <= mostLetters ? text : text[..mostLetters].TrimEnd() + '…';

    /// <summary>64 upper-case hexadecimal digits; null for no text.</summary>
    public static string? GetSHA256(string? text) =>
        string.IsNullOrEmpty(text) ? null : Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>32 upper-case hexadecimal digits.</summary>
    public static string GetMD5(byte[] bytes) => Convert.ToHexString(MD5.HashData(bytes));

    public static bool ValidateEmail(string? text)
    {
        if (text is null)
            return false;
        int at = text.IndexOf('@');
        return at > 0 && !text.EndsWith('@') && text.IndexOf('.', at) > at + 1 && !text.EndsWith('.') && Address().IsMatch(text);
    }

    // Each part can match in one way only, so that no input makes it try for ever.
    [GeneratedRegex("""
        ^(?:".+?(?<!\\)"|[0-9a-z](?:\.(?!\.)|[-!#$%&'*+/=?^`{}|~\w])*(?<=[0-9a-z]))
        @(?=[a-z])(?:(?:[0-9a-z][-0-9a-z]*[^-0-9a-z\n])+(?:[0-9a-z][-0-9a-z]+)?|[0-9a-z][-0-9a-z]+)
        [a-z0-9][-a-z0-9]{0,22}[a-z0-9]$
        """, RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant)]
    private static partial Regex Address();

    /// <summary>Shows a web page in the system's browser.</summary>
    public static void OpenURL(string url)
    {
        if (Uri.TryCreate(url, UriKind.Absolute, out Uri? address) && (address.Scheme == Uri.UriSchemeHttp || address.Scheme == Uri.UriSchemeHttps))
            World.Current.ServiceOrNull<I_Browser>()?.Open(address);
        else
            Log.Error($"Not a web address: {url}");
    }
}
