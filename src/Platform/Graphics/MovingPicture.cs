using Platform.Jobs;
using SkiaSharp;

namespace Platform.Graphics;

/// <summary>
/// An animated GIF. Its pictures are read from the file as they are wanted, because each is painted over the one before it and
/// all together may take hundreds of times its size.
/// </summary>
public sealed class MovingPicture : IDisposable
{
    /// <summary>Seconds. Files that ask for less mean "as fast as usual".</summary>
    private const float k_leastDuration = 0.02f, k_usualDuration = 0.1f;

    /// <summary>Of its size: the canvas, what was set aside, what is shown, what comes next, and what the graphics device has.</summary>
    private const int k_copies = 5;

    private readonly SKCodec m_codec;
    private readonly SKImageInfo m_info;
    private readonly FileMemory.Share m_memory;
    private readonly float[] m_ends;
    private readonly byte[] m_canvas;
    private int m_onCanvas = -1;
    private (int Index, byte[] Pixels)? m_setAside;

    private MovingPicture(SKCodec codec, FileMemory.Share memory)
    {
        (m_codec, m_memory) = (codec, memory);
        m_info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul, PictureFile.s_screenColours);
        m_canvas = new byte[m_info.BytesSize];
        m_ends = FindEnds(codec);
    }

    public int Width => m_info.Width;
    public int Height => m_info.Height;

    /// <summary>Of pictures.</summary>
    public int Count => m_ends.Length;

    /// <summary>Of one round, in seconds.</summary>
    public float Duration => m_ends[^1];

    public long MemoryUse => m_memory.Bytes;

    /// <summary>Null when not even its first picture is whole, or when it would take too much. For workers.</summary>
    /// <param name="mostBytes">That it may take; 0 for what there is.</param>
    public static MovingPicture? Load(ReadOnlySpan<byte> file, long mostBytes = 0)
    {
        if (PictureFile.Open(file) is not { } codec)
            return null;
        long size = file.Length + k_copies * codec.Info.BytesSize64;
        FileMemory.Share memory = FileMemory.Shown.TakePart(size);
        if (memory.Bytes == size && (mostBytes <= 0 || size <= mostBytes))
        {
            var picture = new MovingPicture(codec, memory);
            if (picture.Advance())
                return picture;
        }
        codec.Dispose();
        memory.Dispose();
        return null;
    }

    /// <summary>Which picture shows after so many seconds.</summary>
    public int IndexAt(double seconds)
    {
        float time = (float)(seconds % Duration);
        int index = Array.BinarySearch(m_ends, time);
        return Math.Min(index >= 0 ? index + 1 : ~index, Count - 1);
    }

    /// <summary>Four bytes a point, rows from the top. Quick for the next one; never from two threads at once.</summary>
    public void Draw(int index, Span<byte> pixels)
    {
        if (index < m_onCanvas)
        {
            Array.Clear(m_canvas);
            (m_onCanvas, m_setAside) = (-1, null);
        }
        // A damaged picture changes what it can.
        while (m_onCanvas < index)
            Advance();
        m_canvas.CopyTo(pixels);
    }

    public void Dispose()
    {
        m_codec.Dispose();
        m_memory.Dispose();
    }

    /// <summary>Each picture is painted over the one before it, or over an earlier one that was set aside for it.</summary>
    private unsafe bool Advance()
    {
        int under = m_onCanvas++;
        if (m_setAside is { } earlier)
        {
            earlier.Pixels.CopyTo(m_canvas, 0);
            under = earlier.Index;
        }
        bool vanishes = m_codec.GetFrameInfo(m_onCanvas, out SKCodecFrameInfo info) && info.DisposalMethod == SKCodecAnimationDisposalMethod.RestorePrevious;
        m_setAside = vanishes ? m_setAside ?? (under, [.. m_canvas]) : null;
        fixed (byte* first = m_canvas)
            return m_codec.GetPixels(m_info, (nint)first, m_info.RowBytes, new SKCodecOptions(m_onCanvas, under)) == SKCodecResult.Success;
    }

    /// <summary>When each picture gives way to the next. Those that are cut off don't count.</summary>
    private static float[] FindEnds(SKCodec codec)
    {
        var ends = new List<float>();
        float time = 0;
        foreach (SKCodecFrameInfo info in codec.FrameInfo)
        {
            if (!info.FullyRecieved && ends.Count > 0)
                break;
            float seconds = info.Duration / 1000f;
            ends.Add(time += seconds < k_leastDuration ? k_usualDuration : seconds);
        }
        return ends.Count > 0 ? [.. ends] : [k_usualDuration];
    }
}
