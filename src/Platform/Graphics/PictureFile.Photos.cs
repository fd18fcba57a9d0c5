using System.Runtime.InteropServices;
using Platform.Jobs;
using SkiaSharp;

namespace Platform.Graphics;

public static partial class PictureFile
{
    /// <summary>Four, with all smaller levels a third more, here and on the graphics device.</summary>
    internal const long k_bytesPerShownPoint = 11;

    /// <summary>
    /// Reads a picture as people look at it: in its true colours, the right way up however the camera was held, no longer on any side than
    /// wanted, and with all its smaller levels. Null when it is damaged or too large. For workers.
    /// </summary>
    public static Texture? LoadPhoto(ReadOnlySpan<byte> file, int longestSide)
    {
        using SKCodec? codec = Open(file);
        if (codec is null)
            return null;
        SKSizeI whole = codec.Info.Size;
        float scale = MathF.Min(1, (float)longestSide / Math.Max(whole.Width, whole.Height));
        double wanted = (double)k_bytesPerShownPoint * whole.Width * whole.Height * scale * scale;
        FileMemory.Share memory = FileMemory.Shown.TakePart((long)wanted);
        scale *= (float)Math.Sqrt(Math.Min(memory.Bytes / wanted, 1));
        (int width, int height) = (Math.Max((int)(whole.Width * scale), 1), Math.Max((int)(whole.Height * scale), 1));
        // Some kinds of file can be read at a smaller size, which costs least.
        if (Decode(codec, codec.GetScaledDimensions(scale), s_screenColours, (width, height)) is not { } picture)
        {
            memory.Dispose();
            return null;
        }
        picture = Upright(picture, codec.EncodedOrigin);
        MipMaps.AddTo(picture);
        picture.Memory = memory;
        return picture;
    }

    /// <summary>Finds out why others would see nothing of what somebody brought. For workers.</summary>
    public static PictureFlaw FindFlaw(byte[] file)
    {
        const int enough = 256;
        if (SizeOf(file) is not var (width, height))
            return PictureFlaw.Damaged;
        if ((long)width * height > k_mostPoints)
            return PictureFlaw.TooLarge;
        if (LoadPhoto(file, enough) is not { } seen)
            return PictureFlaw.Damaged;
        seen.Destroy();
        // Those that move may begin clear.
        bool isClear = !file.AsSpan().StartsWith("GIF8"u8) && !MemoryMarshal.Cast<byte, uint>(seen.Pixels).ContainsAnyExceptInRange(0u, 0x00FFFFFFu);
        return isClear ? PictureFlaw.Clear : PictureFlaw.None;
    }

    private static Texture Upright(Texture picture, SKEncodedOrigin origin)
    {
        if (origin == SKEncodedOrigin.TopLeft)
            return picture;
        int right = picture.Width - 1, bottom = picture.Height - 1;
        bool liesOnItsSide = origin >= SKEncodedOrigin.LeftTop;
        (int width, int height) = liesOnItsSide ? (picture.Height, picture.Width) : (picture.Width, picture.Height);
        byte[] pixels = new byte[picture.Pixels.Length];
        ReadOnlySpan<uint> from = MemoryMarshal.Cast<byte, uint>(picture.Pixels);
        Span<uint> to = MemoryMarshal.Cast<byte, uint>(pixels.AsSpan());
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                (int column, int row) = origin switch
                {
                    SKEncodedOrigin.TopRight => (right - x, y),
                    SKEncodedOrigin.BottomRight => (right - x, bottom - y),
                    SKEncodedOrigin.BottomLeft => (x, bottom - y),
                    SKEncodedOrigin.LeftTop => (y, x),
                    SKEncodedOrigin.RightTop => (y, bottom - x),
                    SKEncodedOrigin.RightBottom => (right - y, bottom - x),
                    _ => (right - y, x),
                };
                to[y * width + x] = from[row * picture.Width + column];
            }
        return new Texture(width, height, pixels);
    }
}

public enum PictureFlaw { None, Damaged, TooLarge, Clear }
