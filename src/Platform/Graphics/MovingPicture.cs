using SkiaSharp;

namespace Platform.Graphics;

/// <summary>The pictures of an animated GIF, and when each gives way to the next.</summary>
public sealed class MovingPicture
{
    /// <summary>Points of all pictures together: what takes longer to read is no picture but a trap.</summary>
    private const long k_mostPoints = 6_000_000_000;

    /// <summary>Seconds. Files that ask for less mean "as fast as usual".</summary>
    private const float k_leastDuration = 0.02f, k_usualDuration = 0.1f;

    private readonly PackedPicture[] m_pictures;
    private readonly float[] m_ends;

    private MovingPicture(int width, int height, PackedPicture[] pictures, float[] ends) =>
        (Width, Height, m_pictures, m_ends) = (width, height, pictures, ends);

    public int Width { get; }
    public int Height { get; }

    /// <summary>Of pictures.</summary>
    public int Count => m_pictures.Length;

    /// <summary>Of one round, in seconds.</summary>
    public float Duration => m_ends[^1];

    public long MemoryUse => m_pictures.Sum(picture => picture.MemoryUse);

    /// <summary>Reads a GIF, or answers null when not even its first picture is whole. For workers.</summary>
    /// <param name="mostBytes">
    /// If all pictures take more, at four bytes a point, only as many as fit are kept, at even intervals over the same time; at least one. 0 for
    /// no limit.
    /// </param>
    public static MovingPicture? Load(ReadOnlySpan<byte> file, long mostBytes = 0)
    {
        using SKCodec? codec = PictureFile.Open(file);
        if (codec is null)
            return null;
        int total = Math.Max(codec.FrameCount, 1);
        long size = 4L * codec.Info.Width * codec.Info.Height;
        if (size > int.MaxValue || size / 4 * total > k_mostPoints)
            return null;
        int kept = mostBytes > 0 ? (int)Math.Clamp(mostBytes / size, 1, total) : total;
        var reader = new Reader(codec);
        var pictures = new List<PackedPicture>();
        var ends = new List<float>();
        float time = 0;
        for (int i = 0; i < total && reader.Read(i); i++)
        {
            if (pictures.Count * (long)total / kept <= i)
            {
                pictures.Add(new PackedPicture(reader.Canvas));
                ends.Add(time);
            }
            time += DurationOf(codec, i);
            ends[^1] = time;
        }
        return pictures.Count == 0 ? null : new MovingPicture(codec.Info.Width, codec.Info.Height, [.. pictures], [.. ends]);
    }

    /// <summary>Which picture shows after so many seconds.</summary>
    public int IndexAt(double seconds)
    {
        float time = (float)(seconds % Duration);
        int index = Array.BinarySearch(m_ends, time);
        return Math.Min(index >= 0 ? index + 1 : ~index, m_pictures.Length - 1);
    }

    /// <summary>Four bytes a point, rows from the top.</summary>
    public void Draw(int index, Span<byte> pixels) => m_pictures[index].Draw(pixels);

    private static float DurationOf(SKCodec codec, int index)
    {
        float seconds = codec.GetFrameInfo(index, out SKCodecFrameInfo info) ? info.Duration / 1000f : 0;
        return seconds < k_leastDuration ? k_usualDuration : seconds;
    }

    /// <summary>Each picture is painted over the one before it, or over an earlier one that was set aside for it.</summary>
    private sealed class Reader(SKCodec codec)
    {
        private readonly SKImageInfo m_info = new(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul, PictureFile.s_screenColours);
        private (int Index, byte[] Pixels)? m_setAside;

        internal byte[] Canvas { get; } = new byte[4 * codec.Info.Width * codec.Info.Height];

        internal unsafe bool Read(int index)
        {
            int under = index - 1;
            if (m_setAside is { } earlier)
            {
                earlier.Pixels.CopyTo(Canvas, 0);
                under = earlier.Index;
            }
            bool vanishes = codec.GetFrameInfo(index, out SKCodecFrameInfo info) && info.DisposalMethod == SKCodecAnimationDisposalMethod.RestorePrevious;
            m_setAside = vanishes ? m_setAside ?? (under, [.. Canvas]) : null;
            fixed (byte* first = Canvas)
                return codec.GetPixels(m_info, (nint)first, m_info.RowBytes, new SKCodecOptions(index, under)) == SKCodecResult.Success;
        }
    }
}
