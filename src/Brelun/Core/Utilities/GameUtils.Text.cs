using System.Security.Cryptography;
using System.Text;

namespace Brelun.Core;

public static partial class GameUtils
{
    /// <summary>The first letters of a text that is too long, never ending in the middle of a picture letter.</summary>
    public static string Shorten(string text, int mostLetters) => text.Length <= mostLetters ? text
        : text[..(char.IsHighSurrogate(text[mostLetters - 1]) ? mostLetters - 1 : mostLetters)].TrimEnd() + '…';

    /// <summary>A text in one line: so nothing in names and titles from others looks like a line of the system's own.</summary>
    public static string OneLine(string? text) =>
        text is null ? "" : string.Concat(text.Select(static letter => char.IsControl(letter) || letter is '\u2028' or '\u2029' ? ' ' : letter)).Trim();

    /// <summary>Hashes a text to 64 upper-case hexadecimal digits; null for no text.</summary>
    public static string? GetSHA256(string? text) =>
        string.IsNullOrEmpty(text) ? null : Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>Hashes bytes to 32 upper-case hexadecimal digits.</summary>
    [Agreed]
    public static string GetMD5(byte[] bytes) => Convert.ToHexString(MD5.HashData(bytes));

    /// <summary>Whether this may be an address. It is generous: only mail tells whether one is real.</summary>
    public static bool ValidateEmail(string? text)
    {
        int at = text?.LastIndexOf('@') ?? -1;
        if (at <= 0)
            return false;
        string name = text![..at], host = text[(at + 1)..];
        bool isName = name is ['"', _, .., '"'] || !name.Split('.').Contains("") && !name.Any(static letter => char.IsWhiteSpace(letter) || letter == '@');
        return isName && Uri.CheckHostName(host) == UriHostNameType.Dns && host.Split('.') is [_, .., { Length: > 1 }];
    }

    /// <summary>Shows a web page in the system's browser. Where none opens, the notice "OnPageNotOpened" has its address.</summary>
    public static void OpenURL(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out Uri? address) || address.Scheme != Uri.UriSchemeHttp && address.Scheme != Uri.UriSchemeHttps)
        {
            Log.Error($"Not a web address: {url}");
            return;
        }
        World world = World.Current;
        if (world.ServiceOrNull<I_Browser>() is not { } browser)
            return;
        Task<bool> opening = browser.Open(address);
        world.Background.WhenDone(world, opening, () =>
        {
            if (!opening.Result)
                world.NotifyAll("OnPageNotOpened", url);
        });
    }
}
