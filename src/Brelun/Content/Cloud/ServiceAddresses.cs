using System.Text.Json;

namespace Brelun.Content.Cloud;

/// <summary>
/// Where the services are, and the keys that public ones want: "system/services.json". A host is written with its scheme
/// and, where needed, a path. Those that begin with "/" are the built-in ones, which take any key: the first ones here are no secret.
/// </summary>
public sealed record ServiceAddresses
{
    private const string k_file = "system/services.json";

    private static readonly JsonSerializerOptions s_format = new() { WriteIndented = true, PropertyNamingPolicy = JsonNamingPolicy.CamelCase };

    /// <summary>Another place for all built-in ones, such as "http://club.example:5058".</summary>
    public string Home { get; init; } = "";

    /// <summary>Accounts, published things and imports.</summary>
    public string Cloud { get; init; } = "/cloud";

    /// <summary>Pages of published things.</summary>
    public string Share { get; init; } = "/share";

    public string Gifs { get; init; } = "/gifs";
    public string GifKey { get; init; } = "qwnTzk47HbRcLmPV8p3150XYdMsEuGbJ";

    /// <summary>Path of the listings of communities.</summary>
    public string Links { get; init; } = "/links";

    /// <summary>Pages with one picture each.</summary>
    public string PicturePages { get; init; } = "/pictures";

    /// <summary>Address of a picture, but for the name of its page at the end.</summary>
    public string PictureFiles { get; init; } = "/pictures/files/";

    public string VideoData { get; init; } = "/videos";
    public string VideoKey { get; init; } = "XDpqYsVNtZrkGwMcLhQb6vgjfR4T8UeKSaHYN2P";
    public string VideoPages { get; init; } = "/films";
    public string VideoShortLinks { get; init; } = "/short";

    /// <summary>The model library's data.</summary>
    public string Models { get; init; } = "/models";

    /// <summary>The model library's pages and accounts.</summary>
    public string Library { get; init; } = "/library";
    public string LibraryClient { get; init; } = "ZTR4k7WQHNBVpLEGmD2XfYbnzc8JsuKxMtHvWrPa";

    /// <summary>Where <see cref="Home"/> is; null when that is left to the program.</summary>
    internal ServicePlace? Place => Uri.TryCreate(Home, UriKind.Absolute, out Uri? home) && home.Scheme is "http" or "https"
        ? new ServicePlace(home, home.Authority)
        : null;

    /// <summary>The addresses of the current world, read when first asked for.</summary>
    public static ServiceAddresses Current => World.Current.ServiceOrNull<ServiceAddresses>() ?? World.Current.SetService(Load(World.Current));

    private string[] Hosts => [Home, Cloud, Share, Gifs, Links, PicturePages, PictureFiles, VideoData, VideoPages, VideoShortLinks, Models, Library];

    private static ServiceAddresses Load(World world)
    {
        ServiceAddresses services = Load(world.Data);
        foreach (string host in services.Hosts)
            world.Web.Know(host);
        return services;
    }

    private static ServiceAddresses Load(Platform.Storage.DataFolder data)
    {
        try
        {
            if (data.Read(k_file) is { } content)
                return JsonSerializer.Deserialize<ServiceAddresses>(content, s_format) ?? new ServiceAddresses();
            var first = new ServiceAddresses();
            data.Write(k_file, JsonSerializer.SerializeToUtf8Bytes(first, s_format), isPrivate: true);
            return first;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Error($"Couldn't read {k_file}, so the built-in services are used", e);
            return new ServiceAddresses();
        }
    }
}
