using System.Globalization;
using Brelun.Content.Cloud;
using Platform.Web;

namespace Brelun.Sketchfab;

/// <summary>What a search puts its results in order by.</summary>
public enum SORT_BY { RELEVANCE = 0, LIKES = 1, VIEWS = 2, RECENT = 3 }

/// <summary>A bound for the number of faces.</summary>
public enum TRIANGLES_FILTER { K10 = 0, K50 = 1, K100 = 2, K150 = 3, ANY = 4 }

public static class Utils
{
    public static Json JSONParse(string text) => Json.Parse(text);

    /// <summary>Address of a model's record. The id may come from a stranger's scene.</summary>
    public static string buildModelFetchUrl(string uid) => $"{SketchfabManager.Urls.modelEndPoint}/{Uri.EscapeDataString(uid)}";

    [Agreed]
    public static string humanifySize(int size) => size switch
    {
        > 999_999 => Rounded(size / 1_000_000.0) + "M",
        >= 1000 => Rounded(size / 1000.0) + "k",
        _ => Rounded(size),
    };

    [Agreed]
    public static string humanifyFileSize(int size) => size switch
    {
        > 1_048_575 => Rounded(size / 1_048_576.0) + "MB",
        < 1024 => Rounded(size) + "B",
        _ => Rounded(size / 1024.0) + "KB",
    };

    private static string Rounded(double number) => Math.Round(number, 2).ToString(CultureInfo.InvariantCulture);
}
