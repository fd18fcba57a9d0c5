namespace Platform.Graphics;

/// <summary>Makes pictures smaller. Each point is the mean of those it stands for.</summary>
public static class TextureResampler
{
    public static Texture Resample(Texture source, int width, int height)
    {
        var pixels = new byte[width * height * 4];
        Parallel.For(0, height, y => FillRow(source, pixels, width, height, y));
        return new Texture(width, height, pixels) { Filter = TextureFilter.SmoothWithMips };
    }

    /// <summary>The largest square from the middle of a picture.</summary>
    public static Texture Square(Texture source)
    {
        int side = Math.Min(source.Width, source.Height), left = (source.Width - side) / 2, top = (source.Height - side) / 2;
        byte[] pixels = new byte[side * side * 4];
        for (int y = 0; y < side; y++)
            source.Pixels.AsSpan(((top + y) * source.Width + left) * 4, side * 4).CopyTo(pixels.AsSpan(y * side * 4));
        return new Texture(side, side, pixels);
    }

    private static void FillRow(Texture source, byte[] pixels, int width, int height, int y)
    {
        (int top, int bottom) = Span(y, height, source.Height);
        for (int x = 0; x < width; x++)
        {
            (int left, int right) = Span(x, width, source.Width);
            int r = 0, g = 0, b = 0, a = 0;
            for (int row = top; row < bottom; row++)
                for (int i = (row * source.Width + left) * 4; i < (row * source.Width + right) * 4; i += 4)
                {
                    // A clear point has no colour to give.
                    int alpha = source.Pixels[i + 3];
                    r += source.Pixels[i] * alpha;
                    g += source.Pixels[i + 1] * alpha;
                    b += source.Pixels[i + 2] * alpha;
                    a += alpha;
                }
            int to = (y * width + x) * 4;
            if (a == 0)
                continue;
            pixels[to] = (byte)(r / a);
            pixels[to + 1] = (byte)(g / a);
            pixels[to + 2] = (byte)(b / a);
            pixels[to + 3] = (byte)(a / ((bottom - top) * (right - left)));
        }
    }

    private static (int From, int To) Span(int index, int count, int sourceCount)
    {
        int from = (int)((long)index * sourceCount / count);
        return (from, Math.Max((int)((long)(index + 1) * sourceCount / count), from + 1));
    }
}
