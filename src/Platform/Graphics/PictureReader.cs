using Platform.Jobs;
using SkiaSharp;

namespace Platform.Graphics;

/// <summary>
/// Reads the pictures of a GIF from its file as they are wanted, because each is painted over the one before it and all
/// together may take hundreds of times its size.
/// </summary>
internal sealed class PictureReader : MovingPicture
{
    /// <summary>
    /// Pictures of its size that are in memory: the canvas, what was set aside, what is shown, what comes next, and
    /// what the graphics device has.
    /// </summary>
    private const int k_copies = 5;

    private readonly SKCodec m_codec;
    private readonly SKImageInfo m_info;
    private readonly byte[] m_canvas;
    private int m_onCanvas = -1;
    private (int Index, byte[] Pixels)? m_setAside;

    private PictureReader(SKCodec codec, FileMemory.Share memory) : base(codec.Info.Width, codec.Info.Height, FindEnds(codec), memory)
    {
        m_codec = codec;
        m_info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul, PictureFile.s_screenColours);
        m_canvas = new byte[m_info.BytesSize];
    }

    /// <summary>Takes memory for reading a picture. Null when that would be too much.</summary>
    internal static FileMemory.Share? FindRoom(SKCodec codec, int fileSize, long mostBytes)
    {
        long size = fileSize + k_copies * codec.Info.BytesSize64;
        FileMemory.Share memory = FileMemory.Shown.TakePart(size);
        if (memory.Bytes == size && (mostBytes <= 0 || size <= mostBytes))
            return memory;
        memory.Dispose();
        return null;
    }

    /// <summary>Begins to read a moving picture. Null when its first one isn't whole.</summary>
    /// <param name="memory">Goes back with it.</param>
    internal static PictureReader? Open(SKCodec codec, FileMemory.Share memory)
    {
        var reader = new PictureReader(codec, memory);
        if (reader.Advance())
            return reader;
        reader.Dispose();
        return null;
    }

    public override void Draw(int index, Span<byte> pixels)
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

    public override void Dispose()
    {
        m_codec.Dispose();
        base.Dispose();
    }

    /// <summary>Reads the next picture. Each is painted over the one before it, or over an earlier one that was set aside for it.</summary>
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
}
