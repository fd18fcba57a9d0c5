using static Brelun.Core.BrelunImport;

namespace Brelun.Content.Cloud;

/// <summary>Knows by a link whether something can be imported from there.</summary>
public sealed class ImportLinks(ServiceAddresses services)
{
    /// <summary>Reads what a link leads to. Null for everything else on the web.</summary>
    public BrelunImport? Read(string? link)
    {
        if (string.IsNullOrEmpty(link))
            return null;
        if (RestAfter(link, services.Share + "/asset/") is { } asset)
            return new BrelunImport { type = ImportType.BRELUN_ASSET, data = DecodedQRCode.TextOf(DecodedQRCode.QRCodeType.ASSET, asset) };
        if (RestAfter(link, services.Library + "/3d-models/") is { } model)
            return new BrelunImport { type = ImportType.SKETCHFAB, data = model.LastIndexOf('-') is var dash and > 0 ? model[(dash + 1)..] : model };
        if (RestAfter(link, services.VideoPages + "/watch?") is { } query && RestAfter("?" + query, "v=") is { } video)
            return new BrelunImport { type = ImportType.YOUTUBE, data = SearchAnswers.IdBefore(video) };
        if (RestAfter(link, services.VideoShortLinks + "/") is { } shortId)
            return new BrelunImport { type = ImportType.YOUTUBE, data = SearchAnswers.IdBefore(shortId) };
        if (IsImage(link))
            return new BrelunImport { type = ImportType.IMAGE, data = link };
        if (RestAfter(link, services.PicturePages + "/") is { } page && page.IndexOfAny(['.', '/', '&']) < 0)
            return new BrelunImport { type = ImportType.IMAGE, data = services.PictureFiles + page + ".gifv" };
        return null;
    }

    /// <summary>The id in a film's address, long or short; a plain id is one already.</summary>
    public static string VideoIdOf(string link)
    {
        string rest = link[(link.LastIndexOf('/') + 1)..];
        return rest.Length == link.Length ? link : SearchAnswers.IdBefore(RestAfter(rest, "v=") ?? rest);
    }

    public static bool IsImage(string link) => BrelunImageModel.FileFormatSupported(BrelunImageModel.GetFileExtension(link));

    /// <summary>What follows a pattern in a link, null for nothing. Patterns may have their scheme, which links don't need to share.</summary>
    private static string? RestAfter(string link, string pattern)
    {
        int scheme = pattern.IndexOf("://", StringComparison.Ordinal);
        string plain = scheme < 0 ? pattern : pattern[(scheme + 3)..];
        int start = link.IndexOf(plain, StringComparison.Ordinal);
        return start >= 0 && start + plain.Length < link.Length ? link[(start + plain.Length)..] : null;
    }
}
