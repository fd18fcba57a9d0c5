using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;

namespace Platform.Video;

/// <summary>
/// Starts ffmpeg, which decodes in a process of its own. Addresses come from anybody: it may open that one file or address
/// and nothing that is named in it.
/// </summary>
internal static class FilmProcess
{
    /// <summary>Playlists are missing: they would lead to other files.</summary>
    private const string k_formats = "mov,mp4,m4a,3gp,3g2,mj2,matroska,webm,avi,ogg";

    /// <summary>Points of a picture: larger ones get fewer threads, because each thread keeps pictures of its own.</summary>
    private const int k_pointsForManyThreads = 3840 * 2160;

    /// <summary>How bright white is in films for bright screens, in candelas per square metre.</summary>
    private const int k_whiteOfBrightFilms = 203;

    private static readonly string[] s_signsOfBrokenLine = ["Server returned", "Input/output error", "Connection "];

    private static readonly TimeSpan s_longestLook = TimeSpan.FromSeconds(20);

    /// <summary>Asks for a film's size, rate, length and streams, as JSON.</summary>
    internal static string Describe(string address)
    {
        using Process process = Start("ffprobe",
        [
            "-v", "error", "-show_entries", "format=duration:stream=codec_type,width,height,sample_aspect_ratio,avg_frame_rate,color_transfer:stream_side_data=rotation",
            "-of", "json", .. Input(address),
        ]);
        Task<string> answer = process.StandardOutput.ReadToEndAsync(), complaint = process.StandardError.ReadToEndAsync();
        if (!process.WaitForExit(s_longestLook))
        {
            process.Kill();
            throw new FilmException("No answer");
        }
        process.WaitForExit();
        return process.ExitCode == 0 ? answer.Result : throw new FilmException(Explain(complaint.Result));
    }

    /// <summary>
    /// Writes pictures (light, then colour at half the size) and sound in turn to its output. Sound comes a little earlier,
    /// because whoever plays it wants some in stock.
    /// </summary>
    internal static Process Decode(string address, FilmFacts facts, double start, double soundAhead, bool isEndless)
    {
        string rate = Number(facts.Rate), size = $"{facts.Width}:{facts.Height}";
        // Those of bright screens would look pale on others.
        string picture = facts.BrightLight is { } light
            ? $"zscale={size}:filter=bilinear:tin={light}:pin=bt2020:min=bt2020nc:t=bt709:p=bt709:m=bt709:r=tv:npl={k_whiteOfBrightFilms}"
            : $"scale={size}:flags=fast_bilinear:out_color_matrix=bt709:out_range=tv";
        List<string> arguments = ["-nostdin", "-v", "error"];
        if (isEndless)
            arguments.AddRange(["-stream_loop", "-1"]);
        if (start > 0)
            arguments.AddRange(["-ss", Number(start)]);
        arguments.AddRange(["-threads", facts.PointsInFile > k_pointsForManyThreads ? "2" : "4"]);
        arguments.AddRange(Input(address));
        arguments.AddRange(
        [
            // More threads would only collect pictures that are done.
            "-map", "0:v:0", "-c:v", "rawvideo", "-threads", "1", "-vsync", "0",
            "-vf", $"fps={rate}:start_time=0,{picture},format=nv12,setpts=PTS+{Number(soundAhead)}/TB",
        ]);
        // Pictures follow the sound: it goes on as silence until the film ends.
        bool isLengthKnown = facts.Duration > 0;
        string silence = isLengthKnown ? $"apad=whole_dur={Number(Math.Max(0, facts.Duration - start))}" : "apad";
        if (facts.HasSound)
            arguments.AddRange(["-map", "0:a:0", "-c:a", "pcm_f32le", "-ac", "1", "-ar", $"{FilmReader.k_soundRate}", "-af",
                $"aresample={FilmReader.k_soundRate}:async=1000:first_pts=0,{silence}", .. isLengthKnown ? (string[])[] : ["-shortest"]]);
        return Start("ffmpeg", [.. arguments, "-f", "avi", "pipe:1"]);
    }

    /// <summary>Says in words for the user why there is no film. Those of ffmpeg are for the log.</summary>
    internal static string Explain(string complaint)
    {
        Log.Warning($"ffmpeg can't read a film: {complaint.Trim()}");
        return s_signsOfBrokenLine.Any(complaint.Contains) ? "It can't be fetched" : "This film can't be read";
    }

    private static string[] Input(string address) =>
    [
        // Also pictures that grow while it plays.
        "-max_pixels", $"{FilmFacts.k_mostPoints}", "-format_whitelist", k_formats,
        .. address.StartsWith("http://", StringComparison.Ordinal)
            // Whoever pauses for long loses the connection and needs another.
            ? (string[])["-protocol_whitelist", "http,tcp", "-reconnect", "1", "-reconnect_delay_max", "4", "-rw_timeout", "15000000", "-i", address]
            : ["-protocol_whitelist", "file", "-i", "file:" + Path.GetFullPath(address)],
    ];

    private static Process Start(string program, string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true, UseShellExecute = false };
        // What it asks for comes from this machine.
        start.Environment.Remove("http_proxy");
        try
        {
            return Process.Start(start)!;
        }
        catch (Win32Exception)
        {
            throw new FilmException($"The program {program} is missing");
        }
    }

    private static string Number(double number) => number.ToString("0.######", CultureInfo.InvariantCulture);
}
