using System.Globalization;
using Platform.Jobs;
using Platform.Web;

namespace Platform.Video;

/// <summary>What is known of a film before its first picture.</summary>
/// <param name="Rate">Pictures a second.</param>
/// <param name="Duration">In seconds; 0 when the film doesn't say.</param>
public sealed record FilmFacts(int Width, int Height, double Rate, double Duration, bool HasSound)
{
    /// <summary>Most points of a film's picture, before it is made smaller. Films with more are refused.</summary>
    internal const int k_mostPoints = 8192 * 4320;

    private const double k_usualRate = 30, k_mostRate = 60;

    /// <summary>For each of its points, the pictures that ffmpeg keeps and those that wait here: the most that was seen.</summary>
    private const int k_bytesPerPoint = 40;

    /// <summary>What ffmpeg takes for itself, and what the largest films count as, which keep fewer pictures.</summary>
    private const long k_bytesOfProcess = 16 << 20, k_mostBytes = 600 << 20;

    /// <summary>Points of a film's longer side, as it is shown; more could hardly be moved, let alone seen.</summary>
    private const int k_longestSide = 3840;

    /// <summary>Bytes that ffprobe may take to find a film's size: it reads a picture, and how large that is nobody knows before.</summary>
    private const long k_bytesToLook = 320 << 20;

    internal int PointsInFile { get; private init; }

    /// <summary>How a film for bright screens, as many phones make them, writes its light; else null.</summary>
    internal string? BrightLight { get; private init; }

    /// <summary>Bytes that it takes while it plays, here and in ffmpeg.</summary>
    internal long MemoryUse => Math.Min(k_bytesOfProcess + (long)k_bytesPerPoint * Math.Max(PointsInFile, Width * Height), k_mostBytes);

    /// <summary>Asks what a film is like. For workers: it may take a while.</summary>
    /// <exception cref="FilmException">There is no film, or none that can be shown.</exception>
    internal static FilmFacts Read(string address)
    {
        Json answer;
        using (FileMemory.Films.Take(k_bytesToLook))
            answer = Json.Parse(FilmProcess.Describe(address));
        Json picture = answer["streams"].Items.FirstOrDefault(static stream => stream["codec_type"].Text == "video");
        int width = picture["width"].Number, height = picture["height"].Number;
        if (!picture.Exists)
            throw new FilmException("There are no pictures in it");
        // ffmpeg leaves out the size of those that it refuses.
        if (width <= 0 || height <= 0 || (long)width * height > k_mostPoints)
            throw new FilmException("Its pictures are too large");
        (double shownWidth, double shownHeight) = (width * WidthOfPoint(picture["sample_aspect_ratio"].Text), height);
        if (picture["side_data_list"].Items.Any(static data => data["rotation"].Number % 180 != 0))
            (shownWidth, shownHeight) = (shownHeight, shownWidth);
        double shrink = Math.Min(1, k_longestSide / Math.Max(shownWidth, shownHeight));
        return new FilmFacts(Even(shownWidth * shrink), Even(shownHeight * shrink), RateOf(picture["avg_frame_rate"].Text), Seconds(answer["format"]["duration"].Text),
            answer["streams"].Items.Any(static stream => stream["codec_type"].Text == "audio"))
        {
            PointsInFile = width * height,
            BrightLight = picture["color_transfer"].Text is "smpte2084" or "arib-std-b67" ? picture["color_transfer"].Text : null,
        };
    }

    private static int Even(double side) => Math.Max(2, (int)(side / 2) * 2);

    private static double RateOf(string? text) => Fraction(text, '/') is > 0 and < 1000 and var rate ? Math.Min(rate, k_mostRate) : k_usualRate;

    /// <summary>Width of a point in multiples of its height: films of discs and old cameras have few, but wide ones.</summary>
    private static double WidthOfPoint(string? text) => Fraction(text, ':') is > 0.1 and < 10 and var width ? width : 1;

    private static double Fraction(string? text, char line)
    {
        string[] parts = (text ?? "").Split(line);
        return parts.Length == 2 ? Seconds(parts[0]) / Seconds(parts[1]) : 0;
    }

    private static double Seconds(string? text) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out double number) && double.IsFinite(number) ? Math.Max(number, 0) : 0;
}

/// <summary>A film can't be shown. The message is for the user.</summary>
public sealed class FilmException(string message) : Exception(message);
