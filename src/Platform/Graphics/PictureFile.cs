using System.Buffers;
using System.Runtime.InteropServices;
using Platform.Jobs;
using SkiaSharp;

namespace Platform.Graphics;

/// <summary>Pictures as files: rows from the top, four bytes a point (red, green, blue, alpha).</summary>
public static partial class PictureFile
{
    public const long k_mostPoints = 8192 * 8192;

    /// <summary>Bytes. What is smaller needs not wait for large ones.</summary>
    private const int k_small = 4 * 1024 * 1024;

    /// <summary>Of JPEG files, from 0 to 100.</summary>
    private const int k_quality = 88;

    /// <summary>The colours of screens. Cameras and drawing programs often name others, which look pale when they are taken for these.</summary>
    internal static readonly SKColorSpace s_screenColours = SKColorSpace.CreateSrgb();

    public static void SavePng(string path, int width, int height, byte[] pixels)
    {
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder)
            Directory.CreateDirectory(folder);
        File.WriteAllBytes(path, ToPng(width, height, pixels));
    }

    public static byte[] ToPng(int width, int height, byte[] pixels) =>
        Encode(width, height, pixels, static map => map.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 3)));

    /// <summary>A small file, for photographs.</summary>
    public static byte[] ToJpeg(int width, int height, byte[] pixels) =>
        Encode(width, height, pixels, static map => map.Encode(new SKJpegEncoderOptions(k_quality)));

    private static unsafe byte[] Encode(int width, int height, byte[] pixels, Func<SKPixmap, SKData?> encode)
    {
        fixed (byte* first = pixels)
        {
            using var map = new SKPixmap(Info(width, height), (nint)first);
            using SKData data = encode(map) ?? throw new InvalidOperationException($"A picture of {width} x {height} can't be written");
            return data.ToArray();
        }
    }

    /// <summary>Width and height of a picture in a file, the right way up, or null when it is none. Quick also with large ones.</summary>
    public static unsafe (int Width, int Height)? SizeOf(ReadOnlyMemory<byte> file)
    {
        using MemoryHandle inPlace = file.Pin();
        using SKData data = SKData.Create((nint)inPlace.Pointer, file.Length);
        using SKCodec? codec = SKCodec.Create(data);
        if (codec is null)
            return null;
        return codec.EncodedOrigin < SKEncodedOrigin.LeftTop ? (codec.Info.Width, codec.Info.Height) : (codec.Info.Height, codec.Info.Width);
    }

    /// <summary>
    /// Reads PNG, JPEG, GIF (its first picture) and WebP, or answers null. So it does when there are too many points. The numbers
    /// are those in the file, whatever colours it means by them.
    /// </summary>
    public static Texture? Load(ReadOnlySpan<byte> file)
    {
        using SKCodec? codec = Open(file);
        return codec is null ? null : Decode(codec, codec.Info.Size, colours: null);
    }

    /// <summary>A picture in a smaller size than its file has.</summary>
    internal static Texture? Load(ReadOnlySpan<byte> file, int width, int height)
    {
        using SKCodec? codec = Open(file);
        return codec is null ? null : Decode(codec, codec.Info.Size, colours: null, (width, height));
    }

    /// <param name="size">At which the file is read.</param>
    /// <param name="colours">Into which those of the file are turned, or null to leave them.</param>
    /// <param name="wanted">The picture's, if it shall be smaller.</param>
    private static unsafe Texture? Decode(SKCodec codec, SKSizeI size, SKColorSpace? colours, (int Width, int Height)? wanted = null)
    {
        if ((long)size.Width * size.Height > k_mostPoints)
            return null;
        SKImageInfo info = Info(size.Width, size.Height).WithColorSpace(colours);
        using FileMemory.Share? memory = info.BytesSize64 < k_small ? null : FileMemory.Pictures.Take(info.BytesSize64);
        if (wanted is not var (width, height) || width >= size.Width && height >= size.Height)
        {
            byte[] pixels = new byte[info.BytesSize];
            fixed (byte* first = pixels)
                return codec.GetPixels(info, (nint)first) == SKCodecResult.Success ? new Texture(size.Width, size.Height, pixels) : null;
        }
        // The garbage collector would keep it for a while.
        void* large = NativeMemory.AllocZeroed((nuint)info.BytesSize64);
        try
        {
            return codec.GetPixels(info, (nint)large) == SKCodecResult.Success ? TextureResampler.Resample((nint)large, size.Width, size.Height, width, height) : null;
        }
        finally
        {
            NativeMemory.Free(large);
        }
    }

    internal static SKCodec? Open(ReadOnlySpan<byte> file)
    {
        // The codec keeps it as long as it needs it.
        using SKData data = SKData.CreateCopy(file);
        return SKCodec.Create(data);
    }

    private static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
}
