using System.Diagnostics.CodeAnalysis;
using Platform.Rooms.Udp;

namespace Brelun.Core;

/// <summary>
/// Links to published things, such as "192.168.7.10:5058/share/asset/ID". Where a link led is remembered: later the thing is found
/// by its id alone.
/// </summary>
internal static class AssetLinks
{
    private const string k_path = "/asset/", k_serverKey = "ServerOf ";

    internal static bool IsLink(string text) => text.LastIndexOf(k_path, StringComparison.Ordinal) > 0;

    /// <summary>Finds the id in a link, and remembers its server.</summary>
    internal static bool TryTake(string text, [NotNullWhen(true)] out string? assetId)
    {
        assetId = IsLink(text) ? text[(text.LastIndexOf(k_path, StringComparison.Ordinal) + k_path.Length)..] : null;
        if (assetId is null)
            return false;
        if (Uri.TryCreate(text.Contains("://") ? text : $"http://{text}", UriKind.Absolute, out Uri? link)
            && RelayAddress.TryRead(link.Authority, out RelayAddress server) && !server.IsHere)
            World.Current.Data.Preferences.Set(k_serverKey + assetId, server.ShortText);
        return true;
    }

    /// <summary>The room server of a thing to which a link led, as HOST or HOST:PORT; null for any other thing.</summary>
    internal static string? FindServer(string assetId) =>
        World.Current.Data.Preferences.Get(k_serverKey + assetId, "") is { Length: > 0 } server ? server : null;
}
