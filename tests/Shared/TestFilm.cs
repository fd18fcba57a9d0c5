using System.Diagnostics;

namespace Tests.Shared;

/// <summary>Small films that ffmpeg makes for a test run.</summary>
public static class TestFilm
{
    public const int k_width = 64, k_height = 36;

    private const string k_onBeat = "lt(mod(t,1),0.05)";

    private static readonly Lazy<string> s_beeps = new(() => Make("beeps", 6, 30,
        $"drawbox=w=iw/2:h=ih:t=fill:c=0xC80000,drawbox=x=iw/2:w=iw/2:h=ih:t=fill:c=0x0000C8,drawbox=w=iw:h=ih:t=fill:c=white:enable='{k_onBeat}'",
        "-f", "lavfi", "-i", $"aevalsrc='0.8*sin(2*PI*1000*t)*{k_onBeat}':s=48000:d=6", "-c:a", "aac"));

    private static readonly Lazy<string> s_long = new(() => Make("long", 40, 5, "drawbox=w=iw:h=ih:t=fill:c=0x206020"));

    private static readonly Lazy<string> s_wide = new(() => Make("wide", 2, 10, "drawbox=w=iw:h=ih:t=fill:c=0x206020,setsar=2"));

    private static readonly Lazy<string> s_shortSound = new(() => Make("short-sound", 3, 10, "drawbox=w=iw:h=ih:t=fill:c=0x206020",
        "-f", "lavfi", "-i", "sine=d=2", "-c:a", "aac"));

    private static readonly Lazy<string> s_bright = new(() => Make("bright", 2, 10, "drawbox=w=iw:h=ih:t=fill:c=0xBFBFBF", "-color_trc", "arib-std-b67"));

    /// <summary>Two silent seconds of white, as phones film it for bright screens.</summary>
    public static string Bright => s_bright.Value;

    /// <summary>Two silent seconds, whose points are twice as wide as high.</summary>
    public static string Wide => s_wide.Value;

    /// <summary>Three seconds, of which the last is silent.</summary>
    public static string ShortSound => s_shortSound.Value;

    /// <summary>Six seconds that flash and beep at the start of each. The left half is red, the right one blue.</summary>
    public static string Beeps => s_beeps.Value;

    /// <summary>40 seconds of silent green.</summary>
    public static string Long => s_long.Value;

    private static string Make(string name, int seconds, int rate, string paint, params ReadOnlySpan<string> more)
    {
        string file = Path.Combine(Path.GetTempPath(), $"brelun-{name}-{Environment.ProcessId}.mp4");
        AppDomain.CurrentDomain.ProcessExit += (_, _) => File.Delete(file);
        using Process ffmpeg = Process.Start("ffmpeg",
        [
            "-v", "error", "-y", "-f", "lavfi", "-i", $"color=s={k_width}x{k_height}:r={rate}:d={seconds},{paint}",
            .. more, "-vf", "scale=out_color_matrix=bt709:out_range=tv,format=yuv444p", "-c:v", "libx264", "-crf", "10", "-colorspace", "bt709", file,
        ]);
        ffmpeg.WaitForExit();
        return ffmpeg.ExitCode == 0 ? file : throw new InvalidOperationException("ffmpeg can't make the film");
    }
}
