using System.Runtime.InteropServices;

namespace Platform.Graphics;

/// <summary>Makes the smaller levels of a texture, each half as wide and high as the one before. For workers.</summary>
public static class MipMaps
{
    /// <summary>The part of a point that is not its alpha.</summary>
    private const uint k_colour = 0x00FFFFFF;

    /// <summary>Gives a texture its smaller levels. Call before anybody else has it.</summary>
    public static void AddTo(Texture texture)
    {
        var levels = new List<byte[]>();
        (int width, int height) = (texture.Width, texture.Height);
        for (byte[] pixels = texture.Pixels; width > 1 || height > 1; levels.Add(pixels))
        {
            pixels = Halve(pixels, width, height);
            (width, height) = SizeAt(1, width, height);
        }
        if (Points(texture.Pixels).ContainsAnyInRange(0u, k_colour))
            ColourClearPoints([texture.Pixels, .. levels], texture.Width, texture.Height);
        texture.SmallerLevels = [.. levels];
        texture.Filter = TextureFilter.SmoothWithMips;
    }

    /// <summary>Gives clear points the colour of their neighbours. Filters mix them in: what is hidden in them would show as a dark rim.</summary>
    private static void ColourClearPoints(List<byte[]> levels, int width, int height)
    {
        for (int level = levels.Count - 2; level >= 0; level--)
        {
            Span<uint> fine = Points(levels[level]), coarse = Points(levels[level + 1]);
            (int fineWidth, int fineHeight) = SizeAt(level, width, height);
            (int coarseWidth, int coarseHeight) = SizeAt(level + 1, width, height);
            for (int y = 0, i = 0; y < fineHeight; y++)
            {
                Span<uint> row = coarse.Slice(Math.Min(y / 2, coarseHeight - 1) * coarseWidth, coarseWidth);
                for (int x = 0; x < fineWidth; x++, i++)
                    if (fine[i] <= k_colour)
                        fine[i] = row[Math.Min(x / 2, coarseWidth - 1)] & k_colour;
            }
        }
    }

    private static Span<uint> Points(byte[] pixels) => MemoryMarshal.Cast<byte, uint>(pixels.AsSpan());

    public static (int Width, int Height) SizeAt(int level, int width, int height) => (Math.Max(width >> level, 1), Math.Max(height >> level, 1));

    private static byte[] Halve(byte[] pixels, int width, int height)
    {
        (int newWidth, int newHeight) = SizeAt(1, width, height);
        byte[] result = new byte[newWidth * newHeight * 4];
        Span<uint> to = Points(result), from = Points(pixels);
        for (int y = 0; y < newHeight; y++)
        {
            Span<uint> upper = from.Slice(y * 2 * width, width), lower = from.Slice(Math.Min(y * 2 + 1, height - 1) * width, width);
            for (int x = 0; x < newWidth; x++)
            {
                int left = x * 2, right = Math.Min(left + 1, width - 1);
                to[y * newWidth + x] = Mean(upper[left], upper[right], lower[left], lower[right]);
            }
        }
        return result;
    }

    private static uint Mean(uint a, uint b, uint c, uint d)
    {
        if ((a & b & c & d) >> 24 != 255)
            return MeanOfSeeThrough(a, b, c, d);
        // Two channels at a time, each with room above it.
        const uint channels = 0x00FF00FF, half = 0x00020002;
        uint first = (a & channels) + (b & channels) + (c & channels) + (d & channels) + half;
        uint second = (a >> 8 & channels) + (b >> 8 & channels) + (c >> 8 & channels) + (d >> 8 & channels) + half;
        return (first >> 2 & channels) | (second >> 2 & channels) << 8;
    }

    /// <summary>The mean of four points, in which a colour counts as much as its alpha: a clear point has none to give.</summary>
    private static uint MeanOfSeeThrough(uint a, uint b, uint c, uint d)
    {
        uint alphas = (a >> 24) + (b >> 24) + (c >> 24) + (d >> 24);
        if (alphas == 0)
            return 0;
        uint result = (alphas + 2) / 4 << 24;
        for (int shift = 0; shift < 24; shift += 8)
            result |= (Share(a, shift) + Share(b, shift) + Share(c, shift) + Share(d, shift) + alphas / 2) / alphas << shift;
        return result;
    }

    private static uint Share(uint point, int shift) => (point >> shift & 255) * (point >> 24);
}
