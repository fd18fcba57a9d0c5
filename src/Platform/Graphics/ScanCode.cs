using ZXing;
using ZXing.Common;
using ZXing.QrCode;

namespace Platform.Graphics;

/// <summary>Texts as square pictures that cameras and this program can read.</summary>
public static class ScanCode
{
    /// <param name="pointsOfCell">Side of the smallest square.</param>
    public static Texture Draw(string text, Colour32 ink, Colour32 ground, int pointsOfCell = 1)
    {
        BitMatrix code = new QRCodeWriter().encode(text, BarcodeFormat.QR_CODE, 0, 0, new Dictionary<EncodeHintType, object> { [EncodeHintType.MARGIN] = 2 });
        int side = code.Width * pointsOfCell;
        byte[] pixels = new byte[side * side * 4];
        for (int y = 0, at = 0; y < side; y++)
            for (int x = 0; x < side; x++, at += 4)
            {
                Colour32 colour = code[x / pointsOfCell, y / pointsOfCell] ? ink : ground;
                (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (colour.R, colour.G, colour.B, byte.MaxValue);
            }
        return new Texture(side, side, pixels) { Filter = TextureFilter.Point };
    }

    /// <summary>Reads a code in a picture. Null when there is none.</summary>
    public static string? Read(Texture picture, ScanOptions options)
    {
        LuminanceSource seen = new RGBLuminanceSource(picture.Pixels, picture.Width, picture.Height, RGBLuminanceSource.BitmapFormat.RGBA32);
        if (options.Greys < ScanOptions.k_allGreys)
            seen = new RGBLuminanceSource(Array.ConvertAll(seen.Matrix, grey => Round(grey, options.Greys)), seen.Width, seen.Height,
                RGBLuminanceSource.BitmapFormat.Gray8);
        return new BarcodeReaderGeneric
        {
            AutoRotate = options.AutoRotate,
            Options = { PossibleFormats = [BarcodeFormat.QR_CODE], TryHarder = options.TryHarder, TryInverted = options.TryInverted },
        }.Decode(seen)?.Text;
    }

    private static byte Round(byte grey, int greys) => (byte)(grey * greys / ScanOptions.k_allGreys * byte.MaxValue / (greys - 1));
}

/// <summary>What a reader of codes takes its time for.</summary>
/// <param name="Greys">Levels of grey that it tells apart, at least 2. Fewer of them hide noise and soft shadows.</param>
public sealed record ScanOptions(bool TryHarder = true, bool TryInverted = true, bool AutoRotate = true, int Greys = ScanOptions.k_allGreys)
{
    public const int k_allGreys = 256;
}
