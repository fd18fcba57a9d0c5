using System.Diagnostics;

namespace App;

/// <summary>Makes GIFs and films of single pictures. ffmpeg writes them.</summary>
internal static class FilmWriter
{
    internal const int k_rate = 12;

    /// <param name="frames">Four bytes a point.</param>
    /// <param name="path">".gif" or ".mp4".</param>
    internal static void Write(IReadOnlyList<byte[]> frames, int width, int height, string path)
    {
        string[] encoding = path.EndsWith(".gif", StringComparison.Ordinal)
            ? ["-filter_complex", "split[a][b];[a]palettegen=max_colors=96[p];[b][p]paletteuse=dither=bayer:bayer_scale=4", "-loop", "0"]
            : ["-c:v", "libx264", "-pix_fmt", "yuv420p", "-movflags", "+faststart"];
        var start = new ProcessStartInfo("ffmpeg",
        [
            "-loglevel", "error", "-y", "-f", "rawvideo", "-pix_fmt", "rgba", "-s", $"{width}x{height}", "-r", $"{k_rate}", "-i", "-",
            "-fflags", "+bitexact", .. encoding, path,
        ])
        {
            RedirectStandardInput = true,
        };
        using Process ffmpeg = Process.Start(start)!;
        using (Stream input = ffmpeg.StandardInput.BaseStream)
            foreach (byte[] frame in frames)
                input.Write(frame);
        ffmpeg.WaitForExit();
        if (ffmpeg.ExitCode != 0)
            throw new InvalidOperationException($"ffmpeg couldn't write {path}");
    }
}
