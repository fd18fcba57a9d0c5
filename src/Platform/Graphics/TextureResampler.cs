/*
 * Shrinks four-byte pictures by averaging blocks of source points, and cuts squares out of them.
 * Resample pins the source's pixels and hands their address to the overload, which fills the rows
 * in parallel. FillRow asks Span which source rows and columns each new point covers. Square
 * copies rows unscaled.
 */
namespace Platform.Graphics;

/// <summary>Makes pictures smaller. Each point is the mean of those it stands for.</summary>
public static class TextureResampler
{
    public static unsafe Texture Resample(Texture source, int width, int height)
    {
        // Parallel.For returns only when all rows are done, so the pin outlasts every read through
        // the pointer.
        fixed (byte* pixels = source.Pixels)
            return Resample((nint)pixels, source.Width, source.Height, width, height);
    }

    /// <param name="source">Four bytes a point, which stay where they are meanwhile.</param>
    internal static Texture Resample(nint source, int sourceWidth, int sourceHeight, int width, int height)
    {
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y => FillRow(source, sourceWidth, sourceHeight, pixels.AsSpan(y * width * 4, width * 4), height, y));
        return new Texture(width, height, pixels) { Filter = TextureFilter.SmoothWithMips };
    }

    /// <summary>The largest square from the middle of a picture.</summary>
    public static Texture Square(Texture source)
    {
        // A 5 by 3 picture gives side 3, left 1, top 0.
        int side = Math.Min(source.Width, source.Height), left = (source.Width - side) / 2, top = (source.Height - side) / 2;
        byte[] pixels = new byte[side * side * 4];
        for (int y = 0; y < side; y++)
            source.Pixels.AsSpan(((top + y) * source.Width + left) * 4, side * 4).CopyTo(pixels.AsSpan(y * side * 4));
        return new Texture(side, side, pixels);
    }

    private static unsafe void FillRow(nint source, int sourceWidth, int sourceHeight, Span<byte> pixels, int height, int y)
    {
        int width = pixels.Length / 4;
        (int top, int bottom) = Span(y, height, sourceHeight);
        for (int x = 0; x < width; x++)
        {
            (int left, int right) = Span(x, width, sourceWidth);
            // One point adds up to 255 * 255, so int sums could overflow beyond some 33,000
            // points.
            long r = 0, g = 0, b = 0, a = 0;
            for (int row = top; row < bottom; row++)
            {
                var points = new ReadOnlySpan<byte>((byte*)source + ((long)row * sourceWidth + left) * 4, (right - left) * 4);
                for (int i = 0; i < points.Length; i += 4)
                {
                    // A clear point has no colour to give.
                    int alpha = points[i + 3];
                    r += points[i] * alpha;
                    g += points[i + 1] * alpha;
                    b += points[i + 2] * alpha;
                    a += alpha;
                }
            }
            int to = x * 4;
            // The new array is already zero, so skipping leaves the point clear and avoids
            // dividing by zero.
            if (a == 0)
                continue;
            pixels[to] = (byte)(r / a);
            pixels[to + 1] = (byte)(g / a);
            pixels[to + 2] = (byte)(b / a);
            // Alpha is divided by all points, colours by summed alpha: opaque red 200 beside a
            // clear point gives red 200, alpha 127.
            pixels[to + 3] = (byte)(a / ((bottom - top) * (right - left)));
        }
    }

    private static (int From, int To) Span(int index, int count, int sourceCount)
    {
        // Neighbouring ranges meet without gaps when shrinking: 10 points onto 3 give 0-3, 3-6,
        // 6-10. When enlarging, the maximum keeps at least one point.
        int from = (int)((long)index * sourceCount / count);
        return (from, Math.Max((int)((long)(index + 1) * sourceCount / count), from + 1));
    }
}
