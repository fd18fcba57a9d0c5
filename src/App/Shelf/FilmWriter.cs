using System.Diagnostics;

namespace App;

/// <summary>Makes GIFs, moving WebPs and films of single pictures. ffmpeg writes them.</summary>
internal static class FilmWriter
{
    internal const int k_rate = 12;

    /// <summary>Pictures a second of films with sound.</summary>
    internal const int k_filmRate = 24;

    /// <param name="frames">Four bytes a point.</param>
    /// <param name="path">".gif", ".webp" or ".mp4".</param>
    /// <param name="lowestNote">In hertz: of the tune below an MP4. 0 is silence.</param>
    internal static void Write(IEnumerable<byte[]> frames, int width, int height, string path, int rate = k_rate, int lowestNote = 0)
    {
        string[] sound = lowestNote > 0 ? ["-f", "lavfi", "-i", $"aevalsrc='{Tune(lowestNote)}'", "-shortest"] : [];
        string[] encoding = Path.GetExtension(path) switch
        {
            ".gif" => ["-filter_complex", "split[a][b];[a]palettegen=max_colors=96[p];[b][p]paletteuse=dither=bayer:bayer_scale=4", "-loop", "0"],
            ".webp" => ["-c:v", "libwebp_anim", "-quality", "90", "-loop", "0"],
            _ => ["-c:v", "libx264", "-pix_fmt", "yuv420p", "-movflags", "+faststart"],
        };
        var start = new ProcessStartInfo("ffmpeg",
        [
            "-loglevel", "error", "-y", "-f", "rawvideo", "-pix_fmt", "rgba", "-s", $"{width}x{height}", "-r", $"{rate}", "-i", "-", .. sound,
            "-fflags", "+bitexact", .. encoding, path,
        ])
        {
            RedirectStandardInput = true,
        };
        using Process ffmpeg = Process.Start(start)!;
        using (Stream input = ffmpeg.StandardInput.BaseStream)
            foreach (byte[] frame in path.EndsWith(".webp", StringComparison.Ordinal) ? LeaveOutTraces(frames) : frames)
                input.Write(frame);
        ffmpeg.WaitForExit();
        if (ffmpeg.ExitCode != 0)
            throw new InvalidOperationException($"ffmpeg couldn't write {path}");
    }

    /// <summary>
    /// Moving WebPs leave out what changes by a shade from one picture to the next, so smoke that fades would stay where it was. Here
    /// such changes wait until they are large enough.
    /// </summary>
    private static IEnumerable<byte[]> LeaveOutTraces(IEnumerable<byte[]> frames)
    {
        const int leftOut = 3;
        byte[]? shown = null;
        foreach (byte[] frame in frames)
        {
            shown ??= [.. frame];
            for (int i = 0; i < frame.Length; i += 4)
                if (Math.Abs(frame[i] - shown[i]) > leftOut || Math.Abs(frame[i + 1] - shown[i + 1]) > leftOut || Math.Abs(frame[i + 2] - shown[i + 2]) > leftOut)
                    frame.AsSpan(i, 4).CopyTo(shown.AsSpan(i));
            yield return shown;
        }
    }

    /// <summary>A chord up and down, two plucked notes a second.</summary>
    private static string Tune(int lowestNote)
    {
        const string note = "mod(floor(2*t),6)";
        string steps = string.Join('+', ((int[])[0, 4, 7, 12, 7, 4]).Select((step, i) => $"{step}*eq({note},{i})"));
        return $"0.3*sin(2*PI*t*{lowestNote}*pow(2,({steps})/12))*exp(-5*mod(t,0.5))";
    }
}
